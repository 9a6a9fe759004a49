/*
 * Plays both the player and the server for gallery pages. The constructor enters its state, bank
 * and purchases in the shared client services, and their requests arrive in `RpcText`, which
 * changes the state through `Give` or sends a notification.
 */
#include "Workshop/Gallery/GalleryPlayer.h"

#include "Client/UI/Windows/IWindowManager.h"
#include "Engine/Tasks/Waits.h"
#include "Runtime/Extensions/TimeExtensions.h"
#include "Shared/User/Calls/Money.h"
#include "Shared/User/Diff.h"
#include "Shared/User/Parts/UserMoney.h"

namespace Game
{
GalleryPlayer::GalleryPlayer()
    : _state("gallery", _front, *Window::Client().Content, &_adverts, *this),
      _bank(_state, *Window::Client().Content, *Window::Client().WindowManager)
{
    _front.InjectUser(_state);
    Give({"soft", 2450});
    Give({"hard", 40});
    ClientServices& services = ClientDependenciesAsset::Instance();
    services.User = &_state;
    services.BankExchangeHandler = &_bank;
    services.PurchaseFlow = &_purchases;
}

void GalleryPlayer::Give(const RewardMoney& money)
{
    Diff diff;
    // The diff carries the new total, not the change: with 2450 held, giving -200 writes 2250.
    diff.money.emplace().money = {{{money.Code, _state.Money().GetAmount(money.Code) + money.Amount}}};
    _state.ApplyDiff(diff);
}

int64_t GalleryPlayer::GetTimeSec() const
{
    return ToTimestamp(UtcNow());
}

Task<std::optional<std::string>> GalleryPlayer::RpcText(std::string api, std::string parametersJson)
{
    if (api == Calls::VideoAdReward.Name)
    {
        co_await RealDelay(1);
        // The notification goes out before the reply; the request then leaves through the `"{}"`
        // below.
        _notifications.Execute(R"({"diff": {"videoAds": {}, "money": {}}})");
    }
    if (api != Calls::MoneyExchange.Name)
        co_return "{}";
    co_await RealDelay(1);
    const auto asked = Records::FromText<MoneyExchangeRpcParameters>(parametersJson);
    // `value()` throws if no exchange is found, and then no money has been moved yet.
    const RewardMoney cost = _state.Money().TryGetExchangeFor(asked.targetMoneyCode, asked.targetAmount).value();
    Give({cost.Code, -cost.Amount});
    Give({asked.targetMoneyCode, asked.targetAmount});
    co_return "{}";
}

Task<std::optional<std::vector<StoredObject>>> GalleryPlayer::GetCollectionData(std::string, std::vector<std::string>)
{
    co_return std::nullopt;
}
}
