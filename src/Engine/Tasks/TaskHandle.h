#pragma once

#include "Engine/Reactive/Stream.h"

#include <coroutine>

namespace Engine
{
namespace Untyped
{
class TaskState;
class CoroutineState;
}

enum class TaskStatus : uint8_t
{
    Running,
    Succeeded,
    Failed,
    Cancelled,
};

/// What all `Task<T>` share. Copies refer to the same task.
class TaskHandle
{
public:
    /// A task that has succeeded.
    TaskHandle();
    explicit TaskHandle(std::shared_ptr<Untyped::TaskState> state);
    TaskHandle(const TaskHandle& other);
    TaskHandle(TaskHandle&& other) noexcept;
    TaskHandle& operator=(TaskHandle other) noexcept;
    ~TaskHandle();

    TaskStatus Status() const;
    /// Whether it has ended, in whatever way.
    bool IsDone() const { return Status() != TaskStatus::Running; }
    bool IsSucceeded() const { return Status() == TaskStatus::Succeeded; }
    bool IsFailed() const { return Status() == TaskStatus::Failed; }
    bool IsCancelled() const { return Status() == TaskStatus::Cancelled; }

    /// Ends the task where it waits. Called while the task itself runs, that is its next `co_await`.
    void Cancel() const;
    /// Gives the task an owner, who cancels it by disposing the handle: `_slot = Blink();`
    operator Disposable() const;

    const std::shared_ptr<Untyped::TaskState>& State() const { return _state; }

protected:
    /// Throws the task's error, or a logic error if it is running or was cancelled.
    void* ResultAddress() const;

private:
    std::shared_ptr<Untyped::TaskState> _state;
};

namespace Untyped
{
TaskHandle SucceededTask(Box result);

/// The part of a coroutine's promise that does not depend on its result.
class Promise
{
public:
    struct FinalWait
    {
        Promise& Ended;

        bool await_ready() const noexcept { return false; }
        void await_suspend(std::coroutine_handle<>) const noexcept;
        void await_resume() const noexcept {}
    };

    /// `owner` may be null.
    explicit Promise(const Object* owner);
    ~Promise();

    std::suspend_never initial_suspend() const noexcept { return {}; }
    FinalWait final_suspend() noexcept { return {*this}; }
    void unhandled_exception();

    bool CanGoOnAfter(const TaskHandle& awaited) const;
    /// May destroy the coroutine.
    void WaitFor(const TaskHandle& awaited);

protected:
    TaskHandle Start(std::coroutine_handle<> coroutine);
    void SetResult(Box result);

private:
    std::shared_ptr<CoroutineState> _state;
};
}
}
