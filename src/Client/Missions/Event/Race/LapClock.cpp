#include "Client/Missions/Event/Race/LapClock.h"

#include "Engine/Base/Time.h"
#include "Engine/Reactive/ClockStreams.h"

namespace Game
{
Disposable LapClock::Start()
{
    _lapStart = Time::Now();
    _currentLapTime.SetValue(0);
    _bestLapTime.SetValue(0);
    return Streams::Interval(SecondsBetweenUpdates).Subscribe([this] {
        _currentLapTime.SetValue(static_cast<float>(Time::Now() - _lapStart));
    });
}

void LapClock::CompleteLap()
{
    const float lap = static_cast<float>(Time::Now() - _lapStart);
    // The clock stands still after the last lap, and would differ from the best one by what it had not yet shown.
    _currentLapTime.SetValue(lap);
    if (_bestLapTime.Value() == 0 || lap < _bestLapTime.Value())
        _bestLapTime.SetValue(lap);
    _lapStart = Time::Now();
}
}
