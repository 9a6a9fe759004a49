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
}

void PrewarmAssets(WorldServices& world)
{
    world.City.Preloader.PreloadAssets(world.Client.TemplatePool, world.Scene.PrewarmedAssetsSettings)
        .AddTo(world.Disposables);
}

Observable<> FirstBikeDue(WorldServices& world)
{
    return RoomJoined(world)
        .Race(Streams::Timer(SecondsToWaitForRoom, Clock::Real))
        .First()
        .TakeUntil(PlayerReady(world));
}

void MakeFirstBike(WorldServices& world)
{
    Ref(world.Riding.LocalPlayer.get())->SetActive(true);
}

Observable<> FirstBikeMissing(WorldServices& world)
{
    const auto isMissing = [player = Ref(world.Riding.LocalPlayer.get())] {
        return !player || (!player->IsCreating() && !player->Bike().Value());
    };
    return FirstBikeDue(world)
        .ContinueWith([isMissing] { return Streams::EveryFrame().First(isMissing); })
        .TakeUntil(PlayerReady(world));
}

// The loading screen would stay for good, with no word of why.
void ReportMissingBike(WorldServices& world)
{
    const ClientError error(ClientErrorCategory::Error, ClientErrorType::CantParseContent);
    world.Params.AuthStatusWindow->Show(error, [&world] { world.Params.GameRestarter->RestartGame(false); })
        .AddTo(world.Disposables);
}

Observable<> PlayerReady(WorldServices& world)
{
    return world.Garage.GaragesSystem.PlayerReady();
}

void HideLoadingScreen(WorldServices& world)
{
    world.Client.Analytics->SendTechnical("step_name_11_tech_apploading_finish");
    world.Params.LoadingScreen->SetCurrentStep(LoadingStep::Loaded);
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
