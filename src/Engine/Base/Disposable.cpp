/*
 * Ends things through handles that either share a Target or name an object by its id. Groups and
 * slots take a handle out of their own storage before they dispose it, because ending a thing can
 * call back into its owner or destroy it. Clear tracks such a destruction through a flag on its
 * stack.
 */
#include "Engine/Base/Disposable.h"

#include "Engine/Base/LogSink.h"

#include <utility>

namespace Engine
{
namespace
{
class ActionTarget final : public Disposable::Target
{
public:
    explicit ActionTarget(std::function<void()> action) : _action(std::move(action)) {}

    void Dispose() override
    {
        // Emptied before the call, so a second Dispose from inside the action does nothing.
        if (const auto action = std::exchange(_action, nullptr))
            action();
    }
    bool IsDisposed() const override { return !_action; }

private:
    std::function<void()> _action;
};
}

Disposable Disposable::FromAction(std::function<void()> action)
{
    return Disposable(std::make_shared<ActionTarget>(std::move(action)));
}

void Disposable::Dispose()
{
    // The handle may lie in memory that the call frees.
    const Disposable self = std::exchange(*this, {});
    if (self._target)
        self._target->Dispose();
    else if (Object::IsAlive(self._objectId))
        self._disposeObject(self._object);
}

bool Disposable::IsActive() const
{
    return _target ? !_target->IsDisposed() : Object::IsAlive(_objectId);
}

Disposable Disposable::AddTo(DisposableGroup& group) const
{
    group.Add(*this);
    return *this;
}

// Copies are equal because they share a target or an object id; two handles made from the same
// action are not.
bool Disposable::operator==(const Disposable& other) const
{
    return _target == other._target && _objectId == other._objectId;
}

DisposableGroup::~DisposableGroup()
{
    // Tells the innermost running Clear that the group is gone.
    if (_wasDestroyed)
        *std::exchange(_wasDestroyed, nullptr) = true;
    LogSink::Guard([this] { Dispose(); });
}

void DisposableGroup::Add(Disposable member)
{
    if (_isDisposed)
        return member.Dispose();
    // Ended members are dropped only when the memory is full, which spares a search at each
    // addition. With 8 of 8 still active the room grows to 16; with 3 active it stays at 8.
    if (_members.size() == _members.capacity())
    {
        std::erase_if(_members, [](const Disposable& old) { return !old.IsActive(); });
        _members.reserve(_members.size() * 2);
    }
    _members.push_back(std::move(member));
}

void DisposableGroup::Remove(Disposable member)
{
    std::erase(_members, member);
    member.Dispose();
}

void DisposableGroup::Clear()
{
    if (_members.empty())
        return;
    // Members added during the loop go into the fresh list and are not ended by this call.
    std::vector<Disposable> members = std::exchange(_members, {});
    bool wasDestroyed = false;
    // A member may call Clear again. The pointer of the outer call is kept, to be restored
    // afterwards or told of the destruction.
    bool* const outerClear = std::exchange(_wasDestroyed, &wasDestroyed);

    // A member that throws must not leave the later ones running.
    std::exception_ptr firstError;
    for (Disposable& member : members)
    {
        try
        {
            member.Dispose();
        }
        catch (...)
        {
            if (!firstError)
                firstError = std::current_exception();
        }
    }

    // After a destruction only locals may be touched.
    if (!wasDestroyed)
    {
        _wasDestroyed = outerClear;
        members.clear();
        if (_members.empty())
            _members.swap(members); // keeps the memory for the owner's next use
    }
    else if (outerClear)
    {
        *outerClear = true;
    }
    if (firstError)
        std::rethrow_exception(firstError);
}

void DisposableGroup::Dispose()
{
    // Set before Clear, so that what members add while they are ended is ended at once, too.
    _isDisposed = true;
    Clear();
}

int DisposableGroup::Count() const
{
    return static_cast<int>(std::count_if(_members.begin(), _members.end(), std::mem_fn(&Disposable::IsActive)));
}

DisposableSlot& DisposableSlot::operator=(Disposable next)
{
    // The slot already holds the new handle when the old one ends.
    std::exchange(_current, std::move(next)).Dispose();
    return *this;
}
}
