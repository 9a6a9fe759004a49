#pragma once

#include "Engine/Scene/Layers.h"
#include "Engine/Scene/Transform.h"
#include "Runtime/Game.h"

namespace Engine
{
class CharacterController;
class RigidBody;
}

namespace Game
{
/// Walks a rider who is off the bike, facing where the camera looks. Its object has a `RigidBody` and a
/// `CharacterController`; while the motor is off they touch nothing.
class CharacterMotor final : public Component
{
    OBJECT_TYPE(CharacterMotor)

    /// x to the right and z forwards; only the direction counts.
    void SetInput(Vector3 inputAxes) { _inputAxis = inputAxes; }
    bool IsIdle() const { return Approximately(_inputAxis, Vector3::Zero); }
    bool IsGrounded() const;
    Vector3 Velocity() const;
    /// In the rider's own axes, as shares of the walking speed.
    Vector3 SmoothedLocalVelocityNormalized() const;

protected:
    void OnCreated() override;
    void OnEnabled() override { SetSolid(true); }
    void OnDisabled() override { SetSolid(false); }

private:
    void OnPhysicsStep() override;
    void SetSolid(bool isSolid);
    void Turn();
    void Move();

    /// None for the camera that makes the picture.
    Ref<Transform> _cameraTransform;
    /// In m/s: walking, and the most that one step changes.
    float _speed = 5;
    float _velocityChangeDelta = 2;
    /// Seconds in which a turn is smoothed.
    float _turnSmoothDelta = 0.2f;
    /// The rider stands on what a ball of this radius touches around `_groundChecker`, or else around the origin.
    float _groundCheckDistance = 0.2f;
    Ref<Transform> _groundChecker;
    LayerMask _groundMask = LayerMask::All();

    Ref<RigidBody> _rigidbody;
    Ref<CharacterController> _characterController;
    Vector3 _inputAxis;
    Vector3 _smoothedVelocity;
    float _turnSmoothVelocity = 0;
};
}
