#include "Client/World/Steps/Goals.h"

#include "Client/City/ZeltGraph.h"
#include "Client/DailyTask/DailyHudView.h"
#include "Client/DistrictGoal/DistrictGoalInHudPanel.h"
#include "Client/DistrictGoal/DistrictProgressWindow.h"
#include "Client/Districts/DistrictsConfig.h"
#include "Client/FastTrackMissions/FastTrackPoints.h"
#include "Client/Player/Bike/DistanceWatcher.h"
#include "Client/Player/Bike/PlayerBike.h"
#include "Client/Stunts/Checks/SpeedCheck.h"
#include "Client/UI/Hud/WorldUiProvider.h"
#include "Client/UI/Map/MiniMapUiProvider.h"
#include "Client/World/Services/CityServices.h"
#include "Client/World/Services/EventServices.h"
#include "Client/World/Services/GarageServices.h"
#include "Client/World/Services/GoalServices.h"
#include "Client/World/Services/MissionServices.h"
#include "Client/World/Services/RidingServices.h"
#include "Client/World/Services/StuntServices.h"
#include "Client/World/Steps/Session.h"
#include "Client/World/WorldServices.h"
#include "Engine/Reactive/Streams.h"
#include "Shared/User/Parts/UserCollectables.h"
#include "Shared/User/Parts/UserDailyTasks.h"
#include "Shared/User/Parts/UserDistrictGoals.h"
#include "Shared/User/Parts/UserSpeedChecks.h"
#include "Shared/User/Parts/UserVideoAdsController.h"
#include "Shared/User/User.h"
#include "WebContent/Records/DistrictRecords.h"
#include "WebContent/Records/StuntRecords.h"

namespace Game::Steps
{
namespace
{
PlayerDeeds::FastTrackRun DescribeRun(const FastTrackMissionsSystem& tracks, const FastTrackResult& run)
{
    return {.Start = tracks.GetMissionSceneContent(run.Code)->GetTransform().Position(),
            .PointsReached = run.PointsReachedCount,
            .IsSuccess = run.AssignedType == FastTrackResult::Type::Succeeded};
}

void AddMissions(PlayerDeeds& deeds, WorldServices& world)
{
    const MissionServices& missions = world.Missions;
    deeds.MissionFinished = Streams::Merge(missions.Deliveries.MissionFinished(), missions.Pursuits.MissionFinished(),
                                           missions.StuntMissions.MissionFinished());
    deeds.FastTrackEnded = missions.FastTracks.RunEnded().Map(
        [tracks = &missions.FastTracks](const FastTrackResult& run) { return DescribeRun(*tracks, run); });
}

void AddEvents(PlayerDeeds& deeds, WorldServices& world)
{
    const EventServices& events = world.Events;
    const auto finished = [](const EventRaceSystem& races, bool isOnTrack) {
        return races.RaceComplete().Map([isOnTrack](const EventRaceSystem::Finish& race) {
            return PlayerDeeds::Race{race.Mission, race.Place, isOnTrack};
        });
    };
    deeds.RaceStarted = Streams::Merge(events.RaceCity->MissionStarted(), events.RaceTrack->MissionStarted());
    deeds.RaceFinished = Streams::Merge(finished(*events.RaceCity, false), finished(*events.RaceTrack, true));

    std::vector<Observable<std::shared_ptr<IMission>>> started{
        events.Mastery->MissionStarted(), events.MassDelivery->MissionStarted(), deeds.RaceStarted};
    for (const TournamentEventSystem& tournament : events.Tournaments)
        started.push_back(tournament.MissionStarted());
    deeds.EventStarted = Streams::Merge(started);
    deeds.MasteryFinished = events.Mastery->EventComplete();
    deeds.MassDeliveryFinished = events.MassDelivery->EventComplete();
}

void AddChecks(PlayerDeeds& deeds, WorldServices& world)
{
    const Ref<UserSpeedChecks> passed = &world.Client.User->SpeedChecks();
    std::vector<Observable<SpeedCheck::Take>> takes;
    for (const Ref<SpeedCheck>& gate : world.City.Graph->SpeedChecks())
        takes.push_back(gate->OnTakeSpeedCheck());
    deeds.SpeedCheckPassed = Streams::Merge(takes).Map([passed](const SpeedCheck::Take& take) {
        return passed->GetCurrentProgress(take.Code) - take.RequiredThresholdIndex;
    });
    deeds.JumpCheckPassed = world.Stunts.JumpChecks->OnPlayerEntered();
    deeds.StuntCheckPassed = world.Stunts.StuntChecks->StuntCheckCompleted()
                                 .Filter([](const StuntCheckSystem::Attempt& attempt) { return attempt.IsSuccess; })
                                 .AsUnit();
}

void AddRide(PlayerDeeds& deeds, WorldServices& world)
{
    const StuntServices& stunts = world.Stunts;
    const Ref<LocalPlayer> player = &*world.Riding.LocalPlayer;
    deeds.NitroStarted = world.Riding.Nitro.IsActive().When(true).AsUnit();
    deeds.EmoticonShown = player->OnEmoticonShown().AsUnit();
    deeds.Ridden = Bike::DistanceWatcher(DailyTaskWatcher::DistanceStep, player).StartWatching();
    deeds.JumpStarted = stunts.Model.JumpStarted().Map([player] { return player->GetTimeInAir(); });
    deeds.StuntCompleted = stunts.Model.StuntCompleted();
    deeds.JumpScored = stunts.System->RespectStuntGained();
    deeds.NearMiss = world.Missions.DangerousDriving.StartWatching();
    deeds.NearMissScored = stunts.System->RespectDangerousGained().Map(
        [](const DangerousResult& pass) { return pass.RewardRank->PointsReward; });
}

PlayerDeeds DeedsOf(WorldServices& world)
{
    const User& user = *world.Client.User;
    PlayerDeeds deeds{.MoneyChanged = user.Money().MoneyChanged(),
                      .CollectableTaken = user.Collectables().Collected(),
                      .BikeBought = world.Garage.GaragesSystem.OnBuyBike(),
                      .AdvertShown = user.VideoAdsController().AdvertShown(),
                      .IsGarageOpen = world.Garage.GaragesSystem.IsGarageOpen(),
                      .Leaving = Leaving(world)};
    AddMissions(deeds, world);
    AddEvents(deeds, world);
    AddChecks(deeds, world);
    AddRide(deeds, world);
    return deeds;
}

std::optional<Vector3> PositionOfBike(const Ref<LocalPlayer>& player)
{
    const Ref<PlayerBike> bike = player->Bike().Value();
    return bike ? std::optional(bike->GetTransform().Position()) : std::nullopt;
}

template <class View>
View& OnDisplay(const WorldServices& world)
{
    return *world.Scene.Hud->GetSceneObject().FindBelow<View>(Inactive::Include);
}
}

void InitDistrictGoals(WorldServices& world)
{
    const ClientServices& client = world.Client;
    if (world.Scene.DistrictsConfig)
        world.Goals.Districts
            .Init({.Content = client.Content,
                   .Goals = &client.User->DistrictGoals(),
                   .DistrictsConfig = world.Scene.DistrictsConfig,
                   .BikePosition = std::bind_front(PositionOfBike, Ref(&*world.Riding.LocalPlayer)),
                   .Deeds = DeedsOf(world)})
            .AddTo(world.Disposables);

    auto& panel = OnDisplay<DistrictGoalInHudPanel>(world);
    panel.Init({&world.Goals.Districts}).AddTo(world.Disposables);
    panel.OnGoalsDistrictOpen()
        .SwitchToLatest([windows = client.WindowManager](const WebContent::Districts* district) {
            return windows->Show<DistrictProgressWindow>({district}).OnClosed();
        })
        .TakeUntil(world.Ending)
        .Subscribe([hud = world.Scene.Hud] { hud->MiniMapUiProvider()->OpenMinimap(); })
        .AddTo(world.Disposables);
}

void InitDailyTasks(WorldServices& world)
{
    const ClientServices& client = world.Client;
    GoalServices& goals = world.Goals;
    UserDailyTasks& tasks = client.User->DailyTasks();
    DailyTaskSystem& system = goals.DailyTasks.Make(tasks, *client.UserDiffHandler, *client.Content, *client.Analytics);
    Disposable::Of(&system).AddTo(world.Disposables);
    DailyTaskWatcher& watcher = goals.DailyWatcher.Make(DeedsOf(world), system, tasks, *client.Content);
    Disposable::Of(&watcher).AddTo(world.Disposables);
    OnDisplay<DailyHudView>(world)
        .Init({OnDisplay<DistrictGoalInHudPanel>(world).IsAnimationActive()})
        .AddTo(world.Disposables);
}
}
