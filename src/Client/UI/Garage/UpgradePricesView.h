#pragma once

#include "Client/ClientInitializableComponent.h"
#include "Shared/User/RewardMoney.h"

namespace Game
{
class ExchangePackCompactView;

/// A price as one amount for each currency. Each amount is marked while the player could not pay it alone.
class UpgradePricesView final : public ClientInitializableComponent<Price>
{
    GAME_COMPONENT(UpgradePricesView, Price)

private:
    void Init() override;

    Ref<ExchangePackCompactView> _priceView;
};

using GaragePriceWidget = UpgradePricesView;
}
