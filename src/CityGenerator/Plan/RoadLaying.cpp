#include "CityGenerator/Plan/RoadLaying.h"

#include "CityGenerator/Graph/RoadGraph.h"
#include "CityGenerator/Roads/GroundSampling.h"
#include "Engine/Base/Format.h"

namespace Game::CityGenerator
{
using namespace ZeltUtils;

namespace
{
/// Degrees. A little under 45, so that the diagonal of a square is lawful however it is turned.
constexpr float SharpestAngle = 44.9f;
/// Metres between a road's cuts.
constexpr float ShortestRoad = 20;

using RoadEntry = CityPlan::Entry<RoadPlan>;

bool DoCross(const ZeltRoad& a, const ZeltRoad& b)
{
    // Without their ends, where roads of one node touch.
    const auto inner = [](const ZeltRoad& road) {
        return PointSpan(road.OrigPoints()).subspan(1, road.OrigPoints().size() - 2);
    };
    const PointSpan line = inner(a);
    const float reach = static_cast<float>(a.OrigPoints().size() * a.SegmentLength()) +
                        static_cast<float>(b.OrigPoints().size() * b.SegmentLength());
    if (GroundDistance(a.NodeA().Position(), b.NodeA().Position()) > reach)
        return false;
    for (size_t i = 1; i < line.size(); ++i)
        if (IntersectsList(line[i - 1], line[i], inner(b), false))
            return true;
    return false;
}

Vector2 LeavingOf(const ZeltRoad& road, const ZeltNode& node)
{
    const Points& line = road.OrigPoints();
    return (&node == &road.NodeA() ? StepAt(line, 0) : -StepAt(line, line.size() - 1)).XZ();
}

class RoadLayer
{
public:
    RoadLayer(const CityPlan& plan, RoadGraph& graph, std::vector<PlanFault>& faults)
        : _plan(plan), _graph(graph), _faults(faults)
    {
    }

    std::vector<LaidRoad> Run()
    {
        _graph.Rules = _plan.Traffic;
        _graph.IntersectionAngleLimit = SharpestAngle;
        _graph.InOneGo([this] {
            for (const auto& [name, node] : _plan.Nodes)
                AddNode(name, node);
            for (const RoadEntry& road : _plan.Roads)
                AddRoad(road);
        });

        // A road that is left out makes dead ends that the plan does not have.
        const bool isWhole = _faults.empty();
        for (const LaidRoad& laid : _laid)
            CheckRoad(*laid.Plan, *laid.Road);
        for (const auto& [name, node] : _nodes)
            CheckNode(*node, _plan.Nodes.At(name).Line, isWhole);
        return std::move(_laid);
    }

private:
    void Fault(int line, std::string text) { _faults.push_back({line, std::move(text)}); }

    void AddNode(const std::string& name, const CityPlan::Entry<NodePlan>& plan)
    {
        const Vector3 place = Vector3::FromXZ(plan.At);
        const std::optional<float> ground = TerrainHeightAt(place);
        const Vector3 position = place.WithY((ground ? *ground + GroundClearance : 0) + plan.Lift);
        if (_plan.Ground && !ground)
            return Fault(plan.Line, Format("the node {0} is outside the ground", name));
        if (_graph.TooCloseToNodes(position, _graph.NodeSpacing))
            return Fault(plan.Line, Format("the node {0} is {1} m or less from another", name, _graph.NodeSpacing));
        ZeltNode& node = _graph.NewMasterNode(position);
        node.SetName(name);
        _nodes.Add(name, &node);
    }

    static Points KnotsOf(const RoadPlan& plan, Vector3 from, Vector3 to)
    {
        std::vector<Vector2> via = plan.Via;
        if (via.empty())
            via = {Lerp(from, to, 0.25f).XZ(), Lerp(from, to, 0.75f).XZ()};
        // All inner knots together draw the middle of the curve by this share of their own rise.
        const float pull = 1 - std::pow(0.5f, static_cast<float>(via.size()));
        Points knots{from};
        for (const Vector2 knot : via)
        {
            const float along = DistanceToLineR(Vector3::FromXZ(knot), from, to).R;
            knots.push_back(Vector3::FromXZ(knot, Math::Lerp(from.Y, to.Y, along) + plan.Arch / pull));
        }
        knots.push_back(to);
        return knots;
    }

    void AddRoad(const RoadEntry& plan)
    {
        if (!_nodes.Contains(plan.From) || !_nodes.Contains(plan.To))
            return;
        ZeltNode& from = *_nodes.At(plan.From);
        ZeltNode& to = *_nodes.At(plan.To);
        if (RoadGraph::RoadBetween(from, to))
            return Fault(plan.Line, Format("{0} and {1} have a road already", plan.From, plan.To));
        if (_graph.NodeAngleTest(from, to))
            return Fault(plan.Line, "the road meets another at less than 45 degrees");
        if (const ZeltRoad* crossed = _graph.EdgeIntersection(from.Position(), to.Position()))
            return Fault(plan.Line, "the road crosses " + crossed->Name());

        ZeltRoad* road = _graph.CreateRoadFromKnots(KnotsOf(plan, from.Position(), to.Position()), plan, &from, &to);
        road->GetSceneObject().SetName(plan.Name.empty() ? plan.From + "-" + plan.To : plan.Name);
        _laid.push_back({&plan, road});
    }

    void CheckRoad(const RoadEntry& plan, const ZeltRoad& road)
    {
        const float length = FindTotalDistOfPoints(road.SnipPoints());
        if (length <= ShortestRoad)
            return Fault(plan.Line, Format("expected more than {0} m of road between its intersections, found {1:F0}",
                                           ShortestRoad, length));
        if (plan.Parking.Type != ParkingType::None && road.LeftEdge().size() == road.RightEdge().size())
            Fault(plan.Line,
                  Format("the parking strip does not fit a road of {0} lanes and {1:F0} m", plan.LaneCount(), length));
        if (!plan.Via.empty())
            for (const LaidRoad& other : _laid)
                if (other.Plan != &plan && DoCross(road, *other.Road))
                    Fault(plan.Line, "the road's curve crosses " + other.Road->Name());
        if (road.Routes.Left.empty())
            return;

        if (road.Routes.Left[0].Waypoints.size() > BakedTraffic::MostWaypoints)
            Fault(plan.Line, Format("its lanes have more than {0} waypoints", BakedTraffic::MostWaypoints));
        for (const ZeltNode* end : {&road.NodeA(), &road.NodeB()})
        {
            const bool isEntered = end == &road.NodeB() || plan.Lanes != LaneType::OneLane;
            if (!isEntered || end->Type() != IntersectionType::TConnect)
                continue;
            if (!road.SignAt(*end))
                Fault(plan.Line, Format("its lanes enter {0} without a light or a sign", end->Name()));
            else if (plan.LightType == RoadLightType::StopSign && plan.LaneCount() > 2)
                Fault(plan.Line, Format("a stop sign governs one lane, and more enter {0}", end->Name()));
        }
    }

    void CheckNode(const ZeltNode& node, int line, bool isWhole)
    {
        const std::vector<Ref<ZeltRoad>>& roads = node.ConnectedRoads();
        const auto hasTraffic = [](const Ref<ZeltRoad>& road) { return road->Settings.CreateWaypoints; };
        if (isWhole && roads.empty())
            Fault(line, Format("the node {0} has no road", node.Name()));
        if (isWhole && std::ranges::count_if(roads, hasTraffic) == 1)
            Fault(line, Format("the node {0} is a dead end for traffic", node.Name()));
        if (node.Type() == IntersectionType::ContinuedSection && roads[0]->Settings.Lanes != roads[1]->Settings.Lanes)
            Fault(line, Format("the two roads of {0} are equally wide and have different lanes", node.Name()));

        for (size_t i = 0; i < roads.size(); ++i)
            for (size_t j = 0; j < i; ++j)
                if (Angle(LeavingOf(*roads[i], node), LeavingOf(*roads[j], node)) < SharpestAngle)
                    Fault(line, Format("{0} and {1} curve into {2} at less than 45 degrees", roads[j]->Name(),
                                       roads[i]->Name(), node.Name()));
    }

    const CityPlan& _plan;
    RoadGraph& _graph;
    std::vector<PlanFault>& _faults;
    OrderedMap<std::string, Ref<ZeltNode>> _nodes;
    std::vector<LaidRoad> _laid;
};
}

std::vector<LaidRoad> LayRoads(const CityPlan& plan, RoadGraph& graph, std::vector<PlanFault>& faults)
{
    return RoadLayer(plan, graph, faults).Run();
}
}
