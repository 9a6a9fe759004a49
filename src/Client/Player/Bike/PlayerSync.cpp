/*
 * Both functions run through `NowAndOnChange`, which follows the player's current network player
 * and hands it to the action. They differ in whether the stream of changes depends on that network
 * player.
 */
#include "Client/Player/Bike/PlayerSync.h"

#include "Client/Player/Bike/IPlayer.h"
#include "RealtimeNetwork/Tree/NetworkPlayer.h"

namespace Game
{
namespace
{
Disposable NowAndOnChange(const IPlayer& player, std::function<Observable<>(NetworkPlayer&)> changed,
                          PlayerSync::Action action)
{
    return player.GetNetworkPlayer()
        .SwitchToLatest([changed](Ref<NetworkPlayer> bound) -> Observable<Ref<NetworkPlayer>> {
            // The empty stream replaces the previous player's, so the action rests until another
            // is bound.
            if (!bound)
                return {};
            // `SkipCurrent` drops a value replayed on subscribing and `StartWith` adds one run, so
            // the action starts once, not twice.
            return changed(*bound).SkipCurrent().StartWith().Map([bound] { return bound; });
        })
        .Subscribe([action](Ref<NetworkPlayer> bound) { action(*bound); });
}
}

Disposable PlayerSync::PublishOnChange(const IPlayer& player, Observable<> changed, Action publish)
{
    const auto always = [changed](NetworkPlayer&) { return changed; };
    return NowAndOnChange(player, always, std::move(publish));
}

Disposable PlayerSync::ApplyNowAndOnChange(const IPlayer& player, Observable<> (*changed)(NetworkPlayer&), Action apply)
{
    return NowAndOnChange(player, changed, std::move(apply));
}
}
