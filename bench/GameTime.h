#pragma once

#include "Engine/Base/Loop.h"
#include "Engine/Base/SimulatedClock.h"
#include "Promise.h"
#include "Runtime/Game.h"

namespace Bench
{
/// A simulation, in which the same thing happens in the same frame of every run. Servers and sockets then work on the
/// main thread, at both ends of a frame; that is left out of the game's time.
class GameTime
{
public:
    GameTime()
    {
        for (const Phase phase : SimulationPhases)
            Loop::Subscribe(phase, [this] { _leftOut -= ThreadSeconds(); }).AddTo(_hooks);
        _clock.emplace(SimulatedClock::UsualDate);
        for (const Phase phase : SimulationPhases)
            Loop::Subscribe(phase, [this] { _leftOut += ThreadSeconds(); }).AddTo(_hooks);
    }

    /// Of the main thread's processor time.
    double Seconds() const { return ThreadSeconds() - _leftOut; }

private:
    static constexpr Phase SimulationPhases[] = {Phase::Input, Phase::Draw};

    static double ThreadSeconds() { return SecondsOn(CLOCK_THREAD_CPUTIME_ID); }

    std::optional<SimulatedClock> _clock;
    double _leftOut = 0;
    DisposableGroup _hooks;
};
}
