/*
 * Turns the bike's running total distance into single metre reports, and its crash state into
 * crash events. At each physics step the watcher hands distance and lean to the odometer, which
 * keeps the unfinished part of a metre between steps.
 */
#include "Client/Events/Watchers/Watchers.h"

#include "Client/Player/Bike/Physics/BikePhysics.h"
#include "Engine/Reactive/ClockStreams.h"
#include "Engine/Reactive/Streams.h"

namespace Game::Watchers
{
bool UprightOdometer::Step(float totalDistance, float leanAngle)
{
    // The total is stored even when the step is refused below, so metres ridden while leaning too
    // far are dropped, not counted later.
    const float ridden = totalDistance - std::exchange(_previousTotal, totalDistance);
    if (ridden <= 0 || std::abs(leanAngle) > _maxLeanAngle)
        return false;
    _interval += ridden;
    if (_interval < 1)
        return false;
    // Steps of 0.7 and 0.6 make 1.3: one report, and 0.3 stays.
    _interval -= 1;
    return true;
}

DistanceWatcher::DistanceWatcher(float maxLeanAngle, const Observable<Ref<BikePhysics>>& bikes)
    : _odometer(maxLeanAngle)
{
    bikes.Subscribe([this](Ref<BikePhysics> bike) { _bike = bike; }).AddTo(_subscriptions);
    const auto isMetreFull = [this] {
        // A wreck may slide on upright, but nobody rides it.
        const float leanAngle = _bike->IsCrashed().Value() ? Math::Infinity : _bike->LeanAngle();
        return _odometer.Step(_bike->TotalDistance().Value(), leanAngle);
    };
    Streams::EveryPhysicsStep()
        .Filter([this, isMetreFull] { return _bike && isMetreFull(); })
        .Subscribe([this] { _metre.Execute(_bike); })
        .AddTo(_subscriptions);
}

Observable<> CrashesOf(const Observable<Ref<BikePhysics>>& bikes)
{
    return bikes.SwitchToLatest(
        [](const Ref<BikePhysics>& bike) { return bike ? bike->IsCrashed().When(true).AsUnit() : Streams::Never(); });
}
}
