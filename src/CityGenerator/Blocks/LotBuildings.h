#pragma once

#include "CityGenerator/Blocks/ZeltLot.h"

#include <functional>

namespace Engine
{
class Random;
}

namespace Game::CityGenerator
{
/// The height of a block's ground at a place.
using GroundHeight = std::function<float(Vector3 place)>;

/// Puts copies of the building templates on the lots, below `holder`: each road side is filled from its start with
/// those that fit, fronts to the road. A front stands on the ground with its middle, and no building on a point of
/// `keptClear`.
Objects ExtrudeLots(std::span<ZeltLot> lots, const CellSettings& settings, const GroundHeight& groundAt,
                    PointSpan keptClear, SceneObject& holder, Random& random);
}
