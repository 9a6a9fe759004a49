#include "Client/UI/Hud/SettingsUIWatcher.h"

#include "Client/UI/Hud/SettingsUIProvider.h"
#include "Client/UI/Windows/IWindowManager.h"

namespace Game
{
DESCRIBE_TYPE(SettingsUIWatcher, Component, FIELD(_settingsPanel));

namespace
{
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
    return GetSceneObject().Find<SettingsUIProvider>()->IsMenuShown();
}

void SettingsUIWatcher::Refresh() const
{
    const IWindowManager& windows = *Client().WindowManager;
    const Ref<Window> modal = windows.TopModalWindow().Value();
    const Ref<Window> top = modal ? modal : windows.TopFullScreenWindow().Value();
    // Some of those windows have a button of their own for the menu.
    _settingsPanel->SetActive(!top || IsMenuShown().Value() ||
                              std::ranges::count(HideHintInWindows, top->WindowName()) == 0);
}
}
