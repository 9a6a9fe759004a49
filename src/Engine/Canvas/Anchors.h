#pragma once

#include "Engine/Base/Json.h"
#include "Engine/Base/Rect.h"

namespace Engine
{
/// The part of a parent's rectangle that a child hangs on; (0, 0) is the lower left corner, (1, 1) the upper right.
/// In files: `[minX, minY, maxX, maxY]`, a point as `Alignment` writes it, or one of the words Fill, TopEdge,
/// BottomEdge, LeftEdge, RightEdge, Row (across the middle) and Column.
struct Anchors
{
    using Stored = Json;
    static Anchors FromStored(const Json& json);
    Json ToStored() const;

    static constexpr Anchors At(Vector2 point) { return {point, point}; }
    bool operator==(const Anchors&) const = default;

    Vector2 Min = Vector2::Zero;
    Vector2 Max = Vector2::One;
};

/// Where something goes inside more room than it needs.
/// In files: `[x, y]` or one of TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight.
struct Alignment
{
    using Stored = Json;
    static Alignment FromStored(const Json& json);
    Json ToStored() const;

    bool operator==(const Alignment&) const = default;

    /// (0, 0) is the lower left corner, (1, 1) the upper right.
    Vector2 Point{0.5f, 0.5f};
};

/// Distances from the four edges. In files: one number, `[horizontal, vertical]` or `[left, top, right, bottom]`.
struct Insets
{
    using Stored = Json;
    static Insets FromStored(const Json& json);
    Json ToStored() const;

    constexpr Vector2 Lower() const { return {Left, Bottom}; }
    constexpr Vector2 Upper() const { return {Right, Top}; }
    constexpr Vector2 Total() const { return Lower() + Upper(); }
    constexpr Rect Shrink(const Rect& rect) const
    {
        return Rect::FromMinSize(rect.Min() + Lower(), Max(rect.Size() - Total(), Vector2::Zero));
    }
    bool operator==(const Insets&) const = default;

    float Left = 0;
    float Top = 0;
    float Right = 0;
    float Bottom = 0;
};
}
