#include "Client/World/Steps/Display.h"

#include "Client/Markers/BikeMarkerHandlers.h"
#include "Client/UI/Effects/EffectViews.h"
#include "Client/UI/Hud/GarageUiProvider.h"
#include "Client/UI/Hud/WorldUiProvider.h"
#include "Client/UI/Notices/NotificationWindow.h"
#include "Client/World/Services/EventServices.h"
#include "Client/World/Services/MissionServices.h"
#include "Client/World/Services/RidingServices.h"
#include "Client/World/Services/SessionServices.h"
#include "Client/World/Steps/Settings.h"
#include "Client/World/WorldServices.h"
#include "Engine/Input/Input.h"
#include "Engine/Reactive/Streams.h"
#include "Engine/Scene/Palette.h"
#include "Shared/User/User.h"

namespace Game::Steps
{
namespace
{
/// Or a mission's clock would run behind what the player has opened, such as the map, on which the last one was lost.
/// What he chooses after a campaign's mission would lie behind it too. Whoever is writing as an event begins keeps the
/// window: the next letters would press the keys of the ride, also to the garage.
void ClearStreetForMissions(WorldServices& world)
{
    const auto clear = [windows = world.Client.WindowManager, hud = world.Scene.Hud] {
        windows->LeaveWindows();
        hud->SettingsUiProvider().OnCloseSettingsButtonClicked();
    };
    Streams::Merge(world.Missions.Controller.MissionStarted().AsUnit(),
                   world.Events.RaceCity->MissionStarted().AsUnit(), world.Missions.Campaign.Chosen())
        .Filter([player = Ref<IPlayer>(&*world.Riding.LocalPlayer)] {
            return player->UserActiveState().Value() == UserActiveState::InCity && !Input::IsEnteringText();
        })
        .Subscribe(clear)
        .AddTo(world.Disposables);
}
}

void InitUi(WorldServices& world)
{
    const Ref<IPlayer> player = &*world.Riding.LocalPlayer;
    const Ref<IBikeResetter> resetter = &world.Riding.Resetter;
    const SettingsUIProviderParams menu{.LocalPlayer = player, .Resetter = resetter, .Openers = SettingsOpeners(world)};
    world.Scene.GarageHud->Init(menu).AddTo(world.Disposables);
    world.Scene.Hud
        ->Init({.Bike = {.LocalPlayer = player,
                         .WorldCamera = world.Scene.Camera,
                         .Resetter = resetter,
                         .IsNitroActive = world.Riding.Nitro.IsActive()},
                .AuthSystem = &*world.Session.AuthSystem,
                .Menu = menu,
                .FastTrack = {world.Missions.FastTracks.RunningMission()},
                .Mission = {world.Missions.Runner->CurrentRun(),
                            std::bind_front(&MechanismController::FillHintWithData, &world.Missions.Mechanisms)}})
        .AddTo(world.Disposables);
    ClearStreetForMissions(world);
}

void InitUIEffects(WorldServices& world)
{
    const Ref<IPlayer> player = &*world.Riding.LocalPlayer;
    const auto showCrash = [player, hud = world.Scene.Hud] {
        for (const Ref<EffectBikeCrashView>& effect : hud->UIEffectView().GetEffects<EffectBikeCrashView>({}))
            effect->Show(player->Respawned().AsUnit());
    };
    player->IsCrashed().When(true).Subscribe(showCrash).AddTo(world.Disposables);

    const auto showReturn = [hud = world.Scene.Hud](bool isWater) {
        for (const Ref<EffectVeilView>& effect : hud->UIEffectView().GetEffects<EffectVeilView>({}))
            effect->Show(Palette::Named(isWater ? "Info" : "Text"));
        GetNotificationWindow()->InfoNotifier(isWater ? "hud_back_from_water" : "hud_back_from_hills");
    };
    world.Riding.Resetter.AreaLeft().Subscribe(showReturn).AddTo(world.Disposables);
}

void InitMarkerSystem(WorldServices& world)
{
    const Ref<MarkerSystem> markers = world.Client.MarkerSystem;
    const User& user = *world.Client.User;
    markers->InjectMarkerHandler(
        {std::make_shared<BikesMarkerHandler>(user), std::make_shared<BikesSlotsMarkerHandler>(user)});
    markers->Parse();
    Disposable::FromAction([markers] {
        if (markers)
            markers->Dump();
    }).AddTo(world.Disposables);
}
}
