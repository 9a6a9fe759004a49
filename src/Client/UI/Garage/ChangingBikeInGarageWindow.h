#pragma once

#include "Client/Tutorial/Gate/TutorialTarget.h"
#include "Client/UI/Garage/ChooseBikeListItem.h"
#include "Client/UI/TweenKit/StateLooks.h"
#include "Client/UI/Windows/TypedWindow.h"

namespace Game
{
class BikeMarkerView;
class BikeSlotsView;
class ListCharacteristicsView;
class LobbyBikeController;
class LobbyCameraController;
class MoneyViews;
class RawInputSource;
class UpgradePricesView;

struct ChangingBikeInGarageWindowParams
{
    Ref<Game::LobbyBikeController> LobbyBikeController;
    Ref<Game::LobbyCameraController> LobbyCameraController;
    /// Is given the id of a bike that has been bought, also if the window has closed by then.
    std::function<void(int)> ReportPurchase;
};

/// All bikes, to look at, buy and equip, and the way to the upgrades and the looks of an own one.
class ChangingBikeInGarageWindow final
    : public TypedWindow<ChangingBikeInGarageWindow, ChangingBikeInGarageWindowParams>
{
    OBJECT_TYPE(ChangingBikeInGarageWindow)

    WindowTypes WindowType() const override { return WindowTypes::GarageWindow; }

    /// The id of the bike that is looked at, the present one first. It begins as the equipped one.
    Observable<int> SelectedModel() const { return ForThisShowing<int>(_selectedBikeId); }
    /// Fires with the bike's id, when the purchase is celebrated.
    Observable<int> OnBuyBike() const { return ForThisShowing<int>(_onBuyBike); }
    /// The player has seen enough of the bought bike.
    Observable<> OnConfirmPurchasedBike() const { return ForThisShowing<Unit>(_onConfirmPurchasedBike); }

    TutorialTarget TutorialBuyBikeTarget() const { return _buyBikeButton; }
    TutorialTarget TutorialChooseBikeTarget() const { return _chooseBikeButton; }
    TutorialTarget TutorialUpgradeBikeSlotButton() const { return _upgradeBikeSlotButton; }
    /// The cheapest bike that the player can buy, if there is one.
    TutorialTarget TutorialChangeBikeTarget() const;
    /// Brings the bike's row into view.
    TutorialTarget GetTutorialBikeButton(int bikeId) const;

private:
    void Init() override;
    ChooseBikeListItemModel Selected() const;
    void ShowList();
    void ShowSelection();

    Task<> EquipBike();
    void BuyBike();
    void ShowPurchasedBikeWindow(int bikeId);
    void OpenUpgrades(const std::string& slotCode);
    void OpenCustomization();
    /// Turns the bike and the camera back when the window that was opened over this one closes.
    void ResetLobbyAfter(const WindowLease<>& window);

    Ref<RawInputSource> _rawInputSource;
    Ref<Label> _nameBikeLabel;
    GenericScroller<ChooseBikeListItem> _bikesScroller;
    Ref<ListCharacteristicsView> _characteristicsView;
    Ref<MoneyViews> _moneyViews;
    Ref<Button> _chooseBikeButton;
    Ref<Button> _buyBikeButton;
    Ref<Button> _upgradeBikeSlotButton;
    Ref<Button> _customizationBikeSlotButton;
    Ref<BikeSlotsView> _bikeSlotsView;
    Ref<UpgradePricesView> _priceWidget;
    Ref<BikeMarkerView> _markerView;
    StateLooks<BikeOfferState> _windowStates;

    std::vector<ChooseBikeListItemModel> _models;
    ReactiveProperty<int> _selectedBikeId;
    ReactiveCommand<int> _onBuyBike;
    ReactiveCommand<> _onConfirmPurchasedBike;
    DisposableGroup _selection;
};
}
