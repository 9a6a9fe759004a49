#include "CityGenerator/Baking/LaneLinks.h"

#include "CityGenerator/Baking/IntersectionRoutes.h"
#include "CityGenerator/Graph/RoadGraph.h"
#include "Engine/Base/LogSink.h"

namespace Game::CityGenerator
{
namespace
{
using Lanes = std::vector<ZeltRoute>;

void Link(ZeltRoute& from, const ZeltRoute& to)
{
    from.NewRoutePoints.push_back(to.Waypoints.at(0));
}

/// Where two lists lie on different sides of their centre lines, the same lane is counted from the other end.
void LinkSides(Lanes& from, const Lanes& to, bool isMirrored)
{
    for (size_t i = 0; i < from.size(); ++i)
        Link(from[i], to.at(isMirrored ? to.size() - 1 - i : i));
}

/// `isFirst` is the place of the road in the order of linking.
void JoinLanes(ZeltRouteData& road, ZeltRouteData& connector, bool isFirst, bool doRightLanesArrive)
{
    Lanes& arriving = doRightLanesArrive ? road.Right : road.Left;
    Lanes& leaving = doRightLanesArrive ? road.Left : road.Right;
    const bool isMirrored = isFirst == doRightLanesArrive;
    if (arriving.size() != connector.Right.size())
        throw std::out_of_range("another number of lanes");
    LinkSides(arriving, isFirst ? connector.Left : connector.Right, isMirrored);
    LinkSides(isFirst ? connector.Right : connector.Left, leaving, isMirrored);
}

bool EndsAt(const ZeltRoute& lane, const ZeltNode& node)
{
    return Distance(node.Position(), lane.Waypoints.back()) <= Distance(node.Position(), lane.Waypoints.front());
}

/// The connector's one lane is laid from the node's first road to its second, and is turned if traffic goes the other
/// way. That is settled before anything is linked to its first waypoint.
void JoinSingleLane(ZeltRoad& road, ZeltNode& node)
{
    if (!node.Routes.Right.empty())
        throw std::out_of_range("another number of lanes");
    ZeltRoute& lane = road.Routes.Left.at(0);
    const bool isArriving = EndsAt(lane, node);
    if (isArriving != (node.ConnectedRoads()[0].Get() == &road))
        node.FlipRoutes();
    if (isArriving)
        Link(lane, node.Routes.Left.at(0));
    else
        Link(node.Routes.Left.at(0), lane);
}

/// Against the way that traffic would go round the node.
std::vector<RoadAtNode> RoadsInOrder(const ZeltNode& node, bool isLeftHand)
{
    std::vector<RoadAtNode> roads;
    for (const Ref<ZeltRoad>& road : node.ConnectedRoads())
        roads.push_back({road, !road->Routes.Left.empty() && EndsAt(road->Routes.Left[0], node) != isLeftHand});
    if (!isLeftHand)
        std::ranges::reverse(roads);
    return roads;
}

bool JoinConnector(ZeltNode& node, std::span<const RoadAtNode> roads, bool isLeftHand)
{
    for (const auto& [road, isFlipped] : roads)
        try
        {
            if (!road->Settings.CreateWaypoints)
                continue;
            if (road->Settings.Lanes == LaneType::OneLane)
                JoinSingleLane(*road, node);
            else
                JoinLanes(road->Routes, node.Routes, road == roads[0].Road, isFlipped == isLeftHand);
        }
        catch (const std::out_of_range&)
        {
            LogSink::Error("Regenerate road " + road->Name());
            return false;
        }
    return true;
}
}

void RegenerateTrafficData(const RoadGraph& graph)
{
    for (const auto& road : graph.Roads())
        road->GenerateTrafficLanes();
    for (const auto& node : graph.Nodes())
        node->GenerateTrafficLanes();
}

void BuildTrafficData(const RoadGraph& graph)
{
    for (const auto& road : graph.Roads())
        road->Routes.ClearNewRoutes();
    for (const auto& node : graph.Nodes())
    {
        node->Routes.ClearNewRoutes();
        node->IntersectionRoutes.clear();
    }

    const bool isLeftHand = graph.Rules.LeftHandTraffic;
    for (const auto& node : graph.Nodes())
    {
        const std::vector<RoadAtNode> roads = RoadsInOrder(*node, isLeftHand);
        if (node->Type() == IntersectionType::TConnect)
            CalculateLaneIntersection(*node, roads, graph.Rules);
        else if (node->Type() == IntersectionType::ContinuedSection && !JoinConnector(*node, roads, isLeftHand))
            return;
    }
}
}
