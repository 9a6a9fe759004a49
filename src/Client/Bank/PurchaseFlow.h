#pragma once

#include "Engine/Input/FirstPress.h"
#include "Shared/User/RewardMoney.h"
#include "Shared/User/RpcCall.h"

namespace Engine
{
class SceneObject;
}

namespace Game
{
class BankExchangeHandler;
class User;
class UserDiffHandler;

/// One press on a button that buys.
struct Purchase
{
    Game::Price Price;
    std::function<RpcCall()> Call;
    /// Whether the player's state shows the thing as had.
    std::function<bool()> IsDone;
    /// What the loader covers during the call; may be none.
    Ref<SceneObject> LoaderAnchor;
    /// Runs on success, unless the buyer has gone by then. May be empty.
    std::function<void()> Celebrate;
    /// Runs on success, for analytics and whatever else must follow. May be empty. This and `IsDone` also run after the
    /// buyer has gone: capture by value.
    std::function<void()> Report;
};

enum class PurchaseOutcome
{
    Bought,
    ShortOfMoney, ///< the bank has had its turn and nothing was bought: the player presses again
    Failed,       ///< and the player has been told
    Busy,         ///< another purchase is under way or the same button's was granted just now, and nothing happened
};

/// The one way to sell something to the player. Put its task into the buyer's group:
///
///     Client().PurchaseFlow->Buy({.Price = price,
///                                 .Call = [&bikes, id] { return bikes.BuyBike(id); },
///                                 .IsDone = [&bikes, id] { return bikes.IsBikeAlreadyBought(id); },
///                                 .LoaderAnchor = &_buy->GetSceneObject(),
///                                 .Celebrate = [this] { RestartSafe(_cheer); }})
///         .AddTo(Disposables());
class PurchaseFlow final : public Object
{
public:
    /// All must outlive it.
    PurchaseFlow(const User& user, BankExchangeHandler& bank, UserDiffHandler& server)
        : _user(user), _bank(bank), _server(server)
    {
    }

    /// Cancelling it takes the loader away and drops the celebration; a call that was sent is still seen to its end.
    [[nodiscard]] Task<PurchaseOutcome> Buy(Purchase purchase);

private:
    Task<bool> CallAndReport(Purchase purchase);

    const User& _user;
    BankExchangeHandler& _bank;
    UserDiffHandler& _server;
    Task<bool> _call;
    /// On the button of the latest purchase. It counts from when that was granted.
    FirstPress _grant;
};
}
