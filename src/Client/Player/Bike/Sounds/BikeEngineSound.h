#pragma once

#include "Client/Audio/AudioSlot.h"
#include "Client/Player/Bike/Effects/BikeFx.h"
#include "Client/Player/Bike/Sounds/PitchEnvelope.h"
#include "Client/Player/Bike/Sounds/RpmRatioFilter.h"
#include "Engine/Scene/Asset.h"

namespace Game
{
class BikeGroundVFXChecker;

/// What the pitch of a running engine follows.
enum class PitchScaleState
{
    RMP,  ///< the revs
    ADSR, ///< the gear changes
};
DESCRIBE_ENUM(PitchScaleState, RMP, ADSR)

/// How one kind of engine sounds. The curves go over the rpm ratio: the rpm above idle as a share of the highest, which
/// nitro exceeds.
class EngineVoice final : public Asset
{
    OBJECT_TYPE(EngineVoice)

    Ref<AudioClip> IdleClip;
    Curve IdleVolume;
    Curve IdlePitch;
    Ref<AudioClip> RunClip;
    Curve RunVolume;
    Curve RunPitch;
    PitchScaleState RunPitchScaleState = PitchScaleState::RMP;
    ADSRSettings RunPitchADSR;
    /// The pitch while the envelope waits.
    float RunPitchADSRDefaultValue = 1;
};

/// The own bike's engine, as an idle and a running loop, and the loop of loose ground under its rear tyre.
class BikeEngineSound final : public BikeFx
{
    GAME_COMPONENT(BikeEngineSound, BikeFxParams)

    float EngineRpmRatio() const;
    /// The one before fades out.
    void PlayGroundAudio(Ref<AudioClip> clip);
    void StopGroundAudio() { _ground.FadeOut(); }

protected:
    void Init() override;
    void OnEnabled() override;

private:
    void OnPhysicsStep() override;
    void OnFrame() override;
    /// Starts the engine's loops that are not playing.
    void PlayAudio();
    void PlaySilently(AudioSlot& loop, AudioTypes type, Ref<AudioClip> clip, AudioSettings settings);
    void OnShiftedUp();
    void Apply(float ratio);
    /// A factor for the pitch. No engine turns quite evenly, and a loop whose pitch never moves is heard as one.
    float Unrest() const;

    Ref<EngineVoice> _voice;
    AudioTypes _audioChannel = AudioTypes::EngineSound;
    AudioSettings _idleSettings;
    AudioSettings _runSettings;
    /// The share of the running loop's volume that is left without load.
    float _coastingVolume = 1;
    /// Seconds in which the load comes and goes; a shift up takes it off at once.
    float _loadSeconds = 0.25f;
    /// Seconds in which the revs fall at a gear change, as the engine's mass does not stop at once.
    float _dropSeconds = 0.07f;
    /// The share by which the revs wander.
    float _unrest = 0.01f;
    /// See `RpmRatioFilter`.
    Curve _gearDropSmooth;

    /// Tells which ground is to be heard; may be none.
    Ref<BikeGroundVFXChecker> _groundVFXChecker;
    AudioTypes _groundAudioChannel = AudioTypes::CharacterSounds;
    AudioSettings _groundSettings;
    /// Over the rpm ratio.
    Curve _groundVolume;
    Curve _groundPitch;

    RpmRatioFilter _filter;
    /// The rpm ratios after the last two physics steps, as each frame sounds what lies between.
    float _ratioBefore = 0;
    float _ratio = 0;
    PitchEnvelope _envelope;
    /// 0..1
    float _load = 0;
    AudioSlot _idle;
    AudioSlot _run;
    AudioSlot _ground;
};
}
