#pragma once

#include "Engine/Reactive/Observable.h"
#include "Runtime/Game.h"

namespace Game
{
class IAnalytics;
class IMissionAnalytics;
class IPlayer;
}

/// Each reports what it is given to watch, until `disposables` ends; `analytics` must last as long.
namespace Game::BikeMissionAnalyticsTracker
{
struct FinishedMission
{
    std::shared_ptr<const IMissionAnalytics> Mission;
    std::string Result;
};

/// Crashes, and the respawns that have a reason.
void WatchPlayer(IAnalytics& analytics, const IPlayer& player, DisposableGroup& disposables);
void WatchMissions(IAnalytics& analytics, const Observable<>& started, const Observable<FinishedMission>& finished,
                   DisposableGroup& disposables);
/// How fast the game runs, every five seconds of a ride.
void WatchPerformance(IAnalytics& analytics, const Observable<bool>& isGarageOpen, DisposableGroup& disposables);
}
