#pragma once

#include "Engine/Tasks/Waits.h"
#include "Runtime/Game.h"

namespace Game
{
/// How a question is put to the server again until the answer will do.
struct RepeatPolicy
{
    /// How often it tries again after the first time.
    int Repeats = 100;
    float PauseSeconds = 0.5f;
    Clock PauseClock = Clock::Game;
};

/// The first answer that `willDo`, or else the last. `ask` starts a task; cancelling this one ends the asking.
template <class Ask, class WillDo>
auto AskUntil(RepeatPolicy policy, Ask ask, WillDo willDo) -> decltype(ask())
{
    for (int repeat = 0;; ++repeat)
    {
        const auto asked = ask();
        auto answer = co_await asked;
        if (repeat >= policy.Repeats || willDo(answer))
            co_return answer;
        const Task<> pause =
            policy.PauseClock == Clock::Real ? RealDelay(policy.PauseSeconds) : Delay(policy.PauseSeconds);
        co_await pause;
    }
}
}
