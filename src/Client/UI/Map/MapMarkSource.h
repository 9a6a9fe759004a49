#pragma once

#include "Client/UI/Map/MapMarkRecords.h"

#include <functional>

namespace Engine
{
class Camera;
}

namespace Game
{
class DistrictsConfig;
class MapMarkBase;
class MapMarkFactory;

/// A mark that ought to be on the map.
struct WantedMapMark
{
    /// What the map files it under. Marks that share a code come and go together.
    std::string Code;
    std::function<MapMarkBase&(const MapMarkFactory&)> Create;
    /// Its new places, if it is moved from outside.
    Observable<Vector3> Moved;
};

/// Where the marks of one kind come from: a row of the table in "World/MapMarkSources.cpp".
struct MapMarkSource
{
    MapMarkType Kind = MapMarkType::Player;
    /// The step of the tutorial from which on they are shown.
    int TutorialGate = 0;
    /// All that there should be now. The map makes those whose code it does not have.
    std::function<std::vector<WantedMapMark>()> Enumerate;
    /// The code whose marks are stale or gone, or "" for all. The map catches up at the end of the frame.
    Observable<std::string> Changed;
};

/// What each map of a world is initialised with.
struct MapBaseParams
{
    /// The map puts its own type in.
    MapSurface Surface;
    std::vector<MapMarkSource> Sources;
    /// Given for the markers over the city.
    Ref<Engine::Camera> Camera;
    /// None in a world without districts.
    Ref<const DistrictsConfig> Districts;
};
}
