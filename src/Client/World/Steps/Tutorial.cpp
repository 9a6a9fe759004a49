/*
 * Gathers what the tutorial works with from the other service groups and starts it. It mostly
 * hands over addresses and references, not new objects, so the step has to come after those that
 * make the player, the runner and the cargo. The tutorial is ended by the world's Ending signal,
 * ahead of the general disposal.
 */
#include "Client/World/Steps/Tutorial.h"

#include "Client/BikeDeliveryMissions/BikeDeliveryPoints.h"
#include "Client/City/ZeltGraph.h"
#include "Client/Stunts/Checks/SpeedCheck.h"
#include "Client/Tutorial/TutorialDependencies.h"
#include "Client/Tutorial/TutorialSystem.h"
#include "Client/World/Services/CityServices.h"
#include "Client/World/Services/GarageServices.h"
#include "Client/World/Services/InterfaceServices.h"
#include "Client/World/Services/MissionServices.h"
#include "Client/World/Services/RidingServices.h"
#include "Client/World/Services/StuntServices.h"
#include "Client/World/WorldServices.h"

namespace Game::Steps
{
void InitTutorial(WorldServices& world)
{
    // A city may hold no tutorial places, in which case the tutorial gets a null pointer. If there
    // are several, only the first is used.
    const auto& places = world.City.Graph->Places<TutorialDependencies>();
    MissionServices& missions = world.Missions;
    RidingServices& riding = world.Riding;
    TutorialSystem& tutorial = world.Interface.Tutorial;
    // Runner, Cargo and the local player are dereferenced to get their addresses, so an empty one
    // must not reach this call. The pointers lead into service groups that have to outlive the
    // tutorial.
    tutorial
        .Init({.Client = &world.Client,
               .Places = places.empty() ? nullptr : places.front(),
               .Player = &*riding.LocalPlayer,
               .Respawner = &riding.Respawner,
               .Nitro = &riding.Nitro,
               .StopAreas = riding.StopAreas,
               .Garages = &world.Garage.GaragesSystem,
               .Missions = &missions.Controller,
               .Tracker = &missions.Tracker,
               .Deliveries = &missions.Deliveries,
               .Runner = &*missions.Runner,
               .Cargo = &*missions.Cargo,
               .Pursuits = &missions.Pursuits,
               .BikeDeliveries = &missions.BikeDeliveries,
               .BikeDealers = &missions.BikeDealers,
               .BikeDeliveryPoints = world.City.Graph->BikeDeliveryMissions(),
               .SpeedChecks = world.City.Graph->SpeedChecks(),
               .AddSpeedCheck = world.Stunts.AddSpeedCheck,
               .StuntCheck = &world.Stunts.CheckModel,
               .Hud = world.Scene.Hud,
               .GarageHud = world.Scene.GarageHud,
               .StuntControls = world.Scene.StuntControls,
               .ServerTime = world.Params.ServerTimeSystem})
        .AddTo(world.Disposables);
    // A step undoes what it has changed, so it must end while all of that still stands.
    world.Ending.Subscribe([&tutorial] { tutorial.Dispose(); }).AddTo(world.Disposables);
}
}
