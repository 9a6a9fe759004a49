/*
 * Works out each cell from its place in the ring, so nothing is stored but the ring and the place.
 */
#include "Client/City/Spiral.h"

namespace Game
{
Spiral::Spiral(Vector2Int center, int lastRing, int firstRing)
    : _center(center), _lastRing(lastRing), _ring(std::max(firstRing, 0))
{
}

std::optional<Vector2Int> Spiral::Next()
{
    if (_ring > _lastRing)
        return std::nullopt;
    const int ring = _ring;
    const int place = _placeInRing;
    // Ring k has 8k cells. For ring 0 that is none, so its single cell also ends it.
    if (++_placeInRing >= 8 * ring)
    {
        _placeInRing = 0;
        ++_ring;
    }
    if (ring == 0)
        return _center;

    // The four sides are one side, turned.
    Vector2Int offset{ring, 1 - ring + place % (2 * ring)};
    for (int side = 0; side < place / (2 * ring); ++side)
        offset = {-offset.Y, offset.X};
    return _center + offset;
}
}
