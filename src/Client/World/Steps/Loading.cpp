#include "Client/World/Steps/Loading.h"

#include "Analytics/IAnalytics.h"
#include "Client/AuthSystem/AuthStatusWindow.h"
#include "Client/Loading/LoadingScreen.h"
#include "Client/Scenes/GameRestarter.h"
#include "Client/World/Services/CityServices.h"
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

Observable<> PlayerReady(WorldServices& world)
{
    const auto isSettled = [player = Ref(world.Riding.LocalPlayer.get())] {
        return !player || player->CheckIsReady() || (!player->IsCreating() && !player->Bike().Value());
    };
    return RoomJoined(world).Race(Streams::Timer(SecondsToWaitForRoom, Clock::Real)).First().ContinueWith([isSettled] {
        return Streams::EveryFrame().First(isSettled);
    });
}

void HideLoadingScreen(WorldServices& world)
{
    // Behind the screen there would be nothing to ride, and no word of why.
    if (!world.Riding.LocalPlayer || !world.Riding.LocalPlayer->Bike().Value())
    {
        const ClientError error(ClientErrorCategory::Error, ClientErrorType::CantParseContent);
        world.Params.AuthStatusWindow->Show(error, [&world] { world.Params.GameRestarter->RestartGame(false); })
            .AddTo(world.Disposables);
        return;
    }
    world.Client.Analytics->SendTechnical("step_name_11_tech_apploading_finish");
    world.Params.LoadingScreen->SetCurrentStep(LoadingStep::Loaded);
}
}
