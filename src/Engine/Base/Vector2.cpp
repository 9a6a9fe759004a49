#include "Engine/Base/Vector2.h"

#include "Engine/Base/Vector3.h"

namespace Engine
{
Vector2 ClampLength(Vector2 vector, float maxLength)
{
    return ClampLength(Vector3::FromXY(vector), maxLength).XY();
}

Vector2 MoveTowards(Vector2 current, Vector2 target, float maxDistance)
{
    return MoveTowards(Vector3::FromXY(current), Vector3::FromXY(target), maxDistance).XY();
}

Vector2 SmoothDamp(Vector2 current, Vector2 target, Vector2& velocity, float smoothTime, float deltaTime,
                   float maxSpeed)
{
    Vector3 spatialVelocity = Vector3::FromXY(velocity);
    const Vector3 next =
        SmoothDamp(Vector3::FromXY(current), Vector3::FromXY(target), spatialVelocity, smoothTime, deltaTime, maxSpeed);
    velocity = spatialVelocity.XY();
    return next.XY();
}

float Angle(Vector2 from, Vector2 to)
{
    return Angle(Vector3::FromXY(from), Vector3::FromXY(to));
}
float SignedAngle(Vector2 from, Vector2 to)
{
    return Angle(from, to) * Math::Sign(Dot(Perpendicular(from), to));
}
}
