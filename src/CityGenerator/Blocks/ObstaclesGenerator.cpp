/*
 * Chooses an obstacle for the gap between two neighbouring houses and sets it up there. The
 * templates are measured and sorted once, and each gap then takes the first that fits, so the
 * choice depends on the list coming from the sort.
 */
#include "CityGenerator/Blocks/ObstaclesGenerator.h"

#include "CityGenerator/Blocks/GroundShapes.h"
#include "CityGenerator/Geometry/Footprints.h"
#include "Engine/Scene/Instantiate.h"

namespace Game::CityGenerator::ObstaclesGenerator
{
std::vector<Obstacle> SortObstacles(const Objects& templates)
{
    std::vector<Obstacle> obstacles;
    for (const Ref<SceneObject>& original : templates)
        obstacles.push_back({original, ZeltUtils::GetObjectColliderWidth(*original)});
    // Templates of equal width keep their given order, so the earlier one is preferred.
    std::ranges::stable_sort(obstacles, std::greater(), &Obstacle::Width);
    return obstacles;
}

Ref<SceneObject> SpawnObstacleInCenterPoint(const NeighborBuildings& neighbors, const Gap& gap,
                                            std::span<const ZeltLot> predefinedLots,
                                            std::span<const Obstacle> obstacles, SceneObject& parent)
{
    const Vector3 center = (gap.Start + gap.End) / 2;
    for (const Ref<SceneObject>& building : {neighbors.FirstBuilding, neighbors.SecondBuilding})
        for (const Footprint& ground : ColliderRectangles(*building))
            if (ZeltUtils::PointInsidePolygon(ground, center) ||
                ZeltUtils::ContainsPredefinedLots(predefinedLots, center))
                return nullptr;

    const float width = ZeltUtils::GroundDistance(gap.Start, gap.End);
    // The width must be strictly smaller: of 6, 4 and 2 metres, a gap of 4 takes the 2. A gap
    // without length finds nothing, and so never reaches the direction below.
    const auto fitting = std::ranges::find_if(obstacles, [&](const Obstacle& one) { return one.Width < width; });
    if (fitting == obstacles.end())
        return nullptr;
    const Vector3 toRoad = ZeltUtils::RightOf(gap.End - gap.Start);
    return &Instantiate(*fitting->Template, {&parent, center + toRoad, Quaternion::LookRotation(toRoad)});
}
}
