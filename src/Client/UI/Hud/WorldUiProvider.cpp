/*
 * Starts the parts of the riding display, hands each its share of the parameters, and later
 * switches some of them on and off. What `Init` starts is tied to this component's
 * `Disposables()`, so the parts end with it. The whole object follows the player's state and is
 * active only in the city. Without a user, `Init` stops after the effects, the menu, the bike and
 * the input.
 */
#include "Client/UI/Hud/WorldUiProvider.h"

#include "Client/CameraSystem/WorldCamera.h"
#include "Client/Player/Bike/IPlayer.h"
#include "Client/UI/BikeControls/CharacterInput.h"
#include "Client/UI/Chat/ChatView.h"
#include "Client/UI/Currency/MoneyViews.h"
#include "Client/UI/Effects/UIEffectView.h"
#include "Client/UI/Hud/FPSMeter.h"
#include "Client/UI/Hud/SettingsUIWatcher.h"
#include "Client/UI/Map/MiniMapUiProvider.h"
#include "Client/UI/Map/UIMarkersView.h"
#include "WebContent/Content.h"

namespace Game
{
DESCRIBE_TYPE(WorldUiProvider, Component, FIELD(_moneyViews), FIELD(_fastTrackMissionMonitorView),
              FIELD(_bikeUiProvider), FIELD(_settingsUIWatcher), FIELD(_settingsUiProvider), FIELD(_missionUiProvider),
              FIELD(_characterInput), FIELD(_uiEffectView), FIELD(_chatView), FIELD(_fpsMeter), FIELD(_miniMap),
              FIELD(_miniMapUiProvider), FIELD(_markersView), FIELD(_regions));

void WorldUiProvider::Init()
{
    const Params& params = InputParams();
    // This switches the component's own object, so the subscription has to go on while the object
    // is inactive, or nothing would bring the display back.
    params.Bike.LocalPlayer->UserActiveState()
        .Subscribe([this](UserActiveState place) { GetSceneObject().SetActive(place == UserActiveState::InCity); })
        .AddTo(Disposables());
    _uiEffectView->Init({params.Bike.WorldCamera->GetCamera()}).AddTo(Disposables());
    // The provider starts before the watcher, which subscribes to the provider's `IsMenuShown` in
    // its own `Init`.
    _settingsUiProvider->Init(params.Menu).AddTo(Disposables());
    _settingsUIWatcher->Init({}).AddTo(Disposables());
    _bikeUiProvider->Init(params.Bike).AddTo(Disposables());
    _characterInput->Init(params.Bike.LocalPlayer).AddTo(Disposables());
    // The money, mission, chat and frame meter views below are left unstarted when there is no
    // user.
    if (!Client().User)
        return;

    _moneyViews->Init({{std::string(Client().Content->UiSettings->SoftMoneyCode)}}).AddTo(Disposables());
    _fastTrackMissionMonitorView->Init(params.FastTrack).AddTo(Disposables());
    _missionUiProvider->Init(params.Mission).AddTo(Disposables());
    _chatView->Init(params.AuthSystem).AddTo(Disposables());
    _fpsMeter->Init({}).AddTo(Disposables());
}

void WorldUiProvider::SetHudShown(bool isShown) const
{
    for (const Ref<SceneObject>& region : _regions)
        region->SetActive(isShown);
    // The chat is not among the regions, so it needs a call of its own.
    _chatView->SetActive(isShown);
}

void WorldUiProvider::ShowCurrencyInHUD() const
{
    _moneyViews->GetSceneObject().SetActive(true);
}

void WorldUiProvider::HideCurrencyInHUD() const
{
    _moneyViews->GetSceneObject().SetActive(false);
}
}
