#pragma once

#include "Engine/Base/Vector3.h"
#include "Runtime/Game.h"

#include <span>
#include <vector>

namespace Game::CityGenerator
{
/// A point of an outline with what is known about it. An inset hands the marks on.
struct MarkedPoint
{
    Vector3 Position;
    bool IsCorner = false;
    bool IsCuldesac = false;
};
using MarkedRing = std::vector<MarkedPoint>;

std::vector<Vector3> PositionsOf(std::span<const MarkedPoint> ring);
}

// Outlines run anticlockwise seen from above. What comes back lies at height 0; a shrinking outline may fall into
// several, or vanish.
namespace Game::CityGenerator::ZeltUtils
{
/// Moves every edge inwards as a wavefront would, one event after the other. An outline whose corners are so far apart
/// that no two neighbours meet within a kilometre gives nothing. Throws `GeometryError` for a single point.
std::vector<MarkedRing> InsetPolygon(std::span<const MarkedPoint> polygon, float inset);

/// Moves every edge inwards like `InsetPolygon`, by way of the clipping library, which copes with outlines of many
/// short edges. A point has the marks of the given point nearest to it. Throws `GeometryError`.
std::vector<MarkedRing> CreateSkeletonInset(std::span<const MarkedPoint> polygon, float inset);

/// Grows an outline, or shrinks it by a negative distance, with round joins and in whole metres. Throws
/// `GeometryError`.
std::vector<std::vector<Vector3>> PolygonOffset(std::span<const Vector3> polygon, float distance);

/// Whether two points are within about a metre of each other on every axis.
bool SameVector3s(Vector3 a, Vector3 b);
}
