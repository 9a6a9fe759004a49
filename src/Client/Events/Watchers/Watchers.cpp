#include "Client/Events/Watchers/Watchers.h"

#include "Client/Player/Bike/Physics/BikePhysics.h"
#include "Engine/Reactive/ClockStreams.h"
#include "Engine/Reactive/Streams.h"

namespace Game::Watchers
{
bool UprightOdometer::Step(float totalDistance, float leanAngle)
{
    const float ridden = totalDistance - std::exchange(_previousTotal, totalDistance);
    if (ridden <= 0 || std::abs(leanAngle) > _maxLeanAngle)
        return false;
    _interval += ridden;
    if (_interval < 1)
        return false;
    _interval -= 1;
    return true;
}

DistanceWatcher::DistanceWatcher(float maxLeanAngle, const Observable<Ref<BikePhysics>>& bikes)
    : _odometer(maxLeanAngle)
{
    bikes.Subscribe([this](Ref<BikePhysics> bike) { _bike = bike; }).AddTo(_subscriptions);
    Streams::EveryPhysicsStep()
        .Filter([this] { return _bike && _odometer.Step(_bike->TotalDistance().Value(), _bike->LeanAngle()); })
        .Subscribe([this] { _metre.Execute(_bike); })
        .AddTo(_subscriptions);
}

Observable<> CrashesOf(const Observable<Ref<BikePhysics>>& bikes)
{
    return bikes.SwitchToLatest(
        [](const Ref<BikePhysics>& bike) { return bike ? bike->IsCrashed().When(true).AsUnit() : Streams::Never(); });
}
}
