#pragma once

#include "Client/Tutorial/Gate/TutorialTarget.h"
#include "Client/UI/Garage/BikeSlotModel.h"
#include "Client/UI/Windows/TypedWindow.h"

namespace Game
{
class BikeSlotsView;
class ListCharacteristicsView;
class LobbyBikeController;
class LobbyCameraController;
class MoneyViews;
class RawInputSource;
class UpgradePricesView;

struct UpgradeBikeInGarageWindowParams
{
    int BikeId = 0;
    /// The slot to begin with; the first, if the bike has no such slot.
    std::string BikeSlotCode;
    Ref<Game::LobbyBikeController> LobbyBikeController;
    Ref<Game::LobbyCameraController> LobbyCameraController;
};

/// Sells the next level of each slot of an own bike, and shows on the bike where the slot is.
class UpgradeBikeInGarageWindow final : public TypedWindow<UpgradeBikeInGarageWindow, UpgradeBikeInGarageWindowParams>
{
    OBJECT_TYPE(UpgradeBikeInGarageWindow)

    WindowTypes WindowType() const override { return WindowTypes::GarageWindow; }

    void SelectSlot(std::string_view slotCode);

    TutorialTarget TutorialUpgradeButton() const { return _upgradeButton; }
    TutorialTarget TutorialGetSlotTarget(std::string_view slotCode) const;
    ListCharacteristicsView& SpecsView() const { return *_specsView; }

private:
    void Init() override;
    void ShowSlot();
    void Upgrade();

    Ref<RawInputSource> _rawInputSource;
    Ref<Button> _upgradeButton;
    Ref<Label> _upgradeButtonText;
    Ref<Label> _bikeTitleText;
    Ref<Label> _focusSlotTitleText;
    Ref<Label> _focusSlotLevelText;
    Ref<BikeSlotsView> _slotsView;
    Ref<UpgradePricesView> _pricesView;
    Ref<MoneyViews> _moneyViews;
    Ref<ListCharacteristicsView> _specsView;
    // Whether the player can pay the next level.
    Ref<TweenAnimation> _buttonMarkerVisibleTween;
    Ref<TweenAnimation> _notButtonMarkerVisibleTween;
    Ref<TweenAnimation> _maximumLevelReachedTween;
    Ref<TweenAnimation> _notMaximumLevelReachedTween;
    Ref<TweenAnimation> _upgradedTween;

    /// None for a bike without slots.
    std::optional<BikeSlotModel> _slot;
    DisposableGroup _selection;
};
}
