/*
 * Ends a task by hand by passing each outcome on to its `TaskState`, which all copies of a source
 * reach through one `Shared`.
 */
#include "Engine/Tasks/CompletionSource.h"

#include "Engine/Tasks/TaskState.h"

namespace Engine
{
struct CompletionSourceBase::Shared
{
    TaskHandle Task{Untyped::TaskState::Start()};

    // Runs with the last copy; a task that has already ended keeps its outcome.
    ~Shared() { Task.Cancel(); }
};

CompletionSourceBase::CompletionSourceBase() : _shared(std::make_shared<Shared>()) {}

const TaskHandle& CompletionSourceBase::Handle() const
{
    return _shared->Task;
}

bool CompletionSourceBase::Succeed(Untyped::Box result) const
{
    return Handle().State()->Succeed(std::move(result));
}

bool CompletionSourceBase::SetError(std::exception_ptr error) const
{
    return Handle().State()->Fail(std::move(error));
}

bool CompletionSourceBase::Cancel() const
{
    return Handle().State()->Cancel();
}
}
