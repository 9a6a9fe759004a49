#pragma once

#include "Client/Player/IStuntClipSource.h"

namespace Game
{
class BikeTypePreset;
class Content;

/// Finds the clips of stunts in the preset of a bike's archetype.
class StuntOverrideMapper final : public Object, public IStuntClipSource
{
public:
    explicit StuntOverrideMapper(const Content& content) : _content(content) {}

    /// A stunt whose clips are missing is logged and left out; one that the game does not know is only left out.
    std::optional<StuntClips> GetStuntClips(const EquippedStunts& stunts, int bikeId) override;
    /// The clips under the names of the places that the animators keep for each button.
    static StuntClips ClipsIn(const BikeTypePreset& preset, const EquippedStunts& stunts);

private:
    const Content& _content;
};
}
