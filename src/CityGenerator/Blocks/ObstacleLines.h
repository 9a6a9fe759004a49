#pragma once

#include "CityGenerator/Blocks/ZeltLot.h"

namespace Game::CityGenerator
{
/// The lines along which the houses of a block stand: the back of its sidewalk, led round behind each predefined lot.
/// A lot that reaches across the block parts the ring into one contour on each of its sides.
std::vector<Points> FindObstacleLines(PointSpan holeSideWalks, std::span<const ZeltLot> predefinedLots);

namespace LotGenerator
{
/// The print of each lot with its corners moved outwards, so that points on its rim count as inside.
std::vector<Points> GenerateExtendedLots(std::span<const ZeltLot> lots);
}
}
