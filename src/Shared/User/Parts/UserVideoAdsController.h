#pragma once

#include "Shared/User/Sections/Money.h"
#include "Shared/User/UserPart.h"

namespace Game
{
class IAdvertSystem;

enum class AdvertState
{
    Unavailable, ///< too soon after the last one, or the day's limit is reached
    Available,   ///< allowed, but no video is loaded
    Ready,
};

/// Decides whether a rewarded video may be offered, and shows it. The reward comes from the server, in a notification.
class UserVideoAdsController final : public UserPart<VideoAdsDiff>
{
public:
    /// Waited after midnight, so that the server's day has surely turned as well.
    static constexpr int SafeAwaitingTimeSec = 5;

    UserVideoAdsController(const UserServices& services, IAdvertSystem* advertSystem);

    /// The source of each offer that was shown, watched or not.
    Observable<std::string> AdvertShown() const { return _advertShown; }
    AdvertState GetAdvertState() const;
    /// What an advert would add to a reward of `baseAmount` now; 0 if the day's limit for that currency is reached.
    int MissionAdvertBonus(std::string_view moneyCode, int baseAmount) const;
    /// Offers to multiply a reward of `baseAmount`; delivers whether the advert was watched.
    Observable<bool> ShowMissionAdvert(const std::string& moneyCode, int baseAmount, const std::string& source);

    /// Has the day's sums reset: now if they are of an earlier day, and after every midnight.
    [[nodiscard]] Disposable StartWatchingForRefresh();

private:
    void Apply(const VideoAdsDiff& section) override;
    Task<> WatchForRefresh();

    UserDiffHandler& _server;
    IAdvertSystem* _advertSystem;
    VideoAdsDiff _counts;
    ReactiveCommand<std::string> _advertShown;
};
}
