#pragma once

#include "CityGenerator/Graph/ZeltRoad.h"

namespace Game::CityGenerator
{
struct RoadAtNode
{
    Ref<ZeltRoad> Road;
    /// For several lanes: the road begins at the node. For one: its lane ends there, or begins there where traffic
    /// keeps left.
    bool IsFlipped = false;
};

/// Leads the lanes of each road across the node into the other roads. `roads` go round the node so that the next of
/// each is its near-side turn. No lane is left without a way out or in if another road could give it one.
void CalculateLaneIntersection(ZeltNode& node, std::span<const RoadAtNode> roads, const LaneRules& rules);

/// Whether a way across an intersection must give way to those that are there: it crosses one from another lane, and is
/// neither from the innermost lane nor straight on from a middle one.
bool RouteIntersectionTest(PointSpan proposedRoute, std::span<const ZeltRoute> activeRoutes, int routeId,
                           int maxRouteId);
}
