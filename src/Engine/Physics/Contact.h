#pragma once

#include "Engine/Base/Ref.h"
#include "Engine/Base/Vector3.h"

#include <array>
#include <span>

namespace Engine
{
class Collider;
class RigidBody;

struct ContactPoint
{
    Vector3 Point;
    /// Out of the other surface.
    Vector3 Normal;
};

/// How two colliders touch, as one of them sees it. It owns no memory, so it can be copied and kept.
struct Contact
{
    static constexpr int MaxPoints = 4;

    /// The one that took the largest impulse comes first. Empty only when the contact has ended.
    std::span<const ContactPoint> Points() const { return std::span(PointStorage).first(PointCount); }

    Ref<Collider> OwnCollider;
    Ref<Collider> OtherCollider;
    /// None if the other collider is static.
    Ref<RigidBody> OtherBody;
    /// The other's velocity minus the own one, before the contact changed them.
    Vector3 RelativeVelocity;
    /// What the own body was given along the normals in this step, in newton seconds.
    Vector3 Impulse;

    std::array<ContactPoint, MaxPoints> PointStorage;
    int PointCount = 0;
};
}
