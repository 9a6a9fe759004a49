#include "Client/Bank/PurchaseFlow.h"

#include "Client/Bank/BankExchangeHandler.h"
#include "Client/UI/Notices/NotificationWindow.h"
#include "Client/UI/Widgets/LoaderView.h"
#include "Engine/Tasks/Waits.h"
#include "Shared/User/Calls/Profile.h"
#include "Shared/User/Parts/UserMoney.h"
#include "Shared/User/User.h"

namespace Game
{
namespace
{
constexpr float SecondsBetweenLooks = 0.2f;
}

Task<PurchaseOutcome> PurchaseFlow::Buy(Purchase purchase)
{
    if (!_call.IsDone())
        co_return PurchaseOutcome::Busy;
    if (!_user.Money().CanSpend(purchase.Price))
    {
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
    RpcCall call = purchase.Call();
    co_await call;
    // Without a reply in time, it may still have been paid for. The server takes calls in order, so with its answer to
    // a later question its word on this one has come too.
    while (!purchase.IsDone() && call.Result().Outcome == RpcOutcome::Failed)
    {
        call = _server.Rpc(Calls::GetTime, {});
        do
            co_await RealDelay(SecondsBetweenLooks);
        while (!purchase.IsDone() && !call.IsDone());
    }
    const bool isDone = purchase.IsDone();
    if (!isDone)
        GetNotificationWindow()->ErrorNotifier("purchase_failed");
    else if (purchase.Report)
        purchase.Report();
    co_return isDone;
}
}
