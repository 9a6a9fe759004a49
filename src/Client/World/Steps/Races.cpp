/*
 * Starts the two race systems, one in the city and one on a track, and connects them to the HUD.
 * RaceParams gives both the same base, and InitUiOf gives both the checkpoint chime and the notice
 * of won looks. The UI steps dereference the systems, so each comes after the step that makes its
 * system. Only the track race hides the mini-map while it runs.
 */
#include "Client/World/Steps/Races.h"

#include "Client/City/ZeltGraph.h"
#include "Client/Events/Board/EventRewardUtils.h"
#include "Client/GarageRoom/GarageRoom.h"
#include "Client/Missions/Event/Race/EventRaceMission.h"
#include "Client/Missions/Event/Race/EventRaceMissionPoint.h"
#include "Client/Missions/Event/Race/EventRaceTrackPoint.h"
#include "Client/Rewards/RewardView.h"
#include "Client/UI/Hud/WorldUiProvider.h"
#include "Client/UI/Notices/NotificationWindow.h"
#include "Client/World/Services/CityServices.h"
#include "Client/World/Services/EventServices.h"
#include "Client/World/Services/GarageServices.h"
#include "Client/World/Services/MissionServices.h"
#include "Client/World/Steps/EventMissions.h"
#include "Client/World/Steps/Sound.h"
#include "Client/World/WorldServices.h"
#include "Shared/User/Parts/UserBikes.h"
#include "Shared/User/User.h"

namespace Game::Steps
{
namespace
{
EventRaceSystemParams RaceParams(WorldServices& world)
{
    return {.World = EventWorldOf(world),
            .StartPoints = world.City.Graph->EventRaceMissionStartPoints(),
            .Ui = world.Scene.RaceDisplay,
            .BikeUiProvider = &world.Scene.Hud->BikeUiProvider(),
            .MarkerPointTracker = &world.Missions.Tracker};
}

// Lists the event's looks that the player doesn't have yet, for the bike equipped at the time of
// the call. Rewards that are no look are left out.
std::vector<CustomizationItem> LooksToWin(const ClientServices& client, const EventModel& event)
{
    std::vector<CustomizationItem> looks;
    const int bikeId = client.User->Bikes().EquippedBikeId().Value();
    for (const RewardModelBase& reward :
         EventRewardUtils::GetEventRewards(*client.Content, *client.RewardModelFactory, event, bikeId))
        if (const auto look = LookOf(reward, client.User, *client.Content); look && !look->IsAvailable())
            looks.push_back(*look);
    return looks;
}

/// Once the result is read, which lists only money.
void TellOfWonLooks(const EventRaceSystem& races, const WorldServices& world)
{
    const ClientServices& client = world.Client;
    // The list is made when the race starts and only handed out when it is complete. Made at the
    // end, it would leave out the look just won, which is available by then. SwitchToLatest drops
    // the list of an earlier race when a new one starts.
    races.MissionStarted()
        .SwitchToLatest([&races, &client](const std::shared_ptr<IMission>& mission) {
            // The cast is unchecked and relies on this system starting no other kind of mission
            // than EventRaceMission.
            const EventModel& event = *std::static_pointer_cast<const EventRaceMission>(mission)->Event();
            return races.RaceComplete().Map([offered = LooksToWin(client, event)] { return offered; });
        })
        .SampleAtEndOfFrame()
        .SwitchToLatest([&client](const std::vector<CustomizationItem>& offered) {
            // No modal window on top means that the result is read. First lets one notice through
            // for each race, not one for every window closed later.
            const auto isRead = client.WindowManager->TopModalWindow().Map([](const auto& window) { return !window; });
            return isRead.When(true).First().Map([offered] { return offered; });
        })
        .Subscribe([&client](const std::vector<CustomizationItem>& offered) {
            // If looks A and B were on offer and B was won, only B is available now, and only B is
            // told.
            for (const CustomizationItem& look : offered)
                if (look.IsAvailable())
                    GetNotificationWindow()->RecordSetNotifier("event_race_won_look",
                                                               {PhraseValue::Phrase(look.Title())});
        })
        .AddTo(world.Disposables);
}

void InitUiOf(const EventRaceSystem& races, WorldServices& world)
{
    ChimeAt(races.OnLocalPlayerCheckPointPassed(), world);
    TellOfWonLooks(races, world);
}
}

void InitCityRaces(WorldServices& world)
{
    world.Events.RaceCity.Make(RaceParams(world)).Init().AddTo(world.Disposables);
}

void InitTrackRaces(WorldServices& world)
{
    // Only the first track of the city is used; a city without one gives null.
    const auto& tracks = world.City.Graph->EventRaceTrackPoints();
    EventRaceTrackMissionSystem& races = world.Events.RaceTrack.Make(EventRaceTrackMissionSystem::Params{
        .Race = RaceParams(world),
        .Track = tracks.empty() ? nullptr : tracks.front(),
        .Travel = world.Client.RaceTravel,
        .PlayerReady = world.Garage.GaragesSystem.PlayerReady(),
        .CloseGarageAndSetBikeOnPoint = [room = world.Params.GarageRoom](SpawnBikeData grid) {
            room->CloseGarage(grid);
        }});
    races.Init().AddTo(world.Disposables);
}

void InitCityRaceUi(WorldServices& world)
{
    InitUiOf(*world.Events.RaceCity, world);
}

void InitTrackRaceUi(WorldServices& world)
{
    const EventRaceTrackMissionSystem& races = *world.Events.RaceTrack;
    InitUiOf(races, world);

    const Ref<WorldUiProvider> hud = world.Scene.Hud;
    // Start and finish are a pair: the mini-map hidden by the one is shown again by the other.
    races.MissionStarted().Subscribe([hud] { hud->HideMiniMapInHUD(); }).AddTo(world.Disposables);
    races.MissionFinished().Subscribe([hud] { hud->ShowMiniMapInHUD(); }).AddTo(world.Disposables);
}
}
