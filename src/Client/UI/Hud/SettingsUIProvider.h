#pragma once

#include "Client/ClientInitializableComponent.h"
#include "Client/LocalStorage/SettingsShowingPlace.h"
#include "Client/Tutorial/Gate/TutorialTarget.h"
#include "Client/UI/Windows/WindowLease.h"
#include "Engine/Base/OrderedMap.h"

#include <map>

namespace Game
{
class IBikeResetter;
class IPlayer;
class SettingsUIMenu;

/// The entries of the menu that open a window.
enum class MenuEntry
{
    Campaign,
    SelectShard, ///< only in the garage
    CommonSettings,
    Profile,
    Notifications,
    Controls,
    Quit,
};
DESCRIBE_ENUM(MenuEntry, Campaign, SelectShard, CommonSettings, Profile, Notifications, Controls, Quit)

struct SettingsUIProviderParams
{
    /// Shows an entry's window. The menu stays below it. It may refuse, tell the player why and give none.
    using Opener = std::function<WindowLease<>(SettingsShowingPlace)>;

    Ref<IPlayer> LocalPlayer;
    Ref<IBikeResetter> Resetter;
    /// An entry without an opener is not listed.
    std::map<MenuEntry, Opener> Openers;
};

/// The menu and its button, on a canvas of their own: below the windows in the city, above the garage's.
class SettingsUIProvider final : public ClientInitializableComponent<SettingsUIProviderParams>
{
    GAME_COMPONENT(SettingsUIProvider, SettingsUIProviderParams)

    static constexpr int MinCanvasSortingOrder = 999;
    static constexpr int MaxCanvasSortingOrder = 1001;

    const ReadOnlyProperty<bool>& IsMenuShown() const;
    TutorialTarget TutorialMenuButton() const { return _openSettingsButton; }
    /// Shows or hides the menu in the next frame, as `RefreshStateWindow` does at once.
    void OpenSettingWindow(SettingsShowingPlace place);
    /// Shows the menu, or hides it if it is shown.
    void RefreshStateWindow(SettingsShowingPlace place);
    /// Puts it above the top window, or else where it belongs in that place.
    void SetCanvasSortingOrder(bool isGarage);
    /// The close button fills the screen behind the menu.
    void ShowButtonCloseSettings() const;
    void HideButtonCloseSettings() const;
    void OnCloseSettingsButtonClicked() const;

private:
    void Init() override;
    bool IsGarageOpen() const;
    void OnPlaceChanged();
    void ListenToBackKey();
    void Open(MenuEntry entry);
    void SetOrder(int order) const;

    Ref<Canvas> _canvasSettingsUi;
    Ref<PriorityRaycaster> _graphicRaycaster;
    Ref<Button> _openSettingsButton;
    Ref<Button> _closeButton;
    Ref<Button> _arrowButton;
    OrderedMap<MenuEntry, Ref<Button>> _entryButtons;
    Ref<Button> _resetBikeButton;
    Ref<SettingsUIMenu> _menu;

    /// What an entry has opened over the menu.
    WindowLease<> _entryWindow;
    Disposable _pendingOpening;
    int _canvasDefaultSortingOrder = 0;
    SettingsShowingPlace _placementCodeCached = SettingsShowingPlace::FromMainWorldUI;
};
}
