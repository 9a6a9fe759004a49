#pragma once

#include "CityGenerator/Blocks/LotSubdivision.h"
#include "CityGenerator/Blocks/ZeltLot.h"

namespace Game::CityGenerator
{
struct CellLots
{
    /// Those that get buildings.
    std::vector<ZeltLot> Lots;
    /// Those that hand-placed buildings have taken.
    std::vector<ZeltLot> PredefinedLots;
    /// The pieces that touch no road.
    std::vector<Points> GreenLots;
    /// Every piece at a road as it was cut, with its first point again at the end.
    std::vector<Points> CrossLines;
};

/// Cuts the lot areas of a block into lots. `outline` runs along the block's roads and gives the lots their heights.
CellLots FindLots(std::span<const MarkedRing> areas, PointSpan outline, const CellSettings& settings,
                  float lotDeviance);

/// None if the piece vanishes under the lot inset, or has no front.
std::optional<ZeltLot> MakeLot(LotRegion piece, PointSpan outline, const CellSettings& settings);
/// Turns each green lot that touches a predefined one into a lot that faces it.
void CreateIntersectLotsWithPredefinedBuildings(CellLots& lots);
}
