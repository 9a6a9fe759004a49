#include "Engine/Tasks/TaskState.h"

#include "Engine/Base/LogSink.h"
#include "Engine/Base/Loop.h"

#include <map>

namespace Engine::Untyped
{
struct TaskHooks
{
    LoopHook Orphans{Phase::Input, TaskState::CancelOrphans};
    LoopHook Reset{Phase::EndTasks, TaskState::CancelAll};
};

namespace
{
const TaskHooks hooks;
constinit uint64_t startedCount = 0;
constinit bool isCancellingAll = false;

/// In the order of their start.
std::map<uint64_t, std::shared_ptr<TaskState>>& RunningTasks()
{
    static auto& tasks = *new std::map<uint64_t, std::shared_ptr<TaskState>>; // never freed: static handles end later
    return tasks;
}
}

void TaskState::Register()
{
    _number = ++startedCount;
    RunningTasks().emplace(_number, shared_from_this());
}

bool TaskState::Succeed(Box result)
{
    if (IsDisposed())
        return false;
    _result = std::move(result);
    return End(TaskStatus::Succeeded);
}

bool TaskState::Fail(std::exception_ptr error)
{
    if (IsDisposed())
        return false;
    _error = std::move(error);
    return End(TaskStatus::Failed);
}

bool TaskState::Cancel()
{
    return !IsDisposed() && End(TaskStatus::Cancelled);
}

bool TaskState::End(TaskStatus status)
{
    const auto self = shared_from_this();
    _status = status;
    RunningTasks().erase(_number);
    ReleaseAwaited();
    OnEnded();
    for (const auto& waiter : std::exchange(_waiters, {}))
    {
        if (isCancellingAll)
            waiter->Cancel();
        else if (waiter->CheckOwners())
            waiter->OnAwaitedEnded(*this);
    }
    SettleIfUnwanted();
    return true;
}

std::exception_ptr TaskState::TakeError()
{
    _isErrorTaken = true;
    return _error;
}

bool TaskState::CheckOwners()
{
    if (IsOwnerGone())
        Cancel();
    if (!std::exchange(_isChecking, true)) // tasks that wait for each other form a ring
    {
        for (const auto& waiter : std::vector(_waiters))
            waiter->CheckOwners();
        _isChecking = false;
    }
    return !IsDisposed();
}

void TaskState::Await(const TaskHandle& task)
{
    _awaited.push_back(task);
    task.State()->_waiters.push_back(shared_from_this());
    task.State()->_wasLeftByWaiter = false;
}

void TaskState::ReleaseAwaited()
{
    for (const TaskHandle& task : std::exchange(_awaited, {}))
    {
        std::erase_if(task.State()->_waiters, [this](const auto& waiter) { return waiter.get() == this; });
        task.State()->_wasLeftByWaiter = true;
    }
}

void TaskState::RemoveHandle()
{
    --_handles;
    SettleIfUnwanted();
}

void TaskState::SettleIfUnwanted()
{
    if (_handles > 0)
        return;
    if (_status == TaskStatus::Running && _wasLeftByWaiter && !_isOwned)
        Cancel();
    else if (_status == TaskStatus::Failed && !_isErrorTaken)
        LogSink::Guard([this] { std::rethrow_exception(TakeError()); });
}

/// Frees what the tasks of destroyed objects hold without waiting for their waits to end.
void TaskState::CancelOrphans()
{
    std::vector<std::shared_ptr<TaskState>> orphans;
    for (const auto& [number, task] : RunningTasks())
    {
        if (task->IsOwnerGone())
            orphans.push_back(task);
    }
    for (const auto& orphan : orphans)
        orphan->Cancel();
}

void TaskState::CancelAll()
{
    isCancellingAll = true;
    while (!RunningTasks().empty())
        RunningTasks().begin()->second->Cancel();
    isCancellingAll = false;
}
}
