#pragma once

#include "Engine/Reactive/ReactiveDictionary.h"
#include "Shared/User/RewardMoney.h"
#include "Shared/User/Sections/Money.h"
#include "Shared/User/UserPart.h"

namespace Game
{
/// The balance in every currency, and the judge of what the player can afford.
class UserMoney final : public UserPart<MoneyDiff>
{
public:
    struct BalanceChange
    {
        std::string Code;
        int OldAmount = 0;
        int NewAmount = 0;
    };

    explicit UserMoney(const UserServices& services);

    Observable<> AnyMoneyChanged() const { return _moneyValues.OnChanged(); }
    Observable<BalanceChange> MoneyChanged() const { return _moneyChanged; }
    /// A currency appears with its first balance other than 0.
    const ReactiveDictionary<std::string, int>& MoneyValues() const { return _moneyValues; }

    int GetAmount(std::string_view code) const;
    bool CanSpend(const Price& price) const;
    /// Whether `amount` may be added to the balance.
    bool CanModify(std::string_view code, int amount) const;

    RpcCall ExchangeAmount(const std::string& sourceCode, const std::string& targetCode, int targetAmount);
    /// Whether there is such a rate, whatever the balance.
    bool CanTheoreticalExchange(std::string_view targetCode, std::string_view sourceCode) const;
    /// What that much of a currency costs; none if it cannot be bought.
    std::optional<RewardMoney> TryGetExchangeFor(std::string_view targetCode, int targetAmount) const;

private:
    void Apply(const MoneyDiff& section) override;
    bool CanExchange(std::string_view targetCode, int targetAmount) const;

    ReactiveDictionary<std::string, int> _moneyValues;
    ReactiveCommand<BalanceChange> _moneyChanged;
};
}
