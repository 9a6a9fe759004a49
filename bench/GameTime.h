#pragma once

#include "Engine/Base/Loop.h"
#include "Engine/Base/SimulatedClock.h"
#include "Promise.h"

namespace Bench
{
/// A simulation, in which the same thing happens in the same frame of every run. Servers and sockets then work on the
/// main thread, at both ends of a frame; that is left out of the game's time.
class GameTime
{
public:
    GameTime()
    {
        for (const Engine::Phase phase : SimulationPhases)
            Engine::Loop::Subscribe(phase, [this] { _leftOut -= ThreadSeconds(); }).AddTo(_hooks);
        _clock.emplace(Engine::SimulatedClock::UsualDate);
        for (const Engine::Phase phase : SimulationPhases)
            Engine::Loop::Subscribe(phase, [this] { _leftOut += ThreadSeconds(); }).AddTo(_hooks);
    }

    /// Seconds of the main thread's processor time.
    double Seconds() const { return ThreadSeconds() - _leftOut; }

private:
    static constexpr Engine::Phase SimulationPhases[] = {Engine::Phase::Input, Engine::Phase::Draw};

    static double ThreadSeconds() { return SecondsOn(CLOCK_THREAD_CPUTIME_ID); }

    std::optional<Engine::SimulatedClock> _clock;
    double _leftOut = 0;
    Engine::DisposableGroup _hooks;
};
}
