/*
 * Turns the graph's linked lanes into flat lists of roads, lanes and waypoints that refer to each
 * other by number, along with light schedules, sidewalks and respawn points. One `Baker` holds the
 * result while it grows. It first adds the lanes of roads and connectors and notes where they
 * begin and end, because links arrive as positions and can be resolved only once the lanes have
 * numbers. Then it fills in what follows each lane, lays the ways across intersections and
 * schedules their lights. Sidewalks come last and need nothing from the lanes.
 */
#include "CityGenerator/Baking/TrafficBaker.h"

#include "CityGenerator/Blocks/ZeltCell.h"
#include "CityGenerator/Graph/RoadGraph.h"
#include "Engine/Base/Format.h"

#include <map>

namespace Game::CityGenerator
{
using namespace ZeltUtils;

DESCRIBE_DERIVED(TrafficSettings, LaneRules, FIELD(GreenSeconds), FIELD(YellowSeconds), FIELD(ClearSeconds),
                 FIELD(TimeToCross), FIELD(CarPresets), FIELD(DriverPresets));

void TrafficSettings::OnLoaded() const
{
    if (CarPresets.empty() || DriverPresets.empty())
        throw std::invalid_argument("at least one kind of car and one of driver");
    // With these limits green lasts at least 1 second, so a cycle is never 0 long and `AddLights`
    // can divide by it.
    if (TimeToCross < 1 || GreenSeconds < TimeToCross || YellowSeconds < 0 || ClearSeconds < 0)
        throw std::invalid_argument("a green that lasts as long as a car needs to cross, and no time below 0");
    if (IntersectionWaypointDistance < 1 || CrossWalkTrafficStopDistance < 0)
        throw std::invalid_argument("waypoints at least 1 m apart, and a stop distance of 0 or more");
}

namespace
{
constexpr float PedestrianSpacing = 5;
/// Where on a sidewalk people walk, in shares of its width from the road: behind the lamps and the clutter.
constexpr float WalkingLine = 0.7f;
constexpr float WalkingSpread = 0.4f;
/// Seconds by which each intersection's cycle is ahead of the one before, so that the city does not switch as one.
constexpr int ClusterLead = 7;

// Indices rather than a pointer, since the lists of roads and lanes move in memory as they grow.
struct LaneId
{
    int Road = 0;
    uint8_t Lane = 0;
};

/// Links come as places, which are copies to the last bit.
using LanesByPlace = std::map<std::array<float, 3>, LaneId>;

// An array brings the ordering that the map needs. Places are compared exactly, so a difference in
// the last bit makes another key.
std::array<float, 3> KeyOf(Vector3 place)
{
    return {place.X, place.Y, place.Z};
}

class Baker
{
public:
    explicit Baker(const TrafficSettings& settings) : _settings(settings) {}

    // Moves the result out at the end, so a `Baker` is good for one run.
    BakedTraffic Run(const RoadGraph& graph)
    {
        _baked.City.TimeToCross = _settings.TimeToCross;
        _baked.City.CarPresets = _settings.CarPresets;
        _baked.City.DriverPresets = _settings.DriverPresets;

        for (const auto& road : graph.Roads())
        {
            AddRoad(road->Name(), road->Routes, road->Settings.LaneWidth);
            AddRespawnPoints(*road);
        }
        // A node without roads has no traffic either, which is what makes `ConnectedRoads()[0]`
        // valid below.
        for (const auto& node : graph.Nodes())
            if (HasTraffic(*node))
                AddRoad(node->Name(), node->Routes, node->ConnectedRoads()[0]->Settings.LaneWidth);
        // Only after both loops: a road's lane leads into a connector, and connectors are added
        // after the roads.
        LinkLanes();
        for (const auto& node : graph.Nodes())
        {
            AddIntersectionPaths(*node);
            AddLights(*node);
        }
        for (const RoadGraph::Block& block : graph.Blocks())
            AddSidewalk(*block.Cell);
        return std::move(_baked);
    }

private:
    static bool HasTraffic(const ZeltNode& node)
    {
        return std::ranges::any_of(node.ConnectedRoads(), [](const auto& road) { return !road->Routes.Left.empty(); });
    }

    // The reference holds until a road or a lane is added.
    TrafficLane& LaneOf(LaneId id) { return _baked.City.Roads[id.Road].Lanes[id.Lane]; }

    TrafficPath AddPath(PointSpan points, LaneId lane, uint8_t pathIndex, float laneWidth)
    {
        // Checked before anything is added. With 256 points the last index is 255, the highest
        // that a byte holds.
        if (points.size() > BakedTraffic::MostWaypoints)
            throw std::length_error(Format("Expected at most {0} waypoints on a lane of {1}, got {2}",
                                           BakedTraffic::MostWaypoints, _baked.City.Roads[lane.Road].Name,
                                           points.size()));
        TrafficPath path;
        for (const Vector3 point : points)
        {
            // The count so far is the next free number, so ids run from 0 without gaps across the
            // whole city.
            const int id = _baked.City.AllWaypoints.Count();
            _baked.City.AllWaypoints.Add(id, {.WaypointId = id,
                                              .RoadIndex = lane.Road,
                                              .LaneIndex = lane.Lane,
                                              .PathIndex = pathIndex,
                                              .WaypointIndex = static_cast<uint8_t>(path.Waypoints.size()),
                                              .LaneWidth = laneWidth,
                                              .Position = point});
            path.Waypoints.push_back({id});
            // The waypoint is also filed under the map cell it lies in, by the same id.
            CellAt(point).Waypoints.push_back({id});
        }
        return path;
    }

    CitySpacialMap::Cell& CellAt(Vector3 place) { return _baked.Map.GetOrCreateCell(_baked.Map.ToGridIndex(place)); }

    void AddRoad(const std::string& name, const ZeltRouteData& routes, float laneWidth)
    {
        // Roads without lanes get no entry, so an index here can be lower than the road's place in
        // the graph.
        if (routes.Left.empty())
            return;
        const int index = static_cast<int>(_baked.City.Roads.size());
        // The entry must exist before its paths are added, because `AddPath` reads its name for
        // the error text. The reference stays valid, as `AddPath` adds no roads.
        TrafficRoad& road = _baked.City.Roads.emplace_back(TrafficRoad{.Name = name});
        for (const std::vector<ZeltRoute>* side : {&routes.Left, &routes.Right})
            for (const ZeltRoute& route : *side)
            {
                // Left lanes are numbered first: with two on each side, the right ones are 2 and
                // 3.
                const LaneId id{index, static_cast<uint8_t>(road.Lanes.size())};
                road.Lanes.push_back(
                    {.LanePath = AddPath(route.Waypoints, id, TrafficWaypoint::OnLanePath, laneWidth)});
                // `emplace` keeps the first entry, so if two lanes begin at the same place, links
                // lead to the one added earlier.
                _beginningAt.emplace(KeyOf(route.Waypoints.front()), id);
                _endingAt.emplace(KeyOf(route.Waypoints.back()), id);
                _lanes.emplace_back(id, &route);
            }
    }

    /// Across connectors. A lane that enters an intersection names its own end, where no lane begins.
    void LinkLanes()
    {
        for (const auto& [id, route] : _lanes)
            for (const Vector3 start : route->NewRoutePoints)
                if (const auto next = _beginningAt.find(KeyOf(start)); next != _beginningAt.end())
                {
                    // If several links of a lane are found, the last one counts.
                    LaneOf(id).NextRoadIndex = next->second.Road;
                    LaneOf(id).LaneIndexOnNextRoad = next->second.Lane;
                }
    }

    void AddIntersectionPaths(const ZeltNode& node)
    {
        for (const ZeltIntersectionRoute& way : node.IntersectionRoutes)
        {
            // A way is tied to its roads by two places: `FinalRoutePoint` is where the arriving
            // lane ends, and the last waypoint is where the next lane begins.
            const auto from = _endingAt.find(KeyOf(way.FinalRoutePoint));
            const auto to = _beginningAt.find(KeyOf(way.Route.Waypoints.back()));
            if (from == _endingAt.end() || to == _beginningAt.end())
                continue; // one of its roads has lost its lanes since

            TrafficLane& lane = LaneOf(from->second);
            const float width = _baked.City.GetWaypoint(lane.LanePath.Waypoints[0]).LaneWidth;
            // The place this way will have in the lane's list. Its waypoints carry the same number
            // as their path index, which tells them from those on the lane itself.
            const auto index = static_cast<uint8_t>(lane.IntersectionPaths.size());
            lane.IntersectionPaths.push_back({.Path = AddPath(way.Route.Waypoints, from->second, index, width),
                                              .NextRoadIndex = to->second.Road,
                                              .LaneIndexOnNextRoad = to->second.Lane,
                                              .TrafficLight = way.Light->Find<TrafficLight>()});
        }
    }

    void AddLights(const ZeltNode& node)
    {
        // Each light once, in the order in which the ways first name it; several ways can share
        // one.
        std::vector<Ref<TrafficLight>> lights;
        for (const ZeltIntersectionRoute& way : node.IntersectionRoutes)
            if (const Ref light = way.Light->Find<TrafficLight>(); light && std::ranges::count(lights, light) == 0)
                lights.push_back(light);
        if (lights.empty())
            return;

        // By default 8 + 2 + 2 = 12 seconds, so an intersection with four lights has a cycle of
        // 48.
        const int phase = _settings.GreenSeconds + _settings.YellowSeconds + _settings.ClearSeconds;
        const int cycle = phase * static_cast<int>(lights.size());
        // Read before the new cluster is added, so the first cluster starts with a lead of 0 and
        // the second with 7.
        int lead = ClusterLead * static_cast<int>(_baked.City.LightClusters.size());
        LightMap& map = _baked.City.LightClusters.emplace_back().LightMap;
        for (const Ref<TrafficLight>& light : lights)
        {
            // One colour for each second of the cycle. What the green and yellow below leave over
            // stays red, including the clearing time.
            std::vector<LightType> colors(cycle, LightType::Red);
            // The inner fill returns the place after the last green, where the yellow begins.
            std::fill_n(std::fill_n(colors.begin(), _settings.GreenSeconds, LightType::Green), _settings.YellowSeconds,
                        LightType::Yellow);
            // Starts the light `lead` seconds into its schedule.
            std::ranges::rotate(colors, colors.begin() + lead % cycle);
            // Puts the next light one phase later. In a cycle of 48 with a first lead of 0, the
            // second light has 36 and turns green after 12 seconds; the third has 72, which wraps
            // to 24, and turns green after 24.
            lead += cycle - phase;

            light->Init(++_lightCount);
            // Must come before the colours are moved into the map.
            light->UpdateState(false, colors[0]);
            map.Lights.push_back({light, std::move(colors)});
        }
    }

    void AddSidewalk(const ZeltCell& cell)
    {
        const CellSettings& settings = cell.Settings;
        const std::optional<CellOutline> outline =
            cell.Made().SideWalk ? CellOutline::Of(cell.Cycle(), settings.SideWalkWidth) : std::nullopt;
        if (!outline)
            return;
        // Like the lots, it keeps its distance from a parking bay, so that nobody walks through the cars.
        const auto areas = outline->LotAreasInsideSideWalk(WalkingLine * settings.SideWalkWidth);
        if (areas.empty())
            return;
        Points loop = PositionsOf(areas[0]);
        // Repeats the first corner so that the path also runs along the closing side.
        loop.push_back(loop.front());
        Points points = CalculatePointsAlongPath(loop, PedestrianSpacing);
        // The last step may end almost where the loop began. A point less than 2.5 from the first
        // is dropped, so that the two do not crowd each other.
        if (Distance(points.back(), points.front()) < PedestrianSpacing / 2)
            points.pop_back();
        for (Vector3& point : points)
            point.Y = cell.GroundHeightAt(point);

        // The sidewalk is appended only at the end, so the current size is already its index.
        const auto index = static_cast<uint16_t>(_baked.City.Sidewalks.size());
        TrafficSidewalk sidewalk{.Width = settings.SideWalkWidth, .KOffsetFromCell = WalkingSpread};
        for (const Vector3 point : points)
        {
            const auto place = static_cast<uint16_t>(sidewalk.Waypoints.size());
            sidewalk.Waypoints.push_back({.SidewalkIndex = index, .WaypointIndex = place, .Position = point});
            CellAt(point).PedestrianWaypoints.push_back({index, place});
        }
        _baked.City.Sidewalks.push_back(std::move(sidewalk));
    }

    /// Also where no cars drive, since a bike crashes there as well. None is at an end, which may face a crossing.
    void AddRespawnPoints(const ZeltRoad& road)
    {
        constexpr float Spacing = 15;
        if (road.SnipPoints().empty())
            return;
        // Half a lane less than half the full width: with a centre of 1 and four lanes of 3, (1 +
        // 9) / 2 = 5 from the middle line.
        const float offset = (road.Settings.CenterWidth() +
                              road.Settings.LaneWidth * static_cast<float>(road.Settings.LaneCount() - 1)) /
                             2;
        const float side = _settings.LeftHandTraffic ? -offset : offset;
        // On the reversed line `RightOf` points the other way, so the second pass covers the
        // opposite side of the road.
        for (const Points& line : {road.SnipPoints(), Reversed(road.SnipPoints())})
        {
            WalkPath(line, Spacing, Math::Infinity, [&](Vector3 point, Vector3 direction) {
                // The heading is 0 along +Z and 90 along +X.
                if (point != line.front())
                    _baked.RespawnPoints.push_back(
                        {point + RightOf(direction) * side, Math::Degrees(std::atan2(direction.X, direction.Z))});
            });
            if (road.Settings.Lanes == LaneType::OneLane)
                return;
        }
    }

    const TrafficSettings& _settings;
    BakedTraffic _baked;
    // Points into the graph's own routes, which must not change during a run.
    std::vector<std::pair<LaneId, const ZeltRoute*>> _lanes;
    LanesByPlace _beginningAt;
    LanesByPlace _endingAt;
    int _lightCount = 0;
};
}

// A fresh `Baker` for each call, so the lights are counted from 1 again.
BakedTraffic BakeTraffic(const RoadGraph& graph, const TrafficSettings& settings)
{
    return Baker(settings).Run(graph);
}
}
