#pragma once

#include "Engine/Physics/Collider.h"

namespace Engine
{
/// An upright capsule that walks: it slides along what is in its way, climbs steps and slopes, and pushes nothing of
/// its own accord. It has no gravity; the caller adds that to the motion. A body on the same object must be kinematic.
class CharacterController final : public CapsuleCollider
{
    OBJECT_TYPE(CharacterController)

    using CapsuleCollider::CapsuleCollider;

    /// Moves the transform by as much of `motion` as there is room for.
    void Move(Vector3 motion);

    /// How far the last move got, over `Time::Delta()`; the lift of a step does not count.
    Vector3 Velocity() const { return _velocity; }
    /// Whether the last move ended on something to stand on.
    bool IsGrounded() const { return _isGrounded; }

private:
    void OnDisabled() override;

    /// The highest step it climbs, in metres.
    float _stepHeight = 0.3f;
    /// The steepest slope it stands on, in degrees.
    float _slopeLimit = 45;
    Vector3 _velocity;
    bool _isGrounded = false;
};
}
