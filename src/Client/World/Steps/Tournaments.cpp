/*
 * Sets up the tournament side of a world's events: the watcher that measures leaning distance, one
 * tournament system for each mechanic, the event displays in the HUD, and the event board of the
 * garage. CreateWatchers must run before InitTournaments, which dereferences the distance watcher
 * to observe it. What Init returns goes into world.Disposables, so these systems and displays end
 * with the world. OpenEventBoard stands apart from the rest, and gives its caller a lease on the
 * window it shows.
 */
#include "Client/World/Steps/Tournaments.h"

#include "Client/City/ZeltGraph.h"
#include "Client/Events/Board/EventBoardWindow.h"
#include "Client/Events/Tournaments/EventTournamentMissionPoint.h"
#include "Client/Events/Views/EventMasteryMissionUI.h"
#include "Client/Events/Views/EventNotices.h"
#include "Client/Events/Views/TournamentEventMissionView.h"
#include "Client/GarageRoom/GarageRoom.h"
#include "Client/LocalStorage/SettingsShowingPlace.h"
#include "Client/UI/Hud/GarageUiProvider.h"
#include "Client/UI/Hud/WorldUiProvider.h"
#include "Client/UI/Map/MapEventPointMark.h"
#include "Client/UI/Map/MiniMapUiProvider.h"
#include "Client/World/Services/CityServices.h"
#include "Client/World/Services/EventServices.h"
#include "Client/World/Services/InterfaceServices.h"
#include "Client/World/Services/MissionServices.h"
#include "Client/World/Services/RidingServices.h"
#include "Client/World/Steps/EventMissions.h"
#include "Client/World/WorldServices.h"

namespace Game::Steps
{
void CreateWatchers(WorldServices& world)
{
    constexpr float MaxLeanAngle = 15;
    world.Events.DistanceWatcher.Make(MaxLeanAngle, world.Riding.LocalPlayer->BikePhysicsProvider());
}

void InitTournaments(WorldServices& world)
{
    const Ref<IPlayer> player = &*world.Riding.LocalPlayer;
    const auto& points = world.City.Graph->EventTournamentMissionStartPoints();
    // One set of parameters serves every tournament. The loop below changes only Mechanic, so the
    // start points, the distance and the crashes are common to all of them.
    TournamentEventSystemParams params{.Reactions = {.World = EventWorldOf(world),
                                                     .TournamentEventMissionView = world.Scene.TournamentDisplay,
                                                     .EventAttentionInHudView = world.Scene.EventNotice,
                                                     .BikeUiProvider = &world.Scene.Hud->BikeUiProvider()},
                                       .StartPoints = {points.begin(), points.end()},
                                       .Metres = world.Events.DistanceWatcher->Observe(),
                                       .Crashes = Watchers::CrashesOf(player->BikePhysicsProvider())};
    // The two arrays are matched by index, so Events.Tournaments needs at least as many entries as
    // TournamentMechanics.
    for (size_t index = 0; index < std::size(TournamentMechanics); ++index)
    {
        params.Mechanic = TournamentMechanics[index];
        world.Events.Tournaments[index].Init(params).AddTo(world.Disposables);
    }
}

void InitEventUi(WorldServices& world)
{
    // The map comes first, since it moves to whatever is picked while it is open.
    const auto showMap = [&world](const EventModel& event) {
        world.Scene.Hud->MiniMapUiProvider()->OpenMinimap();
        if (event.AllowOtherActivities())
            TellThatItCountsAnywhere(event);
        // Only an event that is tied to a place and rules out other activities gets a track.
        // During an active mission the map still opens, but the mission keeps its own track.
        const bool isGathering = HasPlace(event) && !event.AllowOtherActivities();
        if (!isGathering || world.Missions.Observer->HasActiveMission())
            return;
        // Clearing has to come first, or it would drop the track that the next call sets.
        world.Missions.Tracker.ClearTrack();
        world.Missions.Tracker.TryTrackActivity(event);
    };
    // The callback holds `world` by reference after this function has returned, so the
    // WorldServices must outlive the notice.
    world.Scene.EventNotice->Init({showMap, world.Scene.DistrictsConfig}).AddTo(world.Disposables);
    world.Scene.MasteryDisplay->Init({}).AddTo(world.Disposables);
    world.Scene.TournamentDisplay->Init({}).AddTo(world.Disposables);
}

WindowLease<> OpenEventBoard(WorldServices& world)
{
    // Both callbacks of the board copy the one reference they need instead of capturing `world`,
    // so they don't depend on the WorldServices while the window is open.
    const auto openSettings = [hud = world.Scene.GarageHud] {
        hud->SettingsUiProvider().OpenSettingWindow(SettingsShowingPlace::FromGarageUI);
    };
    return world.Client.WindowManager->Show<EventBoardWindow>(
        {.Surface = world.Interface.Map.Surface,
         .OpenSettings = openSettings,
         .OnGoAction = [room = world.Params.GarageRoom] { room->TryCloseGarage(); }});
}
}
