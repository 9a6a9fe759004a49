#include "Client/World/Steps/Players.h"

#include "Client/Player/Bike/PlayerBike.h"
#include "Client/Player/FreeRide.h"
#include "Client/Room/OwnRiderSender.h"
#include "Client/Room/RemoteRiders.h"
#include "Client/Scenes/GameRestarter.h"
#include "Client/UI/Windows/IWindowManager.h"
#include "Client/World/WorldServices.h"
#include "Engine/Reactive/Streams.h"
#include "RealtimeNetwork/RealtimeClient.h"
#include "RealtimeNetwork/Tree/NetworkPlayer.h"
#include "Shared/User/Parts/UserCustomization.h"
#include "Shared/User/Parts/UserSettings.h"
#include "Shared/User/User.h"

namespace Game::Steps
{
namespace
{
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
}

void InitLocalPlayer(WorldServices& world)
{
    const ClientServices& client = world.Client;
    world.Scene.Ride
        ->Init({.Position = world.Scene.Start->Position(),
                .Rotation = world.Scene.Start->Rotation(),
                .User = client.User,
                .Content = client.Content})
        .AddTo(world.Disposables);
    client.WindowManager->SubscribeToUserActiveState(Streams::Return(UserActiveState::InCity)).AddTo(world.Disposables);
    client.User->Settings().SaveDeviceConfiguration();
}

void InitNetwork(WorldServices& world)
{
    const ClientServices& client = world.Client;
    world.Scene.Others->Init({.Client = client.RealtimeClient, .Pool = client.TemplatePool}).AddTo(world.Disposables);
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
}
