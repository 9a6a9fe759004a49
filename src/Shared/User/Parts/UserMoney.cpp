/*
 * Stores the player's amount of each currency and answers whether a price, change or exchange is
 * possible. `Apply` is the only writer here; the checks read through `GetAmount`, and the exchange
 * methods build on `TryGetExchangeFor`.
 */
#include "Shared/User/Parts/UserMoney.h"

#include "Shared/User/Calls/Money.h"
#include "Shared/User/Diff.h"
#include "Shared/User/PlayerRules.h"

namespace Game
{
UserMoney::UserMoney(const UserServices& services) : UserPart(services, &Diff::money) {}

void UserMoney::Apply(const MoneyDiff& section)
{
    if (!section.money)
        return;
    for (const MoneyDiff::Money& entry : *section.money)
    {
        // Read before the new amount is stored, since the signal carries both: a rise from 100 to
        // 150 reports 100, then 150.
        const int oldAmount = GetAmount(entry.code);
        // Unchanged amounts raise no signal, and a currency that the game data lacks is never
        // stored, so it keeps reading as 0.
        if (oldAmount == entry.amount || !_content.Money.Contains(entry.code))
            continue;
        _moneyValues.Set(entry.code, entry.amount);
        _moneyChanged.Execute({entry.code, oldAmount, entry.amount});
    }
    // Raised once after all entries, even if none of them changed.
    _updated.Execute();
}

int UserMoney::GetAmount(std::string_view code) const
{
    const int* amount = _moneyValues.Find(code);
    return amount ? *amount : 0;
}

bool UserMoney::CanSpend(const Price& price) const
{
    return PlayerRules::CanSpend(_content, price, [this](std::string_view code) { return GetAmount(code); });
}

bool UserMoney::CanModify(std::string_view code, int amount) const
{
    return PlayerRules::CanModify(_content, code, GetAmount(code), amount);
}

RpcCall UserMoney::ExchangeAmount(const std::string& sourceCode, const std::string& targetCode, int targetAmount)
{
    return CallIf(CanExchange(targetCode, targetAmount), Calls::MoneyExchange, {sourceCode, targetCode, targetAmount},
                  {"bank_exchange", "sell_" + sourceCode + "_buy_" + targetCode});
}

bool UserMoney::CanExchange(std::string_view targetCode, int targetAmount) const
{
    // The cost is in the source currency; without a rate there is no cost and the exchange is
    // refused.
    const std::optional<RewardMoney> cost = TryGetExchangeFor(targetCode, targetAmount);
    return cost && CanSpend({*cost});
}

bool UserMoney::CanTheoreticalExchange(std::string_view targetCode, std::string_view sourceCode) const
{
    // Asks only whether a rate exists, not whether the player can pay.
    return PlayerRules::FindExchange(_content, targetCode, sourceCode) != nullptr;
}

std::optional<RewardMoney> UserMoney::TryGetExchangeFor(std::string_view targetCode, int targetAmount) const
{
    const WebContent::Money* target = _content.Money.Find(targetCode);
    // Each step passes a failure on: an unknown currency, one without a rate, or an amount that
    // the rate cannot convert all end in no value.
    const WebContent::MoneyExchanges* rate = target ? target->Exchange() : nullptr;
    const std::optional<int> sourceAmount = rate ? rate->SourceAmountFor(targetAmount) : std::nullopt;
    if (!sourceAmount)
        return std::nullopt;
    return RewardMoney{rate->SourceMoneyCode, *sourceAmount};
}
}
