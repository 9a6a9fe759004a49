#pragma once

#include "CityGenerator/Graph/Routes.h"
#include "Client/City/CitySpacialMap.h"
#include "Client/City/CitySpots.h"
#include "Client/City/TrafficCity.h"

namespace Game::CityGenerator
{
class RoadGraph;

struct TrafficSettings : LaneRules
{
    RECORD(TrafficSettings)

    /// Throws `std::invalid_argument` with what it expected.
    void OnLoaded() const;

    // Each road that enters an intersection has a phase of its own: green, yellow, and red for all.
    int GreenSeconds = 8;
    int YellowSeconds = 2;
    int ClearSeconds = 2;
    int TimeToCross = 4;

    std::vector<TrafficCarPreset> CarPresets{{9.5f, 3, 7.5f, 0.5f}, {10.5f, 4, 8, 0.47f}, {8.5f, 3, 7, 0.54f}};
    std::vector<TrafficDriverPreset> DriverPresets{{1, 1, 1}, {0.85f, 0.8f, 1}, {1.15f, 1.25f, 1.2f}};
};

struct BakedTraffic
{
    /// Waypoints are counted in a byte.
    static constexpr size_t MostWaypoints = 256;

    TrafficCity City;
    CitySpacialMap Map;
    std::vector<CityPose> RespawnPoints;
};

/// Turns the linked lanes and the blocks' sidewalks into what the game reads: a road for each road and each connector
/// with lanes, in that order. Numbers the lights from 1 and switches them to the first second of their schedules.
/// Throws `std::length_error` for a lane with too many waypoints.
BakedTraffic BakeTraffic(const RoadGraph& graph, const TrafficSettings& settings);
}
