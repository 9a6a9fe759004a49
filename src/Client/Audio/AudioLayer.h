#pragma once

#include "Client/Audio/Audio.h"
#include "Engine/Audio/AudioMixer.h"
#include "Engine/Reactive/ReactiveCommand.h"

#include <deque>

namespace Game
{
/// Plays the sounds of one type on a fixed number of sources. It begins switched off.
class AudioLayer final : public Object
{
public:
    /// `fadeSeconds` are those of switching it on and off.
    AudioLayer(const std::vector<Ref<AudioSource>>& sources, MixerInput group, float fadeSeconds);
    /// Leaves the mixer as it found it.
    ~AudioLayer() override;

    /// The sound's id, or `Audio::NoId` without a clip or if every source plays something as important or more.
    int Play(Ref<AudioClip> clip, const AudioSettings& settings, const AudioPlace& place = {});
    /// Null once the sound has ended.
    Audio* TryGetActiveAudio(int id);
    /// The id of each sound that ends, for whatever reason.
    Observable<int> Stopped() const { return _stopped; }

    /// Fades the type's group of the mixer; its sounds go on unheard.
    void SetAudioEnabled(bool isEnabled);
    /// Called once a frame, after everything has moved.
    void Update();

private:
    Audio* FindFree(int priority);

    std::deque<Audio> _audios;
    MixerInput _group;
    float _volumeChangeFadeDuration;
    /// Decibels while it is on.
    float _audioVolume;
    bool _audioEnabled = false;
    DisposableSlot _fade;
    ReactiveCommand<int> _stopped;
};
}
