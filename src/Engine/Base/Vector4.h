/*
 * Arithmetic on four floats, mostly usable in constant expressions. Operands and results pass by
 * value, and the compound operators are built on the plain ones, so both forms agree. Length and
 * direction rest on the squared length, the clamped interpolation on the unclamped one.
 */
#pragma once

#include "Engine/Base/Vector3.h"

namespace Engine
{
struct Vector4
{
    float X = 0;
    float Y = 0;
    float Z = 0;
    float W = 0;

    // Declared without a value because the struct is still incomplete here; the inline constexpr
    // definitions below it make them usable in constant expressions.
    static const Vector4 Zero, One;

    constexpr float LengthSquared() const { return X * X + Y * Y + Z * Z + W * W; }
    float Length() const { return std::sqrt(LengthSquared()); }
    /// Zero for a vector too short to have a direction.
    Vector4 Normalized() const
    {
        // (0, 3, 0, 4) has length 5 and gives (0, 0.6, 0, 0.8). A NaN length fails the comparison
        // as well and gives zero.
        const float length = Length();
        return length > Math::ShortestDirection ? *this / length : Vector4();
    }
    constexpr Vector3 XYZ() const { return {X, Y, Z}; }

    // An axis other than 0, 1 or 2 gives W, so callers keep to 0..3.
    constexpr float& operator[](int axis) { return axis == 0 ? X : axis == 1 ? Y : axis == 2 ? Z : W; }
    constexpr float operator[](int axis) const { return axis == 0 ? X : axis == 1 ? Y : axis == 2 ? Z : W; }

    constexpr Vector4 operator-() const { return {-X, -Y, -Z, -W}; }
    constexpr Vector4 operator+(Vector4 other) const { return {X + other.X, Y + other.Y, Z + other.Z, W + other.W}; }
    constexpr Vector4 operator-(Vector4 other) const { return {X - other.X, Y - other.Y, Z - other.Z, W - other.W}; }
    constexpr Vector4 operator*(float factor) const { return {X * factor, Y * factor, Z * factor, W * factor}; }
    constexpr Vector4 operator/(float divisor) const { return {X / divisor, Y / divisor, Z / divisor, W / divisor}; }
    constexpr Vector4& operator+=(Vector4 other) { return *this = *this + other; }
    constexpr Vector4& operator-=(Vector4 other) { return *this = *this - other; }
    constexpr Vector4& operator*=(float factor) { return *this = *this * factor; }
    // The divisor is a copy, so `v /= v.X` divides all four components by the old X.
    constexpr Vector4& operator/=(float divisor) { return *this = *this / divisor; }

    /// Exact; positions are compared with `Approximately`.
    bool operator==(const Vector4&) const = default;
};

inline constexpr Vector4 Vector4::Zero{0, 0, 0, 0};
inline constexpr Vector4 Vector4::One{1, 1, 1, 1};

constexpr Vector4 operator*(float factor, Vector4 vector)
{
    return vector * factor;
}
constexpr float Dot(Vector4 a, Vector4 b)
{
    return a.X * b.X + a.Y * b.Y + a.Z * b.Z + a.W * b.W;
}
/// The product per component.
constexpr Vector4 Scale(Vector4 a, Vector4 b)
{
    return {a.X * b.X, a.Y * b.Y, a.Z * b.Z, a.W * b.W};
}
// A `t` outside 0..1 extrapolates: from 2 to 6 with 1.5 gives 8. Rounding in the difference means
// that 1 need not give exactly `to`.
constexpr Vector4 LerpUnclamped(Vector4 from, Vector4 to, float t)
{
    return from + (to - from) * t;
}
/// `t` is clamped to 0..1.
constexpr Vector4 Lerp(Vector4 from, Vector4 to, float t)
{
    return LerpUnclamped(from, to, Math::Clamp01(t));
}
}
