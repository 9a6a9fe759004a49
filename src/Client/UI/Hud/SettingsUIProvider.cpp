#include "Client/UI/Hud/SettingsUIProvider.h"

#include "Client/LocalStorage/LocalDataStorage.h"
#include "Client/Player/Bike/BikePhysicsInputHandler.h"
#include "Client/Player/Bike/IPlayer.h"
#include "Client/UI/Buttons/ButtonAnimation.h"
#include "Client/UI/Hud/SettingsUIMenu.h"
#include "Client/UI/Windows/BackKey.h"
#include "Client/UI/Windows/IWindowManager.h"
#include "Client/UI/Windows/PriorityRaycaster.h"
#include "Engine/Input/Input.h"
#include "Engine/Reactive/ClockStreams.h"

namespace Game
{
DESCRIBE_TYPE(SettingsUIProvider, Component, FIELD(_canvasSettingsUi), FIELD(_graphicRaycaster),
              FIELD(_openSettingsButton), FIELD(_closeButton), FIELD(_arrowButton), FIELD(_entryButtons),
              FIELD(_resetBikeButton), FIELD(_menu));

void SettingsUIProvider::Init()
{
    const auto onClick = [this](const Ref<Button>& button, std::function<void()> handler) {
        button->Clicked().Subscribe(std::move(handler)).AddTo(Disposables());
    };
    InputParams().LocalPlayer->UserActiveState().Subscribe([this] { OnPlaceChanged(); }).AddTo(Disposables());
    // The room's window opens above whatever is still open as the player enters.
    Client()
        .WindowManager->TopFullScreenWindow()
        .Filter([this](const Ref<Window>& top) {
            return IsGarageOpen() && !IsMenuShown().Value() && top && top->WindowName() == "GarageMainWindow";
        })
        .Subscribe([this](const Ref<Window>& room) { SetOrder(_canvasDefaultSortingOrder = room->SortingLayer() + 1); })
        .AddTo(Disposables());

    HideButtonCloseSettings();
    onClick(_openSettingsButton, [this] {
        OpenSettingWindow(IsGarageOpen() ? SettingsShowingPlace::FromGarageUI : SettingsShowingPlace::FromMainWorldUI);
    });
    onClick(_arrowButton, [this] { OnCloseSettingsButtonClicked(); });
    onClick(_closeButton, [this] { OnCloseSettingsButtonClicked(); });
    for (const auto& [entry, button] : _entryButtons)
        onClick(button, [this, entry = entry] { Open(entry); });
    onClick(_resetBikeButton, [this] {
        InputParams().Resetter->ResetBikeRoadSide();
        OnCloseSettingsButtonClicked();
    });
    ListenToBackKey();
}

/// The key opens and closes the menu in the garage too, where it would else leave the room. In the city it presses the
/// menu's own button, unless the menu lies over a window, which would else go first.
void SettingsUIProvider::ListenToBackKey()
{
    const auto isUppermost = [this] {
        const Ref<Window> top = Client().WindowManager->TopModalWindow().Value();
        if (!IsMenuShown().Value())
            return IsGarageOpen() && top && top->WindowName() == "GarageMainWindow";
        if (_entryWindow && _entryWindow->State().Value() < WindowState::Closing)
            return false;
        const bool isEntryClosing = static_cast<bool>(_entryWindow);
        return IsGarageOpen() || isEntryClosing || (top && top->SortingLayer() < _canvasDefaultSortingOrder);
    };
    const auto listen = [](bool isOn) {
        return isOn ? BackKey::Pressed(BackKey::Level::GarageMenu) : Streams::Never();
    };
    Streams::Watch(isUppermost)
        .SwitchToLatest(listen)
        .Subscribe([this] {
            Input::UseUp("Cancel");
            ClickByKey(IsMenuShown().Value() ? *_arrowButton : *_openSettingsButton);
        })
        .AddTo(Disposables());
}

bool SettingsUIProvider::IsGarageOpen() const
{
    return InputParams().LocalPlayer->UserActiveState().Value() == UserActiveState::InGarage;
}

void SettingsUIProvider::OnPlaceChanged()
{
    const bool isGarage = IsGarageOpen();
    // Pressed just before the door, the menu would open behind it, and there take the back key from every window.
    _pendingOpening.Dispose();
    // The garage has a menu of its own, and this one would stay open unseen.
    if (isGarage != (_placementCodeCached == SettingsShowingPlace::FromGarageUI))
        OnCloseSettingsButtonClicked();
    for (const auto& [entry, button] : _entryButtons)
        button->GetSceneObject().SetActive(InputParams().Openers.contains(entry) &&
                                           (isGarage || entry != MenuEntry::SelectShard));
    SetCanvasSortingOrder(isGarage);
    // An offer that waits on the street lies over the menu's button.
    if (!isGarage)
        SetOrder(_canvasDefaultSortingOrder = MinCanvasSortingOrder);
}

const ReadOnlyProperty<bool>& SettingsUIProvider::IsMenuShown() const
{
    return _menu->IsShown();
}

void SettingsUIProvider::OpenSettingWindow(SettingsShowingPlace place)
{
    _pendingOpening.Dispose();
    _pendingOpening =
        Streams::FrameTimer(1).Subscribe([this, place] { RefreshStateWindow(place); }).AddTo(Disposables());
}

void SettingsUIProvider::RefreshStateWindow(SettingsShowingPlace place)
{
    _pendingOpening.Dispose();
    _placementCodeCached = place;
    _resetBikeButton->GetSceneObject().SetActive(place == SettingsShowingPlace::FromMainWorldUI);
    SetCanvasSortingOrder(place == SettingsShowingPlace::FromGarageUI);
    if (IsMenuShown().Value())
        return OnCloseSettingsButtonClicked();
    _menu->SetVisibility(true);
    ShowButtonCloseSettings();
    Client().LocalDataStorage->Settings.SetStartAnalyticData();
}

void SettingsUIProvider::OnCloseSettingsButtonClicked() const
{
    if (!IsMenuShown().Value())
        return;
    HideButtonCloseSettings();
    _menu->SetVisibility(false);
    Client().LocalDataStorage->Settings.TrySendSettingsChangedAnalytic(_placementCodeCached);
}

void SettingsUIProvider::ShowButtonCloseSettings() const
{
    _closeButton->GetSceneObject().SetActive(true);
}

void SettingsUIProvider::HideButtonCloseSettings() const
{
    _closeButton->GetSceneObject().SetActive(false);
}

void SettingsUIProvider::SetCanvasSortingOrder(bool isGarage)
{
    // A notice does not count: from its layer the menu would cover the windows that it opens.
    Ref<Window> top = Client().WindowManager->TopWindow().Value();
    if (top && top->Layer() != WindowLayer::Default)
        top = Client().WindowManager->TopModalWindow().Value();
    const int usualOrder = isGarage ? MaxCanvasSortingOrder : MinCanvasSortingOrder;
    _canvasDefaultSortingOrder = top ? top->SortingLayer() + 1 : usualOrder;
    SetOrder(_canvasDefaultSortingOrder);
}

void SettingsUIProvider::SetOrder(int order) const
{
    _canvasSettingsUi->SetSortingOrder(order);
    _graphicRaycaster->SetSortOrder(order);
}

void SettingsUIProvider::Open(MenuEntry entry)
{
    if (entry == MenuEntry::SelectShard)
        OnCloseSettingsButtonClicked();
    _entryWindow = InputParams().Openers.at(entry)(_placementCodeCached).AddTo(Disposables());
    if (!_entryWindow)
        return;

    // It is drawn where it was: of two canvases of one order, the later one lies above.
    _graphicRaycaster->SetSortOrder(_canvasDefaultSortingOrder - 2);
    _entryWindow.OnClosed()
        .Subscribe([this, entry] {
            SetOrder(_canvasDefaultSortingOrder);
            // The rooms need the place of the menu, and give it back.
            if (entry == MenuEntry::SelectShard)
                OpenSettingWindow(_placementCodeCached);
        })
        .AddTo(Disposables());
}
}
