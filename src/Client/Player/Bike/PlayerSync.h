#pragma once

#include "Engine/Reactive/Observable.h"
#include "Runtime/Game.h"

namespace Game
{
class IPlayer;
class NetworkPlayer;

/// The two ends of a fact about a player that the room must see, such as its gender, its cargo or its nitro. Both rest
/// while the player has no network player.
namespace PlayerSync
{
using Action = std::function<void(NetworkPlayer&)>;

/// Runs `publish` now, at each value of `changed`, and for each new network player, which knows nothing yet.
[[nodiscard]] Disposable PublishOnChange(const IPlayer& player, Observable<> changed, Action publish);

/// Runs `apply` now, for what has arrived already, and at each value of the stream that `changed` picks.
[[nodiscard]] Disposable ApplyNowAndOnChange(const IPlayer& player, Observable<> (*changed)(NetworkPlayer&),
                                             Action apply);
}
}
