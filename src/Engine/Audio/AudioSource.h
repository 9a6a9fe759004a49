#pragma once

#include "Engine/Audio/AudioClip.h"
#include "Engine/Audio/AudioMixer.h"
#include "Engine/Base/Math.h"
#include "Engine/Scene/Component.h"

namespace Engine
{
class Voice;
struct VoiceSettings;

/// Plays one clip at a time, in real time. It behaves the same whether it is heard or not: without a sound device, out
/// of earshot, or crowded out by more important sources. Every setting may change in every frame.
class AudioSource : public Component
{
    OBJECT_TYPE(AudioSource)

    /// Plays from the start. Does nothing without a clip or while the source is not running; switching it off stops it.
    void Play();
    void Stop();
    void Pause();
    void Resume();
    /// False while paused; a suspended application holds the sound without changing this.
    bool IsPlaying() const { return _state == State::Playing; }
    /// Seconds into the clip.
    float PlayedSeconds() const { return static_cast<float>(_seconds); }

    Ref<AudioClip> Clip() const { return _clip; }
    /// Another clip stops the source.
    void SetClip(Ref<AudioClip> clip);
    const MixerInput& Output() const { return _output; }
    void SetOutput(MixerInput output) { _output = std::move(output); }
    bool IsLooping() const { return _loop; }
    void SetLooping(bool loop) { _loop = loop; }
    void SetMuted(bool mute) { _mute = mute; }

    float Volume() const { return _volume; }
    void SetVolume(float volume) { _volume = Math::Clamp01(volume); }
    /// The speed of playback. Its sign is ignored: nothing plays backwards.
    float Pitch() const { return _pitch; }
    void SetPitch(float pitch) { _pitch = pitch; }
    /// From -1 (left) to 1 (right), for the flat share of the sound.
    float Pan() const { return _pan; }
    void SetPan(float pan) { _pan = Math::Clamp(pan, -1, 1); }
    /// When more sources play than can be mixed, the lowest numbers are heard, and among equals the loudest.
    int Priority() const { return _priority; }
    void SetPriority(int priority) { _priority = priority; }

    /// 0 is flat, 1 comes from the object's place.
    float SpatialBlend() const { return _spatialBlend; }
    void SetSpatialBlend(float blend) { _spatialBlend = Math::Clamp01(blend); }
    float MaxDistance() const { return _maxDistance; }
    void SetMaxDistance(float metres) { _maxDistance = metres; }
    /// The volume over the distance, where 1 is the maximum distance.
    void SetRollOff(Curve curve) { _rollOff = std::move(curve); }

protected:
    void OnEnabled() override;
    void OnDisabled() override { Stop(); }
    void OnApplicationPaused() override { _isSuspended = true; }
    void OnApplicationResumed() override { _isSuspended = false; }

private:
    enum class State
    {
        Stopped,
        Playing,
        Paused,
    };

    static void UpdateAll();
    VoiceSettings AsHeard() const;
    void FollowVoice();
    void Sound(const VoiceSettings& settings);
    void PassSilently(float seconds);
    void ReleaseVoice();

    Ref<AudioClip> _clip;
    MixerInput _output;
    bool _loop = false;
    bool _mute = false;
    bool _playWhenEnabled = false;
    float _volume = 1;
    float _pitch = 1;
    float _pan = 0;
    int _priority = 128;
    float _spatialBlend = 0;
    float _maxDistance = 500;
    Curve _rollOff = Curve::Linear(0, 1, 1, 0);

    State _state = State::Stopped;
    bool _isSuspended = false;
    double _seconds = 0;
    Ref<Voice> _voice;
};
}
