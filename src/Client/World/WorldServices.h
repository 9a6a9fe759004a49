#pragma once

#include "Client/World/WorldEntryPoint.h"

namespace Game
{
struct CityServices;
struct EventServices;
struct GarageServices;
struct GoalServices;
struct InterfaceServices;
struct MissionServices;
struct RidingServices;
struct SessionServices;
struct StuntServices;
struct TrafficServices;

/// All that the steps of a world share. A system that stands in the scene is a field of `WorldScene`; any other is a
/// member of its group in "World/Services", whose header only the steps that use it include.
struct WorldServices
{
    const ClientServices& Client;
    const WorldEntryPointParams& Params;
    const WorldScene& Scene;
    /// Takes all that a step starts, and ends it in the same order when the world is unloaded.
    DisposableGroup& Disposables;
    /// The world is about to be unloaded, or the application to quit. All its systems still stand.
    Observable<> Ending;

    SessionServices& Session;
    CityServices& City;
    RidingServices& Riding;
    TrafficServices& Traffic;
    GarageServices& Garage;
    StuntServices& Stunts;
    MissionServices& Missions;
    EventServices& Events;
    GoalServices& Goals;
    InterfaceServices& Interface;
};
}
