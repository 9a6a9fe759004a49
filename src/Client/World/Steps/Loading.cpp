#include "Client/World/Steps/Loading.h"

#include "Analytics/IAnalytics.h"
#include "Client/AuthSystem/AuthStatusWindow.h"
#include "Client/Loading/LoadingScreen.h"
#include "Client/Scenes/GameRestarter.h"
#include "Client/Scenes/IDebugWindow.h"
#include "Client/World/Services/CityServices.h"
#include "Client/World/Services/GarageServices.h"
#include "Client/World/Services/RidingServices.h"
#include "Client/World/Steps/Room.h"
#include "Client/World/WorldServices.h"
#include "Engine/Reactive/ClockStreams.h"

namespace Game::Steps
{
namespace
{
/// After that the player rides alone until the room answers.
constexpr float SecondsToWaitForRoom = 4;

Observable<> FirstBikeDue(WorldServices& world)
{
    return RoomJoined(world)
        .Race(Streams::Timer(SecondsToWaitForRoom, Clock::Real))
        .First()
        .TakeUntil(world.Garage.GaragesSystem.PlayerReady());
}

Observable<> FirstBikeMissing(WorldServices& world)
{
    const auto isMissing = [player = Ref(world.Riding.LocalPlayer.get())] {
        return !player || (!player->IsCreating() && !player->Bike().Value());
    };
    return FirstBikeDue(world)
        .ContinueWith([isMissing] { return Streams::EveryFrame().First(isMissing); })
        .TakeUntil(world.Garage.GaragesSystem.PlayerReady());
}

// The loading screen would stay for good, with no word of why.
void ReportMissingBike(WorldServices& world)
{
    const ClientError error(ClientErrorCategory::Error, ClientErrorType::CantParseContent);
    world.Params.AuthStatusWindow->Show(error, [&world] { world.Params.GameRestarter->RestartGame(false); })
        .AddTo(world.Disposables);
}

void HideLoadingScreen(const WorldServices& world)
{
    world.Client.Analytics->SendTechnical("step_name_11_tech_apploading_finish");
    world.Params.LoadingScreen->SetCurrentStep(LoadingStep::Loaded);
}
}

void PrewarmAssets(WorldServices& world)
{
    world.City.Preloader.PreloadAssets(world.Client.TemplatePool, world.Scene.PrewarmedAssetsSettings)
        .AddTo(world.Disposables);
}

void BringPlayerIn(WorldServices& world)
{
    FirstBikeDue(world)
        .Subscribe([player = Ref(world.Riding.LocalPlayer.get())] { player->SetActive(true); })
        .AddTo(world.Disposables);
    FirstBikeMissing(world).Subscribe([&world] { ReportMissingBike(world); }).AddTo(world.Disposables);
    world.Garage.GaragesSystem.PlayerReady().Subscribe([&world] { HideLoadingScreen(world); }).AddTo(world.Disposables);
}

void TellDebugWindow(WorldServices& world)
{
    const Ref<IDebugWindow> window = world.Params.DebugWindow;
    if (!window)
        return;
    window->OnWorldLoaded(world);
    world.Ending.Subscribe([window] { window->OnWorldUnloaded(); }).AddTo(world.Disposables);
}
}
