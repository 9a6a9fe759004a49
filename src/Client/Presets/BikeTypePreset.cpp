/*
 * Declares the fields of a bike preset, builds the address of one and finds a stunt's clips in it.
 */
#include "Client/Presets/BikeTypePreset.h"

#include "Engine/Animation/AnimationClip.h"
#include "Engine/Base/Format.h"
#include "Runtime/Log.h"

namespace Game
{
DESCRIBE(BikeTypePreset::AnimationPair, FIELD(EnterClip), FIELD(LoopClip), FIELD(ExitClip));
DESCRIBE(BikeTypePreset::StuntAnimation, FIELD(StuntCode), FIELD(CharacterClips), FIELD(BikeClips));
DESCRIBE_TYPE(BikeTypePreset, Asset, FIELD(_stuntAnimations));

std::string BikeTypePreset::AddressOf(std::string_view archetype)
{
    // The archetype "Chopper" gives "BikeArchetypes/Chopper.asset".
    return Format("BikeArchetypes/{0}.asset", archetype);
}

const BikeTypePreset::StuntAnimation* BikeTypePreset::FindStuntAnimation(std::string_view stuntCode) const
{
    const auto found = std::ranges::find(_stuntAnimations, stuntCode, &StuntAnimation::StuntCode);
    const bool isListed = found != _stuntAnimations.end();
    // Callers use all six clips without checking them. Only the first entry with the code counts,
    // so a complete one behind an incomplete one is not reached.
    if (isListed && found->CharacterClips.IsComplete() && found->BikeClips.IsComplete())
        return &*found;
    Log::Error(
        Format("{0} animation in {1} preset for stunt {2} found.", isListed ? "Empty" : "No", Address(), stuntCode));
    return nullptr;
}
}
