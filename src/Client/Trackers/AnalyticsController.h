#pragma once

#include "Engine/Reactive/Observable.h"
#include "Runtime/Game.h"

namespace Game
{
class IAnalytics;
class IWindowManager;
class NotificationSystem;
}

/// Each reports what it is given to watch, until `disposables` ends; `analytics` must last as long.
namespace Game::AnalyticsController
{
struct StuntCheckResult
{
    std::string Code;
    bool IsSuccess = false;
};

struct StuntSignals
{
    Observable<> StuntCompleted;
    Observable<> StuntCancelled;
    Observable<> StuntFailed;
    Observable<StuntCheckResult> StuntCheckCompleted;
    /// The points of each series of stunts.
    Observable<int> RespectStuntGained;
};

void WatchStunts(IAnalytics& analytics, const StuntSignals& stunts, DisposableGroup& disposables);
void WatchNotifications(IAnalytics& analytics, const NotificationSystem& notifications, DisposableGroup& disposables);
/// Reports when the map's window, or one derived from it, comes to the top.
void WatchMap(IAnalytics& analytics, const IWindowManager& windows, DisposableGroup& disposables);
}
