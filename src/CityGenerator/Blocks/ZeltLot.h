#pragma once

#include "CityGenerator/Blocks/CellSettings.h"
#include "CityGenerator/Geometry/Primitives.h"

namespace Game::CityGenerator
{
/// One building lot of a block.
struct ZeltLot
{
    void SetBuildings(Objects buildings);
    /// The corners that are on no road side, the nearest to `firstPoint` first.
    Points GetLotPointsNotNearRoad(Vector3 firstPoint) const;

    /// Closed, level, and anticlockwise from above.
    Points LotPrint;
    /// The stretches of the outline that face a road. The lot is to their left.
    std::vector<Points> RoadSides;
    /// The way its buildings face.
    Vector3 Fwd;
    /// True until buildings were set, be it none.
    bool IsEmpty = true;
    Objects Buildings;
};

namespace ZeltUtils
{
bool ContainsPredefinedLots(std::span<const ZeltLot> predefinedLots, Vector3 centerPoint);
bool ContainsOneOfThePointsInLots(std::span<const ZeltLot> lots, PointSpan points);
}
}
