#pragma once

#include "Engine/Animation/AnimatorController.h"
#include "Runtime/Game.h"

#include <optional>

namespace Game
{
/// The codes of the stunts that a player has on the buttons, by button.
using EquippedStunts = OrderedMap<int32_t, std::string>;

/// What replaces the placeholder clips of the two skins' stunt states.
struct StuntClips
{
    ClipsByName Bike;
    ClipsByName Character;
};

/// Knows which clips show a stunt on which bike.
class IStuntClipSource
{
public:
    /// The codes may be a stranger's. None if the bike has no stunt animations.
    virtual std::optional<StuntClips> GetStuntClips(const EquippedStunts& stunts, int bikeId) = 0;

protected:
    ~IStuntClipSource() = default;
};
}
