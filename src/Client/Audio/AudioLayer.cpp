/*
 * Shares a fixed set of sources among the sounds of one type, and switches the type on and off by
 * the volume of its mixer group. Play gives out an id, which TryGetActiveAudio turns back into the
 * sound until it ends. Without Update in each frame, sounds neither follow their parents nor free
 * their sources when they run out.
 */
#include "Client/Audio/AudioLayer.h"

#include "Engine/Audio/AudioSource.h"
#include "Runtime/Utils.h"

namespace Game
{
namespace
{
/// Decibels.
constexpr float FadeTolerance = 0.001f;
}

// The group's volume is read before the body silences it: it is the level to fade up to, and the
// one the destructor restores.
AudioLayer::AudioLayer(const std::vector<Ref<AudioSource>>& sources, MixerInput group, float fadeSeconds)
    : _group(std::move(group)), _volumeChangeFadeDuration(fadeSeconds),
      _audioVolume(_group.Mixer->Volume(_group.Name).value_or(AudioMixer::SilentDecibels))
{
    for (const Ref<AudioSource>& source : sources)
    {
        source->SetOutput(_group);
        _audios.emplace_back(source, [this](int id) { _stopped.Execute(id); });
    }
    _group.Mixer->SetVolume(_group.Name, AudioMixer::SilentDecibels);
}

AudioLayer::~AudioLayer()
{
    _stopped.Dispose();
    for (Audio& audio : _audios)
        audio.StopImmediate();
    if (_group.Mixer)
        _group.Mixer->SetVolume(_group.Name, _audioVolume);
}

int AudioLayer::Play(Ref<AudioClip> clip, const AudioSettings& settings, const AudioPlace& place)
{
    Audio* const audio = clip ? FindFree(settings.Priority) : nullptr;
    if (!audio)
        return Audio::NoId;
    audio->Play(clip, settings, place);
    return audio->AudioID();
}

Audio* AudioLayer::FindFree(int priority)
{
    // A free source, else the least important sound, and of those the newest.
    const auto rank = [](const Audio& audio) {
        // The smallest tuple wins, and false comes before true. Of playing sounds with priority 1
        // and id 4, priority 1 and id 9, and priority 2 and id 5, the one with id 9 is chosen, as
        // -9 is less than -4.
        return std::tuple(!audio.IsFree(), audio.Priority(), -audio.AudioID());
    };
    const auto least = std::ranges::min_element(_audios, {}, rank);
    if (least == _audios.end())
        return nullptr;
    // An equal priority takes nothing over: the older sound plays on and the new request is
    // refused.
    if (least->Priority() < priority)
        least->StopImmediate();
    // Whoever heard of its end may have taken the source already.
    return least->IsFree() ? &*least : nullptr;
}

Audio* AudioLayer::TryGetActiveAudio(int id)
{
    // Free sources carry NoId, so a search for it would return one of them as if it were a sound.
    const auto found = id == Audio::NoId ? _audios.end() : std::ranges::find(_audios, id, &Audio::AudioID);
    return found == _audios.end() ? nullptr : &*found;
}

void AudioLayer::SetAudioEnabled(bool isEnabled)
{
    if (std::exchange(_audioEnabled, isEnabled) == isEnabled)
        return;
    const float target = isEnabled ? _audioVolume : Utils::GetLogValueForMixer(0);
    // Starts from the present level, so a switch in the middle of a fade turns round without a
    // jump.
    const float now = _group.Mixer->Volume(_group.Name).value_or(target);
    _fade = Utils::Fade(now, target, _volumeChangeFadeDuration, FadeTolerance).Subscribe([this](float decibels) {
        _group.Mixer->SetVolume(_group.Name, decibels);
    });
}

void AudioLayer::Update()
{
    for (Audio& audio : _audios)
        if (!audio.IsFree())
            audio.Update();
}
}
