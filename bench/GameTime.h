#pragma once

#include "Engine/Base/Loop.h"
#include "Engine/Base/SimulatedClock.h"
#include "Promise.h"

#include <sched.h>

namespace Bench
{
/// Plays the same thing a few times. Each frame counts with the least that it took, since the machine's noise only
/// adds.
inline std::vector<double> LeastOfEqualRuns(const std::function<std::vector<double>()>& play)
{
    constexpr int Runs = 4;
    std::vector<double> least = play();
    for (int run = 1; run < Runs; ++run)
    {
        const std::vector<double> frames = play();
        least.resize(std::min(least.size(), frames.size()));
        for (size_t frame = 0; frame < least.size(); ++frame)
            least[frame] = std::min(least[frame], frames[frame]);
    }
    return least;
}

/// A simulation, in which the same thing happens in the same frame of every run. Servers and sockets then work on the
/// main thread, at both ends of a frame; that is left out of the game's time.
/// It also waits for the workers, which the game never does. Woken on another core it would find no caches there, and
/// the next frame would take two or three times as long. So all of them keep to one core.
class GameTime
{
public:
    GameTime()
    {
        cpu_set_t here;
        CPU_ZERO(&here);
        CPU_SET(sched_getcpu(), &here);
        sched_setaffinity(0, sizeof here, &here);
        for (const Engine::Phase phase : SimulationPhases)
            Engine::Loop::Subscribe(phase, [this] { _leftOut -= ThreadSeconds(); }).AddTo(_hooks);
        _clock.emplace(Engine::SimulatedClock::UsualDate);
        for (const Engine::Phase phase : SimulationPhases)
            Engine::Loop::Subscribe(phase, [this] { _leftOut += ThreadSeconds(); }).AddTo(_hooks);
    }

    /// Seconds of the main thread's processor time.
    double Seconds() const { return ThreadSeconds() - _leftOut; }
    double MillisecondsOf(const std::function<void()>& work) const
    {
        const double start = Seconds();
        work();
        return (Seconds() - start) * 1000;
    }

private:
    static constexpr Engine::Phase SimulationPhases[] = {Engine::Phase::Input, Engine::Phase::Draw};

    static double ThreadSeconds() { return SecondsOn(CLOCK_THREAD_CPUTIME_ID); }

    std::optional<Engine::SimulatedClock> _clock;
    double _leftOut = 0;
    Engine::DisposableGroup _hooks;
};
}
