/*
 * Counts the handles of a task and runs coroutines as tasks. A `Promise` shares a `CoroutineState`
 * with the handles; at a wait the state suspends, and the end of the awaited task resumes or
 * cancels it. At the last wait `Finish` publishes the result or exception that the promise has
 * stored.
 */
#include "Engine/Tasks/TaskHandle.h"

#include "Engine/Base/LogSink.h"
#include "Engine/Tasks/TaskState.h"

#include <optional>

namespace Engine
{
TaskHandle::TaskHandle() = default;

TaskHandle::TaskHandle(std::shared_ptr<Untyped::TaskState> state) : _state(std::move(state))
{
    if (_state)
        _state->AddHandle();
}

TaskHandle::TaskHandle(const TaskHandle& other) : TaskHandle(other._state) {}
// The count moves along: the source is left empty, so its destructor removes nothing.
TaskHandle::TaskHandle(TaskHandle&& other) noexcept = default;

// The parameter is already counted, and it lets go of the old state when it ends. This also makes
// self-assignment harmless.
TaskHandle& TaskHandle::operator=(TaskHandle other) noexcept
{
    _state.swap(other._state);
    return *this;
}

TaskHandle::~TaskHandle()
{
    if (_state)
        _state->RemoveHandle();
}

TaskStatus TaskHandle::Status() const
{
    return _state ? _state->Status() : TaskStatus::Succeeded;
}

void TaskHandle::Cancel() const
{
    if (_state)
        _state->Cancel();
}

TaskHandle::operator Disposable() const
{
    // An ended task leaves nothing to dispose of. An empty handle counts as succeeded.
    if (IsDone())
        return {};
    _state->MarkOwned();
    return Disposable(_state);
}

void* TaskHandle::ResultAddress() const
{
    if (IsFailed())
        std::rethrow_exception(_state->TakeError());
    if (!_state || !IsSucceeded())
        throw std::logic_error("The result of a task was read that is empty, running or cancelled");
    return _state->Result();
}
}

namespace Engine::Untyped
{
TaskHandle SucceededTask(Box result)
{
    const auto state = TaskState::Start();
    state->Succeed(std::move(result));
    return TaskHandle(state);
}

class CoroutineState final : public TaskState
{
public:
    explicit CoroutineState(const Object* owner)
    {
        // Kept as an id, because the owner may be gone when it is checked.
        if (owner)
            _owner = owner->GetObjectId();
    }

    void SetCoroutine(std::coroutine_handle<> coroutine) { _coroutine = coroutine; }
    void SetReturned(Box result) { _returned = std::move(result); }
    void SetThrown(std::exception_ptr error) { _thrown = std::move(error); }

    bool MustEnd() const { return IsDisposed() || IsOwnerGone(); }

    void Suspend(const TaskHandle& awaited)
    {
        // Cleared first, since `OnEnded` destroys the coroutine only while its code is not
        // running.
        _isExecuting = false;
        if (!awaited.IsDone())
            Await(awaited);
        if (!MustEnd() && !awaited.IsCancelled())
            return;
        // False if the task was ended while its code ran. `OnEnded` had to spare the coroutine
        // then, so it is destroyed now.
        if (!Cancel())
        {
            ReleaseAwaited();
            OnEnded();
        }
    }

    void Finish()
    {
        _isExecuting = false;
        // `_thrown` is copied and not moved, because it is still needed for the log if the task
        // had already ended.
        if (_thrown ? Fail(_thrown) : Succeed(std::move(_returned)))
            return;
        if (_thrown)
            LogSink::Guard([this] { std::rethrow_exception(_thrown); });
        OnEnded();
    }

private:
    bool IsOwnerGone() const override { return _owner && !Object::IsAlive(*_owner); }

    void OnAwaitedEnded(TaskState& awaited) override
    {
        if (awaited.Status() == TaskStatus::Cancelled)
        {
            Cancel();
            return;
        }
        ReleaseAwaited();
        // Set before resuming, so code that cancels its own task does not destroy the coroutine it
        // runs in.
        _isExecuting = true;
        _coroutine.resume();
    }

    void OnEnded() override
    {
        // The handle is cleared before the destruction, so a nested call finds nothing to destroy
        // twice.
        if (_coroutine && !_isExecuting)
            std::exchange(_coroutine, nullptr).destroy();
    }

    std::coroutine_handle<> _coroutine;
    std::optional<ObjectId> _owner;
    bool _isExecuting = true; ///< its code is on the call stack, so it cannot be destroyed now
    Box _returned;
    std::exception_ptr _thrown;
};

Promise::Promise(const Object* owner) : _state(TaskState::Start<CoroutineState>(owner)) {}
Promise::~Promise() = default;

TaskHandle Promise::Start(std::coroutine_handle<> coroutine)
{
    _state->SetCoroutine(coroutine);
    return TaskHandle(_state);
}

void Promise::SetResult(Box result)
{
    _state->SetReturned(std::move(result));
}

void Promise::unhandled_exception()
{
    _state->SetThrown(std::current_exception());
}

bool Promise::CanGoOnAfter(const TaskHandle& awaited) const
{
    // If this is false for a task that has ended, `Suspend` does not wait but cancels the waiting
    // one.
    return awaited.IsDone() && !awaited.IsCancelled() && !_state->MustEnd();
}

void Promise::WaitFor(const TaskHandle& awaited)
{
    std::shared_ptr(_state)->Suspend(TaskHandle(awaited)); // both copies outlast the coroutine
}

void Promise::FinalWait::await_suspend(std::coroutine_handle<>) const noexcept
{
    // `Finish` may destroy the coroutine and the promise in it, so this copy keeps the state alive
    // until it returns.
    std::shared_ptr(Ended._state)->Finish();
}
}
