#include "Engine/Tasks/Waits.h"

#include "Engine/Base/SimulatedClock.h"
#include "Engine/Reactive/ClockStreams.h"
#include "Engine/Reactive/Sink.h"
#include "Engine/Tasks/TaskState.h"
#include "Engine/Tasks/WorkerThread.h"

#include <algorithm>
#include <map>

namespace Engine
{
namespace
{
using Untyped::TaskState;

Task<> WaitFor(const Observable<Unit>& signal)
{
    return Task<>(FirstValue(signal));
}

/// A task that the first value of a stream ends. Only the stream's sources hold its subscription, so when the last of
/// them is destroyed the task counts as an orphan and is cancelled, outside anybody's destructor.
class StreamWait final : public TaskState
{
public:
    static TaskHandle Of(const Untyped::Stream& stream, Untyped::Copier copy)
    {
        const auto wait = Start<StreamWait>();
        const TaskHandle handle(wait);
        const auto sink = std::make_shared<Untyped::Sink>(
            Untyped::Step::Of([wait, copy](const void* value, Untyped::Sink&) { wait->Succeed(copy(value)); }),
            [wait] { wait->Cancel(); }, [wait](std::exception_ptr error) { wait->Fail(std::move(error)); });
        wait->_subscription = sink;
        stream.Connect(sink);
        return handle;
    }

private:
    bool IsOwnerGone() const override { return _subscription.expired(); }

    void OnEnded() override
    {
        if (const Untyped::SinkPtr sink = std::exchange(_subscription, {}).lock())
            sink->Dispose();
    }

    std::weak_ptr<Untyped::Sink> _subscription;
};

/// A task whose end follows from those of others.
class Join final : public TaskState
{
public:
    /// Looks at the tasks, at the start and whenever one has ended, and may end `join`; true if it did.
    using Rule = bool (*)(TaskState& join, const std::vector<TaskHandle>& tasks);

    Join(std::vector<TaskHandle> tasks, Rule rule) : _tasks(std::move(tasks)), _rule(rule) {}

    static TaskHandle Of(std::vector<TaskHandle> tasks, Rule rule)
    {
        const auto join = Start<Join>(std::move(tasks), rule);
        const TaskHandle handle(join);
        for (const TaskHandle& task : join->_tasks)
        {
            if (!task.IsDone())
                join->Await(task);
        }
        rule(*join, join->_tasks);
        return handle;
    }

private:
    void OnAwaitedEnded(TaskState&) override { _rule(*this, _tasks); }
    void OnEnded() override { _tasks.clear(); }

    std::vector<TaskHandle> _tasks;
    Rule _rule;
};

// A rule must return as soon as it has ended the join: that empties `tasks`.

bool EndWithFirst(TaskState& join, const std::vector<TaskHandle>& tasks)
{
    for (size_t i = 0; i < tasks.size(); ++i)
    {
        if (tasks[i].IsSucceeded())
            return join.Succeed(Untyped::BoxOf(static_cast<int>(i)));
        if (tasks[i].IsFailed())
            return join.Fail(tasks[i].State()->TakeError());
    }
    return std::all_of(tasks.begin(), tasks.end(), std::mem_fn(&TaskHandle::IsCancelled)) && join.Cancel();
}

bool EndWithAll(TaskState& join, const std::vector<TaskHandle>& tasks)
{
    for (const TaskHandle& task : tasks)
    {
        if (task.IsFailed())
            return join.Fail(task.State()->TakeError());
        if (task.IsCancelled())
            return join.Cancel();
    }
    return std::all_of(tasks.begin(), tasks.end(), std::mem_fn(&TaskHandle::IsSucceeded)) && join.Succeed(nullptr);
}

bool EndWithStatus(TaskState& join, const std::vector<TaskHandle>& tasks)
{
    return tasks.front().IsDone() && join.Succeed(Untyped::BoxOf(tasks.front().Status()));
}

/// One call of `RunInBackground`.
struct Worker final : SimulatedClock::IWorker
{
    void Report() const;
    /// A simulation waits for it at the end of the frame in which it began.
    bool Work() override;

    std::shared_ptr<TaskState> Task;
    DisposableSlot SimulatedTurn;
    Untyped::Box Result;
    std::exception_ptr Error;
    std::unique_ptr<WorkerThread> Thread; ///< last, so that it is joined before the rest goes
};

/// Kept for later work, because starting a thread costs a frame several times what waking one does.
constexpr size_t MostIdleThreads = 4;

constinit BackgroundPriority workerPriority = BackgroundPriority::Normal;
constinit std::vector<std::unique_ptr<WorkerThread>> idleThreads;
std::map<const Worker*, std::unique_ptr<Worker>> workers;
const LoopHook joinWorkers(Phase::EndTasks, [] {
    workers.clear();
    idleThreads.clear();
    workerPriority = BackgroundPriority::Normal;
});

std::unique_ptr<WorkerThread> TakeThread()
{
    std::erase_if(idleThreads, [](const auto& thread) { return thread->Priority() != workerPriority; });
    if (idleThreads.empty())
        return std::make_unique<WorkerThread>(workerPriority);
    std::unique_ptr<WorkerThread> thread = std::move(idleThreads.back());
    idleThreads.pop_back();
    return thread;
}

void FinishWork(const Worker* key)
{
    const auto entry = workers.extract(key);
    Worker& worker = *entry.mapped();
    worker.Thread->WaitUntilDone();
    if (idleThreads.size() < MostIdleThreads)
        idleThreads.push_back(std::move(worker.Thread));
    if (worker.Task->CheckOwners())
        worker.Error ? worker.Task->Fail(worker.Error) : worker.Task->Succeed(std::move(worker.Result));
}

void Worker::Report() const
{
    Loop::Post([this] { FinishWork(this); });
}

bool Worker::Work()
{
    SimulatedTurn.Clear();
    Thread->WaitUntilDone();
    Report();
    return true;
}
}

TaskHandle Untyped::FirstValue(const Stream& stream, Copier copy)
{
    return StreamWait::Of(stream, copy);
}

namespace
{
Task<> Deliver(TaskHandle task, Untyped::SinkPtr sink)
{
    const Task<TaskStatus> ended = WhenEnded(task);
    const TaskStatus status = co_await ended;
    if (status == TaskStatus::Failed)
    {
        if (!sink->IsDisposed()) // otherwise the task logs it
            sink->Fail(task.State()->TakeError());
        co_return;
    }
    if (status == TaskStatus::Succeeded)
        sink->Next(task.State()->Result());
    sink->Complete();
}
}

Untyped::Stream Untyped::ResultStream(const TaskHandle& task)
{
    // The wait is not tied to the subscription: cancelling it could take the task along.
    return Stream::Create([task](const SinkPtr& sink) { Deliver(task, sink); });
}

void SetBackgroundPriority(BackgroundPriority priority)
{
    workerPriority = priority;
}

TaskHandle Untyped::RunInBackground(std::function<Box()> work)
{
    auto owned = std::make_unique<Worker>();
    Worker* const worker = owned.get();
    worker->Task = TaskState::Start();
    SimulatedClock* const simulation = SimulatedClock::Current();
    worker->Thread = TakeThread();
    worker->Thread->Begin([worker, simulation, work = std::move(work)] {
        try
        {
            worker->Result = work();
        }
        catch (...)
        {
            worker->Error = std::current_exception();
        }
        if (!simulation)
            worker->Report();
    });
    if (simulation)
        worker->SimulatedTurn = simulation->Add(*worker);
    workers.emplace(worker, std::move(owned));
    return TaskHandle(worker->Task);
}

Task<> NextFrame()
{
    return DelayFrames(1);
}

Task<> DelayFrames(int frames)
{
    return WaitFor(Streams::FrameTimer(frames, Phase::Tasks));
}

Task<> EndOfFrame()
{
    return WaitFor(Streams::Every(Phase::EndOfFrame));
}

Task<> NextPhysicsStep()
{
    return WaitFor(Streams::Every(Phase::PhysicsStepEnd));
}

Task<> Delay(float seconds)
{
    return WaitFor(Streams::Timer(seconds, Clock::Game, Phase::Tasks));
}

Task<> RealDelay(float seconds)
{
    return WaitFor(Streams::Timer(seconds, Clock::Real, Phase::Tasks));
}

Task<> WaitUntil(std::function<bool()> isMet)
{
    while (!isMet())
        co_await NextFrame();
}

Task<int> FirstOf(std::vector<TaskHandle> tasks)
{
    return Task<int>(Join::Of(std::move(tasks), EndWithFirst));
}

Task<> AllOf(std::vector<TaskHandle> tasks)
{
    return Task<>(Join::Of(std::move(tasks), EndWithAll));
}

Task<TaskStatus> WhenEnded(const TaskHandle& task)
{
    return Task<TaskStatus>(Join::Of({task}, EndWithStatus));
}
}
