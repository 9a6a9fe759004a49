// The steps that record what the player hears.

#include "Engine/Audio/AudioMixer.h"
#include "Engine/Audio/AudioOutput.h"
#include "Engine/Audio/SoundFiles.h"
#include "Engine/Base/Files.h"
#include "Engine/Scene/Catalogue.h"
#include "Workshop/Script/ScriptPlayer.h"

namespace Game
{
namespace
{
// Nothing is taken from the step's text, and the output is opened when the step is played, not
// when it is read.
const Verb listen("listen", [](StepText&) -> Verb::Action {
    return [](ScriptPlayer&) {
        if (!AudioOutput::OpenOffline())
            throw std::runtime_error("the sound library cannot mix into memory");
    };
});

// The group's name is taken when the step is read and kept by the action; the mixer itself is
// looked up only when the step is played.
const Verb mute("mute", [](StepText& text) -> Verb::Action {
    return [group = text.TakeWord()](ScriptPlayer&) {
        if (!Catalogue::Get<AudioMixer>("settings/AudioMixer")->SetVolume(group, AudioMixer::SilentDecibels))
            throw std::runtime_error("settings/AudioMixer has no group " + group);
    };
});

const Verb mix("mix", [](StepText& text) -> Verb::Action {
    return [file = text.TakeRest()](ScriptPlayer& player) {
        const SoundData heard{AudioOutput::TakeMix(), 2, AudioOutput::OfflineSampleRate};
        // An empty mix ends the step before the write below.
        if (heard.Samples.empty())
            throw std::runtime_error("nothing was mixed: expected \"listen\" and some time before it");
        Files::Write(player.PathOf(file), SoundFiles::WriteWav(heard));
    };
});
}
}
