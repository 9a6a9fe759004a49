/*
 * Makes the own player and the spawner for the others in the room, along with the factories,
 * presets and clips that they draw on. SetUpCamera stores the transform that InitPlayerFactories
 * passes on, and the factories then go to both the local player and the spawner, so these steps
 * run in that order. LoadStuntClips needs the source that CreateStuntClips makes. InitNetwork and
 * InitCamera need the local player.
 */
#include "Client/World/Steps/Players.h"

#include "Client/CameraSystem/WorldCamera.h"
#include "Client/City/ZeltGraph.h"
#include "Client/Player/PresetProvider.h"
#include "Client/Scenes/GameRestarter.h"
#include "Client/UI/Effects/UIEffectView.h"
#include "Client/UI/Hud/WorldUiProvider.h"
#include "Client/UI/Windows/IWindowManager.h"
#include "Client/World/Services/CityServices.h"
#include "Client/World/Services/GarageServices.h"
#include "Client/World/Services/MissionServices.h"
#include "Client/World/Services/RidingServices.h"
#include "Client/World/WorldServices.h"
#include "Engine/Rendering/Camera.h"
#include "Shared/User/Parts/UserBikes.h"
#include "Shared/User/Parts/UserSettings.h"
#include "Shared/User/User.h"
#include "WebContent/Content.h"

namespace Game::Steps
{
void SetUpCamera(WorldServices& world)
{
    // InitPlayerFactories reads this pointer once, while filling its parameters, so it must be set
    // before.
    world.Riding.Camera = &world.Scene.Camera->GetCamera()->GetTransform();
}

void InitPlayerFactories(WorldServices& world)
{
    const ClientServices& client = world.Client;
    // One set of parameters for all the factories. The city graph and the cargo system must have
    // been made.
    const PlayerWorld shared{.User = client.User,
                             .Content = client.Content,
                             .SpacialMap = &world.City.Graph->SpacialMap(),
                             .Camera = world.Riding.Camera,
                             .CargoSystem = &*world.Missions.Cargo,
                             .LocalSkidmarks = world.Scene.LocalSkidmarks,
                             .NetworkSkidmarks = world.Scene.NetworkSkidmarks};
    world.Riding.Factories.Make(shared, client.TemplatePool);
}

void CreateStuntClips(WorldServices& world)
{
    // Makes the source and hands its address to the factories in one go, so the factories have to
    // be there already.
    world.Riding.Factories->StuntClipSource = &world.Riding.StuntClips.Make(*world.Client.Content);
}

void LoadBikePresets(WorldServices& world)
{
    const Content& content = *world.Client.Content;
    // The returned preset is dropped; the call is made for the loading alone.
    for (const auto& bike : content.Bikes)
        PresetProvider::GetBikePreset(content, bike.Id);
}

void LoadStuntClips(WorldServices& world)
{
    for (const auto& bike : world.Client.Content->Bikes)
        world.Riding.StuntClips->GetStuntClips({}, bike.Id);
}

void InitLocalPlayer(WorldServices& world)
{
    const ClientServices& client = world.Client;
    world.Riding.LocalPlayer.Make(&*world.Riding.Factories);
    LocalPlayer& player = *world.Riding.LocalPlayer;
    // The player lives in RidingServices; this entry has it disposed together with the world.
    Disposable::Of(&player).AddTo(world.Disposables);

    client.WindowManager->SubscribeToUserActiveState(player.UserActiveState()).AddTo(world.Disposables);
    // A newly equipped bike activates the player again only in the city. In any other state the
    // change passes without effect here.
    client.User->Bikes()
        .EquippedBikeId()
        .Filter([&player] { return player.UserActiveState().Value() == UserActiveState::InCity; })
        .Subscribe([&player] { player.SetActive(true); })
        .AddTo(world.Disposables);
    client.User->Settings().SaveDeviceConfiguration();
}

void InitNetwork(WorldServices& world)
{
    RidingServices& riding = world.Riding;
    // Made before the nicknames, which take its address.
    riding.PlayerSpawner.Make(*world.Client.RealtimeClient, &*riding.Factories, &*riding.LocalPlayer);
    Disposable::Of(&*riding.PlayerSpawner).AddTo(world.Disposables);
    // Keeps the last id that was known: after 7 and then no id, LastNetId is still 7.
    const auto remember = [restarter = world.Params.GameRestarter](std::optional<int64_t> id) {
        restarter->LastNetId = id.value_or(restarter->LastNetId);
    };
    riding.PlayerSpawner->OwnNetId().Subscribe(remember).AddTo(world.Disposables);

    riding.NickNames.Make(&world.Scene.Hud->UIEffectView(), &*riding.LocalPlayer, world.Scene.Camera->GetCamera(),
                          &*riding.PlayerSpawner);
    Disposable::Of(&*riding.NickNames).AddTo(world.Disposables);
}

void InitCamera(WorldServices& world)
{
    world.Scene.Camera
        ->Init({.Player = &*world.Riding.LocalPlayer,
                .IsGarageOpen = world.Garage.GaragesSystem.IsGarageOpen(),
                .NitroRuntimeModel = &world.Riding.Nitro})
        .AddTo(world.Disposables);
}
}
