#pragma once

#include "Engine/Base/Math.h"

#include <algorithm>

namespace Engine
{
struct Vector2
{
    float X = 0;
    float Y = 0;

    static const Vector2 Zero, One, Up, Down, Right, Left;

    constexpr float LengthSquared() const { return X * X + Y * Y; }
    float Length() const { return std::sqrt(LengthSquared()); }
    /// Zero for a vector too short to have a direction.
    Vector2 Normalized() const
    {
        const float length = Length();
        return length > Math::ShortestDirection ? *this / length : Vector2();
    }

    constexpr float& operator[](int axis) { return axis == 0 ? X : Y; }
    constexpr float operator[](int axis) const { return axis == 0 ? X : Y; }

    constexpr Vector2 operator-() const { return {-X, -Y}; }
    constexpr Vector2 operator+(Vector2 other) const { return {X + other.X, Y + other.Y}; }
    constexpr Vector2 operator-(Vector2 other) const { return {X - other.X, Y - other.Y}; }
    constexpr Vector2 operator*(float factor) const { return {X * factor, Y * factor}; }
    constexpr Vector2 operator/(float divisor) const { return {X / divisor, Y / divisor}; }
    constexpr Vector2& operator+=(Vector2 other) { return *this = *this + other; }
    constexpr Vector2& operator-=(Vector2 other) { return *this = *this - other; }
    constexpr Vector2& operator*=(float factor) { return *this = *this * factor; }
    constexpr Vector2& operator/=(float divisor) { return *this = *this / divisor; }

    /// Exact; positions are compared with `Approximately`.
    bool operator==(const Vector2&) const = default;
};

inline constexpr Vector2 Vector2::Zero{0, 0};
inline constexpr Vector2 Vector2::One{1, 1};
inline constexpr Vector2 Vector2::Up{0, 1};
inline constexpr Vector2 Vector2::Down{0, -1};
inline constexpr Vector2 Vector2::Right{1, 0};
inline constexpr Vector2 Vector2::Left{-1, 0};

constexpr Vector2 operator*(float factor, Vector2 vector)
{
    return vector * factor;
}
constexpr float Dot(Vector2 a, Vector2 b)
{
    return a.X * b.X + a.Y * b.Y;
}
/// The product per component.
constexpr Vector2 Scale(Vector2 a, Vector2 b)
{
    return {a.X * b.X, a.Y * b.Y};
}
constexpr Vector2 LerpUnclamped(Vector2 from, Vector2 to, float t)
{
    return from + (to - from) * t;
}
/// `t` is clamped to 0..1.
constexpr Vector2 Lerp(Vector2 from, Vector2 to, float t)
{
    return LerpUnclamped(from, to, Math::Clamp01(t));
}
constexpr Vector2 Min(Vector2 a, Vector2 b)
{
    return {std::min(a.X, b.X), std::min(a.Y, b.Y)};
}
constexpr Vector2 Max(Vector2 a, Vector2 b)
{
    return {std::max(a.X, b.X), std::max(a.Y, b.Y)};
}
constexpr Vector2 Abs(Vector2 vector)
{
    return Max(vector, -vector);
}
inline float Distance(Vector2 a, Vector2 b)
{
    return (a - b).Length();
}
/// Whether two positions are the same place.
constexpr bool Approximately(Vector2 a, Vector2 b)
{
    return (a - b).LengthSquared() < Math::SamePlaceSquared;
}

Vector2 ClampLength(Vector2 vector, float maxLength);
/// Never overshoots.
Vector2 MoveTowards(Vector2 current, Vector2 target, float maxDistance);
/// See `Math::SmoothDamp`.
Vector2 SmoothDamp(Vector2 current, Vector2 target, Vector2& velocity, float smoothTime, float deltaTime,
                   float maxSpeed = Math::Infinity);
/// 0..180 degrees; 0 if either has no length.
float Angle(Vector2 from, Vector2 to);
/// Positive from x towards y.
float SignedAngle(Vector2 from, Vector2 to);
/// A quarter turn from x towards y.
constexpr Vector2 Perpendicular(Vector2 vector)
{
    return {-vector.Y, vector.X};
}
}
