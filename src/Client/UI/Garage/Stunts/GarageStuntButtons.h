#pragma once

#include "Client/ClientInitializableComponent.h"
#include "Client/UI/Garage/Stunts/StuntShopState.h"
#include "Client/UI/TweenKit/StateLooks.h"
#include "Engine/Tasks/Task.h"

namespace Engine
{
class Button;
class Label;
}

namespace Game
{
class PriceView;

/// What can be done with the selected stunt, or why nothing can; and where else it is won.
class GarageStuntButtons final : public ClientInitializableComponent<std::shared_ptr<StuntShopState>>
{
    GAME_COMPONENT(GarageStuntButtons, std::shared_ptr<StuntShopState>)

private:
    void Init() override;
    void Refresh();
    /// A player who is short of money is led to the bank.
    Task<> Buy();
    Task<bool> Equip();

    Ref<Button> _buyButton;
    Ref<Button> _refillButton;
    Ref<Button> _equipButton;
    Ref<Label> _label;
    Ref<Label> _source;
    Ref<PriceView> _priceWidget;
    StateLooks<StuntUIState> _viewStates;
    Ref<TweenAnimation> _celebration;

    DisposableGroup _texts;
    DisposableSlot _equipping;
};
}
