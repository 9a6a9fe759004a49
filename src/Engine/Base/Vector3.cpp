#include "Engine/Base/Vector3.h"

#include "Engine/Base/Quaternion.h"

namespace Engine
{
Vector3 ClampLength(Vector3 vector, float maxLength)
{
    const float length = vector.Length();
    return length > maxLength && length > 0 ? vector / length * maxLength : vector;
}

Vector3 MoveTowards(Vector3 current, Vector3 target, float maxDistance)
{
    const Vector3 way = target - current;
    const float distance = way.Length();
    if (distance == 0 || distance <= maxDistance)
        return target;
    return current + way / distance * maxDistance;
}

Vector3 SmoothDamp(Vector3 current, Vector3 target, Vector3& velocity, float smoothTime, float deltaTime,
                   float maxSpeed)
{
    if (maxSpeed < Math::Infinity)
        target = MoveTowards(current, target, maxSpeed * smoothTime);
    for (int axis = 0; axis < 3; ++axis)
        current[axis] = Math::SmoothDamp(current[axis], target[axis], velocity[axis], smoothTime, deltaTime);
    return current;
}

float Angle(Vector3 from, Vector3 to)
{
    constexpr float SmallestProduct = 1e-15f;
    const float lengths = std::sqrt(from.LengthSquared() * to.LengthSquared());
    if (lengths < SmallestProduct)
        return 0;
    return Math::Degrees(std::acos(Math::Clamp(Dot(from, to) / lengths, -1, 1)));
}

float SignedAngle(Vector3 from, Vector3 to, Vector3 axis)
{
    return Angle(from, to) * Math::Sign(Dot(axis, Cross(from, to)));
}

Vector3 Perpendicular(Vector3 vector)
{
    const Vector3 direction = vector.Normalized();
    if (direction == Vector3::Zero)
        return Vector3::Up;
    const Vector3 helper = std::abs(direction.Y) < 0.9f ? Vector3::Up : Vector3::Forward;
    return ProjectOnPlane(helper, direction).Normalized();
}

Vector3 Project(Vector3 vector, Vector3 direction)
{
    const float lengthSquared = direction.LengthSquared();
    return lengthSquared < Math::Epsilon ? Vector3::Zero : direction * Dot(vector, direction) / lengthSquared;
}

Vector3 ProjectOnPlane(Vector3 vector, Vector3 normal)
{
    return vector - Project(vector, normal);
}
Vector3 Reflect(Vector3 direction, Vector3 normal)
{
    return direction - normal * (2 * Dot(direction, normal));
}

Vector3 Slerp(Vector3 from, Vector3 to, float t)
{
    if (from.Normalized() == Vector3::Zero || to.Normalized() == Vector3::Zero)
        return Lerp(from, to, t);
    const Quaternion turn = Slerp(Quaternion::Identity, Quaternion::FromTo(from, to), t);
    return turn * from.Normalized() * Math::Lerp(from.Length(), to.Length(), t);
}

Vector3 RotateTowards(Vector3 current, Vector3 target, float maxDegrees, float maxLengthDelta)
{
    const Quaternion turn = RotateTowards(Quaternion::Identity, Quaternion::FromTo(current, target), maxDegrees);
    const Vector3 direction = current.Normalized() == Vector3::Zero ? target : turn * current;
    return direction.Normalized() * Math::MoveTowards(current.Length(), target.Length(), maxLengthDelta);
}
}
