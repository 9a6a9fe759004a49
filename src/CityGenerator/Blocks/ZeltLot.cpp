/*
 * Keeps a lot's buildings and answers questions about the shape of lots: which corners lie away
 * from the roads, and whether points fall inside one of them.
 */
#include "CityGenerator/Blocks/ZeltLot.h"

namespace Game::CityGenerator
{
void ZeltLot::SetBuildings(Objects buildings)
{
    Buildings = std::move(buildings);
    IsEmpty = false;
}

Points ZeltLot::GetLotPointsNotNearRoad(Vector3 firstPoint) const
{
    Points corners = LotPrint;
    // Road points are brought to the lot's level first, because corners are matched by equality in
    // height too.
    for (const Points& side : RoadSides)
        for (const Vector3 point : side)
            if (const auto corner = std::ranges::find(corners, point.WithY(LotPrint[0].Y)); corner != corners.end())
                corners.erase(corner);
    // Corners equally far away keep their order along the outline.
    std::ranges::stable_sort(corners, {}, [&](Vector3 corner) { return (corner - firstPoint).LengthSquared(); });
    return corners;
}

bool ZeltUtils::ContainsPredefinedLots(std::span<const ZeltLot> predefinedLots, Vector3 centerPoint)
{
    return std::ranges::any_of(predefinedLots,
                               [&](const ZeltLot& lot) { return PointInsidePolygon(lot.LotPrint, centerPoint); });
}

bool ZeltUtils::ContainsOneOfThePointsInLots(std::span<const ZeltLot> lots, PointSpan points)
{
    return std::ranges::any_of(points, [&](Vector3 point) { return ContainsPredefinedLots(lots, point); });
}
}
