/*
 * Keeps the settings panel in step with three inputs: the top modal window, the top full-screen
 * window and whether the menu is shown. `Init` subscribes to them, and a change in one runs
 * `Refresh`, which reads the current values afresh instead of taking them from the event. A menu
 * that is shown keeps the panel active, whatever window is on top.
 */
#include "Client/UI/Hud/SettingsUIWatcher.h"

#include "Client/UI/Hud/SettingsUIProvider.h"
#include "Client/UI/Windows/IWindowManager.h"

namespace Game
{
DESCRIBE_TYPE(SettingsUIWatcher, Component, FIELD(_settingsPanel));

namespace
{
// Compared with `WindowName()` by exact text, so a window that is renamed must be renamed here
// too, or the panel stays visible over it.
constexpr std::string_view HideHintInWindows[] = {
    "EventBoardWindow",
    "GatheringPlaceWindow",
    "GarageStuntDemoWindow",
    "GarageStuntWindow",
    "ChangingBikeInGarageWindow",
    "UpgradeBikeInGarageWindow",
    "GarageBikeCustomizationWindow",
    "MapExitFromGarageWindow",
    "CampaignMainWindow",
    "DailyTaskWindow",
    "PurchasedBikeWindow",
    "NewCustomizationItemBoughtWindow",
    "BikeLookPreviewWindow",
    "MapWindow",
    "ControlTypeSettingWindow",
    "CityLoadingWindow",
    "TutorialUIPointerWindow",
};
}

void SettingsUIWatcher::Init()
{
    const IWindowManager& windows = *Client().WindowManager;
    windows.TopModalWindow().Merge(windows.TopFullScreenWindow()).Subscribe([this] { Refresh(); }).AddTo(Disposables());
    IsMenuShown().Subscribe([this] { Refresh(); }).AddTo(Disposables());
}

const ReadOnlyProperty<bool>& SettingsUIWatcher::IsMenuShown() const
{
    // Looks for the provider on this component's own scene object, so both must sit on the same
    // one.
    return GetSceneObject().Find<SettingsUIProvider>()->IsMenuShown();
}

void SettingsUIWatcher::Refresh() const
{
    const IWindowManager& windows = *Client().WindowManager;
    // Some of those windows have a button of their own for the menu.
    const auto isInTheWay = [](const Ref<Window>& window) {
        // No window on top counts as nothing in the way.
        return window && std::ranges::count(HideHintInWindows, window->WindowName()) > 0;
    };
    // A dialog leaves the window below it in sight.
    _settingsPanel->SetActive(IsMenuShown().Value() || (!isInTheWay(windows.TopModalWindow().Value()) &&
                                                        !isInTheWay(windows.TopFullScreenWindow().Value())));
}
}
