#pragma once

#include "CityGenerator/Plan/CityPlan.h"

namespace Game::CityGenerator
{
class RoadGraph;

struct LaidRoad
{
    const CityPlan::Entry<RoadPlan>* Plan = nullptr;
    Ref<ZeltRoad> Road;
};

/// Puts a plan's nodes and roads into an empty graph, on the terrain that is there, and names their objects as the plan
/// does. What breaks a rule of plans is added to `faults`, and is left out if it would spoil its neighbours.
std::vector<LaidRoad> LayRoads(const CityPlan& plan, RoadGraph& graph, std::vector<PlanFault>& faults);
}
