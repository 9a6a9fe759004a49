#pragma once

#include "Engine/Base/VectorInt.h"
#include "Runtime/Game.h"

#include <optional>

namespace Game
{
/// Walks the square rings of cells around a middle, which is ring 0. Ring k begins at the offset (k, 1 - k), runs
/// towards +y, and ends at (k, -k).
class Spiral
{
public:
    Spiral(Vector2Int center, int lastRing, int firstRing);

    /// None after the last ring.
    std::optional<Vector2Int> Next();

private:
    Vector2Int _center;
    int _lastRing;
    int _ring;
    int _placeInRing = 0;
};
}
