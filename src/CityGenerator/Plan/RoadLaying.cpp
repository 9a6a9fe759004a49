/*
 * Builds the nodes and roads of a plan in a `RoadGraph` and reports what cannot be built or driven
 * on. `LayRoads` runs a `RoadLayer`, which first places all nodes, then adds the roads, and checks
 * the result once everything is there. What can be told from the nodes and control points is
 * refused before a road is made; what depends on finished curves, intersections and lanes is
 * checked afterwards. Things that are refused are left out and the work goes on, so one run can
 * report many faults.
 */
#include "CityGenerator/Plan/RoadLaying.h"

#include "CityGenerator/Graph/RoadGraph.h"
#include "CityGenerator/Roads/GroundSampling.h"
#include "Engine/Base/Format.h"

#include <map>
#include <set>
#include <unordered_set>

namespace Game::CityGenerator
{
using namespace ZeltUtils;

namespace
{
/// Degrees. A little under 45, so that the diagonal of a square is lawful however it is turned.
constexpr float SharpestAngle = 44.9f;
/// Metres between a road's cuts.
constexpr float ShortestRoad = 20;
/// Metres along its control points.
constexpr float LongestRoad = 5000;

using RoadEntry = CityPlan::Entry<RoadPlan>;

// The line must have at least one point, which the box starts from.
Bounds BoxAround(PointSpan line)
{
    Bounds box{line.front()};
    for (const Vector3 point : line)
        box.Encapsulate(point);
    return box;
}

/// Files things under the squares of the map that they reach into, so that checking one against its neighbours takes no
/// longer in a large plan than in a small one.
template <class T>
class Neighbourhood
{
public:
    // Keeps a pointer, so the thing must outlive this. It is filed under the index that it is
    // about to get, in each square that its box touches.
    void Add(const T& thing, const Bounds& extent)
    {
        ForSquares(extent, 0, [&](std::vector<size_t>& square) { square.push_back(_things.size()); });
        _things.push_back(&thing);
    }

    /// All that may come within `margin` of the box, in the order they were added.
    std::vector<const T*> Near(const Bounds& extent, float margin = 0)
    {
        // A thing may lie in several of the squares. The set names it once and sorts by index,
        // which is the order of adding. Whole squares are taken, so callers still have to measure
        // exactly.
        std::set<size_t> indices;
        ForSquares(extent, margin,
                   [&](const std::vector<size_t>& square) { indices.insert(square.begin(), square.end()); });
        std::vector<const T*> found;
        for (const size_t index : indices)
            found.push_back(_things[index]);
        return found;
    }

private:
    static constexpr float SquareSize = 128;

    void ForSquares(const Bounds& extent, float margin, const auto& visit)
    {
        // Rounds down, so that -10 m falls in square -1 and not in 0 along with +10 m. A box from
        // 120 to 130 m lies in squares 0 and 1.
        const auto squareOf = [](float metres) { return Math::FloorToInt(metres / SquareSize); };
        const Vector3 from = extent.Min(), to = extent.Max();
        // Height plays no part. Looking up a square creates it if it is new, which is why `Near`
        // is not const.
        for (int x = squareOf(from.X - margin); x <= squareOf(to.X + margin); ++x)
            for (int z = squareOf(from.Z - margin); z <= squareOf(to.Z + margin); ++z)
                visit(_squares[{x, z}]);
    }

    std::vector<const T*> _things;
    std::map<std::pair<int, int>, std::vector<size_t>> _squares;
};

// Tests each piece of one line against the other line. Both roads need two points or more for the
// subtraction to hold; a road of just two has no inner piece and crosses nothing.
bool DoCross(const ZeltRoad& a, const ZeltRoad& b)
{
    // Without their ends, where roads of one node touch.
    const auto inner = [](const ZeltRoad& road) {
        return PointSpan(road.OrigPoints()).subspan(1, road.OrigPoints().size() - 2);
    };
    const PointSpan line = inner(a);
    for (size_t i = 1; i < line.size(); ++i)
        if (IntersectsList(line[i - 1], line[i], inner(b), false))
            return true;
    return false;
}

// The direction in which a road sets out from one of its ends, seen from above. Its points run
// from `NodeA` to `NodeB`, so at the far end the last step is turned round.
Vector2 LeavingOf(const ZeltRoad& road, const ZeltNode& node)
{
    const Points& line = road.OrigPoints();
    return (&node == &road.NodeA() ? StepAt(line, 0) : -StepAt(line, line.size() - 1)).XZ();
}

// A road of one lane leads only towards `NodeB`; others carry traffic both ways. Without waypoints
// there is none at all.
bool CarriesTrafficTo(const ZeltRoad& road, const ZeltNode& end)
{
    return road.Settings.CreateWaypoints && (&end == &road.NodeB() || road.Settings.Lanes != LaneType::OneLane);
}

/// Cars do not turn round, so each road that brings some needs another that takes them away, and the other way round.
bool IsDeadEnd(const ZeltNode& node)
{
    const auto brings = [&](const Ref<ZeltRoad>& road) { return CarriesTrafficTo(*road, node); };
    const auto takes = [&](const Ref<ZeltRoad>& road) { return CarriesTrafficTo(*road, road->OtherEnd(node)); };
    const auto bringing = std::ranges::count_if(node.ConnectedRoads(), brings);
    const auto taking = std::ranges::count_if(node.ConnectedRoads(), takes);
    // The road itself is taken off the count before it is compared with 0. A single two-way road
    // brings 1 and takes 1, which leaves 0 others, so its node is a dead end. One road in and one
    // road out leave 1 each, and that is fine.
    return std::ranges::any_of(node.ConnectedRoads(), [&](const Ref<ZeltRoad>& road) {
        return (brings(road) && taking - takes(road) == 0) || (takes(road) && bringing - brings(road) == 0);
    });
}

// Holds references to the plan, the graph and the list of faults, and keeps its own record of what
// was really placed. `Run` gives its list of roads away at the end, so it is meant for one call.
class RoadLayer
{
public:
    RoadLayer(const CityPlan& plan, RoadGraph& graph, std::vector<PlanFault>& faults)
        : _plan(plan), _graph(graph), _faults(faults)
    {
    }

    std::vector<LaidRoad> Run()
    {
        // The rules and the angle limit are set before the graph gets its first node.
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
        // These checks wait until all roads are there, because a node's type and its neighbours
        // depend on every road that meets in it.
        for (const LaidRoad& laid : _laid)
            CheckRoad(*laid.Plan, *laid.Road);
        for (const auto& [name, node] : _nodes)
            CheckNode(*node, _plan.Nodes.At(name).Line, isWhole);
        // A road that was left out could split the net, and that would be reported as a second
        // fault with the same cause. Faults that were in the list from the start count as well.
        if (_faults.empty())
            CheckThatAllIsOneNet();
        return std::move(_laid);
    }

private:
    void Fault(int line, std::string text) { _faults.push_back({line, std::move(text)}); }

    void AddNode(const std::string& name, const CityPlan::Entry<NodePlan>& plan)
    {
        const Vector3 place = Vector3::FromXZ(plan.At);
        const std::optional<float> ground = TerrainHeightAt(place);
        // On ground of 12 m, a lift of 5 gives 17 m and the clearance. Where there is no ground,
        // the lift alone is the height.
        const Vector3 position = place.WithY((ground ? *ground + GroundClearance : 0) + plan.Lift);
        // A node that is refused here or below never gets into `_nodes`, and `AddRoad` passes over
        // its roads.
        if (_plan.Ground && !ground)
            return Fault(plan.Line, Format("the node {0} is outside the ground", name));
        const auto isTooClose = [&](const ZeltNode* other) {
            return Distance(other->Position(), position) <= _graph.NodeSpacing;
        };
        // `Near` only narrows the choice, and `isTooClose` measures the distance. Of two nodes
        // that are too close, the later one is at fault.
        if (std::ranges::any_of(_placedNodes.Near(Bounds{position}, _graph.NodeSpacing), isTooClose))
            return Fault(plan.Line, Format("the node {0} is {1} m or less from another", name, _graph.NodeSpacing));
        ZeltNode& node = _graph.NewMasterNode(position);
        node.SetName(name);
        node.HasStopSigns = plan.HasStopSigns;
        _nodes.Add(name, &node);
        _placedNodes.Add(node, Bounds{position});
    }

    static Points KnotsOf(const RoadPlan& plan, Vector3 from, Vector3 to)
    {
        // Without control points the road gets two on the straight line, at a quarter and three
        // quarters, so that an arch still has something to lift.
        std::vector<Vector2> via = plan.Via;
        if (via.empty())
            via = {Lerp(from, to, 0.25f).XZ(), Lerp(from, to, 0.75f).XZ()};
        // All inner knots together draw the middle of the curve by this share of their own rise.
        const float pull = 1 - std::pow(0.5f, static_cast<float>(via.size()));
        // Two inner knots have a share of 1 - 0.25 = 0.75. For an arch of 6 m each is raised by 6
        // / 0.75 = 8 m, and the middle of the curve rises by 6.
        Points knots{from};
        for (const Vector2 knot : via)
        {
            // How far along the straight line the knot lies, as a share. Its height is taken from
            // that line at the same share, not from the ground beneath it.
            const float along = DistanceToLineR(Vector3::FromXZ(knot), from, to).R;
            knots.push_back(Vector3::FromXZ(knot, Math::Lerp(from.Y, to.Y, along) + plan.Arch / pull));
        }
        knots.push_back(to);
        return knots;
    }

    /// Whether a road from there would leave in nearly the direction of another, which is reported.
    bool IsTooSharp(int line, const ZeltNode& from, const ZeltNode& to)
    {
        // Compares straight lines from node to node; `CheckNode` looks at the curves later. Only
        // the first neighbour that is too near is reported.
        for (const Ref<ZeltNode>& other : from.AdjacentNodes())
            if (const float angle = Angle(other->Position() - from.Position(), to.Position() - from.Position());
                angle < SharpestAngle)
            {
                Fault(line, Format("a straight line from {0} to {1} is at {2:F1} degrees to that to {3}, expected 45",
                                   from.Name(), to.Name(), angle, other->Name()));
                return true;
            }
        return false;
    }

    void AddRoad(const RoadEntry& plan)
    {
        // The node that is absent was refused by `AddNode` and has its fault, so the road needs
        // none.
        if (!_nodes.Contains(plan.From) || !_nodes.Contains(plan.To))
            return;
        ZeltNode& from = *_nodes.At(plan.From);
        ZeltNode& to = *_nodes.At(plan.To);
        // Must come before the angles: with a road already there, `to` would be a neighbour of
        // `from` and be found at 0 degrees to itself.
        if (RoadGraph::RoadBetween(from, to))
            return Fault(plan.Line, Format("{0} and {1} have a road already", plan.From, plan.To));
        if (IsTooSharp(plan.Line, from, to) || IsTooSharp(plan.Line, to, from))
            return;
        const Points edge{from.Position(), to.Position()};
        // Only roads placed so far are asked, so of two that cross, the later one in the plan is
        // at fault.
        if (const ZeltRoad* crossed = RoadGraph::EdgeIntersection(edge[0], edge[1], _placedRoads.Near(BoxAround(edge))))
            return Fault(plan.Line, "the road crosses " + crossed->Name());

        const Points knots = KnotsOf(plan, from.Position(), to.Position());
        // A curve is never longer than the line through its control points, so this limits the
        // road before it is built.
        if (FindTotalDistOfPoints(knots) > LongestRoad)
            return Fault(plan.Line, Format("expected a road of {0} m or less", LongestRoad));
        if (_plan.Ground && !std::ranges::all_of(knots, [](Vector3 knot) { return TerrainHeightAt(knot).has_value(); }))
            return Fault(plan.Line, "the road's curve reaches outside the ground");
        ZeltRoad* road = _graph.CreateRoadFromKnots(knots, plan, &from, &to);
        // An unnamed road is called after its nodes, such as "A-B"; later faults use this name.
        road->GetSceneObject().SetName(plan.Name.empty() ? plan.From + "-" + plan.To : plan.Name);
        // Points at the plan's own entry, so the plan must stay in place for as long as the result
        // is used.
        _laid.push_back({&plan, road});
        _placedRoads.Add(*road, BoxAround(road->CpPoints())); // a curve stays among its control points
    }

    void CheckRoad(const RoadEntry& plan, const ZeltRoad& road)
    {
        // Measures what is left between the intersections, not the way from node to node. A road
        // that is too short gets no further checks.
        const float length = FindTotalDistOfPoints(road.SnipPoints());
        if (length <= ShortestRoad)
            return Fault(plan.Line, Format("expected more than {0} m of road between its intersections, found {1:F0}",
                                           ShortestRoad, length));
        // Reads the water level without asking whether there is one; the condition below calls it
        // only after both tests have passed.
        const auto isDry = [&](Vector3 point) { return point.Y >= *_plan.Ground->WaterLevel; };
        if (_plan.Ground && _plan.Ground->WaterLevel && !std::ranges::all_of(road.SnipPoints(), isDry))
            Fault(plan.Line, "the road runs under water");
        // Edges with equally many points are taken to mean that no strip was made on either side.
        if (plan.Parking.Type != ParkingType::None && road.LeftEdge().size() == road.RightEdge().size())
            Fault(plan.Line,
                  Format("the parking strip does not fit a road of {0} lanes and {1:F0} m", plan.LaneCount(), length));
        // Straight roads were compared in `AddRoad`, so only curves are looked at again. When two
        // curves cross each other, each gets a fault.
        if (!plan.Via.empty())
            for (const ZeltRoad* other : _placedRoads.Near(BoxAround(road.CpPoints())))
                if (other != &road && DoCross(road, *other))
                    Fault(plan.Line, "the road's curve crosses " + other->Name());
        // What follows is about traffic, and a road without routes has none.
        if (road.Routes.Left.empty())
            return;

        if (road.Routes.Left[0].Waypoints.size() > BakedTraffic::MostWaypoints)
            Fault(plan.Line, Format("its lanes have more than {0} waypoints", BakedTraffic::MostWaypoints));
        for (const ZeltNode* end : {&road.NodeA(), &road.NodeB()})
        {
            // Only ends where traffic arrives count, so the start of a road of one lane needs no
            // sign.
            if (!CarriesTrafficTo(road, *end) || end->Type() != IntersectionType::TConnect)
                continue;
            if (!road.SignAt(*end))
                Fault(plan.Line, Format("its lanes enter {0} without a light or a sign", end->Name()));
            else if (road.LightTypeAt(*end) == RoadLightType::StopSign && plan.LaneCount() > 2)
                Fault(plan.Line, Format("a stop sign governs one lane, and more enter {0}", end->Name()));
        }
    }

    void CheckNode(const ZeltNode& node, int line, bool isWhole)
    {
        const std::vector<Ref<ZeltRoad>>& roads = node.ConnectedRoads();
        // Having no road and being a dead end may both come from a road that was refused, so they
        // count only when nothing was.
        if (isWhole && roads.empty())
            Fault(line, Format("the node {0} has no road", node.Name()));
        if (isWhole && IsDeadEnd(node))
            Fault(line, Format("the node {0} is a dead end for traffic", node.Name()));
        // This type joins two roads, which is what makes the first two entries fit to read.
        if (node.Type() == IntersectionType::ContinuedSection && roads[0]->Settings.Lanes != roads[1]->Settings.Lanes)
            Fault(line, Format("the two roads of {0} are equally wide and have different lanes", node.Name()));

        // Takes each pair once, as `j` stays below `i`. Control points can bend two roads together
        // whose straight lines were far enough apart.
        for (size_t i = 0; i < roads.size(); ++i)
            for (size_t j = 0; j < i; ++j)
                if (Angle(LeavingOf(*roads[i], node), LeavingOf(*roads[j], node)) < SharpestAngle)
                    Fault(line, Format("{0} and {1} curve into {2} at less than 45 degrees", roads[j]->Name(),
                                       roads[i]->Name(), node.Name()));
    }

    void CheckThatAllIsOneNet()
    {
        std::string first;
        std::unordered_set<Ref<ZeltNode>> reached;
        // Floods the net from each node in turn. If A-B and C-D are separate, C is reported and
        // then flooded, so D counts as reached: each separate part gives one fault.
        for (const auto& [name, node] : _nodes)
        {
            if (first.empty())
                first = name;
            else if (!reached.contains(node))
                Fault(_plan.Nodes.At(name).Line, Format("no roads lead from {0} to {1}", first, name));
            // A node may wait here more than once. Only its first insertion adds its neighbours,
            // which is what ends the loop on a ring of roads.
            for (std::vector<Ref<ZeltNode>> open{node}; !open.empty();)
            {
                const Ref<ZeltNode> next = open.back();
                open.pop_back();
                if (reached.insert(next).second)
                    std::ranges::copy(next->AdjacentNodes(), std::back_inserter(open));
            }
        }
    }

    const CityPlan& _plan;
    RoadGraph& _graph;
    std::vector<PlanFault>& _faults;
    // Only the nodes that were really placed; a name of the plan that is missing here has been
    // refused.
    OrderedMap<std::string, Ref<ZeltNode>> _nodes;
    std::vector<LaidRoad> _laid;
    Neighbourhood<ZeltNode> _placedNodes;
    Neighbourhood<ZeltRoad> _placedRoads;
};
}

// Adds to `faults` and does not clear it. If there are new ones, roads may be missing from the
// result, so look there before using it.
std::vector<LaidRoad> LayRoads(const CityPlan& plan, RoadGraph& graph, std::vector<PlanFault>& faults)
{
    return RoadLayer(plan, graph, faults).Run();
}
}
