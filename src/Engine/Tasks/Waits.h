#pragma once

#include "Engine/Reactive/Observable.h"
#include "Engine/Tasks/Task.h"

namespace Engine
{
namespace Untyped
{
TaskHandle FirstValue(const Stream& stream, Copier copy);
Stream ResultStream(const TaskHandle& task);
TaskHandle RunInBackground(std::function<Box()> work);
}

Task<> NextFrame();
Task<> DelayFrames(int frames);
/// The end of this frame, before destroyed objects go.
Task<> EndOfFrame();
/// The end of the next physics step, after its contacts were reported.
Task<> NextPhysicsStep();
/// Seconds of game time.
Task<> Delay(float seconds);
Task<> RealDelay(float seconds);

/// Asks now, and then once a frame.
Task<> WaitUntil(std::function<bool()> isMet);

/// The first value that `stream` delivers, which for a property is the current one: `FirstValue(IsOpen().When(false))`.
/// Cancelled if the stream completes without one, and in the frame after its source was destroyed.
template <class T>
Task<T> FirstValue(const Observable<T>& stream)
{
    return Task<T>(Untyped::FirstValue(stream.Core(), Untyped::Copy<T>));
}

/// The next value that `stream` delivers, which for a property is not the current one.
template <class T>
Task<T> NextValue(const Observable<T>& stream)
{
    return FirstValue(stream.SkipCurrent());
}

/// Delivers the task's result, at once if it has one already, and completes; without a value if the task is cancelled.
/// Ending a subscription does not cancel the task.
template <class T>
Observable<T> ResultStream(const Task<T>& task)
{
    return Observable<T>(Untyped::ResultStream(task));
}

/// Ends like `task`, which goes on if this is cancelled: for what must be done though the window that asked for it
/// closes.
template <class T>
Task<T> Detached(const Task<T>& task)
{
    return FirstValue(ResultStream(task));
}

/// The index of the first task to succeed; the error of one that fails before. The others are cancelled, unless someone
/// else holds, owns or awaits them. Cancelled if all of them are.
Task<int> FirstOf(std::vector<TaskHandle> tasks);

template <class... T>
Task<int> FirstOf(const Task<T>&... tasks)
{
    return FirstOf(std::vector<TaskHandle>{tasks...});
}

/// Succeeds when all have; fails or is cancelled as soon as one is. Results are read from the tasks themselves.
Task<> AllOf(std::vector<TaskHandle> tasks);

template <class T>
Task<> AllOf(const std::vector<Task<T>>& tasks)
{
    return AllOf(std::vector<TaskHandle>(tasks.begin(), tasks.end()));
}

template <class... T>
Task<> AllOf(const Task<T>&... tasks)
{
    return AllOf(std::vector<TaskHandle>{tasks...});
}

/// Succeeds however `task` ends: the way to go on after a task that may be cancelled.
Task<TaskStatus> WhenEnded(const TaskHandle& task);

/// Runs `work` on a thread of its own and ends on the main loop. Cancelling does not stop the work, so it must own all
/// it uses, and it must not touch objects, streams or tasks.
template <class F>
auto RunInBackground(F work)
{
    using T = decltype(work());
    return Task<T>(Untyped::RunInBackground([work = std::move(work)]() mutable -> Untyped::Box {
        if constexpr (std::is_void_v<T>)
        {
            work();
            return nullptr;
        }
        else
            return Untyped::BoxOf<T>(work());
    }));
}
}
