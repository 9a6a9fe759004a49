/*
 * Reaches sounds by layer and id instead of by pointer, so that a source which has gone on to
 * another sound is not taken for the old one. Once the sound has ended, Find gives null and the
 * slot's other calls leave the source alone.
 */
#include "Client/Audio/AudioSlot.h"

#include "Client/Audio/AudioSystem.h"
#include "Client/ClientDependenciesAsset.h"
#include "Engine/Audio/AudioClip.h"
#include "Engine/Scene/Catalogue.h"

namespace Game
{
Ref<AudioLayer> FindAudioLayer(AudioTypes type)
{
    const Ref<AudioSystem> system = ClientDependenciesAsset::Instance().AudioSystem;
    return system ? system->GetAudioLayer(type) : nullptr;
}

void PlayFlat(AudioTypes type, const std::string& address)
{
    if (const Ref<AudioLayer> layer = FindAudioLayer(type))
        layer->Play(Catalogue::Get<AudioClip>(address), AudioSettings::Default2D());
}

Audio* AudioSlot::Play(AudioTypes type, Ref<AudioClip> clip, const AudioSettings& settings, const AudioPlace& place)
{
    // Must come before the layer and id change, as the old sound is found by them.
    Clear();
    _layer = FindAudioLayer(type);
    _id = _layer ? _layer->Play(clip, settings, place) : Audio::NoId;
    return Find();
}

Audio* AudioSlot::Find() const
{
    return _layer ? _layer->TryGetActiveAudio(_id) : nullptr;
}

void AudioSlot::Tune(float volume, float pitch)
{
    if (Audio* audio = Find())
    {
        audio->SetVolume(volume);
        audio->SetPitch(pitch);
    }
}

void AudioSlot::Clear()
{
    if (Audio* audio = Find())
        audio->StopImmediate();
}

void AudioSlot::FadeOut()
{
    if (Audio* audio = Find())
        audio->Stop();
    // Without the id, neither the next Play nor the destructor can find the fading sound and cut
    // it short.
    _id = Audio::NoId;
}
}
