/*
 * Moves a rider on foot once per physics step: input and camera heading go in, and a displacement
 * goes to the character controller. While there is input, the body first turns towards the camera,
 * and then the input is read in the body's own axes. The velocity that was asked for is kept for
 * the animation to read. Switching the component on or off also switches its collisions.
 */
#include "Client/Player/Character/CharacterMotor.h"

#include "Engine/Base/Time.h"
#include "Engine/Physics/CharacterController.h"
#include "Engine/Physics/Physics.h"
#include "Engine/Physics/RigidBody.h"
#include "Engine/Rendering/Camera.h"
#include "Engine/Scene/SceneObject.h"

namespace Game
{
DESCRIBE_TYPE(CharacterMotor, Component, FIELD(_cameraTransform), FIELD(_speed), FIELD(_velocityChangeDelta),
              FIELD(_turnSmoothDelta), FIELD(_groundCheckDistance), FIELD(_groundChecker), FIELD(_groundMask));

bool CharacterMotor::IsGrounded() const
{
    const Vector3 feet = (_groundChecker ? *_groundChecker : GetTransform()).Position();
    // The rider's own body is left out, or it would count as ground.
    return !Physics::OverlapSphere(feet, _groundCheckDistance, {.Layers = _groundMask, .Ignored = _rigidbody.Get()})
                .empty();
}

Vector3 CharacterMotor::Velocity() const
{
    return _rigidbody ? _rigidbody->Velocity() : Vector3::Zero;
}

Vector3 CharacterMotor::SmoothedLocalVelocityNormalized() const
{
    return GetTransform().DirectionToLocal(_smoothedVelocity) / _speed;
}

void CharacterMotor::OnCreated()
{
    _rigidbody = GetSceneObject().Find<RigidBody>();
    _characterController = GetSceneObject().Find<CharacterController>();
    // The controller moves the rider, so forces must not.
    _rigidbody->SetKinematic(true);
    SetSolid(false);
}

void CharacterMotor::SetSolid(bool isSolid)
{
    _rigidbody->SetDetectsCollisions(isSolid);
    _characterController->SetEnabled(isSolid);
    // Otherwise the animation would read the stride from before the switch.
    _smoothedVelocity = Vector3::Zero;
}

void CharacterMotor::OnPhysicsStep()
{
    // A rider who stands keeps his heading while the camera circles him. Turning comes first
    // because `Move` takes its direction from the new heading.
    if (!IsIdle())
        Turn();
    Move();
}

void CharacterMotor::Turn()
{
    const Camera* const main = Camera::Main();
    const Transform* const camera = _cameraTransform ? _cameraTransform.Get() : main ? &main->GetTransform() : nullptr;
    if (!camera)
        return;
    const float heading = Math::SmoothDampAngle(GetTransform().Rotation().ToEuler().Y, camera->Rotation().ToEuler().Y,
                                                _turnSmoothVelocity, _turnSmoothDelta, Time::Delta());
    GetTransform().SetRotation(Quaternion::FromEuler(0, heading, 0));
}

void CharacterMotor::Move()
{
    // Normalised so that a diagonal is no faster: input (1, 0, 1) gives about 0.71 along each
    // axis.
    const Vector3 direction = GetTransform().DirectionToWorld(_inputAxis.WithY(0)).WithY(0).Normalized();
    const Vector3 target = direction * _speed + Physics::Gravity();
    // Starting from what the controller really did, a rider stopped by a wall builds up speed
    // anew. The limit holds for one step whatever its length, and level and vertical change share
    // it.
    _smoothedVelocity = MoveTowards(_characterController->Velocity(), target, _velocityChangeDelta);
    _characterController->Move(_smoothedVelocity * Time::Delta());
}
}
