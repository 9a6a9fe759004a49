/*
 * Makes the car and pedestrian spawners and connects the navigator to the tracked position. Both
 * spawners follow the same path: Make builds one from the scene's settings, the city graph and the
 * local player, then Start ties it to the world's lifetime and applies the build's traffic switch.
 * The city graph and the local player are dereferenced here, so both must exist before these steps
 * run.
 */
#include "Client/World/Steps/Traffic.h"

#include "Client/AuthSystem/BuildInfoSettings.h"
#include "Client/City/ZeltGraph.h"
#include "Client/Navigation/Navigator.h"
#include "Client/World/Services/CityServices.h"
#include "Client/World/Services/MissionServices.h"
#include "Client/World/Services/RidingServices.h"
#include "Client/World/Services/TrafficServices.h"
#include "Client/World/WorldServices.h"
#include "WebContent/Content.h"

namespace Game::Steps
{
namespace
{
// Shared by both spawners through their base class. It must follow Make, since it takes the
// finished object.
void Start(TrafficBaseSpawner& spawner, WorldServices& world)
{
    Disposable::Of(&spawner).AddTo(world.Disposables);
    // A build without traffic still gets its spawners, only with a limit of 0 objects, so code
    // that refers to them keeps working. If no build info can be loaded, the spawner keeps its own
    // limit.
    if (const Ref<BuildInfoSettings> build = BuildInfoSettings::LoadInstance(); build && !build->HasTraffic)
        spawner.SetMaxObjectsAroundPlayer(0);
}
}

void SetUpCarSpawner(WorldServices& world)
{
    world.Traffic.Cars.Make(CarSpawner::Params{.RealtimeClient = world.Client.RealtimeClient,
                                               .Settings = world.Scene.CarSpawnSettings,
                                               .TrafficCityProvider = &*world.City.Graph,
                                               .CarsRoot = world.Scene.CarsRoot,
                                               .TemplatePool = world.Client.TemplatePool,
                                               .LocalPlayer = &*world.Riding.LocalPlayer,
                                               .TrafficStateModel = &*world.City.TrafficState});
    Start(*world.Traffic.Cars, world);
    // The source listens to the car spawner's own stream, so it can only be made after the
    // spawner. The cooldown comes from the content in milliseconds and is paired with the riding
    // clock.
    world.Missions.DangerousDriving =
        DangerousDrivingSource(world.Traffic.Cars->DangerousDriving(), world.Riding.TimeProvider,
                               world.Client.Content->StuntSettings->DangerousDrivingCooldownMs.Count);
}

void SetUpPedestrianSpawner(WorldServices& world)
{
    world.Traffic.Pedestrians.Make(PedestrianSpawner::Params{.Settings = world.Scene.PedestrianSpawnSettings,
                                                             .TrafficCityProvider = &*world.City.Graph,
                                                             .PedestriansRoot = world.Scene.PedestriansRoot,
                                                             .TemplatePool = world.Client.TemplatePool,
                                                             .LocalPlayer = &*world.Riding.LocalPlayer});
    Start(*world.Traffic.Pedestrians, world);
}

void InitNavigator(WorldServices& world)
{
    world.Scene.Navigator->Init({world.Missions.Tracker.TrackedPosition(), &*world.Riding.LocalPlayer})
        .AddTo(world.Disposables);
}
}
