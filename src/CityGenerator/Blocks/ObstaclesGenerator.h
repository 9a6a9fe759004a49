#pragma once

#include "CityGenerator/Blocks/NeighborBuildings.h"

namespace Game::CityGenerator::ObstaclesGenerator
{
struct Obstacle
{
    Ref<SceneObject> Template;
    /// Across a gap.
    float Width = 0;
};

/// The widest first.
std::vector<Obstacle> SortObstacles(const Objects& templates);

/// Puts the first obstacle that is narrower than the gap a metre before its middle, with its +z to the road. None if
/// there is no such obstacle, or the middle lies in one of the two houses or in a predefined lot.
Ref<SceneObject> SpawnObstacleInCenterPoint(const NeighborBuildings& neighbors, const Gap& gap,
                                            std::span<const ZeltLot> predefinedLots,
                                            std::span<const Obstacle> obstacles, SceneObject& parent);
}
