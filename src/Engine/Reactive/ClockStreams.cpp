/*
 * Builds streams that the main loop polls in a chosen phase. Each stream sets up its state when it
 * is subscribed to, so every subscriber has its own due time or frame. Drive ties the polling to
 * the sink, and the timers differ only in the condition that they poll.
 */
#include "Engine/Reactive/ClockStreams.h"

#include "Engine/Base/LoopListener.h"
#include "Engine/Base/Time.h"
#include "Engine/Reactive/Sink.h"

namespace Engine
{
namespace
{
using Untyped::Sink;
using Untyped::SinkPtr;
using Untyped::Stream;

/// Fifty frames of 0.02f fall short of a second by a rounding error; that must not cost a frame.
constexpr double TimeTolerance = 1e-5;
// Sinks take a pointer to the value, so one lasting value serves all ticks.
constexpr Unit Tick;

double Read(Clock clock)
{
    return clock == Clock::Game ? Time::Now() : Time::RealNow();
}

bool HasCome(double time, Clock clock)
{
    return Read(clock) + TimeTolerance >= time;
}

/// Calls `poll` in `phase` for as long as `out` lasts.
template <class Poll>
void Drive(const SinkPtr& out, Phase phase, Poll poll)
{
    auto call = [out, poll = std::move(poll)]() mutable { poll(*out); };
    out->Own(LoopListener<decltype(call)>::Start(phase, std::move(call)));
    // The end of the loop's tasks also ends the stream, even if it never completed.
    out->Own(Loop::Subscribe(Phase::EndTasks, [out] { out->Dispose(); }));
}

template <class Condition>
void DeliverOnceWhen(const SinkPtr& out, Phase phase, Condition isDue)
{
    Drive(out, phase, [isDue = std::move(isDue)](Sink& sink) {
        if (!isDue())
            return;
        sink.Next(&Tick);
        sink.Complete();
    });
}

Observable<Unit> Create(std::function<void(const SinkPtr&)> connect)
{
    return Observable<Unit>(Stream::Create(std::move(connect)));
}
}

Observable<Unit> Streams::Every(Phase phase)
{
    return Create([phase](const SinkPtr& out) { Drive(out, phase, [](Sink& sink) { sink.Next(&Tick); }); });
}

Observable<Unit> Streams::EveryFrame()
{
    return Every(Phase::FrameStreams);
}

Observable<Unit> Streams::EveryLateFrame()
{
    return Every(Phase::LateFrame);
}

Observable<Unit> Streams::EveryPhysicsStep()
{
    return Every(Phase::PhysicsStep);
}

Observable<Unit> Streams::Timer(float seconds, Clock clock, Phase phase)
{
    return Create([=](const SinkPtr& out) {
        // `due` is read on subscription, not when the stream is created.
        DeliverOnceWhen(out, phase, [due = Read(clock) + seconds, clock] { return HasCome(due, clock); });
    });
}

Observable<Unit> Streams::FrameTimer(int frames, Phase phase)
{
    return Create([=](const SinkPtr& out) {
        DeliverOnceWhen(out, phase, [due = Time::FrameCount() + frames] { return Time::FrameCount() >= due; });
    });
}

Observable<Unit> Streams::Interval(float seconds, Clock clock)
{
    return Create([=](const SinkPtr& out) {
        Drive(out, Phase::Timers, [due = Read(clock) + seconds, seconds, clock](Sink& sink) mutable {
            if (!HasCome(due, clock))
                return;
            // Adding to the due time keeps the rhythm: with a period of 1 and a tick due at 5, a
            // frame at 5.3 sets the next to 6. If that has passed too, as in a frame at 7.2,
            // counting starts anew and the next is due at 8.2.
            due += seconds;
            if (HasCome(due, clock))
                due = Read(clock) + seconds;
            sink.Next(&Tick);
        });
    });
}

Stream Stream::After(float seconds, Clock clock)
{
    return Streams::Timer(seconds, clock).Core();
}

Stream Stream::Every(float seconds, Clock clock)
{
    return Streams::Interval(seconds, clock).Core();
}

Stream Stream::AfterFrames(int frames)
{
    return Streams::FrameTimer(frames).Core();
}

Stream Stream::AtEndOfFrame()
{
    // Zero frames, so it still fires in the current frame if that phase is yet to come.
    return Streams::FrameTimer(0, Phase::EndOfFrame).Core();
}
}
