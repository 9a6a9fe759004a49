#include "Client/World/Steps/Races.h"

#include "Client/City/ZeltGraph.h"
#include "Client/Events/Views/EventRaceMissionUI.h"
#include "Client/GarageRoom/GarageRoom.h"
#include "Client/Missions/Event/Race/EventRaceMissionPoint.h"
#include "Client/Missions/Event/Race/EventRaceTrackPoint.h"
#include "Client/Missions/Event/Race/IRaceTravel.h"
#include "Client/UI/Hud/WorldUiProvider.h"
#include "Client/World/Services/CityServices.h"
#include "Client/World/Services/EventServices.h"
#include "Client/World/Services/GarageServices.h"
#include "Client/World/Services/MissionServices.h"
#include "Client/World/Steps/EventMissions.h"
#include "Client/World/Steps/Sound.h"
#include "Client/World/WorldServices.h"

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
}

void InitCityRaces(WorldServices& world)
{
    EventRaceCityMissionSystem& races = world.Events.RaceCity.emplace(RaceParams(world));
    races.Init().AddTo(world.Disposables);
    ChimeAt(races.OnLocalPlayerCheckPointPassed(), world);
}

void InitTrackRaces(WorldServices& world)
{
    const auto& tracks = world.City.Graph->EventRaceTrackPoints();
    EventRaceTrackMissionSystem& races = world.Events.RaceTrack.emplace(EventRaceTrackMissionSystem::Params{
        .Race = RaceParams(world),
        .Track = tracks.empty() ? nullptr : tracks.front(),
        .Travel = world.Client.RaceTravel,
        .PlayerReady = world.Garage.GaragesSystem.PlayerReady(),
        .CloseGarageAndSetBikeOnPoint = [room = world.Params.GarageRoom](SpawnBikeData grid) {
            room->CloseGarage(grid);
        }});
    races.Init().AddTo(world.Disposables);
    ChimeAt(races.OnLocalPlayerCheckPointPassed(), world);

    const Ref<WorldUiProvider> hud = world.Scene.Hud;
    races.MissionStarted().Subscribe([hud] { hud->HideMiniMapInHUD(); }).AddTo(world.Disposables);
    races.MissionFinished().Subscribe([hud] { hud->ShowMiniMapInHUD(); }).AddTo(world.Disposables);
}
}
