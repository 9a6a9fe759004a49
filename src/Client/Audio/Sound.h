#pragma once

#include "Engine/Base/RecordDesc.h"
#include "Runtime/Game.h"

namespace Engine
{
class AudioClip;
class AudioSource;
}

namespace Game
{
/// What a sound is part of; it names the mixer group that the sound asks for.
enum class AudioTypes
{
    Music,
    CharacterSounds,
    Ambience,
    UISound,
};
DESCRIBE_ENUM(AudioTypes, Music, CharacterSounds, Ambience, UISound)

struct AudioSettings
{
    RECORD(AudioSettings)

    float Volume = 1;
    float Pitch = 1;
};

/// One flat sound at a time. It plays on when its owner's object is switched off, and ends with this object.
class Sound
{
public:
    Sound() = default;
    Sound(const Sound&) = delete;
    Sound& operator=(const Sound&) = delete;
    ~Sound();

    /// Cuts off what it played before.
    void Play(AudioTypes type, Ref<AudioClip> clip, const AudioSettings& settings);
    void Pause();
    void Resume();
    void Stop();
    bool IsPlaying() const;

private:
    Ref<AudioSource> _source;
};
}
