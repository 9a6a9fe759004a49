/*
 * Carries out one purchase at a time: it turns away a press that comes too early, sends a player
 * who is short of money to the bank, and otherwise covers the button and waits for the call to
 * settle. The call runs as a task of its own in `_call`, so it goes on to its report when the
 * buyer's task is cancelled.
 */
#include "Client/Bank/PurchaseFlow.h"

#include "Client/Bank/BankExchangeHandler.h"
#include "Client/UI/Notices/SettleAndTell.h"
#include "Client/UI/Widgets/LoaderView.h"
#include "Shared/User/Parts/UserMoney.h"
#include "Shared/User/User.h"

namespace Game
{
Task<PurchaseOutcome> PurchaseFlow::Buy(Purchase purchase)
{
    // The second half of a double click must not buy the next level.
    const bool isSecondPress = _grant.MayRepeat() && purchase.LoaderAnchor && _grant.WasOn(*purchase.LoaderAnchor);
    if (!_call.IsDone() || isSecondPress)
        co_return PurchaseOutcome::Busy;
    if (!_user.Money().CanSpend(purchase.Price))
    {
        // The price is not tried again after the refill, even if the money is there by then.
        const Task<> refill = _bank.TryRefill(purchase.Price);
        co_await refill;
        co_return PurchaseOutcome::ShortOfMoney;
    }

    DisposableSlot loader;
    if (purchase.LoaderAnchor)
        loader = LoaderView::Cover(*purchase.LoaderAnchor);
    _call = CallAndReport(purchase);
    const bool isBought = co_await _call;
    loader.Clear();

    if (isBought && purchase.Celebrate)
        purchase.Celebrate();
    co_return isBought ? PurchaseOutcome::Bought : PurchaseOutcome::Failed;
}

Task<bool> PurchaseFlow::CallAndReport(Purchase purchase)
{
    const Task<bool> settled =
        SettleAndTell(_server, purchase.Call(), purchase.IsDone, "purchase_failed", purchase.Report);
    const bool isDone = co_await settled;
    // Only a success is remembered, so a purchase that failed does not make the next press count
    // as a second one.
    if (isDone)
        _grant = FirstPress(purchase.LoaderAnchor.Get());
    co_return isDone;
}
}
