#include "Engine/Audio/AudioSource.h"

#include "Engine/Audio/AudioListener.h"
#include "Engine/Audio/SoundDevice.h"
#include "Engine/Base/Time.h"
#include "Engine/Scene/Transform.h"

#include <utility>

namespace Engine
{
DESCRIBE_TYPE(AudioSource, Component, FIELD(_clip), FIELD(_output), FIELD(_loop), FIELD(_mute), FIELD(_playWhenEnabled),
              FIELD(_volume), FIELD(_pitch), FIELD(_pan), FIELD(_priority), FIELD(_spatialBlend), FIELD(_maxDistance),
              FIELD(_rollOff));

namespace
{
constexpr float HighestPitch = 10;
constexpr float HighestGain = 10;
constexpr float Inaudible = 1e-4f;

/// Those that play or are paused, in the order they were started.
constinit std::vector<AudioSource*> started;

struct Candidate
{
    AudioSource* Source;
    VoiceSettings Settings;
};

bool IsMoreImportant(const Candidate& a, const Candidate& b)
{
    return std::pair(a.Source->Priority(), -a.Settings.Gain) < std::pair(b.Source->Priority(), -b.Settings.Gain);
}

/// A value that is no number would silence the whole mix; it counts as 0.
float Limited(float value, float highest)
{
    return value > 0 ? std::min(value, highest) : 0;
}

Vector3 FromListener(Vector3 position)
{
    const AudioListener* listener = AudioListener::Current();
    if (!listener)
        return position;
    const Transform& ear = listener->GetTransform();
    return ear.DirectionToLocal(position - ear.Position());
}
}

void AudioSource::OnEnabled()
{
    _isSuspended = false;
    if (_playWhenEnabled)
        Play();
}

void AudioSource::SetClip(Ref<AudioClip> clip)
{
    if (clip != _clip)
        Stop();
    _clip = clip;
}

void AudioSource::Play()
{
    static const LoopHook update(Phase::EndOfFrame, UpdateAll);
    Stop();
    if (!_clip || !IsRunning())
        return;
    _state = State::Playing;
    started.push_back(this);
}

void AudioSource::Stop()
{
    if (std::exchange(_state, State::Stopped) != State::Stopped)
        std::erase(started, this);
    _seconds = 0;
    ReleaseVoice();
}

void AudioSource::Pause()
{
    if (_state == State::Playing)
        _state = State::Paused;
}

void AudioSource::Resume()
{
    if (_state == State::Paused)
        _state = State::Playing;
}

void AudioSource::UpdateAll()
{
    std::vector<Candidate> candidates;
    for (AudioSource* source : std::vector(started))
    {
        source->FollowVoice();
        if (source->IsPlaying() && !source->_isSuspended)
            candidates.push_back({source, source->AsHeard()});
        else
            source->ReleaseVoice();
    }
    std::ranges::stable_sort(candidates, IsMoreImportant);

    int voicesLeft = SoundDevice::Current() ? SoundDevice::MostVoices : 0;
    for (const auto& [source, settings] : candidates)
    {
        if (settings.Gain > Inaudible && settings.Pitch > 0 && voicesLeft-- > 0)
            source->Sound(settings);
        else
            source->ReleaseVoice();
        if (!source->_voice)
            source->PassSilently(Time::UnscaledDelta() * settings.Pitch);
    }
}

VoiceSettings AudioSource::AsHeard() const
{
    float gain = _mute ? 0 : _volume;
    if (_output.Mixer)
        gain *= _output.Mixer->Gain(_output.Name);
    Vector3 direction = Quaternion::FromEuler(0, 90 * _pan, 0) * Vector3::Forward;
    if (_spatialBlend > 0)
    {
        const Vector3 place = FromListener(GetTransform().Position());
        gain *= Math::Lerp(1, _rollOff.Evaluate(_maxDistance > 0 ? place.Length() / _maxDistance : 1), _spatialBlend);
        direction = Lerp(direction, place.Normalized(), _spatialBlend);
    }
    return {.Gain = Limited(gain, HighestGain),
            .Pitch = Limited(std::abs(_pitch), HighestPitch),
            .Direction = direction.IsFinite() ? direction : Vector3::Forward,
            .IsDirected = _spatialBlend > 0 || _pan != 0,
            .Echoes = _spatialBlend > 0,
            .Loop = _loop};
}

void AudioSource::FollowVoice()
{
    if (!_clip)
        return Stop();
    if (!_voice)
        return;
    const bool hasEnded = _voice->HasEnded();
    const float seconds = _voice->PlayedSeconds();
    // Asked last: a device that goes stops its voices at any moment.
    if (SoundDevice::Current()->IsLost())
        return;
    _seconds = seconds;
    if (hasEnded)
        Stop();
}

void AudioSource::Sound(const VoiceSettings& settings)
{
    if (_voice)
        _voice->Apply(settings);
    else
        _voice = SoundDevice::Current()->Start(*_clip, PlayedSeconds(), settings);
}

void AudioSource::PassSilently(float seconds)
{
    _seconds += seconds;
    const float length = _clip->Length();
    if (_loop && length > 0)
        _seconds = std::fmod(_seconds, length);
    else if (_seconds >= length)
        Stop();
}

void AudioSource::ReleaseVoice()
{
    if (const Ref<Voice> voice = std::exchange(_voice, nullptr))
        voice->Release();
}
}
