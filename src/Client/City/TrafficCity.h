#pragma once

#include "Client/City/LightMap.h"
#include "Client/City/Waypoints.h"
#include "Runtime/SerializableDictionary.h"

namespace Game
{
/// Waypoints in driving order; at least one, at most 256.
struct TrafficPath
{
    RECORD(TrafficPath)

    std::vector<TrafficWaypointRef> Waypoints;
};

/// One way across the intersection at a lane's end.
struct TrafficIntersectionPath
{
    RECORD(TrafficIntersectionPath)

    TrafficPath Path;
    /// The lane on which it ends.
    int NextRoadIndex = 0;
    uint8_t LaneIndexOnNextRoad = 0;
    /// Governs entering the path; none where a sign stands.
    Ref<Game::TrafficLight> TrafficLight;
};

struct TrafficLane
{
    RECORD(TrafficLane)

    static constexpr int NoRoad = std::numeric_limits<int>::max();

    TrafficPath LanePath;
    /// The lane that this one runs into if it has no intersection paths. With `NoRoad` it begins again.
    int NextRoadIndex = NoRoad;
    uint8_t LaneIndexOnNextRoad = 0;
    /// At most 255.
    std::vector<TrafficIntersectionPath> IntersectionPaths;
};

struct TrafficRoad
{
    RECORD(TrafficRoad)

    std::vector<TrafficLane> Lanes;
    /// Names the road in messages.
    std::string Name;
};

struct TrafficSidewalk
{
    RECORD(TrafficSidewalk)

    /// Metres.
    float Width = 0;
    /// A closed loop of at least one.
    std::vector<PedestrianWaypoint> Waypoints;
    /// The loop is interrupted between two waypoints, at which walkers turn back.
    bool IsConnectionBreak = false;
    int StartIndexConnectionBreak = 0;
    int EndIndexConnectionBreak = 0;
    /// A factor on how far a walker keeps from the middle line.
    float KOffsetFromCell = 1;
};

/// A kind of car. Its driver's ratios multiply the first three.
struct TrafficCarPreset
{
    RECORD(TrafficCarPreset)

    /// Metres a second.
    float MaxSpeed = 0;
    /// How fast it speeds up.
    float MaxPositiveVelocity = 0;
    float MaxNegativeVelocity = 0; ///< How fast it slows down.
    /// Where it drives, as a share of its lane's width from the left edge; 0 counts as the middle.
    float LaneShiftRatio = 0;
};

struct TrafficDriverPreset
{
    RECORD(TrafficDriverPreset)

    float MaxSpeedRatio = 1;
    float PositiveVelocityRatio = 1;
    float NegativeVelocityRatio = 1;
};

/// The lanes, sidewalks and light schedules that the generator baked. The game only reads it, and all its users share
/// the one of the city, so that they see each other's holds on the waypoints.
/// An index or id that leads nowhere is a fault of the baked data, and throws `std::out_of_range`.
struct TrafficCity
{
    RECORD(TrafficCity)

    /// Seconds before a light's change during which its green blinks.
    static constexpr int TimeToBlink = 3;

    TrafficCity() = default;
    TrafficCity(TrafficCity&&) = default;
    TrafficCity& operator=(TrafficCity&&) = default;

    /// An unknown id is logged and gives the first waypoint.
    const TrafficWaypoint& GetWaypoint(TrafficWaypointRef waypointRef) const;
    const PedestrianWaypoint& GetWaypoint(PedestrianWaypointRef waypointRef) const;

    /// At the end of a lane with several ways across the intersection, every call draws one anew.
    const TrafficWaypoint& GetNextWaypoint(const TrafficWaypoint& currentWaypoint) const;
    /// What follows the end of the path that the waypoint lies on; it draws like `GetNextWaypoint`.
    const TrafficPath& GetNextPath(const TrafficWaypoint& currentWaypoint, const TrafficLane& currentLane) const;
    /// The light of the intersection path that begins right after the waypoint, or none.
    Ref<TrafficLight> GetTrafficLight(const TrafficWaypoint& waypoint) const;
    const PedestrianWaypoint& GetNextPedestrianWaypoint(const PedestrianWaypoint& currentWaypoint,
                                                        bool isMovingForward) const;

    const TrafficLane& LaneOf(const TrafficWaypoint& waypoint) const;
    const TrafficPath& PathOf(const TrafficWaypoint& waypoint) const;

    /// Seconds that a car needs to cross an intersection.
    int TimeToCross = 0;
    std::vector<TrafficRoad> Roads;
    std::vector<TrafficSidewalk> Sidewalks;
    /// Keyed by `WaypointId`.
    SerializableDictionary<int, TrafficWaypoint> AllWaypoints;
    std::vector<TrafficLightCluster> LightClusters;
    /// Neither may be empty: a car draws one of each.
    std::vector<TrafficCarPreset> CarPresets;
    std::vector<TrafficDriverPreset> DriverPresets;
};
}
