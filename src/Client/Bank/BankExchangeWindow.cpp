/*
 * Shows what a missing amount of one currency costs in another, and makes that exchange when the
 * player agrees. Init fills in the deficit and calls Offer only if the player's money yields a
 * price; Offer shows both packs and ties the button to PerformExchange, which goes through the
 * common purchase flow. The result is kept in `_isExchangeDone` and published when the showing's
 * disposables are released, so cancelling reports it too.
 */
#include "Client/Bank/BankExchangeWindow.h"

#include "Client/Bank/ExchangePackCompactView.h"
#include "Client/Bank/PurchaseFlow.h"
#include "Client/UI/Currency/MetaMoneyView.h"
#include "Client/UI/Localization/AmountText.h"
#include "Engine/Canvas/Image.h"
#include "Shared/User/Parts/UserMoney.h"
#include "Shared/User/User.h"

namespace Game
{
DESCRIBE_TYPE(ExchangePackCompactView, MoneyView, FIELD(_affordableTween), FIELD(_notAffordableTween));
DESCRIBE_TYPE(BankExchangeWindow, Window, FIELD(_cancelButton), FIELD(_exchangeButton), FIELD(_iconNeededCurrency),
              FIELD(_countText), FIELD(_offer), FIELD(_targetPackView), FIELD(_sourcePackView), FIELD(_ownedView));

void BankExchangeWindow::Init()
{
    const auto& [code, deficit] = InputParams();
    _isExchangeDone = false;
    _countText->SetText(AmountText(deficit));
    LoadMoneyIcon(*_iconNeededCurrency, code).AddTo(Disposables());
    OnClick(_cancelButton, [this] { Close(); });

    const std::optional<RewardMoney> cost = Client().User->Money().TryGetExchangeFor(code, deficit);
    _offer->SetActive(cost.has_value());
    // Without a price the player can still read the deficit and cancel, but has nothing to press.
    _exchangeButton->SetInteractable(cost.has_value());
    if (cost)
        Offer(*cost);
    // Reads the flag at the time of disposal, so PerformExchange has to set it before it calls
    // Close.
    Disposable::FromAction([this] { _waitUntilExchangeFinished.Execute(_isExchangeDone); }).AddTo(Disposables());
}

void BankExchangeWindow::Offer(const RewardMoney& cost)
{
    const auto& [code, deficit] = InputParams();
    const UserMoney& money = Client().User->Money();
    _ownedView->Init({cost.Code}).AddTo(Disposables());
    _targetPackView->Init({code, deficit}).AddTo(Disposables());
    _sourcePackView->Init(cost).AddTo(Disposables());
    money.AnyMoneyChanged()
        .StartWith()
        .Subscribe([this, &money, cost] { _sourcePackView->ToggleAffordableState(money.CanSpend({cost})); })
        .AddTo(Disposables());

    // Fixed before the exchange as the mark of success: with 30 owned and 20 missing it is 50, and
    // `IsDone` holds from a balance of 50 on.
    const int neededBalance = money.GetAmount(code) + deficit;
    OnClick(_exchangeButton, [=, this] { PerformExchange(cost, neededBalance).AddTo(Disposables()); });
}

Task<> BankExchangeWindow::PerformExchange(RewardMoney cost, int neededBalance)
{
    UserMoney& money = Client().User->Money();
    const Params missing = InputParams();
    const Task<PurchaseOutcome> exchange = Client().PurchaseFlow->Buy({
        .Price = {cost},
        .Call = [=, &money] { return money.ExchangeAmount(cost.Code, missing.MoneyCode, missing.MoneyDeficitAmount); },
        .IsDone = [=, &money] { return money.GetAmount(missing.MoneyCode) >= neededBalance; },
        .LoaderAnchor = &_exchangeButton->GetSceneObject(),
    });
    const PurchaseOutcome outcome = co_await exchange;
    // Nothing was sent, so the window stays open for another press. Being short of money or
    // failing closes it with false.
    if (outcome == PurchaseOutcome::Busy)
        co_return;
    _isExchangeDone = outcome == PurchaseOutcome::Bought;
    Close();
}
}
