/*
 * Joins the lanes that arrive at a node to those that leave it, by curved ways stored in the node.
 * A `Crossing` runs one `Router` per road, which pairs lanes by the two lane counts and the side
 * of traffic, draws each curve and may drop one that crosses a way kept before. Kept ways are
 * shared by all roads of the node, so earlier roads take precedence. A second pass then tries to
 * join the lanes still without a way. An `out_of_range` thrown in between costs the road being
 * worked on its routes, and the others carry on.
 */
#include "CityGenerator/Baking/IntersectionRoutes.h"

#include "Client/City/TrafficLight.h"
#include "Engine/Base/Format.h"
#include "Engine/Base/LogSink.h"

namespace Game::CityGenerator
{
using namespace ZeltUtils;

namespace
{
/// Metres that lanes are drawn out to find where they cross.
constexpr float LaneReach = 1000;
constexpr float WaypointHeight = 0.5f;
// Degrees within which two lanes, and the halves of a way, count as straight on.
constexpr float StraightLanes = 15;
constexpr float StraightRoute = 30;

// The order matters: `AddRoute` compares with `>=`, so a `Tested` way that passes is kept as well.
enum class Care
{
    None,
    Kept,   ///< later ways must not cross it
    Tested, ///< and it is dropped if it crosses an earlier one
};

/// The lanes of one direction of a road at the node, counted from the road's edge inwards.
class Carriageway
{
public:
    // Refers to the road's own vector, so what is changed through a lane is changed in the road.
    Carriageway(std::vector<ZeltRoute>& lanes, bool isRightSide) : _lanes(lanes), _isRightSide(isRightSide) {}

    int Count() const { return static_cast<int>(_lanes.size()); }
    // Of three lanes, number 0 is `_lanes[2]` on the right side and `_lanes[0]` on the left. The
    // exception for a bad number is caught in `RouteFrom`.
    ZeltRoute& operator[](int fromEdge) const
    {
        if (fromEdge < 0 || fromEdge >= Count())
            throw std::out_of_range(Format("expected a lane {0} among {1}", fromEdge + 1, Count()));
        return _lanes[_isRightSide ? Count() - 1 - fromEdge : fromEdge];
    }

private:
    std::vector<ZeltRoute>& _lanes;
    bool _isRightSide;
};

/// 0 for a single lane.
int PerSide(const RoadAtNode& road)
{
    return road.Road->Settings.LaneCount() / 2;
}

// With right-hand traffic an unflipped road arrives on its right side and leaves on its left.
// Flipping the road, changing the side of traffic or asking for the other direction each swaps the
// result.
Carriageway SideOf(const RoadAtNode& road, bool isArriving, const LaneRules& rules)
{
    const bool isRightSide = (road.IsFlipped == rules.LeftHandTraffic) == isArriving;
    // A single lane is stored as a left one, so the other direction gets the empty right side.
    return {isRightSide ? road.Road->Routes.Right : road.Road->Routes.Left, isRightSide};
}

/// The ways from one road, T, to each other road V in turn.
class Router
{
public:
    Router(ZeltNode& node, std::span<const RoadAtNode> roads, size_t index, const LaneRules& rules,
           std::vector<ZeltRoute>& kept)
        : _node(node), _roads(roads), _index(index), _rules(rules), _kept(kept), _from(roads[index]),
          _perSide(PerSide(_from)), _in(SideOf(_from, true, rules))
    {
    }

    void Run()
    {
        // With right-hand traffic an unflipped single-lane road has no arriving lane. With
        // left-hand traffic single-lane roads are left to the second pass of `Crossing`.
        if (_perSide == 0 && (!_from.IsFlipped || _rules.LeftHandTraffic))
            return;
        for (const RoadAtNode& to : _roads)
        {
            const Carriageway out = SideOf(to, false, _rules);
            if (&to == &_from || out.Count() == 0)
                continue;
            // The near-side turn is taken to be the next road in the list, wrapping round after
            // the last.
            _isNext = &to == &_roads[(_index + 1) % _roads.size()];
            if (_perSide == 0)
                AddRoute(0, out[to.IsFlipped ? out.Count() - 1 : 0], Care::None);
            else if (_perSide == PerSide(to))
                LeadLaneToLane(out);
            else if (_perSide > PerSide(to))
                _rules.LeftHandTraffic ? NarrowKeepingLeft(to, out) : NarrowKeepingRight(to, out);
            else
                _rules.LeftHandTraffic ? WidenKeepingLeft(to, out) : WidenKeepingRight(to, out);
        }
    }

    /// A way that is needed, whatever it crosses.
    void Lead(int lane, const ZeltRoute& to) { Record(lane, RouteBetween(lane, to, lane)); }

private:
    int LastId() const { return _perSide - 1; }
    // Ids run from 0 to `LastId()` and wrap. The count carries over from one target road to the
    // next, so each branch must leave it at 0 when its lanes are done.
    void IncrementRouteId() { _routeId = _routeId + 1 < _perSide ? _routeId + 1 : 0; }

    /// The innermost of several lanes does not take the near-side turn.
    bool SkipsLane()
    {
        // With right-hand traffic and just two roads, the next road is the way onwards and not a
        // turn, so no lane is skipped.
        const bool isTurn = _isNext && (_rules.LeftHandTraffic || _roads.size() != 2);
        if (!isTurn || _routeId == 0 || _routeId != LastId())
            return false;
        _routeId = 0;
        return true;
    }

    // With two lanes a side, the near-side turn gets lane 0 only: lane 1 has id 1, is skipped, and
    // the id returns to 0. Other roads get 0 to 0 and 1 to 1.
    void LeadLaneToLane(const Carriageway& out)
    {
        for (int lane = 0; lane < _perSide; ++lane)
            if (!SkipsLane())
            {
                AddRoute(lane, out[lane], Care::Tested);
                IncrementRouteId();
            }
    }

    /// Outer lanes take the near-side turn, the innermost all other ways.
    void NarrowKeepingRight(const RoadAtNode& to, const Carriageway& out)
    {
        // From two lanes into one, the next road takes lane 0 and skips lane 1. For any other road
        // lane 0 only advances the id, and lane 1, now with the last id, gets the way.
        int target = 0;
        for (int lane = 0; lane < _perSide; ++lane)
        {
            if (PerSide(to) == 0)
                AddRoute(lane, out[0], Care::Kept);
            else if (SkipsLane())
                continue;
            else if (!_isNext && _routeId == 0)
                IncrementRouteId();
            else
            {
                if (_isNext || _routeId == LastId())
                    AddRoute(lane, out[target], PerSide(to) == 1 ? Care::Kept : Care::Tested);
                IncrementRouteId();
                target = std::min(target + 1, out.Count() - 1);
            }
        }
    }

    /// The outermost lane fans out; the others keep their distance from the road's middle.
    void WidenKeepingRight(const RoadAtNode& to, const Carriageway& out)
    {
        // From two lanes into three, one is gained: lane 1 leads to lane 2, and lane 0 fans out to
        // 0 and 1. The ways of a fan share one id, so they are not tested against each other.
        const int gained = out.Count() - _perSide;
        for (int lane = 0; lane < _perSide; ++lane)
        {
            if (SkipsLane())
                continue;
            if (lane > 0)
                AddRoute(lane, out[lane + gained], Care::Tested);
            else if (!to.IsFlipped)
                for (int target = 0; target < out.Count() - 1; ++target)
                    AddRoute(lane, out[target], Care::Tested);
            else
                for (int target = _from.IsFlipped ? LastId() : gained; target >= 0; --target)
                    AddRoute(lane, out[target], Care::Tested);
            IncrementRouteId();
        }
    }

    // All lanes merge into one: the edge lane if T is flipped, otherwise the innermost.
    void NarrowKeepingLeft(const RoadAtNode& to, const Carriageway& out)
    {
        for (int step = 0; step < _perSide; ++step)
            AddRoute(_from.IsFlipped ? LastId() - step : step, out[_from.IsFlipped ? 0 : PerSide(to) - 1], Care::None);
    }

    // From two lanes into three with only V flipped, lane 0 leads to 0 and lane 1 to 1 and 2. With
    // V unflipped, lane 1 leads to 2 and lane 0 to 1 and 0. With both flipped, each lane keeps its
    // number and lane 2 gets nothing here.
    void WidenKeepingLeft(const RoadAtNode& to, const Carriageway& out)
    {
        const int innermost = out.Count() - 1;
        for (int step = 0; step < _perSide; ++step)
        {
            if (to.IsFlipped && _from.IsFlipped)
            {
                AddRoute(LastId() - step, out[LastId() - step], Care::None);
                continue;
            }
            // Into a road that begins here lanes are counted from the edge, into the others from the middle.
            for (int target = step; target <= (step == LastId() ? innermost : step); ++target)
                AddRoute(to.IsFlipped ? step : LastId() - step, out[to.IsFlipped ? target : innermost - target],
                         Care::None);
        }
    }

    /// A sign governs one lane, a light as many as it says.
    Ref<SceneObject> LightOf(int lane) const
    {
        const Ref<SceneObject> sign = _from.Road->SignAt(_node);
        const TrafficLight* light = sign ? sign->FindBelow<TrafficLight>(Inactive::Include) : nullptr;
        const bool isLight = light && light->LightCount > 0;
        const int governed = isLight ? light->LightCount : sign ? 1 : 0;
        // Lanes are covered from the innermost outwards. Of two lanes, lane 1 needs a count of at
        // least 1 and lane 0 at least 2, so a plain sign fails for lane 0. The lower bound of 0
        // serves single-lane roads, whose `LastId()` is -1.
        if (std::max(0, LastId() - lane) >= governed)
            throw std::out_of_range(Format("expected a light or a sign for {0} lanes at {1}, found one for {2}",
                                           _in.Count(), _node.Name(), governed));
        return isLight ? Ref(&light->GetSceneObject()) : sign;
    }

    Points CurveBetween(PointSpan from, PointSpan to) const
    {
        const Vector3 start = from.back();
        const Vector3 end = to.front();
        const Vector3 arriving = StepAt(from, from.size() - 1).Normalized();
        const Vector3 leaving = StepAt(to, 0).Normalized();
        Vector3 middle = _node.Position() + Vector3::Up * WaypointHeight;
        // Drawn towards the node, a way straight on would come too near to the oncoming one.
        if (Angle(arriving, leaving) <= StraightLanes)
            middle = (start + end) / 2;
        // The arriving lane is drawn forwards and the leaving one backwards. Where they meet, the
        // curve bends there, at the height chosen above; lanes that do not meet keep the fallback
        // point.
        if (const auto crossing = LineIntersection(start, start + arriving * LaneReach, end, end - leaving * LaneReach))
            middle = crossing->WithY(middle.Y);
        return CreateBezier(Points{start, middle, end}, _rules.IntersectionWaypointDistance);
    }

    ZeltRoute RouteBetween(int lane, const ZeltRoute& to, int routeId) const
    {
        return {routeId, CurveBetween(_in[lane].Waypoints, to.Waypoints), {to.Waypoints.front()}};
    }

    void Record(int lane, const ZeltRoute& route)
    {
        ZeltRoute& from = _in[lane];
        // `LightOf` may throw while the entry is being built, so a lane without a light adds
        // neither a way nor a route point.
        _node.IntersectionRoutes.push_back({route, from.Waypoints.back(), LightOf(lane), static_cast<int>(_index)});
        from.NewRoutePoints.push_back(route.Waypoints.front());
    }

    void AddRoute(int lane, const ZeltRoute& to, Care care)
    {
        const ZeltRoute route = RouteBetween(lane, to, _routeId);
        // A dropped way leaves no trace, and its lane may end up with none. The second pass looks
        // for such lanes.
        if (care >= Care::Tested && RouteIntersectionTest(route.Waypoints, _kept, _routeId, LastId()))
            return;
        Record(lane, route);
        if (care >= Care::Kept)
            _kept.push_back(route);
    }

    ZeltNode& _node;
    const std::span<const RoadAtNode> _roads;
    const size_t _index;
    const LaneRules& _rules;
    std::vector<ZeltRoute>& _kept;
    const RoadAtNode& _from;
    const int _perSide;
    const Carriageway _in;

    bool _isNext = false;
    int _routeId = 0;
};

class Crossing
{
public:
    Crossing(ZeltNode& node, std::span<const RoadAtNode> roads, const LaneRules& rules)
        : _node(node), _roads(roads), _rules(rules)
    {
    }

    // `Side` is asked anew in each round, because a failure in `RouteFrom` clears a road's routes.
    // Arriving lanes go first, as a way made for one may also serve a leaving lane.
    void Run()
    {
        for (size_t road = 0; road < _roads.size(); ++road)
            if (!_roads[road].Road->Routes.Left.empty())
                RouteFrom(road, &Router::Run);

        // Which lanes that leaves out depends on the order of the roads and the ends at which they begin.
        for (const bool isArriving : {true, false})
            for (size_t road = 0; road < _roads.size(); ++road)
                for (int lane = 0; lane < Side(road, isArriving).Count(); ++lane)
                    if (!HasWay(Side(road, isArriving)[lane], isArriving))
                        JoinStraightest(road, lane, isArriving);
    }

private:
    Carriageway Side(size_t road, bool isArriving) const { return SideOf(_roads[road], isArriving, _rules); }

    // On failure the ways this call kept are taken out again, so that they cannot block those of
    // later roads. Exceptions of other types pass through.
    void RouteFrom(size_t index, const std::function<void(Router&)>& work)
    {
        const size_t keptBefore = _kept.size();
        try
        {
            Router router(_node, _roads, index, _rules, _kept);
            work(router);
        }
        catch (const std::out_of_range& failure)
        {
            ZeltRoad& road = *_roads[index].Road;
            LogSink::Error("In " + road.Name() + ", error: " + failure.what());
            _kept.resize(keptBefore);
            road.ClearRoutes();
        }
    }

    // Ways are matched by their end points, so `Record` must store the arriving lane's last
    // waypoint, and a curve must end on the leaving lane's first.
    bool HasWay(const ZeltRoute& lane, bool isArriving) const
    {
        return std::ranges::any_of(_node.IntersectionRoutes, [&](const ZeltIntersectionRoute& way) {
            return isArriving ? way.FinalRoutePoint == lane.Waypoints.back()
                              : way.Route.Waypoints.back() == lane.Waypoints.front();
        });
    }

    /// Gives a lane a way to or from the nearest lane of the road that is most in line with its own.
    void JoinStraightest(size_t road, int lane, bool isArriving)
    {
        const auto outwards = [this](size_t index) {
            return _roads[index].Road->OtherEnd(_node).Position() - _node.Position();
        };
        std::vector<size_t> others;
        for (size_t other = 0; other < _roads.size(); ++other)
            if (other != road && Side(other, !isArriving).Count() > 0)
                others.push_back(other);
        if (others.empty())
            return;

        // Both directions point away from the node, so the widest angle is the straightest way:
        // 170 degrees wins over 90.
        const size_t other =
            std::ranges::max(others, {}, [&](size_t index) { return Angle(outwards(road), outwards(index)); });
        // Lane 2 joined to a road with two lanes on that side gets lane 1.
        const int otherLane = std::min(lane, Side(other, !isArriving).Count() - 1);
        // A way belongs to the road it arrives from. For a leaving lane that is the other road,
        // which then also bears a failure.
        if (isArriving)
            RouteFrom(road, [&](Router& router) { router.Lead(lane, Side(other, false)[otherLane]); });
        else
            RouteFrom(other, [&](Router& router) { router.Lead(otherLane, Side(road, false)[lane]); });
    }

    ZeltNode& _node;
    const std::span<const RoadAtNode> _roads;
    const LaneRules& _rules;
    std::vector<ZeltRoute> _kept;
};
}

// Adds to the node's ways without emptying them first, and those already there count in the second
// pass. `roads` must follow their order round the node, or the near-side turn is misjudged.
void CalculateLaneIntersection(ZeltNode& node, std::span<const RoadAtNode> roads, const LaneRules& rules)
{
    Crossing(node, roads, rules).Run();
}

// True if the proposed way crosses an active one that matters to it. `proposedRoute` must not be
// empty.
bool RouteIntersectionTest(PointSpan proposedRoute, std::span<const ZeltRoute> activeRoutes, int routeId,
                           int maxRouteId)
{
    const Vector3 middle = proposedRoute[proposedRoute.size() / 2];
    const float bend = Angle((middle - proposedRoute.front()).XZ(), (proposedRoute.back() - middle).XZ());
    // The innermost lane is never dropped, nor is a lane between it and the edge that bends by at
    // most 30 degrees. With one lane a side, id 0 is also the last, so nothing is tested.
    if (routeId == maxRouteId || (routeId > 0 && bend <= StraightRoute))
        return false;

    // With three lanes a side, lower ids are passed over too: a way with id 1 is tested against
    // those with id 2, but not 0.
    for (const ZeltRoute& other : activeRoutes)
        if (other.RouteId != routeId && !(maxRouteId == 2 && other.RouteId < routeId))
            for (size_t i = 1; i < proposedRoute.size(); ++i)
                if (IntersectsList(proposedRoute[i - 1], proposedRoute[i], other.Waypoints, false))
                    return true;
    return false;
}
}
