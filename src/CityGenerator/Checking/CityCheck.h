#pragma once

#include "CityGenerator/Geometry/Primitives.h"

#include <string>

namespace Engine
{
class SceneObject;
}

namespace Game
{
struct TrafficCity;
struct TrafficPath;
}

namespace Game::CityGenerator
{
/// Something in a finished city that a player would meet as a fault.
struct Finding
{
    /// "at (x, z): ...".
    std::string ToText() const;

    Vector3 Place;
    std::string Text;
};

Points PointsOf(const TrafficCity& city, const TrafficPath& path);

/// Checks that every lane can be reached from every other, no two ways that cross are open at once, and none turns or
/// climbs more than a car can.
std::vector<Finding> CheckTraffic(const TrafficCity& city);

/// Checks the traffic like `CheckTraffic`, and the city below an active root with its places: every light governs a
/// lane; there is ground under all that needs it; nothing blocks a lane; no house floats; a route leads to every place.
std::vector<Finding> CheckCity(SceneObject& root);

/// Opens a world and checks its city, its places and its things. The one that the game data is about must also have
/// every place that is demanded.
std::vector<std::string> CheckWorld(const std::string& world);
}
