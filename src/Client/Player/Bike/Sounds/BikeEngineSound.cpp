/*
 * Turns the engine's revs, load and gear changes into the volume and pitch of three loops: idle,
 * running and ground. A physics step reads the bike, passes the rpm ratio through the filter and
 * moves the load. A frame then blends the last two ratios and hands the result to `Apply`, which
 * tunes the loops. The transmission's shift events reach in from the side and drive the envelope
 * and the load.
 */
#include "Client/Player/Bike/Sounds/BikeEngineSound.h"

#include "Client/Player/Bike/Effects/BikeGroundVFXChecker.h"
#include "Client/Player/Bike/Physics/BikePhysics.h"
#include "Client/Player/Bike/Transmission/BikeTransmission.h"
#include "Engine/Audio/AudioClip.h"
#include "Engine/Base/Time.h"

namespace Game
{
DESCRIBE_TYPE(EngineVoice, Asset, FIELD(IdleClip), FIELD(IdleVolume), FIELD(IdlePitch), FIELD(RunClip),
              FIELD(RunVolume), FIELD(RunPitch), FIELD(RunPitchScaleState), FIELD(RunPitchADSR),
              FIELD(RunPitchADSRDefaultValue));
DESCRIBE_TYPE(BikeEngineSound, Component, FIELD(_voice), FIELD(_audioChannel), FIELD(_idleSettings),
              FIELD(_runSettings), FIELD(_coastingVolume), FIELD(_loadSeconds), FIELD(_dropSeconds), FIELD(_unrest),
              FIELD(_gearDropSmooth), FIELD(_groundVFXChecker), FIELD(_groundAudioChannel), FIELD(_groundSettings),
              FIELD(_groundVolume), FIELD(_groundPitch));

void BikeEngineSound::Init()
{
    _filter = {};
    _envelope = {};
    _load = 0;
    _ratioBefore = _ratio = 0;
    PlayAudio();
    // The loops start at volume 0, so this gives them their level at rest without waiting for the
    // first frame.
    Apply(0);

    const BikeTransmission& transmission = InputParams().BikePhysics->Transmission();
    transmission.GearShiftedUp().Subscribe([this] { OnShiftedUp(); }).AddTo(Disposables());
    transmission.GearShiftedDown().Subscribe([this] { _envelope.Release(); }).AddTo(Disposables());
    if (_groundVFXChecker)
        _groundVFXChecker->GroundSound()
            .Subscribe([this](Ref<AudioClip> clip) { clip ? PlayGroundAudio(clip) : StopGroundAudio(); })
            .AddTo(Disposables());
    AtDispose([this] {
        for (AudioSlot* loop : {&_idle, &_run, &_ground})
            loop->Clear();
    });
}

// The loops end when the bike is switched off.
void BikeEngineSound::OnEnabled()
{
    // Until `Init` has run, starting the loops is left to it.
    if (IsInitialized().Value())
        PlayAudio();
}

void BikeEngineSound::PlayAudio()
{
    // A loop that still plays is left alone, so a repeated call neither restarts nor doubles it.
    if (!_idle.Find())
        PlaySilently(_idle, _audioChannel, _voice->IdleClip, _idleSettings);
    if (!_run.Find())
        PlaySilently(_run, _audioChannel, _voice->RunClip, _runSettings);
}

void BikeEngineSound::PlayGroundAudio(Ref<AudioClip> clip)
{
    StopGroundAudio();
    PlaySilently(_ground, _groundAudioChannel, clip, _groundSettings);
}

// It takes its volume from its curve.
void BikeEngineSound::PlaySilently(AudioSlot& loop, AudioTypes type, Ref<AudioClip> clip, AudioSettings settings)
{
    // The settings come by value, so silencing them here leaves the component's own field as it
    // was.
    settings.Volume = 0;
    loop.Play(type, clip, settings, {.Parent = &GetTransform()});
}

float BikeEngineSound::EngineRpmRatio() const
{
    // As a share of the highest revs without nitro, which raises them at once and the revs only by and by: they would
    // seem to sink.
    const BikePhysics& bike = *InputParams().BikePhysics;
    // With idle at 1000 and a maximum of 9000, full revs give (9000 - 1000) / 9000 = 0.89, not 1.
    // Nitro that lifts them to 10800 gives 1.09.
    return (bike.Transmission().EngineRpm() - bike.Settings().IdleEngineRpm) / bike.Settings().MaxEngineRpm;
}

void BikeEngineSound::OnShiftedUp()
{
    // The running loop dips at once, and `OnPhysicsStep` brings the load back while the bike
    // accelerates.
    _load = 0;
    if (InputParams().BikePhysics->Transmission().IsReverse())
        _envelope.Release();
    else
        _envelope.Attack();
}

void BikeEngineSound::OnFrame()
{
    _envelope.Advance(_voice->RunPitchADSR, Time::Delta());
    // Between steps that gave 0.4 and 0.5, a frame a quarter of the way sounds 0.425. Without this
    // the pitch would move in audible steps.
    Apply(Math::Lerp(_ratioBefore, _ratio, Time::PhysicsStepFraction()));
}

void BikeEngineSound::OnPhysicsStep()
{
    const BikePhysics& bike = *InputParams().BikePhysics;
    const bool isLoaded = bike.AccelerationState() == AccelerationState::Accelerating;
    _load = Math::MoveTowards(_load, isLoaded ? 1 : 0, Time::Delta() / _loadSeconds);

    const BikeTransmission& transmission = bike.Transmission();
    // Divided by the same maximum as the ratio, so both are in one unit: 4500 rpm a second over
    // 0.02 s is 90 rpm, or 0.01 of 9000.
    const float maxRise = transmission.RpmIncreasePerSecond() * Time::Delta() / bike.Settings().MaxEngineRpm;
    const float ratio = _filter.Step(EngineRpmRatio(), maxRise, Time::Delta(), _gearDropSmooth);
    // A twentieth of a drop is left at the end of its time.
    const float kept = std::pow(0.05f, Time::Delta() / _dropSeconds);
    // A rise passes as it is, and a drop is eased. With 0.07 s and a step of 0.02 s, `kept` is
    // about 0.42, so a fall from 0.8 to 0.5 first lands near 0.63. `exchange` hands the old ratio
    // to `_ratioBefore`.
    _ratioBefore = std::exchange(_ratio, ratio < _ratio ? Math::Lerp(ratio, _ratio, kept) : ratio);
}

float BikeEngineSound::Unrest() const
{
    // Two slow swings that do not meet again soon, in radians a second.
    constexpr double Slow = 1.9;
    constexpr double Quick = 7.3;
    const double now = Time::Now();
    // Half the sum of two sines stays within -1..1, so an `_unrest` of 0.01 keeps the factor
    // between 0.99 and 1.01.
    return 1 + _unrest * (std::sin(now * Slow) + std::sin(now * Quick)) / 2;
}

void BikeEngineSound::Apply(float ratio)
{
    const EngineVoice& voice = *_voice;
    const float runPitch = voice.RunPitchScaleState == PitchScaleState::ADSR
                               ? _envelope.Pitch(voice.RunPitchADSR).value_or(voice.RunPitchADSRDefaultValue)
                               : voice.RunPitch.Evaluate(ratio);
    const float unrest = Unrest();
    _idle.Tune(voice.IdleVolume.Evaluate(ratio), voice.IdlePitch.Evaluate(ratio) * unrest);
    // Without load `_coastingVolume` is what remains: at 0.6 and half load the curve's volume is
    // multiplied by 0.8.
    _run.Tune(voice.RunVolume.Evaluate(ratio) * Math::Lerp(_coastingVolume, 1, _load), runPitch * unrest);
    _ground.Tune(_groundVolume.Evaluate(ratio), _groundPitch.Evaluate(ratio));
}
}
