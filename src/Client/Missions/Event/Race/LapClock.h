#pragma once

#include "Engine/Reactive/ReactiveProperty.h"
#include "Runtime/Game.h"

namespace Game
{
/// Times the laps of the own rider. All times are seconds of game time.
class LapClock
{
public:
    static constexpr float SecondsBetweenUpdates = 0.1f;

    /// Forgets the laps of before. It runs until the handle is disposed.
    [[nodiscard]] Disposable Start();
    void CompleteLap();

    const ReadOnlyProperty<float>& CurrentLapTime() const { return _currentLapTime; }
    /// 0 before the first lap is done.
    const ReadOnlyProperty<float>& BestLapTime() const { return _bestLapTime; }

private:
    double _lapStart = 0;
    ReactiveProperty<float> _currentLapTime;
    ReactiveProperty<float> _bestLapTime;
};
}
