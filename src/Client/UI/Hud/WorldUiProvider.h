/*
 * Gathers the parts of the riding display behind one component, and what they start from in one
 * record. The caller fills that record once, and `Init` passes its members on to the parts. Other
 * code then reaches a part through its accessor, or shows and hides pieces through the switches.
 * The mini map and the currency have switches of their own, which do not go through `SetHudShown`.
 */
#pragma once

#include "Client/FastTrackMissions/FastTrackMissionMonitorView.h"
#include "Client/UI/BikeControls/BikeUiProvider.h"
#include "Client/UI/Hud/SettingsUIProvider.h"
#include "Client/UI/Missions/MissionUiProvider.h"

namespace Game
{
// These are used here only through references and `Ref`, so a declaration is enough. The headers
// included above belong to parts whose parameter records are members by value or to the base.
class AuthSystem;
class CharacterInput;
class ChatView;
class FPSMeter;
class MiniMapUiProvider;
class MoneyViews;
class SettingsUIWatcher;
class UIEffectView;
class UIMarkersView;

struct WorldUiProviderParams
{
    // Serves more than the bike's controls: its `LocalPlayer` also drives the visibility of the
    // display and the character input, and its `WorldCamera` gives the effects their camera.
    BikeUiProviderParams Bike;
    // The member has the name of its type, so the type is written with `Game::`. The accessors
    // below do the same.
    Ref<Game::AuthSystem> AuthSystem;
    SettingsUIProviderParams Menu;
    FastTrackMissionMonitorViewParams FastTrack;
    MissionUiProviderParams Mission;
};

/// The riding display, "templates/hud/City". It is seen while the player is in the city. docs/display.md says where a
/// new view goes.
class WorldUiProvider final : public ClientInitializableComponent<WorldUiProviderParams>
{
    GAME_COMPONENT(WorldUiProvider, WorldUiProviderParams)

    /// Shows the whole display but the menu.
    void ShowHUDWindow() const { SetHudShown(true); }
    void HideHUDWindow() const { SetHudShown(false); }
    void ShowCurrencyInHUD() const;
    void HideCurrencyInHUD() const;
    void ShowMiniMapInHUD() const { _miniMap->SetActive(true); }
    void HideMiniMapInHUD() const { _miniMap->SetActive(false); }

    // The accessors that return a reference dereference their field, so the template must have
    // filled it. The last two hand out the `Ref` itself, which a caller can test.
    Game::MoneyViews& MoneyViews() const { return *_moneyViews; }
    Game::BikeUiProvider& BikeUiProvider() const { return *_bikeUiProvider; }
    SettingsUIProvider& SettingsUiProvider() const { return *_settingsUiProvider; }
    Game::MissionUiProvider& MissionUiProvider() const { return *_missionUiProvider; }
    Game::UIEffectView& UIEffectView() const { return *_uiEffectView; }
    Game::ChatView& ChatView() const { return *_chatView; }
    Ref<Game::MiniMapUiProvider> MiniMapUiProvider() const { return _miniMapUiProvider; }
    Ref<UIMarkersView> MarkersView() const { return _markersView; }

private:
    void Init() override;
    void SetHudShown(bool isShown) const;

    Ref<Game::MoneyViews> _moneyViews;
    Ref<FastTrackMissionMonitorView> _fastTrackMissionMonitorView;
    Ref<Game::BikeUiProvider> _bikeUiProvider;
    Ref<SettingsUIWatcher> _settingsUIWatcher;
    Ref<SettingsUIProvider> _settingsUiProvider;
    Ref<Game::MissionUiProvider> _missionUiProvider;
    Ref<CharacterInput> _characterInput;
    Ref<Game::UIEffectView> _uiEffectView;
    Ref<Game::ChatView> _chatView;
    Ref<FPSMeter> _fpsMeter;
    Ref<SceneObject> _miniMap;
    // The world starts these two, once all that they mark is there.
    Ref<Game::MiniMapUiProvider> _miniMapUiProvider;
    Ref<UIMarkersView> _markersView;
    /// What `HideHUDWindow` takes away, besides the chat.
    std::vector<Ref<SceneObject>> _regions;
};
}
