#pragma once

#include "Client/Looks/CustomizationItem.h"
#include "Client/UI/TweenKit/StateLooks.h"
#include "Client/UI/Windows/TypedWindow.h"

namespace Game
{
class BikeCustomizationItemView;
class LobbyBikeController;
class LookCard;
class MoneyViews;
class RawInputSource;
class UpgradePricesView;

/// Stands on the button that chooses a slot.
class CustomizationTab final : public Component
{
    OBJECT_TYPE(CustomizationTab)

    CustomizationSlotType Slot = CustomizationSlotType::RearBike;
    Ref<TweenAnimation> Selected;
    Ref<TweenAnimation> Unselected;
};

struct GarageBikeCustomizationWindowParams
{
    int BikeId = 0;
    Ref<Game::LobbyBikeController> LobbyBikeController;
};

/// Tries colours, flags and nitro looks on an own bike, and sells and equips them. The bike leaves it as it is
/// equipped.
class GarageBikeCustomizationWindow final
    : public TypedWindow<GarageBikeCustomizationWindow, GarageBikeCustomizationWindowParams>
{
    OBJECT_TYPE(GarageBikeCustomizationWindow)

    WindowTypes WindowType() const override { return WindowTypes::GarageWindow; }

private:
    void Init() override;
    void SetNitroPanelOpen(bool isOpen);
    void SelectTab(CustomizationSlotType slot);
    /// Shows it with the look in use selected.
    void ShowList();
    void Select(const CustomizationItem& item);
    void ShowPreview() const;

    void BuyCustomization();
    Task<> ShowBought(CustomizationItem item, Task<bool> equipping);
    Task<> EquipCustomization();
    /// Covers the button as long as that lasts.
    Task<> WaitFor(Task<bool> equipping);

    Ref<RawInputSource> _rawInputSource;
    Ref<Label> _bikeTitleText;
    Ref<MoneyViews> _moneyViews;
    /// It folds the three nitro tabs out and in.
    Ref<Button> _nitroButton;
    Ref<TweenAnimation> _nitroOpenTween;
    Ref<TweenAnimation> _nitroCloseTween;
    Ref<SceneObject> _itemAnchor;
    Ref<BikeCustomizationItemView> _itemTemplate;
    Ref<LookCard> _selectedCard;
    Ref<Label> _lockedDescriptionText;
    Ref<UpgradePricesView> _priceWidget;
    Ref<Button> _buyCustomizationButton;
    Ref<Button> _equipCustomizationButton;
    StateLooks<CustomizationItemState> _windowStates;

    std::vector<Ref<CustomizationTab>> _tabs;
    CustomizationSlotType _slot = CustomizationSlotType::RearBike;
    bool _isNitroPanelOpen = false;
    /// None while the list is empty.
    std::optional<CustomizationItem> _selected;
    ReactiveProperty<int> _selectedLookId;
    DisposableGroup _list;
    DisposableGroup _selection;
    DisposableSlot _equipping;
};
}
