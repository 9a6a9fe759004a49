/*
 * Builds the mission side of a world: the shared ground, the delivery runner, the controller over
 * the mission systems, and what listens to them, such as stop areas, sound, analytics and damage
 * numbers. The steps share MissionServices and take each other's addresses, so order counts.
 * CreateMissionGround makes the cargo system that the player's factories need; SetUpMissionTracker
 * needs the local player, and InitMissions needs both steps. What is subscribed here goes into
 * world.Disposables and ends with the world. The last delivery is asked for only when the player
 * has a bike.
 */
#include "Client/World/Steps/Missions.h"

#include "Client/AuthSystem/BuildInfoSettings.h"
#include "Client/Bank/RewardClaim.h"
#include "Client/CameraSystem/WorldCamera.h"
#include "Client/City/ZeltGraph.h"
#include "Client/Districts/DistrictsConfig.h"
#include "Client/Missions/Delivery/Cargo/CargoTemplate.h"
#include "Client/Missions/Delivery/DeliveryMissionPoint.h"
#include "Client/Missions/Delivery/DeliveryRun.h"
#include "Client/Missions/Delivery/Mechanisms/MechanismPointView.h"
#include "Client/Missions/GpsArrow.h"
#include "Client/Player/Bike/PlayerBike.h"
#include "Client/Player/Bike/Skin/PlayerBikeSkin.h"
#include "Client/Trackers/BikeMissionAnalyticsTracker.h"
#include "Client/Tutorial/Gate/TutorialGate.h"
#include "Client/UI/Currency/MoneyViews.h"
#include "Client/UI/Effects/EffectViews.h"
#include "Client/UI/Hud/WorldUiProvider.h"
#include "Client/World/Services/CityServices.h"
#include "Client/World/Services/EventServices.h"
#include "Client/World/Services/MissionServices.h"
#include "Client/World/Services/RidingServices.h"
#include "Client/World/Services/SessionServices.h"
#include "Client/World/Services/StuntServices.h"
#include "Client/World/Steps/Sound.h"
#include "Client/World/WorldServices.h"
#include "Engine/Reactive/ClockStreams.h"
#include "Engine/Reactive/Streams.h"
#include "Engine/Scene/Catalogue.h"
#include "Engine/Tasks/Waits.h"
#include "MetaNetwork/KeptCalls.h"
#include "MetaNetwork/NakamaClient.h"
#include "Shared/User/Calls/Missions.h"
#include "Shared/User/Parts/UserMissions.h"
#include "Shared/User/Parts/UserSettings.h"
#include "Shared/User/User.h"

namespace Game::Steps
{
namespace
{
// Without a mission the stage is empty, and neither task nor progress is asked for.
AnalyticsStage DescribeStage(const MissionsController& missions)
{
    const std::shared_ptr<IMission> mission = missions.Mission();
    if (!mission)
        return {};
    const AnalyticsTask task = missions.GetAnalyticsTask();
    return {mission, mission->Position(), task.Name, task.Percent, missions.GetAnalyticsProgress()};
}

/// The record of one that is finished goes with the answer to its claim. An earlier game may have made that, or this
/// one in another world.
Task<> RestoreDelivery(WorldServices* world)
{
    // The loop suspends at each wait, so it walks a copy, which stays whole if the client's own
    // list changes meanwhile. Calls to other APIs are passed over.
    for (const NakamaClient::ResumedCall& call : std::vector(world->Client.NakamaClient->ResumedPay()))
        if (call.Api == Calls::MissionComplete.Name)
            co_await WhenEnded(call.Reply);
    const std::string claim = KeptCalls::ThingOf(Calls::MissionComplete, {});
    // A claim can still be under way though no resumed call is left. Asking the server before its
    // end could bring back a delivery that is just being paid. The name is held by value, as the
    // check is repeated while this task sleeps.
    const Task<> answered = WaitUntil([claim] { return !RewardClaim::IsUnderWay(claim); });
    co_await answered;
    world->Missions.Deliveries.AskRestoreActiveMissionFromServer();
}
}

// Needs only the client's services and the catalogue, so it can run before there is a player. It
// has to run before InitPlayerFactories, which takes the address of the cargo system.
void CreateMissionGround(WorldServices& world)
{
    const ClientServices& client = world.Client;
    world.Missions.Observer.Make(client.WindowManager);
    world.Missions.Cargo.Make(*client.Content, Catalogue::Get<CargoTemplate>("settings/CargoTemplate"),
                              client.TemplatePool);
}

void SetUpMissionTracker(WorldServices& world)
{
    // The points are bound to the local player, so InitLocalPlayer comes first; InitMissions and
    // InitStopAreas then use them.
    world.Missions.Points.Make(&*world.Riding.LocalPlayer);
}

void InitMissions(WorldServices& world)
{
    const ClientServices& client = world.Client;
    MissionServices& missions = world.Missions;
    // Points, Observer and Cargo are dereferenced here and must have been made. Mechanisms is a
    // plain member, so its address holds even before InitMechanismController sets it up.
    missions.Runner.Make(
        DeliveryWorld{.Content = client.Content,
                      .Player = &*world.Riding.LocalPlayer,
                      .Points = &*missions.Points,
                      .Observer = &*missions.Observer,
                      .Cargo = &*missions.Cargo,
                      .Mechanisms = &missions.Mechanisms,
                      .Pool = client.TemplatePool,
                      .PointTemplate = Catalogue::Get<DeliveryMissionPoint>("templates/missions/DeliveryPoint"),
                      .City = &world.City.Graph->GetSceneObject()});

    // Deliveries keeps to the one runner made above, the same one whose runs InitDeliverySound
    // listens to.
    missions.Deliveries
        .Init({.Runner = &*missions.Runner,
               .MissionBuildings = world.City.Graph->DeliveryMissionBuildings(),
               .DistrictsConfig = world.Scene.DistrictsConfig,
               .UserMissions = &client.User->Missions(),
               .Windows = client.WindowManager,
               .Tutorial = client.Tutorial,
               .MoneyViews = &world.Scene.Hud->MoneyViews(),
               .World = BuildInfoSettings::LoadInstance()->World,
               .Leaving = world.Ending})
        .AddTo(world.Disposables);
    client.Tutorial->UnblockOnStep(TutorialIndex::BikeCollect)
        .Subscribe([&missions] { missions.Deliveries.RestartSystem(); })
        .AddTo(world.Disposables);
}

void InitMissionSystems(WorldServices& world)
{
    const ClientServices& client = world.Client;
    MissionServices& missions = world.Missions;
    // The three campaign systems and MassDelivery are dereferenced, so the steps that make them
    // must come before this one. The other systems are plain members, of which the address is
    // enough.
    missions.Controller
        .Init({.Systems = {&missions.Deliveries, &missions.Pursuits, &missions.StuntMissions, &missions.FastTracks,
                           &*missions.CampaignDeliveries, &*missions.CampaignPursuits, &*missions.CampaignStunts,
                           &*world.Events.MassDelivery, &missions.BikeDeliveries},
               .Windows = client.WindowManager,
               .Settings = &client.User->Settings()})
        .AddTo(world.Disposables);
}

void InitStopAreas(WorldServices& world)
{
    using enum CityPointKind;
    // Sends one area to StopAreas whenever the stream fires. InitFastBrake gives the same
    // StopAreas to the fast brake, so what is told here is what the brake hears. The area is
    // captured by value, because the parameter is gone when the stream fires.
    const auto tell = [&world](const Observable<>& when, StopAreaType area) {
        when.Subscribe([&world, area] { world.Riding.StopAreas.Execute(area); }).AddTo(world.Disposables);
    };
    const PlayerMissionPointsInteractor& points = *world.Missions.Points;
    for (const CityPointKind kind : {Delivery, Follow, Stunt, FastTrackStart, BikeDelivery, Garage})
    {
        // Garage is the one kind with an area of its own. Riding into a Stunt point tells Mission,
        // riding into a Garage point tells Garage, and leaving either tells None.
        tell(points.Entered(kind).AsUnit(), kind == Garage ? StopAreaType::Garage : StopAreaType::Mission);
        tell(points.Exited(kind).AsUnit(), StopAreaType::None);
    }

    // A point that is hidden under the bike is never left.
    const MissionsController& missions = world.Missions.Controller;
    // So the start of a mission clears the area in place of the missing exit. The filter asks the
    // controller for its present state and lets a change to no mission pass; the end of a mission
    // is told below.
    tell(missions.ActiveMissionChanged().Filter([&missions] { return missions.IsAnyMissionActive(); }),
         StopAreaType::None);
    tell(missions.MissionFinished().AsUnit(), StopAreaType::None);
}

void InitCargoSystem(WorldServices& world)
{
    world.Missions.Cargo->Init({.Player = &*world.Riding.LocalPlayer}).AddTo(world.Disposables);
}

void InitMechanismController(WorldServices& world)
{
    // Near misses and respect reach the mechanisms as streams, so the stunt system must have been
    // made before this step.
    world.Missions.Mechanisms
        .Init({.Content = world.Client.Content,
               .Points = world.City.Graph->MechanismPoints(),
               .LocalPlayer = &*world.Riding.LocalPlayer,
               .NearMisses = world.Missions.DangerousDriving.StartWatching(),
               .Respect = world.Stunts.System->PointsGained()})
        .AddTo(world.Disposables);
}

void InitMissionAnalytics(WorldServices& world)
{
    const MissionsController& missions = world.Missions.Controller;
    const ActiveMissionObserver& observer = *world.Missions.Observer;
    AnalyticsWorld& reported = world.Session.AnalyticsWorld;
    // Both are functions, so that a report describes the mission at its own moment and not at the
    // time of this set-up.
    reported.Stage = [&missions] { return DescribeStage(missions); };
    reported.ActiveMission = [&observer] { return observer.CurrentActiveMission(); };

    const auto finished = missions.MissionFinished().Map(
        [](const MissionResult& end) { return BikeMissionAnalyticsTracker::FinishedMission{end.Mission, end.Result}; });
    BikeMissionAnalyticsTracker::WatchMissions(*world.Client.Analytics, missions.MissionStarted().AsUnit(), finished,
                                               world.Disposables);
}

void InitCargoDamageText(WorldServices& world)
{
    // The bike and its skin are looked up when the number is due, not when the hit came, since
    // either may be gone by then. Less than one whole point shows nothing.
    const auto show = [player = Ref<IPlayer>(&*world.Riding.LocalPlayer), hud = world.Scene.Hud](int damage) {
        const Ref<PlayerBike> bike = player->Bike().Value();
        const Ref<PlayerBikeSkin> skin = bike ? bike->BikeSkin().Value() : nullptr;
        if (damage < 1 || !skin)
            return;
        for (const auto& text : hud->UIEffectView().GetEffects<EffectFlyingTextView>(skin->CargoContainer().Position()))
            text->Show(damage);
    };
    // One crash is several hits, a few frames apart, and their numbers would lie on each other.
    constexpr float CrashSeconds = 0.15f;
    // Shared by the two lambdas below: one adds to it, the other takes the sum and sets it back to
    // zero.
    const auto sum = std::make_shared<float>(0);
    // Each hit drops the running timer and starts a new one, so the number appears 0.15 s after
    // the last hit. Hits of 0.6 and 0.7 that lie 0.1 s apart add up to 1.3 and show 1; one by one,
    // each would be cut to 0 and show nothing. The fraction left over is not carried to the next
    // crash.
    world.Missions.Cargo->CargoApplyDamage()
        .SwitchToLatest([sum](float damage) {
            *sum += damage;
            return Streams::Timer(CrashSeconds);
        })
        .Subscribe([sum, show] { show(Math::TruncateToInt(std::exchange(*sum, 0))); })
        .AddTo(world.Disposables);
}

void InitDeliverySound(WorldServices& world)
{
    // The last end has the fanfare of the reward window.
    const auto served = [](const std::shared_ptr<DeliveryRun>& run) {
        // Without a run there is nothing to pass, so the stream stays silent until SwitchToLatest
        // gets the next run. It also lets go of the points of the run before.
        return run ? run->Mission()->MissionPointPassed() : Streams::Never();
    };
    ChimeAt(world.Missions.Runner->CurrentRun().SwitchToLatest(served), world);
}

void InitMissionTracker(WorldServices& world)
{
    MarkerPointTracker& tracker = world.Missions.Tracker;
    tracker.Init().AddTo(world.Disposables);
    // Inactive::Include finds the arrow even while its object is switched off; a plain search
    // could miss it.
    const Ref<GpsArrow> arrow = world.Scene.Camera->GetSceneObject().FindBelow<GpsArrow>(Inactive::Include);
    arrow->Init({.MarkerPointTracker = &tracker}).AddTo(world.Disposables);
}

void InitDeliveryStop(WorldServices& world)
{
    // Runs after InitNitroSystem and SetUpMissionTracker, as the nitro system and the points are
    // dereferenced here.
    MissionServices& missions = world.Missions;
    missions.DeliveryStop
        .Init({.DeliveryMissionsSystem = &missions.Deliveries,
               .Points = &*missions.Points,
               .NitroSystem = &*world.Riding.NitroSystem,
               .LocalPlayer = &*world.Riding.LocalPlayer,
               .InputHandler = &world.Scene.Hud->BikeUiProvider().PhysicsInputHandler()})
        .AddTo(world.Disposables);
}

void RestoreMissionsOnRideOut(WorldServices& world)
{
    // The stream also gives null while there is no bike, which the filter drops. Each bike that
    // follows starts a new restore, not just the first. The task goes into the world's
    // disposables, so that it doesn't outlast the services it points to.
    world.Riding.LocalPlayer->Bike()
        .Filter([](const Ref<PlayerBike>& bike) { return static_cast<bool>(bike); })
        .Subscribe([&world] { RestoreDelivery(&world).AddTo(world.Disposables); })
        .AddTo(world.Disposables);
}
}
