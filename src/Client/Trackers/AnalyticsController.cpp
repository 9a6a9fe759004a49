/*
 * Connects game signals to analytics calls. Each function subscribes to the streams it is given
 * and puts the subscriptions into the caller's group, so reporting stops when that group is
 * cleared.
 */
#include "Client/Trackers/AnalyticsController.h"

#include "Analytics/AnalyticsWorld.h"
#include "Analytics/IAnalytics.h"
#include "Client/Notifications/NotificationSystem.h"
#include "Client/UI/Windows/IWindowManager.h"

namespace Game::AnalyticsController
{
namespace
{
// Walks from the window's own type up through its bases and compares names, so derived windows
// match too. No window gives false.
bool IsMapWindow(const Ref<Window>& window)
{
    for (const RecordDesc* type = window ? &window->GetType()->Desc : nullptr; type; type = type->Base)
        if (type->Name == MapWindowName)
            return true;
    return false;
}
}

void WatchStunts(IAnalytics& analytics, const StuntSignals& stunts, DisposableGroup& disposables)
{
    using enum AnalyticsStuntPerformedResultType;
    // The outer lambda is used only within this function and may capture everything by reference.
    // The inner one outlives it, so it copies `result` and refers only to `analytics`.
    const auto report = [&](const Observable<>& signal, AnalyticsStuntPerformedResultType result) {
        signal.Subscribe([&analytics, result] { analytics.SendStuntPerformed(result); }).AddTo(disposables);
    };
    report(stunts.StuntCompleted, Success);
    report(stunts.StuntCancelled, Cancelled);
    report(stunts.StuntFailed, Failure);

    stunts.StuntCheckCompleted
        .Subscribe([&analytics](const StuntCheckResult& check) {
            analytics.SendStuntCheckCompleted(check.Code, check.IsSuccess);
        })
        .AddTo(disposables);
    // A series that earned no points is not reported.
    stunts.RespectStuntGained.Filter([](int points) { return points > 0; })
        .Subscribe([&analytics](int points) { analytics.SendStuntSequenceAction(points); })
        .AddTo(disposables);
}

void WatchNotifications(IAnalytics& analytics, const NotificationSystem& notifications, DisposableGroup& disposables)
{
    using enum AnalyticsNotificationState;
    // The three streams carry the same kind of event, so only the state tells them apart in the
    // report.
    const auto report = [&](const Observable<NotificationEvent>& signal, AnalyticsNotificationState state) {
        signal
            .Subscribe([&analytics, state](const NotificationEvent& event) {
                analytics.SendNotificationAction(event.Id, event.FireTime, state);
            })
            .AddTo(disposables);
    };
    report(notifications.ObserveNotificationScheduling(), Scheduled);
    report(notifications.ObserveNotificationExecution(), Executed);
    report(notifications.ObserveNotificationCancellation(), Cancelled);
}

void WatchMap(IAnalytics& analytics, const IWindowManager& windows, DisposableGroup& disposables)
{
    // Other windows, and having none on top, are filtered out before anything is sent.
    windows.TopFullScreenWindow()
        .Filter(&IsMapWindow)
        .Subscribe([&analytics] { analytics.SendMapAction(); })
        .AddTo(disposables);
}
}
