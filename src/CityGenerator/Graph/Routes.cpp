/*
 * Turns a centre line into lanes, as offset copies with their waypoints in driving order, and
 * clears the links from lanes to the routes that follow.
 */
#include "CityGenerator/Graph/Routes.h"

namespace Game::CityGenerator
{
DESCRIBE(LaneRules, FIELD(LeftHandTraffic), FIELD(CrossWalkTrafficStopDistance), FIELD(IntersectionWaypointDistance));

void ZeltRouteData::ClearNewRoutes()
{
    for (std::vector<ZeltRoute>* side : {&Left, &Right})
        for (ZeltRoute& route : *side)
            route.NewRoutePoints.clear();
}

ZeltRouteData LayOutLanes(PointSpan center, const RoadSection& section, bool isLeftHandTraffic)
{
    const auto laneAt = [center](float offset, bool isReversed) {
        ZeltRoute lane{.Waypoints = ZeltUtils::OffsetPath(center, offset, {}, PlaceOn::Road)};
        if (isReversed)
            std::ranges::reverse(lane.Waypoints);
        return lane;
    };
    if (section.Lanes == LaneType::OneLane)
        return {.Left = {laneAt(0, false)}};

    ZeltRouteData lanes;
    for (int fromCenter = 0; fromCenter < section.LaneCount() / 2; ++fromCenter)
    {
        // Measured to the lane's middle. Four lanes of 3 m with a CenterWidth of 0 give -4.5, -1.5
        // on the left, since each new lane goes in front, and 1.5, 4.5 on the right.
        const float offset = section.CenterWidth() / 2 + section.LaneWidth * (static_cast<float>(fromCenter) + 0.5f);
        lanes.Left.insert(lanes.Left.begin(), laneAt(-offset, !isLeftHandTraffic));
        lanes.Right.push_back(laneAt(offset, isLeftHandTraffic));
    }
    return lanes;
}
}
