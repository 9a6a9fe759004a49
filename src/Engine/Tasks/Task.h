#pragma once

#include "Engine/Tasks/TaskHandle.h"

#include <type_traits>

namespace Engine
{
namespace Untyped
{
template <class T>
class PromiseOf;

template <class T>
Box BoxOf(T value)
{
    return MakeBox(new T(std::move(value)), Delete<T>);
}
}

/// A coroutine on the main loop, or anything else that ends later. It runs at once up to its first real wait, and goes
/// on whether or not its handle is kept. The waits are in Waits.h.
///
/// An exception reaches whoever awaits the task; if nobody does, it is logged when the last handle goes.
///
/// A cancelled task is never resumed: its local variables are destroyed where it waits. With it end the tasks that
/// await it (unless through `WhenEnded`) and the task it awaits (unless someone else holds, owns or awaits that).
/// A task is cancelled
///  - with the group it was added to: `Blink().AddTo(Disposables());`
///  - once the `Object` is destroyed whose member function it is, or that it takes by reference as first parameter.
///
/// Take parameters by value, and give a coroutine lambda no captures: both would be gone after the first wait.
/// GCC 12 destroys a braced record or a capturing lambda twice if it is written inside a `co_await` expression and owns
/// memory, so start such a task in a statement of its own: `auto call = Send({name}); co_await call;`
template <class T = void>
class Task : public TaskHandle
{
public:
    using promise_type = Untyped::PromiseOf<T>;

    /// A task that has succeeded; one that should have a result has none.
    Task() = default;
    explicit Task(TaskHandle handle) : TaskHandle(std::move(handle)) {}

    template <class U = T>
    static Task FromResult(std::type_identity_t<U> result)
    {
        return Task(Untyped::SucceededTask(Untyped::BoxOf<T>(std::move(result))));
    }

    Task AddTo(DisposableGroup& group) const
    {
        Task self = *this;
        group.Add(self);
        return self;
    }

    /// The result of a task that has ended, or its exception. A result that cannot be copied can be taken once.
    T Result() const
    {
        if constexpr (std::is_void_v<T>)
        {
            if (State())
                ResultAddress();
        }
        else if constexpr (std::is_copy_constructible_v<T>)
            return *static_cast<const T*>(ResultAddress());
        else
            return std::move(*static_cast<T*>(ResultAddress()));
    }
};

namespace Untyped
{
template <class T>
struct Wait
{
    Promise& Waiter;
    Task<T> Awaited;

    Wait(Promise& waiter, const Task<T>& awaited) : Waiter(waiter), Awaited(awaited) {}
    bool await_ready() const { return Waiter.CanGoOnAfter(Awaited); }
    void await_suspend(std::coroutine_handle<>) const { Waiter.WaitFor(Awaited); }
    T await_resume() const { return Awaited.Result(); }
};

template <class T>
class Returning : public Promise
{
public:
    using Promise::Promise;
    void return_value(T result) { SetResult(BoxOf<T>(std::move(result))); }
};

template <>
class Returning<void> : public Promise
{
public:
    using Promise::Promise;
    void return_void() {}
};

/// For a member function, GCC 12 deduces a reference.
template <class T>
concept OwnsTasks = std::is_convertible_v<std::add_pointer_t<T>, const Object*>;

template <class T>
class PromiseOf : public Returning<T>
{
public:
    PromiseOf() : Returning<T>(nullptr) {}

    /// For a member function, or one whose first parameter is its owner.
    template <OwnsTasks Self, class... Parameters>
    explicit PromiseOf(const Self& self, const Parameters&...) : Returning<T>(&self)
    {
    }

    Task<T> get_return_object() { return Task<T>(this->Start(std::coroutine_handle<PromiseOf>::from_promise(*this))); }

    /// Only tasks can be awaited, so that every wait can be cancelled. Make others with a `CompletionSource`.
    template <class U>
    Wait<U> await_transform(const Task<U>& task)
    {
        return Wait<U>(*this, task);
    }
};
}
}
