/*
 * Passes the motor's velocity and idleness to the rider's animator after each frame, and sets off
 * a fidget at a steady interval while enabled.
 */
#include "Client/Player/Character/CharacterOnFootAnimationController.h"

#include "Client/Player/Bike/Skin/AnimatorParameters.h"
#include "Client/Player/Character/CharacterMotor.h"
#include "Engine/Reactive/ClockStreams.h"

namespace Game
{
DESCRIBE_TYPE(CharacterOnFootAnimationController, Component, FIELD(_rareIdleDelay));

void CharacterOnFootAnimationController::TriggerRareIdle()
{
    // The timer runs whether or not an animator was given, so each trigger checks.
    if (const Ref<Animator> animator = InputParams().CharacterAnimator)
        animator->SetTrigger(AnimatorParameters::RareIdle);
}

void CharacterOnFootAnimationController::OnEnabled()
{
    _rareIdle = Streams::Interval(_rareIdleDelay).Subscribe([this] { TriggerRareIdle(); });
}

void CharacterOnFootAnimationController::OnLateFrame()
{
    const auto& [animator, motor] = InputParams();
    if (!animator || !motor)
        return;
    // Shares of walking speed: at a `_speed` of 5, 2.5 m/s to the right gives a Horizontal of 0.5.
    const Vector3 velocity = motor->SmoothedLocalVelocityNormalized();
    animator->SetFloat(AnimatorParameters::Horizontal, velocity.X);
    animator->SetFloat(AnimatorParameters::Vertical, velocity.Z);
    animator->SetBool(AnimatorParameters::IsIdle, motor->IsIdle());
}
}
