/*
 * Feeds analytics from streams that the caller passes in. Each function subscribes, turns what
 * comes through into one kind of event or two, and leaves the subscriptions in the caller's
 * `disposables`. The handlers hold `analytics` and `player` by reference, so both must live until
 * that group ends.
 */
#include "Client/Trackers/BikeMissionAnalyticsTracker.h"

#include "Analytics/IAnalytics.h"
#include "Client/Player/Bike/IPlayer.h"
#include "Client/Player/Bike/Physics/BikePhysics.h"
#include "Engine/Physics/Collider.h"
#include "Engine/Reactive/ClockStreams.h"
#include "Engine/Scene/Layers.h"

namespace Game::BikeMissionAnalyticsTracker
{
namespace
{
constexpr float PerformanceIntervalSeconds = 5;

AnalyticsDismountReason DismountReason(const IPlayer& player, const BikeCollision& crash)
{
    // Asked first, so a crash with no wheel on the ground counts as a jump even when a car was
    // hit.
    if (!player.IsAnyWheelGrounded().Value())
        return AnalyticsDismountReason::Jump;
    // A crash can come without a collision. `other` is then null and the reason falls through to
    // `Building`, which stands for whatever is not traffic.
    const Ref<Collider> other = crash.Collision ? crash.Collision->OtherCollider : nullptr;
    const bool isCar = other && Layers::NameOf(other->GetSceneObject().Layer()) == "Traffic";
    return isCar ? AnalyticsDismountReason::Car : AnalyticsDismountReason::Building;
}
}

void WatchPlayer(IAnalytics& analytics, const IPlayer& player, DisposableGroup& disposables)
{
    player.OnCollision()
        .Filter([](const BikeCollision& collision) { return collision.IsCrash; })
        .Subscribe([&](const BikeCollision& crash) { analytics.SendDismount(DismountReason(player, crash)); })
        .AddTo(disposables);
    player.Respawned()
        .Filter([](const std::string& reason) { return !reason.empty(); })
        .Subscribe([&](const std::string& reason) { analytics.SendRespawn(reason); })
        .AddTo(disposables);
}

void WatchMissions(IAnalytics& analytics, const Observable<>& started, const Observable<FinishedMission>& finished,
                   DisposableGroup& disposables)
{
    started.Subscribe([&] { analytics.SendStageStart(); }).AddTo(disposables);
    finished.Subscribe([&](const FinishedMission& end) { analytics.SendStageFinish(*end.Mission, end.Result); })
        .AddTo(disposables);
}

void WatchPerformance(IAnalytics& analytics, const Observable<bool>& isGarageOpen, DisposableGroup& disposables)
{
    // Each value drops the interval before it. If the garage opens 4 seconds into an interval,
    // that one sends nothing, and closing it starts a full 5 seconds anew.
    isGarageOpen
        .SwitchToLatest(
            [](bool isOpen) { return isOpen ? Observable<>() : Streams::Interval(PerformanceIntervalSeconds); })
        .Subscribe([&] { analytics.SendScenePerformance(); })
        .AddTo(disposables);
}
}
