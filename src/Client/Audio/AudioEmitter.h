#pragma once

#include "Client/Audio/AudioSlot.h"
#include "Client/ClientComponent.h"

namespace Game
{
/// Plays sounds by itself, from its object's place unless they are flat. It falls silent when it is switched off.
class AudioEmitter : public ClientComponent
{
    RECORD(AudioEmitter)

    virtual void Play() = 0;
    /// Fades the clip out over the time of its settings, and plays no further one.
    void Stop();
    void Dispose() override;

protected:
    void OnEnabled() override;
    /// Cuts off the clip before. Null if it is not played.
    Audio* PlaySoundClip(Ref<AudioClip> clip);

    AudioTypes _audioType = AudioTypes::Ambience;
    bool _playWhenEnabled = true;
    AudioSettings _settings;

    /// What waits for the end of the clip.
    DisposableSlot _repeat;

private:
    AudioSlot _sound;
};

/// Plays each of its clips once a round, in a new order every round, with a random pitch and pause.
class RandomSoundEmitter : public AudioEmitter
{
    OBJECT_TYPE(RandomSoundEmitter)

    /// Does nothing without clips.
    void Play() override;

protected:
    void OnEnabled() override;

private:
    Ref<AudioClip> TakeNextClip();

    Vector2 _pitchRange{1, 1};
    /// Seconds.
    Vector2 _delayBetweenSoundsRange;
    std::vector<Ref<AudioClip>> _clips;
    /// Otherwise one clip for each `Play`.
    bool _loop = true;

    size_t _nextClipIndex = 0;
};
}
