#pragma once

#include "Engine/Base/Ref.h"

#include <functional>
#include <memory>
#include <vector>

namespace Engine
{
class DisposableGroup;

/// A handle that ends something: a subscription, a load, a task, a child's use. Copies share the thing; dropping a
/// handle does not end it, so a handle normally goes straight into its owner's group: `.AddTo(Disposables())`.
class Disposable
{
public:
    /// What a handle ends. `Dispose` may be called twice, and from inside the thing's own notification.
    class Target
    {
    public:
        virtual ~Target() = default;
        virtual void Dispose() = 0;
        /// Lets a long-lived group drop members that ended by themselves.
        virtual bool IsDisposed() const = 0;
    };

    Disposable() = default;
    Disposable(std::shared_ptr<Target> target) : _target(std::move(target)) {}

    /// Runs `action` at the first `Dispose`.
    static Disposable FromAction(std::function<void()> action);

    /// Calls `object->Dispose()` if the object still lives by then. Allocates nothing.
    template <class T>
    static Disposable Of(T* object)
    {
        Disposable handle;
        handle._object = object;
        handle._objectId = Ref<T>(object).GetObjectId();
        handle._disposeObject = [](void* target) { static_cast<T*>(target)->Dispose(); };
        return handle;
    }

    /// Shares the ownership of `object` until the handle is disposed, and then calls `object->Dispose()`.
    template <class T>
    static Disposable Owning(std::shared_ptr<T> object)
    {
        return FromAction([object = std::move(object)] { object->Dispose(); });
    }

    /// Ends the thing and empties this handle.
    void Dispose();
    /// Whether there is still something to end.
    bool IsActive() const;
    Disposable AddTo(DisposableGroup& group) const;

    bool operator==(const Disposable& other) const;

private:
    std::shared_ptr<Target> _target;
    void* _object = nullptr;
    ObjectId _objectId;
    void (*_disposeObject)(void*) = nullptr;
};

/// Owns handles and ends them in the order of addition. A member may clear or destroy the group while it is being
/// ended. The destructor clears the group.
class DisposableGroup
{
public:
    DisposableGroup() = default;
    DisposableGroup(const DisposableGroup&) = delete;
    DisposableGroup& operator=(const DisposableGroup&) = delete;
    ~DisposableGroup();

    void Add(Disposable member);
    /// Ends one member and forgets it.
    void Remove(Disposable member);
    /// Ends all members; the group can be filled again.
    void Clear();
    /// Ends all members, and at once whatever is added later.
    void Dispose();

    bool IsDisposed() const { return _isDisposed; }
    /// The members that have not ended.
    int Count() const;

private:
    std::vector<Disposable> _members;
    bool* _wasDestroyed = nullptr;
    bool _isDisposed = false;
};

/// Holds at most one handle: assigning another, or the slot's own end, ends the one before. "The latest request wins."
class DisposableSlot
{
public:
    DisposableSlot() = default;
    DisposableSlot(const DisposableSlot&) = delete;
    DisposableSlot& operator=(const DisposableSlot&) = delete;
    ~DisposableSlot() { Clear(); }

    DisposableSlot& operator=(Disposable next);
    void Clear() { _current.Dispose(); }
    bool IsActive() const { return _current.IsActive(); }

private:
    Disposable _current;
};
}
