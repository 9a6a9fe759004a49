#pragma once

#include "Engine/Base/Vector3.h"
#include "Runtime/Game.h"

#include <span>
#include <vector>

namespace Game::CityGenerator
{
struct Triangulated
{
    std::vector<Vector3> Vertices;
    /// Three for each triangle, clockwise from above: the triangles face up.
    std::vector<uint32_t> Indices;
};

namespace Triangulation
{
/// Fills an outline on the ground, less its holes, with well-shaped triangles. Outlines may run either way, cross
/// themselves and touch each other. A vertex has the height of the given point at its place, or else of the nearest.
/// Throws `GeometryError`.
Triangulated TriangulatePolygon(std::span<const Vector3> points, std::span<const std::vector<Vector3>> holes = {});
}
}
