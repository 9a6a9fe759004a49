#pragma once

#include "CityGenerator/Blocks/LotBuildings.h"

namespace Game::CityGenerator
{
/// Puts copies of the settings' yard objects inside a ring, below `holder`: in line with the ring's longest edge, and
/// clear of the ring, of the buildings, of each other, and of the `openLots`, which a rider can get into.
Objects ScatterInYard(PointSpan ring, const Objects& buildings, std::span<const ZeltLot> openLots,
                      const CellSettings& settings, const GroundHeight& groundAt, SceneObject& holder, Random& random);

/// Tints the visual on the root of each with one of the colours, if there are any.
void PaintProps(const Objects& props, const std::vector<Color>& colors, Random& random);
}
