#pragma once

#include "CityGenerator/Roads/DetailedRoad.h"

namespace Game::CityGenerator
{
/// How traffic drives in the whole city.
struct LaneRules
{
    RECORD(LaneRules)

    bool LeftHandTraffic = false;
    /// Metres by which a lane ends before an intersection.
    float CrossWalkTrafficStopDistance = 4;
    /// Metres between the waypoints across intersections and along connectors.
    float IntersectionWaypointDistance = 4;
};

/// One lane. It knows what follows it only by places.
struct ZeltRoute
{
    /// On a way across an intersection: how many lanes lie between it and the road's edge.
    int RouteId = 0;
    /// In driving order.
    Points Waypoints;
    /// The first waypoint of each route that may follow; one may be listed twice.
    Points NewRoutePoints;
};

struct ZeltIntersectionRoute
{
    ZeltRoute Route;
    /// The last waypoint of the lane that it continues.
    Vector3 FinalRoutePoint;
    /// The traffic light or the sign that governs it.
    Ref<SceneObject> Light;
    /// The place of that lane's road in the order in which the node's roads are linked.
    int SequenceIndex = 0;
};

/// The lanes of a road or a connector, each side from left to right. A single lane counts as a left one.
struct ZeltRouteData
{
    void ClearNewRoutes();

    std::vector<ZeltRoute> Left;
    std::vector<ZeltRoute> Right;
};

/// Lanes beside a centre line, set over the road's surface. Those that drive against the line are reversed.
ZeltRouteData LayOutLanes(PointSpan center, const RoadSection& section, bool isLeftHandTraffic);
}
