#include "Client/World/Steps/Loading.h"

#include "Analytics/IAnalytics.h"
#include "Client/AuthSystem/AuthStatusWindow.h"
#include "Client/Loading/LoadingScreen.h"
#include "Client/Loading/LoggedFailure.h"
#include "Client/Scenes/GameRestarter.h"
#include "Client/Scenes/IDebugWindow.h"
#include "Client/World/Services/CityServices.h"
#include "Client/World/Services/GarageServices.h"
#include "Client/World/Services/RidingServices.h"
#include "Client/World/Steps/Room.h"
#include "Client/World/WorldServices.h"
#include "Engine/Base/Format.h"
#include "Engine/Base/LogHistory.h"
#include "Engine/Reactive/ClockStreams.h"
#include "Engine/Tasks/Waits.h"

namespace Game::Steps
{
namespace
{
/// After that the player rides alone until the room answers.
constexpr float SecondsToWaitForRoom = 4;

Observable<> FirstBikeDue(WorldServices& world)
{
    return RoomJoined(world).Race(Streams::Timer(SecondsToWaitForRoom, Clock::Real)).First();
}

/// The loading screen would stay for good, with no word of why.
void ReportFailedStart(WorldServices& world, int linesBefore)
{
    std::string reason = world.Params.LoadingScreen->LoadScheduler().FirstFailure();
    // The bike and the garage come after all steps.
    if (reason.empty())
        reason = FirstLoggedError(linesBefore);
    const ClientError error(ClientErrorType::CantLoadContent, reason);
    world.Params.AuthStatusWindow->Show(error, [&world] { world.Params.GameRestarter->RestartGame(false); })
        .AddTo(world.Disposables);
}

Task<> WaitForStart(WorldServices& world)
{
    /// For what follows in a later frame on the bike.
    constexpr int FramesToSettle = 60;
    const int linesBefore = LogHistory::LineCount();
    // The player may be ready and yet see nothing, where the step that hides the screen has failed.
    const Task<Unit> ready = FirstValue(world.Params.LoadingScreen->WorldLoaded());
    const Task<Unit> due = FirstValue(FirstBikeDue(world));
    co_await due;
    for (int idleFrames = 0; idleFrames < FramesToSettle; ++idleFrames)
    {
        co_await NextFrame();
        if (ready.IsDone())
            co_return;
        if (world.Riding.LocalPlayer && world.Riding.LocalPlayer->IsCreating())
            idleFrames = 0;
    }
    ReportFailedStart(world, linesBefore);
}

void HideLoadingScreen(const WorldServices& world)
{
    world.Client.Analytics->SendTechnical("step_name_11_tech_apploading_finish");
    world.Params.LoadingScreen->SetCurrentStep(LoadingStep::Loaded);
}
}

void WatchStart(WorldServices& world)
{
    WaitForStart(world).AddTo(world.Disposables);
}

void CheckScene(WorldServices& world)
{
    for (const FieldDesc& field : WorldScene::Desc.Fields)
        if (!*static_cast<const RefBase*>(field.In(&world.Scene)) && field.Name() != "DistrictsConfig")
            throw std::runtime_error(Format("Expected a {0} in the world's scene, and it has none", field.Name()));
}

void PrewarmAssets(WorldServices& world)
{
    world.City.Preloader.PreloadAssets(world.Client.TemplatePool, world.Scene.PrewarmedAssetsSettings)
        .AddTo(world.Disposables);
}

void BringPlayerIn(WorldServices& world)
{
    FirstBikeDue(world)
        .TakeUntil(world.Garage.GaragesSystem.PlayerReady())
        .Subscribe([&world] { world.Riding.LocalPlayer->SetActive(true); })
        .AddTo(world.Disposables);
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
