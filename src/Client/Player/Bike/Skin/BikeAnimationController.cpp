/*
 * Feeds a skin's animator from the bike's physics: continuous values such as speed and lean are
 * written in each late frame, while gear shifts, take-offs and landings arrive as events and
 * become triggers or flags. `Init` sets up one use of the skin, and its disposal undoes the
 * changes to the controller. The markers that end a stunt are looked up in the animator, so the
 * subscriptions to them are renewed when the controller is replaced or the component is enabled.
 */
#include "Client/Player/Bike/Skin/BikeAnimationController.h"

#include "Client/Player/Bike/Physics/BikePhysics.h"
#include "Client/Player/Bike/Skin/AnimatorParameters.h"
#include "Client/Player/Bike/Transmission/BikeTransmission.h"
#include "Engine/Animation/AnimationClip.h"
#include "Engine/Physics/RigidBody.h"
#include "Engine/Reactive/ClockStreams.h"
#include "Engine/Rendering/Camera.h"

namespace Game
{
DESCRIBE_TYPE(StuntEndStateMachineTrigger, StateSignals);
DESCRIBE_TYPE(StuntDemoTrigger, StateSignals);
DESCRIBE_TYPE(SuntStartStateMachineTrigger, StateSignals, FIELD(_stuntID), FIELD(_clip), FIELD(_stateSpeed));
DESCRIBE_TYPE(BikeAnimationController, Component, FIELD(_animator), FIELD(_rareIdleDelay));

namespace
{
/// In km/h; a slower bike stands.
constexpr float SlowestSpeed = 2.5f;
/// A skin that spares effort is posed in every frame up to this many metres, and then waits longer with every metre.
constexpr float SmoothDistance = 10;
constexpr float SecondsPerMetre = 0.007f;
constexpr float LongestInterval = 0.3f;

// At 30 m this gives 20 * 0.007 = 0.14 s, and from about 53 m on the longest interval holds.
// Without a main camera the distance counts as 0, so the skin is posed in every frame.
float PoseIntervalAt(Vector3 position)
{
    const Camera* const camera = Camera::Main();
    const float distance = camera ? Distance(camera->GetTransform().Position(), position) : 0;
    return Math::Clamp((distance - SmoothDistance) * SecondsPerMetre, 0, LongestInterval);
}

float AnimatedSpeed(const BikePhysics& bike)
{
    const float speed = bike.SpeedKilometersPerHour();
    if (speed < SlowestSpeed)
        return 0;
    // The sign comes from the velocity along the heading. The threshold above keeps it from
    // flickering on a bike that barely moves.
    return Dot(bike.Velocity(), bike.Rigidbody().GetTransform().Forward()) >= 0 ? speed : -speed;
}
}

float SuntStartStateMachineTrigger::StateDuration() const
{
    return _clip ? _clip->Length() * _stateSpeed : 1;
}

void BikeAnimationController::Init()
{
    if (!_animator)
        return;
    // The next owner of the skin gets neither this one's controller nor its clips.
    AtDispose([this, own = _animator->Controller()] {
        _takesOverrides = _sparesEffort = false;
        if (_animator)
            _animator->SetController(own);
    });
    // An earlier use that spared effort may have left a longer interval, and `OnLateFrame` changes
    // it only while effort is spared.
    _animator->SetInterval(0);
    // This rebinds the animator, so the trigger for getting on has to come after it.
    SetAnimatorActive(true);
    PlayGetOnBikeAnimation();
    Streams::Interval(_rareIdleDelay).Subscribe([this] { TriggerRareIdle(); }).AddTo(Disposables());

    // A skin without physics keeps the timer for the rare idle, but has no gears or wheels to
    // follow.
    const Ref<BikePhysics> bike = InputParams().BikePhysics;
    if (!bike)
        return;
    const BikeTransmission& gears = bike->Transmission();
    gears.GearShiftedDown().Merge(gears.GearShiftedUp()).Subscribe([this] { SetGearSwitch(); }).AddTo(Disposables());
    // Only changes are passed on, not the state at the start.
    bike->IsAnyWheelGrounded()
        .SkipCurrent()
        .Subscribe([this](bool isGrounded) { SetInAir(!isGrounded); })
        .AddTo(Disposables());
}

void BikeAnimationController::OnEnabled()
{
    WatchStuntEnds();
    PlayGetOnBikeAnimation();
}

void BikeAnimationController::OnDestroyed()
{
    Dispose();
    InitializableComponentBase::OnDestroyed();
}

void BikeAnimationController::OnLateFrame()
{
    if (!IsActive())
        return;
    WriteParameters();
    // The interval is measured anew only once the animator has stopped waiting, so a wait under
    // way is left alone.
    if (_sparesEffort && !_animator->IsWaiting())
        _animator->SetInterval(PoseIntervalAt(GetTransform().Position()));
}

void BikeAnimationController::WatchStuntEnds()
{
    // Clearing first keeps a repeated call from subscribing twice, which would report each stunt's
    // end twice.
    _stuntTriggers.Clear();
    if (!_animator || !IsRunning())
        return;
    for (const auto& marker : _animator->FindSignals<StuntEndStateMachineTrigger>())
        marker->Entered().Subscribe([this](StateMoment state) { _stuntFinished.Execute(state); }).AddTo(_stuntTriggers);
}

// Callers must have checked that there is an animator. Without physics the parameters stay as they
// are.
void BikeAnimationController::WriteParameters()
{
    const BikePhysics* const bike = InputParams().BikePhysics.Get();
    if (!bike)
        return;
    // The rider may lean more than the bike, hence the clamp below: 0.8 with a coefficient of 1.5
    // would be 1.2 and is written as 1. `LeanAngle` gets the bike's own degrees, unscaled.
    const float lean = bike->NormalizedLeanAngle() * bike->Settings().BikeCharacterLeanRelationCoefficient;
    Animator& animator = *_animator;
    animator.SetFloat(AnimatorParameters::Vertical, bike->Input().DriveAxes.Y);
    animator.SetFloat(AnimatorParameters::Horizontal, bike->NormalizedSteerAngle());
    animator.SetFloat(AnimatorParameters::Speed, AnimatedSpeed(*bike));
    animator.SetFloat(AnimatorParameters::Lean, Math::Clamp(lean, -1, 1));
    animator.SetFloat(AnimatorParameters::StoppieWheelie, bike->PitchAngle());
    animator.SetFloat(AnimatorParameters::LeanAngle, bike->LeanAngle());
    animator.SetFloat(AnimatorParameters::WheelLift, bike->WheeleeVisualAngle());
}

void BikeAnimationController::SetAnimatorActive(bool isActive)
{
    if (!_animator)
        return;
    // The order matters: rebinding starts afresh, the parameters are then written again, and the
    // advance by no time applies them. An animator that was just switched off would otherwise not
    // show the present pose.
    _animator->Rebind();
    _animator->SetEnabled(isActive);
    WriteParameters();
    _animator->Advance(0);
}

void BikeAnimationController::SetAnimatorOverrideController(Ref<AnimatorController> controller)
{
    if (!_animator || !controller)
        return;
    _animator->SetController(controller);
    // The new controller brings its own markers, so the old subscriptions no longer serve.
    WatchStuntEnds();
}

void BikeAnimationController::OverrideClips(const ClipOverrides& overrides)
{
    // Without a prior `CreateWrapper` the clips are dropped silently, not kept for later.
    if (_animator && _takesOverrides)
        for (const auto& [name, clip] : overrides)
            _animator->OverrideClip(name, clip);
}

void BikeAnimationController::SetStuntButton(int stuntButton)
{
    if (_animator)
        _animator->SetInt(AnimatorParameters::StuntID, stuntButton);
}

void BikeAnimationController::SetInAir(bool isInAir)
{
    if (_animator)
        _animator->SetBool(AnimatorParameters::InAir, isInAir);
}

void BikeAnimationController::InterruptStunt()
{
    Fire(AnimatorParameters::DropStunt);
}

void BikeAnimationController::PlayGetOnBikeAnimation()
{
    Fire(AnimatorParameters::GetOnBike);
}

void BikeAnimationController::TriggerRareIdle()
{
    Fire(AnimatorParameters::RareIdle);
}

void BikeAnimationController::SetGearSwitch()
{
    Fire(AnimatorParameters::GearSwitch);
}

void BikeAnimationController::Fire(AnimatorKey trigger)
{
    if (_animator)
        _animator->SetTrigger(trigger);
}
}
