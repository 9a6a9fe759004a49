#pragma once

#include "Engine/Base/Vector3.h"

namespace Engine
{
struct AngleAxis
{
    float Degrees = 0;
    Vector3 Axis = Vector3::Right;
};

/// A rotation; none by default. `a * b` applies `b` first.
struct Quaternion
{
    float X = 0;
    float Y = 0;
    float Z = 0;
    float W = 1;

    static const Quaternion Identity;

    /// Degrees, applied about z, then x, then y. Positive y turns forward to the right, positive x lowers the nose.
    static Quaternion FromEuler(Vector3 degrees);
    static Quaternion FromEuler(float x, float y, float z) { return FromEuler({x, y, z}); }
    /// `axis` may have any length; without one there is no rotation.
    static Quaternion FromAngleAxis(float degrees, Vector3 axis);
    /// The shortest turn from one direction to another.
    static Quaternion FromTo(Vector3 from, Vector3 to);
    /// Points z along `forward` and y as near to `up` as it can; no rotation if `forward` is zero.
    static Quaternion LookRotation(Vector3 forward, Vector3 up = Vector3::Up);

    /// Each angle from 0 to below 360.
    Vector3 ToEuler() const;
    /// The angle is 0..360.
    AngleAxis ToAngleAxis() const;
    constexpr Quaternion Inverse() const { return {-X, -Y, -Z, W}; }
    /// No rotation if all four numbers are zero.
    Quaternion Normalized() const;

    constexpr Quaternion operator*(Quaternion other) const
    {
        return {W * other.X + X * other.W + Y * other.Z - Z * other.Y,
                W * other.Y + Y * other.W + Z * other.X - X * other.Z,
                W * other.Z + Z * other.W + X * other.Y - Y * other.X,
                W * other.W - X * other.X - Y * other.Y - Z * other.Z};
    }
    constexpr Quaternion& operator*=(Quaternion other) { return *this = *this * other; }
    constexpr Vector3 operator*(Vector3 vector) const
    {
        const Vector3 axis{X, Y, Z};
        const Vector3 sideways = Cross(axis, vector) * 2;
        return vector + sideways * W + Cross(axis, sideways);
    }

    /// Exact; rotations are compared with `Approximately`.
    bool operator==(const Quaternion&) const = default;
};

inline constexpr Quaternion Quaternion::Identity{};

constexpr float Dot(Quaternion a, Quaternion b)
{
    return a.X * b.X + a.Y * b.Y + a.Z * b.Z + a.W * b.W;
}
/// Whether they are the same rotation, to about a sixth of a degree.
bool Approximately(Quaternion a, Quaternion b);
/// The shortest turn between them, 0..180 degrees.
float Angle(Quaternion from, Quaternion to);

// All of these take the short way round; `t` is clamped to 0..1 unless the name says otherwise.

/// Cheaper than `Slerp`, but not quite even in speed.
Quaternion Lerp(Quaternion from, Quaternion to, float t);
Quaternion Slerp(Quaternion from, Quaternion to, float t);
Quaternion SlerpUnclamped(Quaternion from, Quaternion to, float t);
Quaternion RotateTowards(Quaternion current, Quaternion target, float maxDegrees);
}
