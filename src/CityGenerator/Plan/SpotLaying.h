#pragma once

#include "CityGenerator/Plan/RoadLaying.h"

namespace Game::CityGenerator
{
/// Enters the plan's streets and spots into `spots`. The heights of the spots are left to be found once all surfaces
/// are there. A spot that lies nowhere is added to `faults`.
void LaySpots(const CityPlan& plan, std::span<const LaidRoad> roads, CitySpots& spots, std::vector<PlanFault>& faults);

/// Rows of walls on all that the spots keep clear, as the corners of their triangles. The top of a box would be ground.
Points ObstaclesOnSpots(const CityPlan& plan, const CitySpots& spots);
}
