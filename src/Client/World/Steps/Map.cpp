/*
 * Fills the data that the full map and the mini-map share, then puts the mini-map and the city
 * markers on the HUD. InitMapFactory builds world.Interface.Map, and InitMiniMap adds the mark
 * sources to that same struct before passing it on, so they run in this order. The mini-map gets
 * OpenMap as a callback, which reads the struct when it is called.
 */
#include "Client/World/Steps/Map.h"

#include "Client/CameraSystem/WorldCamera.h"
#include "Client/LocalStorage/SettingsShowingPlace.h"
#include "Client/Missions/IMission.h"
#include "Client/UI/Hud/WorldUiProvider.h"
#include "Client/UI/Map/InfoMapChunks.h"
#include "Client/UI/Map/MiniMapUiProvider.h"
#include "Client/UI/Map/UIMarkersView.h"
#include "Client/World/MapActivities.h"
#include "Client/World/MapMarkSources.h"
#include "Client/World/Services/InterfaceServices.h"
#include "Client/World/Services/MissionServices.h"
#include "Client/World/Services/RidingServices.h"
#include "Client/World/WorldServices.h"
#include "Engine/Scene/Catalogue.h"

namespace Game::Steps
{
void InitMapFactory(WorldServices& world)
{
    // This replaces the whole struct: after InitMiniMap it would drop the Sources set there. The
    // local player and the observer must have been made by now.
    world.Interface.Map = {.Surface = {.Player = &*world.Riding.LocalPlayer,
                                       .Tracker = &world.Missions.Tracker,
                                       .Missions = &*world.Missions.Observer},
                           .Camera = world.Scene.Camera->GetCamera(),
                           .Districts = world.Scene.DistrictsConfig};

    // The whole picture is small, and so no window opens with an empty map. The window's template is read ahead too,
    // or the ride would stop for it.
    std::vector<std::string> needed = InfoMapChunks::OfLoadedWorld().NameChunks;
    needed.emplace_back("templates/windows/MapWindow");
    for (const std::string& address : needed)
        Disposable(Catalogue::LoadInBackground(address)).AddTo(world.Disposables);
}

namespace
{
Disposable OpenMap(WorldServices& world)
{
    const ActiveMissionObserver& observer = *world.Missions.Observer;
    // Gives an empty string while no mission is active, so the window has an id to compare in
    // either case.
    const auto idOfMission = [&observer] {
        return observer.CurrentActiveMission() ? observer.CurrentActiveMission()->ID() : std::string();
    };
    const auto window = world.Client.WindowManager->Show<MapWindow>(
        {.Map = world.Interface.Map,
         .Activities = [&world] { return MapActivities(world); },
         .ActivitiesChanged = MapActivitiesChanged(world),
         .RunningMission = [&world] { return RunningMissionPanel(world); },
         .RunningEvent = [&world] { return RunningEvent(world); },
         .RunningMissionId = observer.HasActiveMissionReactive().Map(idOfMission),
         .OpenSettings =
             [hud = world.Scene.Hud] {
                 hud->SettingsUiProvider().OpenSettingWindow(SettingsShowingPlace::FromMainWorldUI);
             }});
    // Show may give no window; the mini-map then gets an empty Disposable.
    return window ? window->AsDisposable() : Disposable();
}
}

void InitMiniMap(WorldServices& world)
{
    // A reference, so that Sources also reach the struct that OpenMap reads later.
    MapBaseParams& map = world.Interface.Map;
    map.Sources = MapMarkSources(world);
    world.Scene.Hud->MiniMapUiProvider()
        ->Init({.Map = map, .OpenMap = [&world] { return OpenMap(world); }})
        .AddTo(world.Disposables);
    world.Scene.Hud->MarkersView()->Init(map).AddTo(world.Disposables);
}
}
