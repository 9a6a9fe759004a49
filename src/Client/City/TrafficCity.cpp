/*
 * Walks the baked road network, in which paths refer to waypoints by id while each waypoint
 * carries the indices of its road, lane, path and place. Those indices lead back to the lane and
 * path that hold it, and from there to the waypoint after it or to the path that follows. Where a
 * lane ends at an intersection, the way on is drawn at random. Pedestrians go round their
 * sidewalk's loop instead, in either direction.
 */
#include "Client/City/TrafficCity.h"

#include "Engine/Base/Format.h"
#include "Runtime/Log.h"

namespace Game
{
// `CounterLock` is not listed: holds belong to the running game, not to the baked record.
DESCRIBE(TrafficWaypoint, FIELD(WaypointId), FIELD(RoadIndex), FIELD(LaneIndex), FIELD(PathIndex), FIELD(WaypointIndex),
         FIELD(LaneWidth), FIELD(Position));
DESCRIBE(PedestrianWaypoint, FIELD(SidewalkIndex), FIELD(WaypointIndex), FIELD(Position));
DESCRIBE(LightSettings, FIELD(Light), FIELD(Colors));
DESCRIBE(LightMap, FIELD(Lights));
DESCRIBE(TrafficLightCluster, FIELD(LightMap));
DESCRIBE(TrafficPath, FIELD(Waypoints));
DESCRIBE(TrafficIntersectionPath, FIELD(Path), FIELD(NextRoadIndex), FIELD(LaneIndexOnNextRoad), FIELD(TrafficLight));
DESCRIBE(TrafficLane, FIELD(LanePath), FIELD(NextRoadIndex), FIELD(LaneIndexOnNextRoad), FIELD(IntersectionPaths));
DESCRIBE(TrafficRoad, FIELD(Lanes), FIELD(Name));
DESCRIBE(TrafficSidewalk, FIELD(Width), FIELD(Waypoints), FIELD(IsConnectionBreak), FIELD(StartIndexConnectionBreak),
         FIELD(EndIndexConnectionBreak), FIELD(KOffsetFromCell));
DESCRIBE(TrafficCarPreset, FIELD(MaxSpeed), FIELD(MaxPositiveVelocity), FIELD(MaxNegativeVelocity),
         FIELD(LaneShiftRatio));
DESCRIBE(TrafficDriverPreset, FIELD(MaxSpeedRatio), FIELD(PositiveVelocityRatio), FIELD(NegativeVelocityRatio));
DESCRIBE(TrafficCity, FIELD(TimeToCross), FIELD(Roads), FIELD(Sidewalks), FIELD(AllWaypoints), FIELD(LightClusters),
         FIELD(CarPresets), FIELD(DriverPresets));

const TrafficWaypoint& TrafficCity::GetWaypoint(TrafficWaypointRef waypointRef) const
{
    if (const TrafficWaypoint* waypoint = AllWaypoints.Find(waypointRef.WaypointId))
        return *waypoint;
    // An empty table has no first waypoint to fall back on, so only then does an unknown id throw.
    const std::string problem = Format("No waypoint with id {0}", waypointRef.WaypointId);
    if (AllWaypoints.Count() == 0)
        throw std::out_of_range(problem);
    Log::Error(problem);
    return AllWaypoints.begin()->Value;
}

const PedestrianWaypoint& TrafficCity::GetWaypoint(PedestrianWaypointRef waypointRef) const
{
    return Sidewalks.at(waypointRef.SidewalkIndex).Waypoints.at(waypointRef.WaypointIndex);
}

const TrafficWaypoint& TrafficCity::GetNextWaypoint(const TrafficWaypoint& currentWaypoint) const
{
    const std::vector<TrafficWaypointRef>& path = PathOf(currentWaypoint).Waypoints;
    // In a path of three, index 1 leads to `path[2]`; index 2 fails 3 < 3 and goes on to the first
    // waypoint of the next path.
    const TrafficWaypointRef next = currentWaypoint.WaypointIndex + 1 < std::ssize(path)
                                        ? path[currentWaypoint.WaypointIndex + 1]
                                        : GetNextPath(currentWaypoint, LaneOf(currentWaypoint)).Waypoints.at(0);
    return AllWaypoints.At(next.WaypointId);
}

const TrafficPath& TrafficCity::GetNextPath(const TrafficWaypoint& currentWaypoint,
                                            const TrafficLane& currentLane) const
{
    // This must come first. A waypoint on an intersection path still names the lane it came from,
    // whose `IntersectionPaths` is not empty, so the draw below would send the car across again
    // instead of onto the next road.
    if (currentWaypoint.IsIntersectionPath())
    {
        const TrafficIntersectionPath& way = currentLane.IntersectionPaths.at(currentWaypoint.PathIndex);
        return Roads.at(way.NextRoadIndex).Lanes.at(way.LaneIndexOnNextRoad).LanePath;
    }
    if (!currentLane.IntersectionPaths.empty())
        return GetRandomElement(currentLane.IntersectionPaths).Path;
    // `NoRoad` is no valid index, so it has to be caught before the lookup in `Roads`.
    if (currentLane.NextRoadIndex == TrafficLane::NoRoad)
        return currentLane.LanePath;
    return Roads.at(currentLane.NextRoadIndex).Lanes.at(currentLane.LaneIndexOnNextRoad).LanePath;
}

Ref<TrafficLight> TrafficCity::GetTrafficLight(const TrafficWaypoint& waypoint) const
{
    const TrafficWaypoint& next = GetNextWaypoint(waypoint);
    // The light governs entry only: a car already on the crossing has a next waypoint with an
    // index above 0 and gets none.
    if (!next.IsIntersectionPath() || next.WaypointIndex != 0)
        return nullptr;
    return LaneOf(next).IntersectionPaths.at(next.PathIndex).TrafficLight;
}

const PedestrianWaypoint& TrafficCity::GetNextPedestrianWaypoint(const PedestrianWaypoint& currentWaypoint,
                                                                 bool isMovingForward) const
{
    const std::vector<PedestrianWaypoint>& loop = Sidewalks.at(currentWaypoint.SidewalkIndex).Waypoints;
    // At least 1, so that an empty loop reaches `at`, which throws, rather than a division by
    // zero. Adding the count keeps the step back from going negative: in a loop of five, index 0
    // backwards gives (0 - 1 + 5) % 5 = 4.
    const int count = std::max<int>(loop.size(), 1);
    return loop.at((currentWaypoint.WaypointIndex + (isMovingForward ? 1 : -1) + count) % count);
}

const TrafficLane& TrafficCity::LaneOf(const TrafficWaypoint& waypoint) const
{
    return Roads.at(waypoint.RoadIndex).Lanes.at(waypoint.LaneIndex);
}

const TrafficPath& TrafficCity::PathOf(const TrafficWaypoint& waypoint) const
{
    const TrafficLane& lane = LaneOf(waypoint);
    return waypoint.IsIntersectionPath() ? lane.IntersectionPaths.at(waypoint.PathIndex).Path : lane.LanePath;
}
}
