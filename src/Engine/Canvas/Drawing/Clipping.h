#pragma once

#include "Engine/Canvas/CanvasMesh.h"

namespace Engine
{
/// A straight cut. Masks and fills are made of these, so that they need no draw call of their own.
struct ClipEdge
{
    /// `inwards` has unit length.
    static ClipEdge Through(Vector2 point, Vector2 inwards, float feather = 0)
    {
        return {inwards, -Dot(inwards, point), feather};
    }

    /// Negative on the side that is cut off.
    float DistanceTo(Vector2 point) const { return Dot(Inwards, point) + Offset; }
    bool operator==(const ClipEdge&) const = default;

    Vector2 Inwards;
    float Offset = 0;
    /// The width of the band around the edge in which the mesh fades out.
    float Feather = 0;
};

/// Leaves what lies inside all edges.
void ClipMesh(CanvasMesh& mesh, std::span<const ClipEdge> edges);
}
