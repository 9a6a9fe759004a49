/*
 * Cuts a polygon into triangles by taking off one ear after another. Triangulate keeps a ring of
 * the indices still in play, in anticlockwise order, because Snip and InsideTriangle tell inside
 * from outside by the sign of Side.
 */
#include "CityGenerator/Geometry/ZeltTriangulator.h"

#include <numeric>

namespace Game::CityGenerator
{
namespace
{
/// Positive if `point` is to the left of the way from `from` to `to`.
float Side(Vector2 from, Vector2 to, Vector2 point)
{
    return Dot(Perpendicular(to - from), point - from);
}
}

std::vector<uint32_t> ZeltTriangulator::Triangulate() const
{
    std::vector<uint32_t> ring(_points.size());
    std::iota(ring.begin(), ring.end(), 0);
    if (Area() <= 0)
        std::ranges::reverse(ring);

    std::vector<uint32_t> indices;
    // Counts tries since the last ear; without it a ring that has no ear would be walked forever.
    size_t triesLeft = 2 * ring.size();
    for (size_t v = ring.size() - 1; ring.size() > 2;)
    {
        if (triesLeft-- == 0)
            return indices;
        // After a cut, v is the place of the old w, which starts the next try. If the last entry
        // was erased, that place is past the end and wraps to 0.
        const size_t u = v < ring.size() ? v : 0;
        v = (u + 1) % ring.size();
        const size_t w = (v + 1) % ring.size();
        if (!Snip(u, v, w, ring))
            continue;
        indices.insert(indices.end(), {ring[u], ring[v], ring[w]});
        ring.erase(ring.begin() + v);
        triesLeft = 2 * ring.size();
    }
    std::ranges::reverse(indices);
    return indices;
}

float ZeltTriangulator::Area() const
{
    // Measured from a point of the polygon, so that one far from the origin loses no digits.
    float twice = 0;
    // Side gives twice the signed area of each fan triangle: a 2 by 2 square adds 4 and 4, so the
    // area is 4.
    for (size_t i = 2; i < _points.size(); ++i)
        twice += Side(_points[0], _points[i - 1], _points[i]);
    return twice / 2;
}

bool ZeltTriangulator::InsideTriangle(Vector2 a, Vector2 b, Vector2 c, Vector2 point)
{
    return Side(b, c, point) >= 0 && Side(a, b, point) >= 0 && Side(c, a, point) >= 0;
}

bool ZeltTriangulator::Snip(size_t u, size_t v, size_t w, std::span<const uint32_t> ring) const
{
    const Vector2 a = _points[ring[u]], b = _points[ring[v]], c = _points[ring[w]];
    // Corners that bend inwards or run straight are no ears.
    if (Side(a, b, c) <= 0)
        return false;
    for (size_t other = 0; other < ring.size(); ++other)
        if (other != u && other != v && other != w && InsideTriangle(a, b, c, _points[ring[other]]))
            return false;
    return true;
}
}
