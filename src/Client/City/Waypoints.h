#pragma once

#include "Engine/Base/RecordDesc.h"
#include "Engine/Base/Vector3.h"
#include "Runtime/CounterLock.h"

namespace Game
{
/// Names a car waypoint for `TrafficCity::GetWaypoint`. In files it is the id alone.
struct TrafficWaypointRef
{
    using Stored = int;
    static TrafficWaypointRef FromStored(int id) { return {id}; }
    int ToStored() const { return WaypointId; }
    bool operator==(const TrafficWaypointRef&) const = default;

    int WaypointId = 0;
};

struct TrafficWaypoint
{
    RECORD(TrafficWaypoint)

    static constexpr uint8_t OnLanePath = 255;

    bool IsIntersectionPath() const { return PathIndex != OnLanePath; }
    bool operator==(const TrafficWaypoint& other) const { return WaypointId == other.WaypointId; }

    int WaypointId = 0;
    int RoadIndex = 0;
    uint8_t LaneIndex = 0;
    /// Which of the lane's intersection paths it lies on.
    uint8_t PathIndex = OnLanePath;
    /// Its place in its path.
    uint8_t WaypointIndex = 0;
    /// Metres.
    float LaneWidth = 0;
    Vector3 Position;
    /// Held by the cars that are on it or about to be.
    mutable Game::CounterLock CounterLock;
};

/// Names a sidewalk waypoint for `TrafficCity::GetWaypoint`. In files: `[sidewalk, waypoint]`.
struct PedestrianWaypointRef
{
    using Stored = std::array<uint16_t, 2>;
    static PedestrianWaypointRef FromStored(const Stored& indices) { return {indices[0], indices[1]}; }
    Stored ToStored() const { return {SidewalkIndex, WaypointIndex}; }
    bool operator==(const PedestrianWaypointRef&) const = default;

    uint16_t SidewalkIndex = 0;
    uint16_t WaypointIndex = 0;
};

struct PedestrianWaypoint
{
    RECORD(PedestrianWaypoint)

    uint16_t SidewalkIndex = 0;
    /// Its place in its sidewalk's loop.
    uint16_t WaypointIndex = 0;
    Vector3 Position;
    /// Held by the pedestrians that walk towards it.
    mutable Game::CounterLock CounterLock;
};
}
