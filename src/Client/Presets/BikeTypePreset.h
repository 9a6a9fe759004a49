#pragma once

#include "Engine/Scene/Asset.h"
#include "Runtime/Game.h"

namespace Engine
{
class AnimationClip;
}

namespace Game
{
/// The stunt animations of one archetype of bike.
class BikeTypePreset final : public Asset
{
    OBJECT_TYPE(BikeTypePreset)

    struct AnimationPair
    {
        RECORD(AnimationPair)

        bool IsComplete() const { return EnterClip && LoopClip && ExitClip; }

        Ref<AnimationClip> EnterClip;
        Ref<AnimationClip> LoopClip;
        Ref<AnimationClip> ExitClip;
    };

    struct StuntAnimation
    {
        RECORD(StuntAnimation)

        /// Its code in the content.
        std::string StuntCode;
        AnimationPair CharacterClips;
        AnimationPair BikeClips;
    };

    /// The address for the `Archetype` of a bike in the content.
    static std::string AddressOf(std::string_view archetype);

    const std::vector<StuntAnimation>& StuntAnimations() const { return _stuntAnimations; }
    /// The first entry for the stunt. Null, with an error in the log, if there is none or it lacks a clip.
    const StuntAnimation* FindStuntAnimation(std::string_view stuntCode) const;

private:
    std::vector<StuntAnimation> _stuntAnimations;
};
}
