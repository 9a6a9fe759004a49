#pragma once

#include "Engine/Base/Vector2.h"

namespace Engine
{
/// Space is left-handed: x right, y up, z forward.
struct Vector3
{
    float X = 0;
    float Y = 0;
    float Z = 0;

    static const Vector3 Zero, One, Up, Down, Right, Left, Forward, Back;

    constexpr float LengthSquared() const { return X * X + Y * Y + Z * Z; }
    float Length() const { return std::sqrt(LengthSquared()); }
    /// Zero for a vector too short to have a direction.
    Vector3 Normalized() const
    {
        const float length = Length();
        return length > Math::ShortestDirection ? *this / length : Vector3();
    }

    static constexpr Vector3 FromXY(Vector2 xy, float z = 0) { return {xy.X, xy.Y, z}; }
    static constexpr Vector3 FromXZ(Vector2 xz, float y = 0) { return {xz.X, y, xz.Y}; }
    constexpr Vector2 XY() const { return {X, Y}; }
    constexpr Vector2 XZ() const { return {X, Z}; }
    constexpr Vector3 WithX(float x) const { return {x, Y, Z}; }
    constexpr Vector3 WithY(float y) const { return {X, y, Z}; }
    constexpr Vector3 WithZ(float z) const { return {X, Y, z}; }
    bool IsFinite() const { return std::isfinite(X) && std::isfinite(Y) && std::isfinite(Z); }

    constexpr float& operator[](int axis) { return axis == 0 ? X : axis == 1 ? Y : Z; }
    constexpr float operator[](int axis) const { return axis == 0 ? X : axis == 1 ? Y : Z; }

    constexpr Vector3 operator-() const { return {-X, -Y, -Z}; }
    constexpr Vector3 operator+(Vector3 other) const { return {X + other.X, Y + other.Y, Z + other.Z}; }
    constexpr Vector3 operator-(Vector3 other) const { return {X - other.X, Y - other.Y, Z - other.Z}; }
    constexpr Vector3 operator*(float factor) const { return {X * factor, Y * factor, Z * factor}; }
    constexpr Vector3 operator/(float divisor) const { return {X / divisor, Y / divisor, Z / divisor}; }
    constexpr Vector3& operator+=(Vector3 other) { return *this = *this + other; }
    constexpr Vector3& operator-=(Vector3 other) { return *this = *this - other; }
    constexpr Vector3& operator*=(float factor) { return *this = *this * factor; }
    constexpr Vector3& operator/=(float divisor) { return *this = *this / divisor; }

    /// Exact; positions are compared with `Approximately`.
    bool operator==(const Vector3&) const = default;
};

inline constexpr Vector3 Vector3::Zero{0, 0, 0};
inline constexpr Vector3 Vector3::One{1, 1, 1};
inline constexpr Vector3 Vector3::Up{0, 1, 0};
inline constexpr Vector3 Vector3::Down{0, -1, 0};
inline constexpr Vector3 Vector3::Right{1, 0, 0};
inline constexpr Vector3 Vector3::Left{-1, 0, 0};
inline constexpr Vector3 Vector3::Forward{0, 0, 1};
inline constexpr Vector3 Vector3::Back{0, 0, -1};

constexpr Vector3 operator*(float factor, Vector3 vector)
{
    return vector * factor;
}
constexpr float Dot(Vector3 a, Vector3 b)
{
    return a.X * b.X + a.Y * b.Y + a.Z * b.Z;
}
/// The product per component.
constexpr Vector3 Scale(Vector3 a, Vector3 b)
{
    return {a.X * b.X, a.Y * b.Y, a.Z * b.Z};
}
constexpr Vector3 LerpUnclamped(Vector3 from, Vector3 to, float t)
{
    return from + (to - from) * t;
}
/// `t` is clamped to 0..1.
constexpr Vector3 Lerp(Vector3 from, Vector3 to, float t)
{
    return LerpUnclamped(from, to, Math::Clamp01(t));
}
constexpr Vector3 Min(Vector3 a, Vector3 b)
{
    return {std::min(a.X, b.X), std::min(a.Y, b.Y), std::min(a.Z, b.Z)};
}
constexpr Vector3 Max(Vector3 a, Vector3 b)
{
    return {std::max(a.X, b.X), std::max(a.Y, b.Y), std::max(a.Z, b.Z)};
}
constexpr Vector3 Abs(Vector3 vector)
{
    return Max(vector, -vector);
}
inline float Distance(Vector3 a, Vector3 b)
{
    return (a - b).Length();
}
/// Whether two positions are the same place.
constexpr bool Approximately(Vector3 a, Vector3 b)
{
    return (a - b).LengthSquared() < Math::SamePlaceSquared;
}

Vector3 ClampLength(Vector3 vector, float maxLength);
/// Never overshoots.
Vector3 MoveTowards(Vector3 current, Vector3 target, float maxDistance);
/// See `Math::SmoothDamp`.
Vector3 SmoothDamp(Vector3 current, Vector3 target, Vector3& velocity, float smoothTime, float deltaTime,
                   float maxSpeed = Math::Infinity);
/// 0..180 degrees; 0 if either has no length.
float Angle(Vector3 from, Vector3 to);
/// Positive where a positive rotation about `axis` leads from `from` to `to`.
float SignedAngle(Vector3 from, Vector3 to, Vector3 axis);

constexpr Vector3 Cross(Vector3 a, Vector3 b)
{
    return {a.Y * b.Z - a.Z * b.Y, a.Z * b.X - a.X * b.Z, a.X * b.Y - a.Y * b.X};
}
/// Some unit vector at a right angle to `vector`.
Vector3 Perpendicular(Vector3 vector);
/// The part of `vector` along `direction`, which may have any length; zero if it has none.
Vector3 Project(Vector3 vector, Vector3 direction);
Vector3 ProjectOnPlane(Vector3 vector, Vector3 normal);
/// `normal` has unit length.
Vector3 Reflect(Vector3 direction, Vector3 normal);
/// Turns the direction and changes the length evenly; `t` is clamped to 0..1.
Vector3 Slerp(Vector3 from, Vector3 to, float t);
/// Turns by at most `maxDegrees` and changes the length by at most `maxLengthDelta`.
Vector3 RotateTowards(Vector3 current, Vector3 target, float maxDegrees, float maxLengthDelta = 0);
}
