#include "Client/World/WorldSteps.h"

#include "Analytics/IAnalytics.h"
#include "Client/AuthSystem/AuthStatusWindow.h"
#include "Client/GameRestarter.h"
#include "Client/Loading/LoadingScreen.h"
#include "Client/LocalStorage/LocalDataStorage.h"
#include "Client/Player/Bike/PlayerBike.h"
#include "Client/Player/FreeRide.h"
#include "Client/Room/OwnRiderSender.h"
#include "Client/Room/RemoteRiders.h"
#include "Client/Room/RoomChat.h"
#include "Client/UI/Windows/IWindowManager.h"
#include "Engine/Reactive/ClockStreams.h"
#include "Engine/Reactive/Streams.h"
#include "RealtimeNetwork/RealtimeClient.h"
#include "RealtimeNetwork/Tree/NetworkPlayer.h"
#include "RealtimeNetwork/Tree/NetworkRoom.h"
#include "Shared/User/Parts/UserCustomization.h"
#include "Shared/User/Parts/UserSettings.h"
#include "Shared/User/User.h"

namespace Game
{
namespace
{
/// After that the player rides alone until the room answers.
constexpr float SecondsToWaitForRoom = 4;

void PrewarmAssets(WorldServices& world)
{
    world.Preloader.PreloadAssets(world.Client.TemplatePool, world.Scene.PrewarmedAssetsSettings)
        .AddTo(world.Disposables);
}

Observable<> RoomJoined(WorldServices& world)
{
    return world.Client.RealtimeClient->PlayerConnectedToRoom().When(true).AsUnit();
}

void SetRoomClock(WorldServices& world)
{
    const IsoTime createTime = world.Client.RealtimeClient->Room().Value()->RoomInfo().CreateTime;
    world.TimeProvider.SetTime(EpochTime + std::chrono::milliseconds(createTime.UnixMilliseconds));
}

void InitLocalPlayer(WorldServices& world)
{
    const ClientServices& client = world.Client;
    world.Scene.Ride
        ->Init({.Position = world.Scene.Start->Position(),
                .Rotation = world.Scene.Start->Rotation(),
                .User = client.User,
                .Content = client.Content,
                .ControlsType = client.LocalDataStorage->Settings.ControlsType.Value()})
        .AddTo(world.Disposables);
    client.WindowManager->SubscribeToUserActiveState(Streams::Return(UserActiveState::InCity)).AddTo(world.Disposables);
    client.User->Settings().SaveDeviceConfiguration();
}

BikeLook LookOf(const User& user, int bikeId)
{
    const UserCustomization::Bike* painted = user.UserCustomization().FindBike(bikeId);
    if (!painted)
        return {.BikeId = bikeId};
    const auto [front, middle, rear] = painted->SlotsColors;
    return {bikeId, front, middle, rear, painted->FlagDisabled ? 0 : painted->FlagId};
}

void ShowPlayerToRoom(WorldServices& world)
{
    const User& user = *world.Client.User;
    world.Scene.Sender->Dispose();
    if (const Ref<PlayerBike> bike = world.Scene.Ride->Bike().Value())
        world.Scene.Sender->Init({.Client = world.Client.RealtimeClient,
                                  .Physics = &bike->Physics(),
                                  .Name = user.Username().Value(),
                                  .Look = LookOf(user, bike->Id())});
}

void InitNetwork(WorldServices& world)
{
    const ClientServices& client = world.Client;
    world.Scene.Others->Init({.Client = client.RealtimeClient, .Pool = client.TemplatePool}).AddTo(world.Disposables);
    world.Scene.Chat->Init({.Client = client.RealtimeClient}).AddTo(world.Disposables);
    world.Scene.Sender->AddTo(world.Disposables);
    Streams::Merge(world.Scene.Ride->Bike(), client.User->Username(), client.User->UserCustomization().Updated())
        .Subscribe([&world] { ShowPlayerToRoom(world); })
        .AddTo(world.Disposables);

    const auto rememberNetId = [&world](const Ref<NetworkPlayer>& me) {
        if (me && world.Client.RealtimeClient->Ready().Value())
            world.Params.GameRestarter->LastNetId = me->Id();
    };
    client.RealtimeClient->MyNetworkPlayer().Subscribe(rememberNetId).AddTo(world.Disposables);
}

Observable<> PlayerReady(WorldServices& world)
{
    return RoomJoined(world).Race(Streams::Timer(SecondsToWaitForRoom, Clock::Real)).First();
}

void HideLoadingScreen(WorldServices& world)
{
    // Behind the screen there would be nothing to ride, and no word of why.
    if (!world.Scene.Ride->Bike().Value())
    {
        const ClientError error(ClientErrorCategory::Error, ClientErrorType::CantParseContent);
        world.Params.AuthStatusWindow->Show(error, [&world] { world.Params.GameRestarter->RestartGame(false); })
            .AddTo(world.Disposables);
        return;
    }
    world.Client.Analytics->SendTechnical("step_name_11_tech_apploading_finish");
    world.Params.LoadingScreen->SetCurrentStep(LoadingStep::Loaded);
}

// The numbers leave room for the systems that are still to come.
constexpr WorldStep Steps[] = {
    {"!!!!! 3.1. Asset Preloader Prewarm Assets.", PrewarmAssets},
    {"!!!!! 3.7. TimeProvider Setup.", SetRoomClock, RoomJoined},
    {"!!!!! 3.14. Local Player Setup.", InitLocalPlayer},
    {"!!!!! 3.21. Network Initialize.", InitNetwork},
    {"!!!!! 3.40. Player Ready.", HideLoadingScreen, PlayerReady},
};
}

std::span<const WorldStep> WorldSteps()
{
    return Steps;
}
}
