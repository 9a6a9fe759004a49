#pragma once

#include "Engine/Reactive/ReactiveCommand.h"
#include "Runtime/Game.h"

namespace Game
{
class BikePhysics;
}

/// Turn the ride of the own bike into reports that a tournament counts.
namespace Game::Watchers
{
/// Counts whole metres that are ridden upright.
class UprightOdometer
{
public:
    /// Degrees, to either side.
    explicit UprightOdometer(float maxLeanAngle) : _maxLeanAngle(maxLeanAngle) {}

    /// Whether a metre is full. Of several, the others wait for the next steps.
    bool Step(float totalDistance, float leanAngle);

private:
    float _maxLeanAngle;
    float _previousTotal = 0;
    float _interval = 0;
};

class DistanceWatcher
{
public:
    /// `bikes` tells the present one at once.
    DistanceWatcher(float maxLeanAngle, const Observable<Ref<BikePhysics>>& bikes);

    /// Fires at each metre, with the bike that has ridden it.
    Observable<Ref<BikePhysics>> Observe() const { return _metre; }

private:
    UprightOdometer _odometer;
    Ref<BikePhysics> _bike;
    ReactiveCommand<Ref<BikePhysics>> _metre;
    DisposableGroup _subscriptions;
};

/// Every crash of the present bike, also one that it lies in when it comes.
Observable<> CrashesOf(const Observable<Ref<BikePhysics>>& bikes);
}
