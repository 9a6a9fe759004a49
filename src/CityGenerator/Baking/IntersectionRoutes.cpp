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

enum class Care
{
    None,
    Kept,         ///< later ways must not cross it
    Tested,       ///< and it is dropped if it crosses an earlier one
    Straightened, ///< and between lanes that are in line it is not drawn towards the node
};

/// The lanes of one direction of a road at the node, counted from the road's edge inwards.
class Carriageway
{
public:
    Carriageway(std::vector<ZeltRoute>& lanes, bool isRightSide) : _lanes(lanes), _isRightSide(isRightSide) {}

    int Count() const { return static_cast<int>(_lanes.size()); }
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

/// The ways from one road, T, to each other road V in turn.
class Router
{
public:
    Router(ZeltNode& node, std::span<const RoadAtNode> roads, size_t index, const LaneRules& rules,
           std::vector<ZeltRoute>& kept)
        : _node(node), _roads(roads), _index(index), _rules(rules), _kept(kept), _from(roads[index]),
          _perSide(PerSide(_from)), _in(SideOf(_from, true))
    {
    }

    void Run()
    {
        if (_perSide == 0 && (!_from.IsFlipped || _rules.LeftHandTraffic))
            return;
        for (const RoadAtNode& to : _roads)
        {
            const bool leadsAway = PerSide(to) > 0 || to.IsFlipped == _rules.LeftHandTraffic;
            if (&to == &_from || to.Road->Routes.Left.empty() || !leadsAway)
                continue;
            _isNext = &to == &_roads[(_index + 1) % _roads.size()];
            const Carriageway out = SideOf(to, false);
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

private:
    /// 0 for a single lane.
    static int PerSide(const RoadAtNode& road) { return road.Road->Settings.LaneCount() / 2; }

    Carriageway SideOf(const RoadAtNode& road, bool isArriving) const
    {
        const bool isRightSide = PerSide(road) > 0 && (road.IsFlipped == _rules.LeftHandTraffic) == isArriving;
        return {isRightSide ? road.Road->Routes.Right : road.Road->Routes.Left, isRightSide};
    }

    int LastId() const { return _perSide - 1; }
    void IncrementRouteId() { _routeId = _routeId + 1 < _perSide ? _routeId + 1 : 0; }

    /// The innermost of several lanes does not take the near-side turn.
    bool SkipsLane()
    {
        const bool isTurn = _isNext && (_rules.LeftHandTraffic || _roads.size() != 2);
        if (!isTurn || _routeId == 0 || _routeId != LastId())
            return false;
        _routeId = 0;
        return true;
    }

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
        const int gained = out.Count() - _perSide;
        for (int lane = 0; lane < _perSide; ++lane)
        {
            if (SkipsLane())
                continue;
            if (lane > 0)
                AddRoute(lane, out[lane + gained], Care::Straightened);
            else if (!to.IsFlipped)
                for (int target = 0; target < out.Count() - 1; ++target)
                    AddRoute(lane, out[target], Care::Straightened);
            else
                for (int target = _from.IsFlipped ? LastId() : gained; target >= 0; --target)
                    AddRoute(lane, out[target], Care::Straightened);
            IncrementRouteId();
        }
    }

    void NarrowKeepingLeft(const RoadAtNode& to, const Carriageway& out)
    {
        for (int step = 0; step < _perSide; ++step)
            AddRoute(_from.IsFlipped ? LastId() - step : step, out[_from.IsFlipped ? 0 : PerSide(to) - 1], Care::None);
    }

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
        if (std::max(0, LastId() - lane) >= governed)
            throw std::out_of_range(Format("expected a light or a sign for {0} lanes at {1}, found one for {2}",
                                           _in.Count(), _node.Name(), governed));
        return isLight ? Ref(&light->GetSceneObject()) : sign;
    }

    Points CurveBetween(PointSpan from, PointSpan to, bool mayBeStraight) const
    {
        const Vector3 start = from.back();
        const Vector3 end = to.front();
        const Vector3 arriving = StepAt(from, from.size() - 1).Normalized();
        const Vector3 leaving = StepAt(to, 0).Normalized();
        Vector3 middle = _node.Position() + Vector3::Up * WaypointHeight;
        if (mayBeStraight && Angle(arriving, leaving) <= StraightLanes)
            middle = (start + end) / 2;
        if (const auto crossing = LineIntersection(start, start + arriving * LaneReach, end, end - leaving * LaneReach))
            middle = crossing->WithY(middle.Y);
        return CreateBezier(Points{start, middle, end}, _rules.IntersectionWaypointDistance);
    }

    void AddRoute(int lane, const ZeltRoute& to, Care care)
    {
        ZeltRoute& from = _in[lane];
        const ZeltRoute route{.RouteId = _routeId,
                              .Waypoints = CurveBetween(from.Waypoints, to.Waypoints, care == Care::Straightened),
                              .NewRoutePoints = {to.Waypoints.front()}};
        if (care >= Care::Tested && RouteIntersectionTest(route.Waypoints, _kept, _routeId, LastId()))
            return;
        _node.IntersectionRoutes.push_back({route, from.Waypoints.back(), LightOf(lane), static_cast<int>(_index)});
        if (care >= Care::Kept)
            _kept.push_back(route);
        from.NewRoutePoints.push_back(route.Waypoints.front());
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
}

void CalculateLaneIntersection(ZeltNode& node, std::span<const RoadAtNode> roads, const LaneRules& rules)
{
    std::vector<ZeltRoute> kept;
    for (size_t index = 0; index < roads.size(); ++index)
    {
        ZeltRoad& road = *roads[index].Road;
        const size_t keptBefore = kept.size();
        try
        {
            if (!road.Routes.Left.empty())
                Router(node, roads, index, rules, kept).Run();
        }
        catch (const std::out_of_range& failure)
        {
            LogSink::Error("In " + road.Name() + ", error: " + failure.what());
            kept.resize(keptBefore);
            road.ClearRoutes();
        }
    }
}

bool RouteIntersectionTest(PointSpan proposedRoute, std::span<const ZeltRoute> activeRoutes, int routeId,
                           int maxRouteId)
{
    const Vector3 middle = proposedRoute[proposedRoute.size() / 2];
    const float bend = Angle((middle - proposedRoute.front()).XZ(), (proposedRoute.back() - middle).XZ());
    if (routeId == maxRouteId || (routeId > 0 && bend <= StraightRoute))
        return false;

    for (const ZeltRoute& other : activeRoutes)
        if (other.RouteId != routeId && !(maxRouteId == 2 && other.RouteId < routeId))
            for (size_t i = 1; i < proposedRoute.size(); ++i)
                if (IntersectsList(proposedRoute[i - 1], proposedRoute[i], other.Waypoints, false))
                    return true;
    return false;
}
}
