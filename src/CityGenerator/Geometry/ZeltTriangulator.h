#pragma once

#include "Engine/Base/Vector2.h"
#include "Runtime/Game.h"

#include <span>
#include <vector>

namespace Game::CityGenerator
{
/// Fills a simple polygon by clipping ears. Unlike `Triangulation` it answers with indices into the given points.
class ZeltTriangulator
{
public:
    explicit ZeltTriangulator(std::vector<Vector2> points) : _points(std::move(points)) {}

    /// Three indices for each triangle, clockwise. A polygon that crosses itself is filled only in part.
    std::vector<uint32_t> Triangulate() const;
    /// Positive if the points run anticlockwise.
    float Area() const;
    /// Edges and corners count as inside. The triangle runs anticlockwise.
    static bool InsideTriangle(Vector2 a, Vector2 b, Vector2 c, Vector2 point);

private:
    /// Whether three neighbours of the ring that is left form an ear.
    bool Snip(size_t u, size_t v, size_t w, std::span<const uint32_t> ring) const;

    std::vector<Vector2> _points;
};
}
