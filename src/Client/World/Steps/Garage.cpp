#include "Client/World/Steps/Garage.h"

#include "Client/City/ZeltGraph.h"
#include "Client/GarageRoom/GarageRoom.h"
#include "Client/Tutorial/Gate/TutorialGate.h"
#include "Client/UI/Garage/Stunts/GarageStuntDemoWindow.h"
#include "Client/UI/Hud/WorldUiProvider.h"
#include "Client/UI/Windows/IWindowManager.h"
#include "Client/World/Services/CityServices.h"
#include "Client/World/Services/GarageServices.h"
#include "Client/World/Services/MissionServices.h"
#include "Client/World/Services/RidingServices.h"
#include "Client/World/Steps/StuntShop.h"
#include "Client/World/Steps/Tournaments.h"
#include "Client/World/WorldServices.h"

namespace Game::Steps
{
namespace
{
Disposable InitGarageRoom(WorldServices& world)
{
    return world.Params.GarageRoom->Init({.Player = &*world.Riding.LocalPlayer,
                                          .Factories = &*world.Riding.Factories,
                                          .GaragesSystem = &world.Garage.GaragesSystem,
                                          .DistrictsConfig = world.Scene.DistrictsConfig,
                                          .OpenStuntShop = [&world] { return OpenStuntShop(world); },
                                          .OpenEventsWindow = [&world] { return OpenEventBoard(world); }});
}
}

void InitRewards(WorldServices& world)
{
    GarageServices& garage = world.Garage;
    const auto toggleEnvironment = [&garages = garage.GaragesSystem](bool isOn) {
        garages.IsGarageOpen().Value() ? garages.ToggleGarageEnvironment(isOn) : garages.ToggleCityEnvironment(isOn);
    };
    garage.Previews
        .Init({.Player = &*world.Riding.LocalPlayer,
               .Factories = &*world.Riding.Factories,
               .TemplatePool = world.Client.TemplatePool,
               .ToggleEnvironment = toggleEnvironment})
        .AddTo(world.Disposables);
    const auto openStuntDemo = [&world](int bikeId, const std::string& stuntCode) {
        world.Client.WindowManager->Show<GarageStuntDemoWindow>({bikeId, stuntCode, world.Scene.StuntDemo});
    };

    ClientServices& client = ClientDependenciesAsset::Instance();
    client.RewardModelFactory = &garage.RewardModelFactory;
    client.RewardsController = &garage.RewardsController.Make(client, &garage.Previews, openStuntDemo);
}

void InitGaragesSystem(WorldServices& world)
{
    GaragesSystem& garages = world.Garage.GaragesSystem;
    const Ref<WorldUiProvider> hud = world.Scene.Hud;
    garages
        .Init({.Client = &world.Client,
               .GarageBuildings = world.City.Graph->GarageBuildings(),
               .Player = &*world.Riding.LocalPlayer,
               .GarageRoom = world.Params.GarageRoom,
               .InitGarageRoom = [&world] { return InitGarageRoom(world); },
               .CityCamera = world.Scene.Camera,
               .EnvironmentView = world.City.Environment,
               .SectorManager = &world.City.Sectors,
               .DistrictsConfig = world.Scene.DistrictsConfig,
               .BikeUiProvider = &hud->BikeUiProvider(),
               .ShowDisplay = [hud](bool isShown) { hud->GetSceneObject().SetActive(isShown); },
               .ShowCurrency = [hud](bool isShown) { isShown ? hud->ShowCurrencyInHUD() : hud->HideCurrencyInHUD(); },
               .CustomRespawner = &world.Riding.Respawner,
               .ActiveMissionObserver = &*world.Missions.Observer,
               .MarkerPointTracker = &world.Missions.Tracker})
        .AddTo(world.Disposables);

    world.Riding.NitroSystem->FollowGarage(garages.IsGarageOpen()).AddTo(world.Disposables);

    const Ref<TutorialGate> tutorial = world.Client.Tutorial;
    garages.SetCustomCheck([tutorial] { return tutorial->IsAllowedOnStep(TutorialIndex::BikeCollect); });
    tutorial->UnblockOnStep(TutorialIndex::BikeCollect)
        .Subscribe([&garages] { garages.RestartSystem(); })
        .AddTo(world.Disposables);
}
}
