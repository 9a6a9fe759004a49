#pragma once

#include "Engine/Tasks/TaskHandle.h"

namespace Engine::Untyped
{
/// One task behind its handles. The list of running tasks keeps it alive until it ends.
class TaskState : public Disposable::Target, public std::enable_shared_from_this<TaskState>
{
public:
    template <class State = TaskState, class... Arguments>
    static std::shared_ptr<State> Start(Arguments&&... arguments)
    {
        auto state = std::make_shared<State>(std::forward<Arguments>(arguments)...);
        state->Register();
        return state;
    }

    TaskStatus Status() const { return _status; }
    /// Ends the task with a result. Of `Succeed`, `Fail` and `Cancel` only the first call counts; it returns true.
    bool Succeed(Box result);
    bool Fail(std::exception_ptr error);
    bool Cancel();
    /// The error of a failed task, which is then the caller's to report.
    std::exception_ptr TakeError();
    void* Result() const { return _result.get(); }

    void Dispose() override { Cancel(); }
    bool IsDisposed() const override { return _status != TaskStatus::Running; }

    /// Cancels this task and those that wait for it, at any depth, if their objects are destroyed. True if it runs on.
    bool CheckOwners();

    void AddHandle() { ++_handles; }
    void RemoveHandle();
    void MarkOwned() { _isOwned = true; }

protected:
    /// `OnAwaitedEnded` is called when `task`, which must be running, ends.
    void Await(const TaskHandle& task);
    /// Stops waiting; a task that nobody else wants is cancelled.
    void ReleaseAwaited();
    virtual void OnAwaitedEnded(TaskState&) {}
    /// Runs before the waiting tasks hear of the end.
    virtual void OnEnded() {}
    virtual bool IsOwnerGone() const { return false; }

private:
    void Register();
    bool End(TaskStatus status);
    void SettleIfUnwanted();
    static void CancelOrphans();
    static void CancelAll();

    uint64_t _number = 0;
    TaskStatus _status = TaskStatus::Running;
    Box _result;
    std::exception_ptr _error;
    bool _isErrorTaken = false;
    int _handles = 0;
    bool _isOwned = false;
    bool _wasLeftByWaiter = false;
    bool _isChecking = false;
    std::vector<TaskHandle> _awaited;
    std::vector<std::shared_ptr<TaskState>> _waiters;

    friend struct TaskHooks;
};
}
