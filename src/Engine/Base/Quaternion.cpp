#include "Engine/Base/Quaternion.h"

namespace Engine
{
namespace
{
constexpr float SameRotationCosine = 1 - 1e-6f;

Quaternion Mix(Quaternion a, float weightA, Quaternion b, float weightB)
{
    const Quaternion sum{a.X * weightA + b.X * weightB, a.Y * weightA + b.Y * weightB, a.Z * weightA + b.Z * weightB,
                         a.W * weightA + b.W * weightB};
    return sum.Normalized();
}

/// Rounding noise just below zero reads as 0, not as almost 360.
float WrappedDegrees(double radians)
{
    constexpr float Noise = 1e-4f;
    const auto degrees = static_cast<float>(radians * (180 / M_PI));
    return degrees < -Noise ? degrees + 360 : std::max(0.0f, degrees);
}

/// The rotation that takes the three axes to these orthonormal ones. Dividing by the largest component keeps precision.
Quaternion FromAxes(Vector3 x, Vector3 y, Vector3 z)
{
    if (x.X + y.Y + z.Z > 0)
        return Quaternion{y.Z - z.Y, z.X - x.Z, x.Y - y.X, 1 + x.X + y.Y + z.Z}.Normalized();
    if (x.X >= y.Y && x.X >= z.Z)
        return Quaternion{1 + x.X - y.Y - z.Z, x.Y + y.X, x.Z + z.X, y.Z - z.Y}.Normalized();
    if (y.Y > z.Z)
        return Quaternion{x.Y + y.X, 1 + y.Y - x.X - z.Z, y.Z + z.Y, z.X - x.Z}.Normalized();
    return Quaternion{x.Z + z.X, y.Z + z.Y, 1 + z.Z - x.X - y.Y, x.Y - y.X}.Normalized();
}
}

Quaternion Quaternion::FromEuler(Vector3 degrees)
{
    const Vector3 half = degrees * Math::Radians(0.5f);
    const Quaternion pitch{std::sin(half.X), 0, 0, std::cos(half.X)};
    const Quaternion yaw{0, std::sin(half.Y), 0, std::cos(half.Y)};
    const Quaternion roll{0, 0, std::sin(half.Z), std::cos(half.Z)};
    return yaw * pitch * roll;
}

Quaternion Quaternion::FromAngleAxis(float degrees, Vector3 axis)
{
    const float length = axis.Length();
    if (length == 0)
        return Identity;
    const float half = Math::Radians(degrees) / 2;
    axis *= std::sin(half) / length;
    return {axis.X, axis.Y, axis.Z, std::cos(half)};
}

Quaternion Quaternion::FromTo(Vector3 from, Vector3 to)
{
    from = from.Normalized();
    to = to.Normalized();
    const Vector3 axis = Cross(from, to);
    const float cosine = Dot(from, to);
    if (axis.Length() <= Math::ShortestDirection && cosine < 0)
        return FromAngleAxis(180, Perpendicular(from));
    return FromAngleAxis(Math::Degrees(std::atan2(axis.Length(), cosine)), axis);
}

Quaternion Quaternion::LookRotation(Vector3 forward, Vector3 up)
{
    forward = forward.Normalized();
    const Vector3 right = Cross(up.Normalized(), forward).Normalized();
    if (right == Vector3::Zero)
        return FromTo(Vector3::Forward, forward);
    return FromAxes(right, Cross(forward, right), forward);
}

Vector3 Quaternion::ToEuler() const
{
    const double x = X, y = Y, z = Z, w = W;
    const double yawSine = 2 * (x * z + w * y);
    const double yawCosine = w * w - x * x - y * y + z * z;
    const double pitchCosine = std::hypot(yawSine, yawCosine);
    const float pitch = WrappedDegrees(std::atan2(2 * (w * x - y * z), pitchCosine));

    // Straight up or down, heading and roll are the same turn; it is reported as heading.
    constexpr double Vertical = 1e-5;
    if (pitchCosine < Vertical)
        return {pitch, WrappedDegrees(std::atan2(2 * (w * y - x * z), w * w + x * x - y * y - z * z)), 0};
    return {pitch, WrappedDegrees(std::atan2(yawSine, yawCosine)),
            WrappedDegrees(std::atan2(2 * (x * y + w * z), w * w - x * x + y * y - z * z))};
}

AngleAxis Quaternion::ToAngleAxis() const
{
    const Vector3 axis{X, Y, Z};
    const float sine = axis.Length();
    if (sine == 0)
        return {};
    return {Math::Degrees(2 * std::atan2(sine, W)), axis / sine};
}

Quaternion Quaternion::Normalized() const
{
    const float length = std::sqrt(Dot(*this, *this));
    return length > 0 ? Quaternion{X / length, Y / length, Z / length, W / length} : Identity;
}

bool Approximately(Quaternion a, Quaternion b)
{
    return std::abs(Dot(a, b)) > SameRotationCosine;
}

float Angle(Quaternion from, Quaternion to)
{
    const float degrees = (from.Inverse() * to).ToAngleAxis().Degrees;
    return std::min(degrees, 360 - degrees);
}

Quaternion Lerp(Quaternion from, Quaternion to, float t)
{
    t = Math::Clamp01(t);
    return Mix(from, 1 - t, to, t * Math::Sign(Dot(from, to)));
}

Quaternion Slerp(Quaternion from, Quaternion to, float t)
{
    return SlerpUnclamped(from, to, Math::Clamp01(t));
}

Quaternion SlerpUnclamped(Quaternion from, Quaternion to, float t)
{
    const float cosine = Dot(from, to);
    const float side = Math::Sign(cosine);
    if (std::abs(cosine) > SameRotationCosine)
        return Mix(from, 1 - t, to, t * side);
    const float angle = std::acos(std::abs(cosine));
    return Mix(from, std::sin((1 - t) * angle), to, std::sin(t * angle) * side);
}

Quaternion RotateTowards(Quaternion current, Quaternion target, float maxDegrees)
{
    const float angle = Angle(current, target);
    return angle == 0 || angle <= maxDegrees ? target : SlerpUnclamped(current, target, maxDegrees / angle);
}
}
