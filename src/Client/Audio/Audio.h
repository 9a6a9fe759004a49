#pragma once

#include "Client/Audio/AudioSettings.h"
#include "Engine/Base/Disposable.h"
#include "Engine/Base/Vector3.h"

namespace Engine
{
class AudioClip;
class AudioSource;
class Transform;
}

namespace Game
{
/// Where a sound comes from: a point of the world, or an object. A flat sound needs neither.
struct AudioPlace
{
    std::optional<Vector3> Position;
    /// The sound travels with it, and ends when it is switched off or destroyed.
    Ref<Transform> Parent;
};

/// The sound on one source of a layer. The source goes on to other sounds, so nobody holds one across frames: keep its
/// id and ask the layer again, as `AudioSlot` does.
class Audio
{
public:
    /// The id of a request that was not played.
    static constexpr int NoId = -1;

    Audio(Ref<AudioSource> source, std::function<void(int id)> onStopped);

    int AudioID() const { return _id; }
    int Priority() const { return _priority; }
    Ref<AudioClip> Clip() const;
    /// The volume as it is now, in the middle of a fade too.
    float Volume() const;
    float Pitch() const;
    bool IsPlaying() const;
    bool IsPaused() const { return _isPaused; }
    bool IsStopping() const { return _isStopping; }

    void SetPitch(float pitch);
    void SetLoop(bool loop);
    void SetMute(bool mute);
    void SetStereoPan(float pan);
    // A change of volume that comes while the sound fades in, out or to another volume is dropped.
    /// Rises over the fade-out time and falls over the fade-in time.
    void SetVolume(float volume);
    void SetVolume(float volume, float fadeSeconds) { SetVolume(volume, fadeSeconds, Volume()); }
    void SetVolume(float volume, float fadeSeconds, float startVolume);

    void Pause();
    void Resume();
    /// Fades out first.
    void Stop();
    void StopImmediate();

private:
    friend class AudioLayer;

    bool IsFree() const { return _id == NoId; }
    void Play(Ref<AudioClip> clip, const AudioSettings& settings, const AudioPlace& place);
    /// Called once a frame: follows the parent, and notices the end.
    void Update();
    void FadeTo(float volume, float seconds, float startVolume, std::function<void()> onCompleted = [] {});

    Ref<AudioSource> _source;
    std::function<void(int)> _onStopped;
    int _id = NoId;
    int _priority = 0;
    float _fadeInSeconds = 0;
    float _fadeOutSeconds = 0;
    float _targetVolume = 0;
    bool _isPaused = false;
    bool _isStopping = false;
    /// Holds none once the parent is destroyed, and is empty if there never was one.
    std::optional<Ref<Transform>> _parent;
    DisposableSlot _fade;
};
}
