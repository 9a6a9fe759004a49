/*
 * Takes one engine source through the life of a sound: Play sets it up under a new id, Update
 * moves it and notices its end, and StopImmediate frees it. An id other than NoId marks the source
 * as taken. A sound ends through StopImmediate, also after the fade of Stop, and that is where the
 * owner is told.
 */
#include "Client/Audio/Audio.h"

#include "Engine/Audio/AudioSource.h"
#include "Engine/Scene/SceneObject.h"
#include "Runtime/Utils.h"

namespace Game
{
namespace
{
constexpr float FadeTolerance = 0.0001f;

// Shared by the sources of all layers, so that an id kept from an ended sound does not match the
// next sound on the same source.
constinit int audioCounter = 0;
}

Audio::Audio(Ref<AudioSource> source, std::function<void(int)> onStopped)
    : _source(source), _onStopped(std::move(onStopped))
{
}

Ref<AudioClip> Audio::Clip() const
{
    return _source->Clip();
}

float Audio::Volume() const
{
    return _source->Volume();
}

float Audio::Pitch() const
{
    return _source->Pitch();
}

bool Audio::IsPlaying() const
{
    return _source->IsPlaying();
}

void Audio::SetPitch(float pitch)
{
    _source->SetPitch(Math::Clamp(pitch, -AudioSettings::HighestPitch, AudioSettings::HighestPitch));
}

void Audio::SetLoop(bool loop)
{
    _source->SetLooping(loop);
}

void Audio::SetMute(bool mute)
{
    _source->SetMuted(mute);
}

void Audio::SetStereoPan(float pan)
{
    _source->SetPan(pan);
}

void Audio::Play(Ref<AudioClip> clip, const AudioSettings& settings, const AudioPlace& place)
{
    _id = audioCounter++;
    _priority = settings.Priority;
    _fadeInSeconds = settings.FadeInSeconds;
    _fadeOutSeconds = settings.FadeOutSeconds;

    // The source follows its parent instead of becoming its child, which the parent would take along when destroyed.
    _parent = place.Parent ? std::optional(place.Parent) : std::nullopt;
    Transform& transform = _source->GetTransform();
    // A sound with neither parent nor position would otherwise stay where the last one on this
    // source was.
    transform.SetLocalPosition(Vector3::Zero);
    if (place.Parent || place.Position)
        transform.SetPosition(place.Parent ? place.Parent->Position() : *place.Position);

    _source->SetClip(clip);
    SetLoop(settings.Loop);
    SetMute(settings.Mute);
    SetPitch(settings.Pitch);
    SetStereoPan(settings.StereoPan);
    _source->SetSpatialBlend(settings.Sound3DSettings.SpatialBlend);
    _source->SetMaxDistance(settings.Sound3DSettings.MaxDistance);
    _source->SetRollOff(settings.Sound3DSettings.VolumeRolloffCurve);
    _source->Play();

    // A fade of no length would still take a frame, and swallow the attack of a hit or a click.
    _targetVolume = Math::Clamp01(settings.Volume);
    _source->SetVolume(_targetVolume);
    if (_fadeInSeconds > 0)
        FadeTo(_targetVolume, _fadeInSeconds, 0);
}

void Audio::Update()
{
    const bool hasLostParent = _parent && !(*_parent && (*_parent)->GetSceneObject().IsActiveInScene());
    // A paused sound waits for Resume, and a stopping one is freed when its fade completes, so
    // neither counts as ended because its source is not playing.
    if (hasLostParent || (!IsPlaying() && !_isPaused && !_isStopping))
        StopImmediate();
    else if (_parent)
        _source->GetTransform().SetPosition((*_parent)->Position());
}

void Audio::SetVolume(float volume)
{
    SetVolume(volume, volume > _targetVolume ? _fadeOutSeconds : _fadeInSeconds);
}

void Audio::SetVolume(float volume, float fadeSeconds, float startVolume)
{
    // This also protects the fade of Stop: replacing it would lose the completion that frees the
    // source.
    if (_fade.IsActive())
        return;
    volume = Math::Clamp01(volume);
    // The start volume counts as well as the present one: at 0.5, a change to 0.5 that starts from
    // 0 still fades, while one that starts from 0.5 is set at once.
    if (fadeSeconds > 0 && (volume != Volume() || volume != startVolume))
        return FadeTo(volume, fadeSeconds, startVolume);
    // As a fade it would take a frame, and swallow the change that comes with the next one.
    _targetVolume = volume;
    _source->SetVolume(volume);
}

void Audio::FadeTo(float volume, float seconds, float startVolume, std::function<void()> onCompleted)
{
    _targetVolume = volume;
    _source->SetVolume(startVolume);
    _fade = Utils::Fade(startVolume, volume, seconds, FadeTolerance)
                .Subscribe([this](float value) { _source->SetVolume(value); }, std::move(onCompleted));
}

void Audio::Pause()
{
    _source->Pause();
    _isPaused = true;
}

void Audio::Resume()
{
    _source->Resume();
    _isPaused = false;
}

void Audio::Stop()
{
    // A second call does not begin the fade anew. It starts at the present volume, so a sound that
    // has faded in to 0.3 falls from there without a jump.
    if (!IsFree() && !std::exchange(_isStopping, true))
        FadeTo(0, _fadeOutSeconds, Volume(), [this] { StopImmediate(); });
}

void Audio::StopImmediate()
{
    if (IsFree())
        return;
    _fade.Clear();
    if (_source)
        _source->SetClip(nullptr);
    _isPaused = _isStopping = false;
    // The id and the flags are reset before the owner hears of the end, so a listener finds the
    // source free and may start another sound on it at once.
    _onStopped(std::exchange(_id, NoId));
}
}
