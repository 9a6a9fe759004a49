#include "Client/UI/Hud/SettingsUIWatcher.h"

#include "Client/UI/Windows/IWindowManager.h"

namespace Game
{
DESCRIBE_TYPE(SettingsUIWatcher, Component, FIELD(_settingsPanel));

namespace
{
constexpr std::string_view HideHintInWindows[] = {
    "EventBoardWindow",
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
}

void SettingsUIWatcher::Refresh() const
{
    const IWindowManager& windows = *Client().WindowManager;
    const Ref<Window> modal = windows.TopModalWindow().Value();
    const Ref<Window> top = modal ? modal : windows.TopFullScreenWindow().Value();
    _settingsPanel->SetActive(!top || std::ranges::count(HideHintInWindows, top->WindowName()) == 0);
}
}
