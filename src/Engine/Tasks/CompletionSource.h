#pragma once

#include "Engine/Tasks/Task.h"

namespace Engine
{
/// What all `CompletionSource<T>` share.
class CompletionSourceBase
{
public:
    CompletionSourceBase();

    bool IsDone() const { return Handle().IsDone(); }
    bool SetError(std::exception_ptr error) const;
    bool Cancel() const;

protected:
    const TaskHandle& Handle() const;
    bool Succeed(Untyped::Box result) const;

private:
    struct Shared;
    std::shared_ptr<Shared> _shared;
};

/// A task that is ended by hand, such as from a callback. Those who await it go on inside the call that ends it. Only
/// the first end counts, and returns true. Copies share the task; when the last copy goes, it is cancelled.
template <class T = void>
class CompletionSource : public CompletionSourceBase
{
public:
    Task<T> GetTask() const { return Task<T>(Handle()); }

    bool SetResult() const
        requires std::is_void_v<T>
    {
        return Succeed(nullptr);
    }

    template <class U = T>
    bool SetResult(std::type_identity_t<U> result) const
    {
        return Succeed(Untyped::BoxOf<T>(std::move(result)));
    }
};
}
