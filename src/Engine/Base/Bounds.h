#pragma once

#include "Engine/Base/Ray.h"
#include "Engine/Base/RecordDesc.h"

#include <optional>

namespace Engine
{
struct Matrix4;

/// A box along the axes. Its faces belong to it.
struct Bounds
{
    RECORD(Bounds)

    Vector3 Center;
    Vector3 Size;

    static constexpr Bounds FromMinMax(Vector3 min, Vector3 max) { return {(min + max) / 2, max - min}; }

    /// Half the size.
    constexpr Vector3 Extents() const { return Size / 2; }
    constexpr Vector3 Min() const { return Center - Extents(); }
    constexpr Vector3 Max() const { return Center + Extents(); }

    /// Grows just enough to hold it.
    void Encapsulate(Vector3 point);
    void Encapsulate(const Bounds& other);
    /// The box around this one after it was moved, turned and scaled.
    Bounds Transformed(const Matrix4& matrix) const;

    bool Contains(Vector3 point) const;
    bool Intersects(const Bounds& other) const;
    /// The point itself if it is inside.
    Vector3 ClosestPoint(Vector3 point) const;
    /// How far along the ray the box begins: 0 from inside, none if the ray misses.
    std::optional<float> Cast(const Ray& ray) const;

    bool operator==(const Bounds&) const = default;
};
}
