/*
 * Combines the server's advert counts with the state of the advert system to decide whether a
 * video can be offered, shows it, and has the counts renewed each day. A diff replaces the counts
 * as a whole, and the limits are checked against them on each request. The watch for a new day
 * runs as an endless task beside this and gets its results through the same diffs.
 */
#include "Shared/User/Parts/UserVideoAdsController.h"

#include "Engine/Reactive/Streams.h"
#include "Engine/Tasks/Waits.h"
#include "Shared/User/AdvertLimits.h"
#include "Shared/User/AskUntilAnswered.h"
#include "Shared/User/Calls/Money.h"
#include "Shared/User/Diff.h"
#include "Shared/User/IAdvertSystem.h"
#include "Shared/User/IServerTimeSystem.h"
#include "Shared/User/PlayerRules.h"

namespace Game
{
UserVideoAdsController::UserVideoAdsController(const UserServices& services, IAdvertSystem* advertSystem)
    : UserPart(services, &Diff::videoAds), _server(services.Client), _advertSystem(advertSystem)
{
}

void UserVideoAdsController::Apply(const VideoAdsDiff& section)
{
    _counts = section;
    _updated.Execute();
}

AdvertState UserVideoAdsController::GetAdvertState() const
{
    if (!PlayerRules::IsAdvertAllowed(_content, _counts, Now()))
        return AdvertState::Unavailable;
    // Without an advert system the answer stays Available at best, so ShowMissionAdvert gets past
    // its check only when the pointer is set.
    return _advertSystem && _advertSystem->IsAdvertReady() ? AdvertState::Ready : AdvertState::Available;
}

int UserVideoAdsController::MissionAdvertBonus(std::string_view moneyCode, int baseAmount) const
{
    // With a bonus of 50 and 30 left for the day, 30 is offered.
    return std::min(PlayerRules::AdvertBonus(_content, baseAmount), AdvertBonusLeft(_content, _counts, moneyCode));
}

Observable<bool> UserVideoAdsController::ShowMissionAdvert(const std::string& moneyCode, int baseAmount,
                                                           const std::string& source)
{
    if (GetAdvertState() != AdvertState::Ready)
        return Streams::Return(false);
    const AdvertCustomData reward{moneyCode, PlayerRules::AdvertBonus(_content, baseAmount)};
    // Both the subscription below and the caller get this one stream, so the advert is shown by a
    // single request.
    const Observable<bool> ended = _advertSystem->ShowAdvert(reward).First();
    // It counts also if the window that has asked is gone by then, as an event may close that.
    std::ignore = ended.Subscribe([self = Ref(this), source] {
        if (self)
            self->_advertShown.Execute(source);
    });
    return ended;
}

Disposable UserVideoAdsController::StartWatchingForRefresh()
{
    return WatchForRefresh();
}

Task<> UserVideoAdsController::WatchForRefresh()
{
    while (true)
    {
        const auto refreshed = AskUntilAnswered(_server, [this] {
            // Compares the starts of the days, not the time passed: a check at 23:59 is of an
            // earlier day at 00:01, though only two minutes old.
            const bool isNewDay =
                _serverTime.GetDayStartTime(Now()) != _serverTime.GetDayStartTime(_counts.adCheckTime);
            return CallIf(isNewDay, Calls::VideoAdRefresh, {});
        });
        co_await refreshed;
        // Read again, because the wait for the answer may have taken long, even past midnight.
        const int64_t now = Now();
        // With 3600 seconds left of the day the next round comes after 3605. The cut at 0 keeps
        // the delay from going negative.
        const int64_t restOfDay = std::max<int64_t>(_serverTime.GetNextDayStartTime(now) - now, 0);
        co_await RealDelay(static_cast<float>(restOfDay + SafeAwaitingTimeSec));
    }
}
}
