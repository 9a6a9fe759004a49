#pragma once

#include "Engine/Base/Loop.h"
#include "Engine/Reactive/Observable.h"

/// Streams that the main loop drives. They run until they complete, are disposed, or the loop is reset.
namespace Engine::Streams
{
/// Fires each time `phase` runs.
Observable<Unit> Every(Phase phase);
/// Fires after the frame callbacks of the components.
Observable<Unit> EveryFrame();
Observable<Unit> EveryLateFrame();
Observable<Unit> EveryPhysicsStep();

/// Delivers once and completes; never inside `Subscribe`, also for 0 seconds. Time counts from the subscription.
Observable<Unit> Timer(float seconds, Clock clock = Clock::Game, Phase phase = Phase::Timers);
/// Delivers once, after that many frames, and completes: 1 is the next frame.
Observable<Unit> FrameTimer(int frames, Phase phase = Phase::Timers);
/// Fires after each full period, at most once a frame: ticks that a long frame has missed are not made up.
Observable<Unit> Interval(float seconds, Clock clock = Clock::Game);

/// What `read` returns: at once, and then whenever it differs from the time before.
template <class F>
auto Watch(F read, Phase phase = Phase::FrameStreams)
{
    return Every(phase).StartWith().Map(std::move(read)).SkipRepeats();
}
}
