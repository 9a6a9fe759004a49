/*
 * Turns the stunts on a player's buttons into clips for the bike and its rider. GetStuntClips
 * leaves out unknown stunts, loads the preset for the bike's archetype and passes both to ClipsIn,
 * which files the clips under a name for each button and phase.
 */
#include "Client/Player/StuntOverrideMapper.h"

#include "Client/Presets/BikeTypePreset.h"
#include "Engine/Base/Format.h"
#include "Engine/Scene/Catalogue.h"
#include "Runtime/Log.h"
#include "WebContent/Content.h"

namespace Game
{
namespace
{
void PutOnButton(int button, const BikeTypePreset::AnimationPair& phases, ClipsByName& clips)
{
    // Button 2 gets button_2_enter, button_2_loop and button_2_exit.
    clips.Set(Format("button_{0}_enter", button), phases.EnterClip);
    clips.Set(Format("button_{0}_loop", button), phases.LoopClip);
    clips.Set(Format("button_{0}_exit", button), phases.ExitClip);
}
}

std::optional<StuntClips> StuntOverrideMapper::GetStuntClips(const EquippedStunts& stunts, int bikeId)
{
    const WebContent::Bikes* bike = _content.Bikes.Find(bikeId);
    if (!bike)
        return std::nullopt;
    // Unknown codes are dropped here, before FindStuntAnimation can log each of them as an error.
    EquippedStunts known;
    for (const auto& [button, code] : stunts)
        if (_content.Stunts.Contains(code))
            known.Set(button, code);

    const std::string address = BikeTypePreset::AddressOf(bike->Archetype);
    try
    {
        return ClipsIn(*Catalogue::Get<BikeTypePreset>(address), known);
    }
    catch (const std::exception& error)
    {
        Log::Error(Format("Error when loading {0} bike preset - {1}", address, error.what()));
        // No value means that the bike or its preset could not be had; a preset without the stunts
        // gives empty clips instead.
        return std::nullopt;
    }
}

StuntClips StuntOverrideMapper::ClipsIn(const BikeTypePreset& preset, const EquippedStunts& stunts)
{
    StuntClips clips;
    for (const auto& [button, code] : stunts)
        if (const BikeTypePreset::StuntAnimation* animation = preset.FindStuntAnimation(code))
        {
            PutOnButton(button, animation->BikeClips, clips.Bike);
            PutOnButton(button, animation->CharacterClips, clips.Character);
        }
    return clips;
}
}
