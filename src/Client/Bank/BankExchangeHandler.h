#pragma once

#include "Engine/Tasks/Task.h"
#include "Runtime/Game.h"
#include "Shared/User/RewardMoney.h"

namespace Game
{
class Content;
class IWindowManager;
class User;

/// Helps a player who is short of money: it offers an exchange, or else tells how the currency is earned. It buys
/// nothing; to sell something, use the `PurchaseFlow`.
class BankExchangeHandler final : public Object
{
public:
    /// All three must outlive it.
    BankExchangeHandler(const User& user, const Content& content, const IWindowManager& windowManager);

    /// One attempt for each currency that is missing when its turn comes, until one of them fails.
    Task<> TryRefill(Price moneys);
    /// One attempt to bring the balance up to `amount`. False at once for a currency that cannot be had.
    Task<bool> TryRefill(const std::string& code, int amount) const;

    bool IsExchangeAvailable(std::string_view code) const;
    /// Whether an exchange has covered the deficit by the time the window closes.
    Task<bool> TryExchange(std::string code, int moneyDeficitAmount) const;

    bool IsMiningAvailable(std::string_view code) const;
    /// True once the hint was closed.
    Task<bool> TryMine(std::string code, int moneyDeficitAmount) const;

private:
    const User& _user;
    const Content& _content;
    const IWindowManager& _windowManager;
};
}
