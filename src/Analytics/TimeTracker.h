#pragma once

#include "Engine/Base/Time.h"

namespace Game
{
/// Measures the run and the present ride in real seconds.
class TimeTracker
{
public:
    /// Seconds since it was made.
    float TrackedTime() const { return static_cast<float>(Engine::Time::RealNow() - _startTime); }
    /// Seconds since the ride began.
    float CityTime() const { return static_cast<float>(Engine::Time::RealNow() - _rideStart); }
    void ResetCityTime() { _rideStart = Engine::Time::RealNow(); }

private:
    double _startTime = Engine::Time::RealNow();
    double _rideStart = _startTime;
};
}
