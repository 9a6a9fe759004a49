#pragma once

#include "Client/ClientInitializableComponent.h"
#include "Client/Looks/CustomizationItem.h"
#include "Client/UI/TweenKit/StateLooks.h"

namespace Engine
{
class Button;
}

namespace Game
{
class UpgradePricesView;

/// One look in the grid, with its state and its price, which it follows.
class BikeCustomizationItemView final : public ClientInitializableComponent<CustomizationItem>
{
    GAME_COMPONENT(BikeCustomizationItemView, CustomizationItem)

    Observable<> Clicked() const;
    void SetSelected(bool isSelected) const { RestartEither(isSelected, _selectedTween, _notSelectedTween); }

private:
    void Init() override;

    Ref<Button> _itemButton;
    Ref<Image> _itemIcon;
    Ref<UpgradePricesView> _costView;
    StateLooks<CustomizationItemState> _viewStates;
    Ref<TweenAnimation> _selectedTween;
    Ref<TweenAnimation> _notSelectedTween;
};

/// The present state of the look, and each later one.
Observable<CustomizationItemState> StatesOf(const CustomizationItem& item, const User& user);
}
