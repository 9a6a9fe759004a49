/*
 * Leads a player who lacks money through one window per currency. The overload for a price finds
 * the currencies that fall short and hands each to the overload for a code, which prefers an
 * exchange to a mining hint. The resulting bool decides whether the next currency gets its turn.
 */
#include "Client/Bank/BankExchangeHandler.h"

#include "Client/Bank/BankExchangeWindow.h"
#include "Client/Bank/BankMiningWindow.h"
#include "Engine/Tasks/Waits.h"
#include "Shared/User/Parts/UserMoney.h"
#include "Shared/User/User.h"
#include "WebContent/Content.h"

namespace Game
{
BankExchangeHandler::BankExchangeHandler(const User& user, const Content& content, const IWindowManager& windowManager)
    : _user(user), _content(content), _windowManager(windowManager)
{
}

Task<> BankExchangeHandler::TryRefill(Price moneys)
{
    for (const RewardMoney& money : moneys)
    {
        // Asks whether the amount could be taken away now, so the balance is judged afresh after
        // each window.
        if (_user.Money().CanModify(money.Code, -money.Amount))
            continue;
        const bool goesOn = co_await TryRefill(money.Code, money.Amount);
        if (!goesOn)
            co_return;
        // If that window went because all are being closed, the next must not open in the middle of it.
        co_await NextFrame();
    }
}

Task<bool> BankExchangeHandler::TryRefill(const std::string& code, int amount) const
{
    // With a price of 500 and a balance of 320, the window is told of 180.
    const int deficit = amount - _user.Money().GetAmount(code);
    if (IsExchangeAvailable(code))
        return TryExchange(code, deficit);
    return IsMiningAvailable(code) ? TryMine(code, deficit) : Task<bool>::FromResult(false);
}

bool BankExchangeHandler::IsExchangeAvailable(std::string_view code) const
{
    return _user.Money().CanTheoreticalExchange(code, _content.UiSettings->HardMoneyCode);
}

Task<bool> BankExchangeHandler::TryExchange(std::string code, int moneyDeficitAmount) const
{
    const auto window = _windowManager.Show<BankExchangeWindow>({std::move(code), moneyDeficitAmount});
    // Without a window nothing can be exchanged, so the attempt fails at once.
    return window ? FirstValue(window->WaitUntilExchangeFinished()) : Task<bool>::FromResult(false);
}

bool BankExchangeHandler::IsMiningAvailable(std::string_view code) const
{
    const WebContent::Money* money = _content.Money.Find(code);
    return money && money->HasMiningHint();
}

Task<bool> BankExchangeHandler::TryMine(std::string code, int moneyDeficitAmount) const
{
    const auto window = _windowManager.Show<BankMiningWindow>({moneyDeficitAmount, std::move(code)});
    // Closing the hint counts as going on, though it leaves the balance as it was.
    return FirstValue(window.OnClosed().Map([] { return true; }));
}
}
