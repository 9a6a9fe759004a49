/*
 * Plays one clip at a time through an audio source on a scene object of its own, which the first
 * Play creates and later ones reuse. Until then, pausing, resuming and stopping do nothing, and
 * nothing counts as playing.
 */
#include "Client/Audio/Sound.h"

#include "Engine/Audio/AudioSource.h"
#include "Engine/Scene/SceneObject.h"

namespace Game
{
DESCRIBE(AudioSettings, FIELD(Volume), FIELD(Pitch));

Sound::~Sound()
{
    // There is no source if Play was never called.
    if (_source)
        _source->GetSceneObject().Destroy();
}

void Sound::Play(AudioTypes type, Ref<AudioClip> clip, const AudioSettings& settings)
{
    if (!_source)
        _source = &SceneObject::Create("Sound").AddComponent<AudioSource>();
    _source->SetClip(clip);
    _source->SetOutput({.Name = EnumText(type)});
    _source->SetVolume(settings.Volume);
    _source->SetPitch(settings.Pitch);
    _source->Play();
}

void Sound::Pause()
{
    if (_source)
        _source->Pause();
}

void Sound::Resume()
{
    if (_source)
        _source->Resume();
}

void Sound::Stop()
{
    if (_source)
        _source->Stop();
}

bool Sound::IsPlaying() const
{
    return _source && _source->IsPlaying();
}
}
