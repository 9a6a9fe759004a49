/*
 * Takes one pooled line for each amount of a price and keeps its mark in step with the player's
 * money.
 */
#include "Client/UI/Garage/UpgradePricesView.h"

#include "Client/Bank/ExchangePackCompactView.h"
#include "Runtime/TemplatePool.h"
#include "Shared/User/Parts/UserMoney.h"
#include "Shared/User/User.h"

namespace Game
{
DESCRIBE_TYPE(UpgradePricesView, Component, FIELD(_priceView));

void UpgradePricesView::Init()
{
    // Init can run again with another price; the lines of the last one go first.
    Disposables().Clear();
    const UserMoney& money = Client().User->Money();
    for (const RewardMoney& amount : InputParams())
    {
        ExchangePackCompactView& line = Client().TemplatePool->Get(_priceView, amount, &GetSceneObject());
        line.AddTo(Disposables());
        // Tied to the line, which the handler holds by reference.
        money.AnyMoneyChanged()
            .StartWith()
            .Subscribe([&line, &money, amount] { line.ToggleAffordableState(money.CanSpend({amount})); })
            .AddTo(line.Disposables());
    }
}
}
