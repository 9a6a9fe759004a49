/*
 * Takes a rewarded video from loading to payment. LoadAdvert keeps trying until the service
 * reports the unit ready. Show reports to the analytics, disposes of the realtime client, shows
 * the video and calls LoadAdvert for the next one. The result of a watched video is that of
 * WaitForPayment, which listens to validations from before the video ends.
 */
#include "Client/Adverts/AppLovinAdvertSystem.h"

#include "Analytics/IAnalytics.h"
#include "Engine/Tasks/Waits.h"
#include "RealtimeNetwork/RealtimeClient.h"
#include "Shared/User/Calls/Money.h"
#include "Shared/User/User.h"
#include "WebContent/Content.h"

namespace Game
{
namespace
{
constexpr float FirstLoadPauseSeconds = 1;
constexpr float LongestLoadPauseSeconds = 64;
}

AppLovinAdvertSystem::AppLovinAdvertSystem(IAdvertService& service, const User& user, const Content& content,
                                           UserDiffHandler& client, Ref<IAnalytics> analytics,
                                           Ref<RealtimeClient> realtimeClient)
    : _service(service), _user(user), _client(client), _analytics(analytics), _realtimeClient(realtimeClient),
      _key(content.VideoAdSettings->PlatformKey),
      _unit(content.VideoAdSettings->PlatformSpecificRewardVideoIdentifier())
{
}

Task<ConsentState> AppLovinAdvertSystem::Init()
{
    return _service.Initialize(_key, _user.UserId());
}

Task<> AppLovinAdvertSystem::LoadAdvert()
{
    // The pauses are 1, 2, 4 seconds and so on up to 64, and stay there; the number of tries has
    // no limit.
    for (float pause = FirstLoadPauseSeconds;; pause = std::min(2 * pause, LongestLoadPauseSeconds))
    {
        co_await RealDelay(pause);
        // An advert may have become ready during the pause, and is then not loaded again.
        if (!IsAdvertReady())
            co_await _service.Load(_unit);
        if (IsAdvertReady())
            co_return;
    }
}

Observable<bool> AppLovinAdvertSystem::ShowAdvert(const AdvertCustomData& customData)
{
    return ResultStream(Show(Records::ToText(customData)));
}

Task<bool> AppLovinAdvertSystem::Show(std::string customData)
{
    const bool isReady = IsAdvertReady();
    _analytics->SendVideoAdEvent("video_ads_available", "success");
    _analytics->SendVideoAdEvent("video_ads_started", isReady ? "started" : "cancelled");
    if (!isReady)
        co_return false;

    _realtimeClient->Dispose();
    const Task<bool> display = _service.Show(_unit, customData);
    // Begun before the end of the video is awaited, so that a payment made while it runs is
    // noticed.
    const Task<bool> payment = WaitForPayment(display);
    const TaskStatus status = co_await WhenEnded(display);
    const bool isWatched = status == TaskStatus::Succeeded && display.Result();
    _analytics->SendVideoAdEvent("video_ads_watch", isWatched ? "watched" : "cancelled");
    LoadAdvert();
    if (isWatched)
        co_return co_await payment;
    payment.Cancel();
    co_return false;
}

/// The server may pay while the video still runs, and has its full time after it, however long the video is.
Task<bool> AppLovinAdvertSystem::WaitForPayment(Task<bool> display)
{
    while (true)
    {
        // Read before the wait, not after it. If the video ends in the middle of a wait, isOver is
        // still false for that one, so an unpaid result leads to one more whole wait.
        const bool isOver = display.IsDone();
        const Task<bool> validation = _client.WaitForValidation();
        const bool isPaid = co_await validation;
        if (isPaid || isOver)
            co_return isPaid;
    }
}
}
