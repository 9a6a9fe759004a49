/*
 * Plays the sounds of a scene object through an AudioSlot. A looping RandomSoundEmitter waits for
 * its layer to report the end of the sound it started, pauses, and calls Play again; _repeat holds
 * that one wait.
 */
#include "Client/Audio/AudioEmitter.h"

#include "Client/Audio/AudioLayer.h"
#include "Engine/Audio/AudioClip.h"
#include "Runtime/Extensions/CollectionExtensions.h"

namespace Game
{
DESCRIBE_DERIVED(AudioEmitter, Component, FIELD(_audioType), FIELD(_playWhenEnabled), FIELD(_settings));
DESCRIBE_TYPE(RandomSoundEmitter, AudioEmitter, FIELD(_pitchRange), FIELD(_delayBetweenSoundsRange), FIELD(_clips),
              FIELD(_loop));

void AudioEmitter::OnEnabled()
{
    if (_playWhenEnabled)
        Play();
}

Audio* AudioEmitter::PlaySoundClip(Ref<AudioClip> clip)
{
    // Comes before the slot cuts off the old sound: its end is reported too, and would set off the
    // next repeat.
    _repeat.Clear();
    const bool isFlat = _settings.Sound3DSettings.SpatialBlend <= 0;
    return _sound.Play(_audioType, clip, _settings, {.Parent = isFlat ? nullptr : &GetTransform()});
}

void AudioEmitter::Stop()
{
    _repeat.Clear();
    _sound.FadeOut();
}

void AudioEmitter::Dispose()
{
    _repeat.Clear();
    _sound.Clear();
    ClientComponent::Dispose();
}

void RandomSoundEmitter::OnEnabled()
{
    Shuffle(_clips);
    AudioEmitter::OnEnabled();
}

void RandomSoundEmitter::Play()
{
    if (_clips.empty())
        return;
    Random& random = Random::Shared();
    _settings.Pitch = random.Range(_pitchRange.X, _pitchRange.Y);
    const Audio* const sound = PlaySoundClip(TakeNextClip());
    // A clip that was refused a source has no end to wait for, so the loop rests until Play is
    // called again.
    if (!sound || !_loop)
        return;
    _repeat = FindAudioLayer(_audioType)
                  ->Stopped()
                  .First([id = sound->AudioID()](int stopped) { return stopped == id; })
                  .Delay(random.Range(_delayBetweenSoundsRange.X, _delayBetweenSoundsRange.Y))
                  .Subscribe([this] { Play(); });
}

Ref<AudioClip> RandomSoundEmitter::TakeNextClip()
{
    // With three clips, the fourth call shuffles and starts over at index 0. The last clip of a
    // round may thus be the first of the next.
    if (_nextClipIndex >= _clips.size())
    {
        Shuffle(_clips);
        _nextClipIndex = 0;
    }
    return _clips[_nextClipIndex++];
}
}
