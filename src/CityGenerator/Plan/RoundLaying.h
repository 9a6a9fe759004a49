#pragma once

#include "CityGenerator/Plan/RoadLaying.h"

namespace Game::CityGenerator
{
/// The plan's rounds as closed lines on the road's surface, along the lanes next to the middle. A round that leaves the
/// roads or goes against a one-way road is added to `faults`.
std::vector<Points> LayRounds(const CityPlan& plan, std::span<const LaidRoad> roads, std::vector<PlanFault>& faults);
}
