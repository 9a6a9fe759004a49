#include "Client/World/Steps/Map.h"

#include "Client/CameraSystem/WorldCamera.h"
#include "Client/Districts/DistrictsConfig.h"
#include "Client/UI/Hud/WorldUiProvider.h"
#include "Client/UI/Map/MiniMapUiProvider.h"
#include "Client/UI/Map/UIMarkersView.h"
#include "Client/World/MapMarkSources.h"
#include "Client/World/Services/InterfaceServices.h"
#include "Client/World/Services/MissionServices.h"
#include "Client/World/Services/RidingServices.h"
#include "Client/World/WorldServices.h"
#include "Engine/Rendering/Camera.h"

namespace Game::Steps
{
void InitMapFactory(WorldServices& world)
{
    world.Interface.Map = {.Surface = {.Player = world.Riding.LocalPlayer.get(),
                                       .Tracker = &world.Missions.Tracker,
                                       .Missions = &world.Missions.Observer.value()},
                           .Camera = world.Scene.Camera->GetCamera(),
                           .Districts = world.Scene.DistrictsConfig};
}

void InitMiniMap(WorldServices& world)
{
    MapBaseParams& map = world.Interface.Map;
    map.Sources = MapMarkSources(world);
    world.Scene.Hud->MiniMapUiProvider()->Init({.Map = map}).AddTo(world.Disposables);
    world.Scene.Hud->MarkersView()->Init(map).AddTo(world.Disposables);
}
}
