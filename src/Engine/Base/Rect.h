#pragma once

#include "Engine/Base/Vector2.h"

#include <array>

namespace Engine
{
/// An upright rectangle; `X` and `Y` are its lowest corner.
struct Rect
{
    float X = 0;
    float Y = 0;
    float Width = 0;
    float Height = 0;

    static constexpr Rect FromMinMax(Vector2 min, Vector2 max) { return {min.X, min.Y, max.X - min.X, max.Y - min.Y}; }
    static constexpr Rect FromMinSize(Vector2 min, Vector2 size) { return {min.X, min.Y, size.X, size.Y}; }

    constexpr Vector2 Min() const { return {X, Y}; }
    constexpr Vector2 Max() const { return {X + Width, Y + Height}; }
    constexpr Vector2 Size() const { return {Width, Height}; }
    constexpr Vector2 Center() const { return PointAt({0.5f, 0.5f}); }
    /// (0, 0) gives the lowest corner, (1, 1) the highest.
    constexpr Vector2 PointAt(Vector2 fraction) const { return Min() + Scale(Size(), fraction); }
    constexpr bool IsEmpty() const { return Width <= 0 || Height <= 0; }

    /// The lower edges belong to the rectangle, the upper ones do not.
    constexpr bool Contains(Vector2 point) const
    {
        return point.X >= X && point.X < X + Width && point.Y >= Y && point.Y < Y + Height;
    }
    /// Has no area if they do not overlap.
    constexpr Rect Intersection(const Rect& other) const
    {
        const Vector2 min = Engine::Max(Min(), other.Min());
        return FromMinMax(min, Engine::Max(min, Engine::Min(Max(), other.Max())));
    }
    constexpr bool Overlaps(const Rect& other) const { return !Intersection(other).IsEmpty(); }

    bool operator==(const Rect&) const = default;

    /// In files: `[x, y, width, height]`.
    using Stored = std::array<float, 4>;
    Stored ToStored() const { return {X, Y, Width, Height}; }
    static Rect FromStored(const Stored& numbers) { return {numbers[0], numbers[1], numbers[2], numbers[3]}; }
};
}
