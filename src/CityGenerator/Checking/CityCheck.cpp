/*
 * Examines a built city and gathers what is wrong with it as findings, each a place and a text.
 * CheckWorld opens a world, runs CheckCity on its scene and adds the checks of places, solids,
 * looks and races, all turned into text. CheckCity starts with CheckTraffic, which needs nothing
 * but the traffic data, and goes on to lights, ground and routes. The helpers append to one shared
 * list, so its order follows the order of the calls.
 */
#include "CityGenerator/Checking/CityCheck.h"

#include "CityGenerator/Checking/EdgeCheck.h"
#include "CityGenerator/Checking/LookCheck.h"
#include "CityGenerator/Checking/OpenWorld.h"
#include "CityGenerator/Checking/PlaceDemands.h"
#include "CityGenerator/Checking/SolidCheck.h"
#include "CityGenerator/Geometry/Curves.h"
#include "CityGenerator/Geometry/GroundRays.h"
#include "CityGenerator/Plan/RoundLaying.h"
#include "CityGenerator/Terrain/Foundations.h"
#include "Client/City/CitySpots.h"
#include "Client/City/Scenery/Scenery.h"
#include "Client/City/ZeltGraph.h"
#include "Client/Districts/DistrictsConfig.h"
#include "Engine/Base/Files.h"
#include "Engine/Base/Format.h"
#include "Engine/Base/Paths.h"
#include "Engine/Base/Records.h"
#include "Engine/Navigation/NavigationArea.h"
#include "Engine/Physics/Collider.h"
#include "Engine/Physics/Physics.h"
#include "Engine/Scene/Catalogue.h"
#include "WebContent/Content.h"

#include <numeric>
#include <set>

namespace Game::CityGenerator
{
using namespace ZeltUtils;

namespace
{
constexpr std::string_view MainWorld = "Varnholt";

/// Degrees from one step of a way to the next.
constexpr float SharpestTurn = 80;
/// Rise over run.
constexpr float SteepestGrade = 0.2f;
// Metres.
constexpr float ShortestStep = 1;
constexpr float HighestWaypoint = 1;
constexpr float HighestPlace = 30;
constexpr float HighestHouse = 0.5f;
// Also the height above the spot at which the spheres for bikes and people are centred: a car's
// sphere spans 0 to 1.8 m above its waypoint, a person's 0.65 to 1.15 m.
constexpr float CarRadius = 0.9f;
constexpr float BikeRadius = 0.7f;
constexpr float PersonRadius = 0.25f;
constexpr float FarthestFromRoutes = 40;

using Findings = std::vector<Finding>;
/// A road's index and a lane's.
using LaneId = std::pair<int, int>;
using Links = std::multimap<LaneId, LaneId>;

void ForEachLane(const TrafficCity& city, const std::function<void(LaneId, const TrafficLane&)>& visit)
{
    for (int road = 0; road < std::ssize(city.Roads); ++road)
        for (int lane = 0; lane < std::ssize(city.Roads[road].Lanes); ++lane)
            visit({road, lane}, city.Roads[road].Lanes[lane]);
}

const TrafficLane& LaneOf(const TrafficCity& city, LaneId id)
{
    return city.Roads.at(id.first).Lanes.at(id.second);
}

std::string NameOf(const TrafficCity& city, LaneId id)
{
    return Format("lane {0} of {1}", id.second, city.Roads[id.first].Name);
}

std::set<LaneId> Reached(const Links& links, LaneId start)
{
    std::set<LaneId> reached{start};
    for (std::vector<LaneId> open{start}; !open.empty();)
    {
        auto [link, end] = links.equal_range(open.back());
        // The iterators point into the links, so the open list may change during the loop. A lane
        // is pushed just when it is new to the set, which ends the search in circles.
        for (open.pop_back(); link != end; ++link)
            if (reached.insert(link->second).second)
                open.push_back(link->second);
    }
    return reached;
}

// Looks first for lanes without a way in or out, then for lanes without a round trip. Lanes need
// at least one waypoint, since findings are placed at the first or last.
void CheckNet(const TrafficCity& city, Findings& findings)
{
    Links forward;
    Links backward;
    ForEachLane(city, [&](LaneId id, const TrafficLane& lane) {
        for (const TrafficIntersectionPath& way : lane.IntersectionPaths)
            forward.emplace(id, LaneId(way.NextRoadIndex, way.LaneIndexOnNextRoad));
        // The direct successor counts just for a lane without ways across an intersection.
        if (lane.IntersectionPaths.empty() && lane.NextRoadIndex != TrafficLane::NoRoad)
            forward.emplace(id, LaneId(lane.NextRoadIndex, lane.LaneIndexOnNextRoad));
    });
    for (const auto& [from, to] : forward)
        backward.emplace(to, from);

    const size_t before = findings.size();
    ForEachLane(city, [&](LaneId id, const TrafficLane& lane) {
        if (!backward.contains(id))
            findings.push_back({PointsOf(city, lane.LanePath).front(), "nothing leads into " + NameOf(city, id)});
        if (!forward.contains(id))
            findings.push_back({PointsOf(city, lane.LanePath).back(), NameOf(city, id) + " leads nowhere"});
    });
    // Without links there is no lane to start from below.
    if (findings.size() > before || forward.empty())
        return; // all that follows would only repeat it

    const LaneId first = forward.begin()->first;
    // A lane in both sets can be reached from the first one and leads back to it. With links A to
    // B, B to A, B to C and C to C, no lane is a dead end, yet C is missing from the set gathered
    // backward from A and is reported.
    const std::set<LaneId> from = Reached(forward, first);
    const std::set<LaneId> to = Reached(backward, first);
    ForEachLane(city, [&](LaneId id, const TrafficLane& lane) {
        if (!from.contains(id) || !to.contains(id))
            findings.push_back({PointsOf(city, lane.LanePath).front(),
                                Format("no round trip leads from {0} to {1}", NameOf(city, first), NameOf(city, id))});
    });
}

// Reports the first sharp turn or steep grade and stops, so one course gives at most one finding.
// The points must not be empty.
void CheckCourse(PointSpan points, const std::string& name, Findings& findings)
{
    Vector3 place = points[0];
    // Zero until a step has been taken, so the first comparison relies on Angle staying within the
    // limit for a zero vector.
    Vector3 before;
    for (const Vector3 next : points)
    {
        const float run = GroundDistance(place, next);
        // The place stays where it is, so short steps add up: with points at 0, 0.4, 0.8 and 1.2
        // m, the step measured goes from 0 to 1.2.
        if (run < ShortestStep)
            continue; // cars pass over it
        const Vector3 step = next - place;
        if (const float turn = Angle(before.XZ(), step.XZ()); turn > SharpestTurn)
            return findings.push_back({place, Format("{0} turns by {1:F0} degrees", name, turn)});
        // The sign is dropped for the test and kept in the text: a drop of 3 m over a run of 10 m
        // exceeds the 2 m allowed and reads as -30%.
        if (std::abs(step.Y) > SteepestGrade * run)
            return findings.push_back({place, Format("{0} has a grade of {1:F0}%", name, 100 * step.Y / run)});
        before = step;
        place = next;
    }
}

// Checks each lane by itself, then each passage to a next lane, because a kink may lie just where
// the two meet.
void CheckCourses(const TrafficCity& city, Findings& findings)
{
    ForEachLane(city, [&](LaneId id, const TrafficLane& lane) {
        const Points own = PointsOf(city, lane.LanePath);
        CheckCourse(own, NameOf(city, id), findings);

        const auto checkLink = [&](PointSpan between, LaneId next) {
            const Points onward = PointsOf(city, LaneOf(city, next).LanePath);
            // Two points from either side give the passage a direction to arrive from and to leave
            // by; a lane with a single point gives that one.
            Points course(own.end() - std::min<ptrdiff_t>(2, std::ssize(own)), own.end());
            course.insert(course.end(), between.begin(), between.end());
            course.insert(course.end(), onward.begin(), onward.begin() + std::min<ptrdiff_t>(2, std::ssize(onward)));
            CheckCourse(course, Format("the way from {0} to {1}", NameOf(city, id), NameOf(city, next)), findings);
        };
        for (const TrafficIntersectionPath& way : lane.IntersectionPaths)
            checkLink(PointsOf(city, way.Path), {way.NextRoadIndex, way.LaneIndexOnNextRoad});
        if (lane.NextRoadIndex != TrafficLane::NoRoad)
            checkLink({}, {lane.NextRoadIndex, lane.LaneIndexOnNextRoad});
    });
}

// One light may govern several ways; ways without a light are left out.
std::multimap<int, Points> WaysByLight(const TrafficCity& city)
{
    std::multimap<int, Points> ways;
    ForEachLane(city, [&](LaneId, const TrafficLane& lane) {
        for (const TrafficIntersectionPath& way : lane.IntersectionPaths)
            if (way.TrafficLight)
                ways.emplace(way.TrafficLight->Id, PointsOf(city, way.Path));
    });
    return ways;
}

// The colours repeat, each light with its own period, so the pair repeats after the least common
// multiple. With green, red against red, green, red, the periods 2 and 3 give 6 seconds, and both
// are open at second 4. Whatever is not red counts as open. An empty list makes the multiple 0, so
// no remainder is taken.
bool AreOpenAtOnce(const LightSettings& a, const LightSettings& b)
{
    for (size_t second = 0; second < std::lcm(a.Colors.size(), b.Colors.size()); ++second)
        if (a.Colors[second % a.Colors.size()] != LightType::Red &&
            b.Colors[second % b.Colors.size()] != LightType::Red)
            return true;
    return false;
}

std::optional<Vector3> CrossingOf(const std::multimap<int, Points>& ways, int lightA, int lightB)
{
    for (auto [a, endA] = ways.equal_range(lightA); a != endA; ++a)
        for (auto [b, endB] = ways.equal_range(lightB); b != endB; ++b)
            for (size_t i = 1; i < a->second.size(); ++i)
                if (const auto crossing = IntersectsList(a->second[i - 1], a->second[i], b->second, false))
                    return crossing;
    return std::nullopt;
}

void CheckGreens(const TrafficCity& city, Findings& findings)
{
    const std::multimap<int, Points> ways = WaysByLight(city);
    // Lights are compared within their cluster. The order of ids takes each pair once and leaves
    // out a light with itself; ways are compared just for pairs that are open together.
    for (const TrafficLightCluster& cluster : city.LightClusters)
        for (const LightSettings& a : cluster.LightMap.Lights)
            for (const LightSettings& b : cluster.LightMap.Lights)
                if (a.Light->Id < b.Light->Id && AreOpenAtOnce(a, b))
                    if (const std::optional<Vector3> place = CrossingOf(ways, a.Light->Id, b.Light->Id))
                        findings.push_back({*place, Format("the lights {0} and {1} let cars cross each other's way",
                                                           a.Light->Id, b.Light->Id)});
}

bool HasGroundBelow(Vector3 place, float depth)
{
    // The search starts higher than the place, so one sunk slightly into the ground still finds
    // it. The difference is then negative and passes.
    const std::optional<float> ground = HeightBelow(place + Vector3::Up, LayerMask::FromStored({"Terrain", "Road"}));
    return ground && place.Y - *ground <= depth;
}

void CheckGround(const SceneObject& root, const TrafficCity& city, Findings& findings)
{
    const auto require = [&](Vector3 place, float depth, const std::string& what) {
        if (!HasGroundBelow(place, depth))
            findings.push_back({place, "there is no ground under " + what});
    };
    // Roads are not among them, so the surface under a waypoint does not count as an obstacle;
    // terrain that rises into the room above it does.
    const CastFilter obstacles{.Layers = LayerMask::FromStored({"Default", "Building", "Boundary", "Terrain", "Ramp"})};
    const auto requireRoom = [&](Vector3 place, float radius, const std::string& what) {
        for (const auto& obstacle : Physics::OverlapSphere(place + Vector3::Up * CarRadius, radius, obstacles))
            findings.push_back({place, obstacle->GetSceneObject().Path() + " is in the way on " + what});
    };
    for (const auto& [id, waypoint] : city.AllWaypoints)
    {
        const std::string lane = NameOf(city, {waypoint.RoadIndex, waypoint.LaneIndex});
        require(waypoint.Position, HighestWaypoint, "a waypoint of " + lane);
        requireRoom(waypoint.Position, CarRadius, lane);
    }
    for (const TrafficSidewalk& sidewalk : city.Sidewalks)
        for (const PedestrianWaypoint& waypoint : sidewalk.Waypoints)
        {
            require(waypoint.Position, HighestWaypoint, "a waypoint of a sidewalk");
            requireRoom(waypoint.Position, PersonRadius, "a sidewalk");
        }
    if (const CitySpots* spots = root.Find<CitySpots>())
        for (const CityPose& point : spots->RespawnPoints)
        {
            require(point.Position, HighestWaypoint, "a respawn point");
            requireRoom(point.Position, BikeRadius, "a respawn point");
        }
    for (const Ref<OnSpot>& place : root.FindAllBelow<OnSpot>())
        require(place->GetTransform().Position(), HighestPlace, place->GetSceneObject().Path());
    // A house with a foundation is passed over. Raising the place and the allowance by the same
    // HeadHeight leaves the limit at half a metre above the ground, but lets the search find
    // ground that lies above the house's origin.
    for (const Ref<BuildView>& house : root.FindAllBelow<BuildView>(Inactive::Include))
        if (!house->GetSceneObject().FindChild(FoundationName))
            require(house->GetTransform().Position() + Vector3::Up * HeadHeight, HeadHeight + HighestHouse,
                    house->GetSceneObject().Path());
}

std::vector<LaidRace> RacesOf(const std::string& world)
{
    const std::optional<std::string> text = Files::Read(Paths::Asset("worlds/" + world + "/Races.jsonc"));
    return Records::FromText<std::vector<LaidRace>>(text.value_or("[]"));
}

/// From the first garage; in a city without one, from its first place.
void CheckRoutes(const SceneObject& root, const ZeltGraph& city, Findings& findings)
{
    std::vector<Ref<OnSpot>> places = root.FindAllBelow<OnSpot>();
    // A landmark is only there to be seen.
    std::erase_if(places, [](const Ref<OnSpot>& place) { return place->GetSceneObject().Find<SceneryVisual>(); });
    NavigationArea* area = root.Find<NavigationArea>();
    // Comes before the test for places, so a missing mesh is reported even in a city without them.
    if (!area)
        return findings.push_back({{}, "the city has no navigation mesh"});
    if (places.empty())
        return;

    const NavigationMesh& mesh = area->GetMesh();
    const Vector3 origin = city.GarageBuildings().empty() ? places[0]->GetTransform().Position()
                                                          : city.GarageBuildings()[0]->EntryInGaragePoint();
    const std::optional<Vector3> start = mesh.NearestPoint(origin, FarthestFromRoutes);
    // Shared by all searches; just the status is read, and a path that is not complete counts as
    // no route.
    Points corners(1024);
    for (const Ref<OnSpot>& place : places)
    {
        const Vector3 position = place->GetTransform().Position();
        const std::optional<Vector3> goal = mesh.NearestPoint(position, FarthestFromRoutes);
        if (!start || !goal || mesh.FindPath(*start, *goal, corners).Status != PathStatus::Complete)
            findings.push_back({position, "no route leads to " + place->GetSceneObject().Path()});
    }
}
}

std::string Finding::ToText() const
{
    // Whole metres on the ground plane, without the height: a place at (12.4, 3, -7.6) reads as
    // (12, -8).
    return Format("at ({0:F0}, {1:F0}): {2}", Place.X, Place.Z, Text);
}

Points PointsOf(const TrafficCity& city, const TrafficPath& path)
{
    Points points;
    for (const TrafficWaypointRef waypoint : path.Waypoints)
        points.push_back(city.GetWaypoint(waypoint).Position);
    return points;
}

std::vector<Finding> CheckTraffic(const TrafficCity& city)
{
    Findings findings;
    CheckNet(city, findings);
    CheckCourses(city, findings);
    CheckGreens(city, findings);
    return findings;
}

std::vector<Finding> CheckCity(SceneObject& root)
{
    const ZeltGraph& city = *Ref(root.Find<ZeltGraph>());
    Findings findings = CheckTraffic(city.TrafficCity());

    const std::multimap<int, Points> ways = WaysByLight(city.TrafficCity());
    for (const Ref<TrafficLight>& light : root.FindAllBelow<TrafficLight>(Inactive::Include))
        if (!ways.contains(light->Id))
            findings.push_back({light->Position(), light->GetSceneObject().Path() + " governs no lane"});
    CheckGround(root, city.TrafficCity(), findings);
    CheckRoutes(root, city, findings);
    return findings;
}

std::vector<std::string> CheckWorld(const std::string& world)
{
    SceneObject& root = OpenWorld(world);
    std::vector<std::string> texts;
    if (world == MainWorld)
        texts = MissingPlaces(root, *Content::LoadShipped(),
                              *Catalogue::Get<DistrictsConfig>("worlds/" + world + "/places/Districts"));
    std::ranges::move(PlacesInEachOthersZones(root), std::back_inserter(texts));
    for (const Finding& finding : CheckCity(root))
        texts.push_back(finding.ToText());
    // Comes after CheckCity, which so sees the sectors as the world was opened, while solids and
    // looks are examined after this call.
    ShowAllSectors(root);
    for (const auto check : {CheckSolids, CheckLooks})
        for (const Finding& finding : check(root))
            texts.push_back(finding.ToText());
    for (const LaidRace& race : RacesOf(world))
        for (const Finding& finding : CheckEdges(race.Line))
            texts.push_back(finding.ToText());
    return texts;
}
}
