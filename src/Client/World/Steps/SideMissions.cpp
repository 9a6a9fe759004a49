/*
 * Sets up two kinds of missions found around the city, fast tracks and bike deliveries. Both
 * systems take their points from the city graph, share the active mission observer and the
 * tracker, and have their progress turned into chimes. The tutorial gate decides when the fast
 * track points open and when the bike dealers restart. ShowBikeDeliveries belongs after
 * InitBikeDeliveries, which gives the dealers what they work with.
 */
#include "Client/World/Steps/SideMissions.h"

#include "Client/BikeDeliveryMissions/BikeDeliveryPoints.h"
#include "Client/BikeDeliveryMissions/BikeDeliveryViews.h"
#include "Client/City/ZeltGraph.h"
#include "Client/FastTrackMissions/FastTrackPoints.h"
#include "Client/Nitro/NitroRefillController.h"
#include "Client/Tutorial/Gate/TutorialGate.h"
#include "Client/UI/Currency/MoneyViews.h"
#include "Client/UI/Hud/WorldUiProvider.h"
#include "Client/World/Services/CityServices.h"
#include "Client/World/Services/MissionServices.h"
#include "Client/World/Services/RidingServices.h"
#include "Client/World/Steps/Sound.h"
#include "Client/World/WorldServices.h"
#include "Engine/Reactive/Streams.h"

namespace Game::Steps
{
void InitFastTracks(WorldServices& world)
{
    const ClientServices& client = world.Client;
    MissionServices& missions = world.Missions;
    FastTrackMissionsSystem& system = missions.FastTracks;
    const auto& roots = world.City.Graph->FastTrackMissionStartPoints();
    system
        .Init({.Roots = roots,
               .User = client.User,
               .Server = client.UserDiffHandler,
               .Content = client.Content,
               .ServerTimeSystem = world.Params.ServerTimeSystem,
               .ActiveMissionObserver = &*missions.Observer,
               .Points = &*missions.Points,
               .Tracker = &missions.Tracker})
        .AddTo(world.Disposables);
    missions.FastTrackOffers.Init({&client, &system, roots, &*missions.Observer}).AddTo(world.Disposables);
    missions.FastTrackRewards.Init({&client, &system, &world.Scene.Hud->MoneyViews()}).AddTo(world.Disposables);
    // Subscribed after Init, so that the points can open even if the gate fires straight away.
    client.Tutorial->UnblockOnStep(TutorialIndex::BikeCollect)
        .Subscribe([&system] { system.OpenStartPoints(); })
        .AddTo(world.Disposables);

    // SkipCurrent drops the count that a run already has when it is picked up: a run at 0 stays
    // silent, and its change to 1 chimes. Without a run nothing is heard, and SwitchToLatest lets
    // go of the former run.
    const auto reached = [](const Ref<IFastTrackRun>& run) {
        return run ? run->PointsReachedCount().SkipCurrent().AsUnit() : Streams::Never();
    };
    ChimeAt(system.RunningMission().SwitchToLatest(reached), world);
}

void InitBikeDeliveries(WorldServices& world)
{
    const ClientServices& client = world.Client;
    MissionServices& missions = world.Missions;
    BikeDeliveryMissionsSystem& system = missions.BikeDeliveries;
    const Ref<IPlayer> player = &*world.Riding.LocalPlayer;
    missions.BikeDealers
        .Init({.Client = &client,
               .System = &system,
               .Points = world.City.Graph->BikeDeliveryMissions(),
               .Tracker = &missions.Tracker,
               .ActiveMissionObserver = &*missions.Observer,
               .Showcase = {.Factories = &*world.Riding.Factories, .Player = player, .Camera = world.Riding.Camera}})
        .AddTo(world.Disposables);
    system.Init({&client, player, &*missions.Observer, &world.Scene.Hud->MoneyViews(), &world.Riding.Respawner})
        .AddTo(world.Disposables);
    // The delivery display can be inactive in the scene, so the search includes inactive objects.
    world.Scene.Hud->GetSceneObject()
        .FindBelow<BikeDeliveryMissionUI>(Inactive::Include)
        ->Init({system.RuntimeMission()})
        .AddTo(world.Disposables);

    // Copied into the subscription below, since this local object is gone when the function
    // returns.
    const NitroRefillController refill(world.Riding.Nitro, *client.Content);
    system.MissionFinished().Subscribe([refill] { refill.OnBikeDeliveryFinished(); }).AddTo(world.Disposables);
    // The same rule as for fast tracks: the checkpoint value present at the start is skipped, and
    // a null mission gives silence.
    const auto collected = [](const std::shared_ptr<BikeDeliveryMission>& mission) {
        return mission ? mission->Checkpoints().SkipCurrent().AsUnit() : Streams::Never();
    };
    ChimeAt(system.RuntimeMission().SwitchToLatest(collected), world);
}

void ShowBikeDeliveries(WorldServices& world)
{
    world.Client.Tutorial->UnblockOnStep(TutorialIndex::BikeCollect)
        .Subscribe([&world] { world.Missions.BikeDealers.RestartSystem(); })
        .AddTo(world.Disposables);
}
}
