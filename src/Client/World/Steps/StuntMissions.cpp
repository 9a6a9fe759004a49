/*
 * Runs the stunt missions of the city and shows those of the campaigns in the same display.
 * CreateStuntMissionGenerator collects the zones with their districts and must come before
 * InitStuntMissions, which dereferences the generator. InitStuntMissions also needs the stunt
 * system, as RiderOf reads its points stream. InitStuntMissionUi then merges both mission sources
 * to drive the display, the track back to the zone and the brake at the end, so CampaignStunts has
 * to be set by then.
 */
#include "Client/World/Steps/StuntMissions.h"

#include "Client/City/ZeltGraph.h"
#include "Client/Districts/DistrictsConfig.h"
#include "Client/Player/Bike/BikePhysicsInputHandler.h"
#include "Client/StuntMissionSystem/SceneStuntMissionData.h"
#include "Client/StuntMissionSystem/StuntMissionModel.h"
#include "Client/StuntMissionSystem/StuntMissionPointView.h"
#include "Client/StuntMissionSystem/StuntMissionUI.h"
#include "Client/UI/Currency/MoneyViews.h"
#include "Client/UI/Hud/WorldUiProvider.h"
#include "Client/World/Services/CityServices.h"
#include "Client/World/Services/MissionServices.h"
#include "Client/World/Services/RidingServices.h"
#include "Client/World/Services/StuntServices.h"
#include "Client/World/WorldServices.h"
#include "Engine/Base/Random.h"
#include "Engine/Reactive/Streams.h"
#include "Shared/User/Parts/UserBikes.h"
#include "Shared/User/Parts/UserStuntMissions.h"
#include "Shared/User/User.h"
#include "WebContent/Content.h"

namespace Game::Steps
{
namespace
{
using Model = std::shared_ptr<StuntMissionModel>;

/// The stunt mission of the city or of a campaign; null while none is running.
Observable<Model> ActiveShow(const WorldServices& world)
{
    const MissionServices& missions = world.Missions;
    return Streams::Merge(missions.StuntMissions.ActiveMission(), missions.CampaignStunts->ActiveMission());
}

/// Inside its zone a mission has no place to lead to.
void LeadOnlyBackToTheZone(WorldServices& world)
{
    MissionServices& missions = world.Missions;
    // SwitchToLatest drops the zone state of the previous mission. The signal comes one frame
    // late, and the observer is asked for its mission only then; it has to have one when the rider
    // is outside, as the result is dereferenced there.
    ActiveShow(world)
        .SwitchToLatest(
            [](const Model& model) { return model ? model->IsInZone().DelayFrames(1) : Observable<bool>(); })
        .Subscribe([&missions](bool isInZone) {
            const std::shared_ptr<IMission> mission = missions.Observer->CurrentActiveMission();
            if (isInZone)
                missions.Tracker.ClearTrack();
            else
                missions.Tracker.TryTrackCode(mission->ID(), mission->GpsArrowTargetPosition());
        })
        .AddTo(world.Disposables);
}
}

void CreateStuntMissionGenerator(WorldServices& world)
{
    const Ref<DistrictsConfig> districts = world.Scene.DistrictsConfig;
    std::vector<StuntZonePlace> places;
    for (const Ref<StuntMissionPointView>& point : world.City.Graph->StuntMissionPoints())
    {
        const SceneStuntMissionData& zone = *point->MissionData();
        // Districts may be null; the place then gets an empty title and is still handed to the
        // generator.
        places.push_back(
            {zone.MissionId(), districts ? districts->GetTechTitleDistrictByPoint(zone.StartPoint()) : ""});
    }
    // The places are moved into the generator, so the local list must not be read after this.
    world.Missions.StuntMissionDraw.Make(
        std::make_shared<StuntMissionGenerator>(std::move(places), *world.Client.Content, Random::Shared()));
}

void InitStuntMissions(WorldServices& world)
{
    const ClientServices& client = world.Client;
    MissionServices& missions = world.Missions;
    // The system gets the mission data of the points, while the point views themselves go to
    // StuntMissionPoints below.
    std::vector<Ref<SceneStuntMissionData>> zones;
    for (const Ref<StuntMissionPointView>& point : world.City.Graph->StuntMissionPoints())
        zones.push_back(point->MissionData());

    missions.StuntMissions
        .Init({.MetaModel = &client.User->StuntMissions(),
               .Server = client.UserDiffHandler,
               .ServerTime = world.Params.ServerTimeSystem,
               .Zones = zones,
               .Generator = *missions.StuntMissionDraw,
               .Rider = RiderOf(world),
               .Player = &*world.Riding.LocalPlayer,
               .Observer = &*missions.Observer})
        .AddTo(world.Disposables);
    // Set up after the system, which the points are given to work with.
    missions.StuntMissionPoints
        .Init({.Points = world.City.Graph->StuntMissionPoints(),
               .StuntMissionSystem = &missions.StuntMissions,
               .UserStuntMissions = &client.User->StuntMissions(),
               .ActiveMissionObserver = &*missions.Observer,
               .Tracker = &missions.Tracker,
               .Content = client.Content,
               .Windows = client.WindowManager,
               .Tutorial = client.Tutorial,
               .MoneyViews = &world.Scene.Hud->MoneyViews()})
        .AddTo(world.Disposables);
}

// The equipped bike is looked up on each call, so a change of bike after setup is noticed. The
// points stream is taken once, here, which is why the stunt system must already exist.
StuntMissionRider RiderOf(WorldServices& world)
{
    return {.Content = world.Client.Content,
            .Jump = &world.Stunts.Model,
            .RespectGained = world.Stunts.System->PointsGained(),
            .EquippedBikeId = [user = world.Client.User] { return user->Bikes().EquippedBikeId().Value(); }};
}

void InitStuntMissionUi(WorldServices& world)
{
    LeadOnlyBackToTheZone(world);
    const StuntMissionSystem& missions = world.Missions.StuntMissions;
    const Ref<StuntMissionUI> display = world.Scene.Hud->GetSceneObject().FindBelow<StuntMissionUI>(Inactive::Include);
    // Shared with the callback, which outlives this function. Clearing the slot first takes the
    // old mission off the display before the next one is put on; a null model leaves the slot
    // empty.
    const auto shown = std::make_shared<DisposableSlot>();
    ActiveShow(world)
        .Subscribe([display, shown](const Model& model) {
            shown->Clear();
            if (model)
                *shown = display->Init({model});
        })
        .AddTo(world.Disposables);

    // A finished mission of either kind brakes the bike. What FastBrake returns is kept in
    // world.Disposables, so it lasts beyond the callback.
    Streams::Merge(missions.OnCompleted(), world.Missions.CampaignStunts->MissionFinished())
        .Subscribe(
            [&world] { world.Scene.Hud->BikeUiProvider().PhysicsInputHandler().FastBrake().AddTo(world.Disposables); })
        .AddTo(world.Disposables);
    // A point that expires under the bike is never left.
    missions.ChangedCountMissions()
        .Subscribe([&world] { world.Riding.StopAreas.Execute(StopAreaType::None); })
        .AddTo(world.Disposables);
}
}
