#pragma once

#include "Engine/Reactive/ReactiveCommand.h"

namespace Engine
{
/// The streams that reactive collections and dictionaries share. Each delivers after the change was made; a change of
/// the count is told last.
template <class Item, class Replacement>
class CollectionEvents : public Object
{
public:
    Observable<Item> OnAdded() const { return _added; }
    Observable<Item> OnRemoved() const { return _removed; }
    Observable<Replacement> OnReplaced() const { return _replaced; }
    /// All items were cleared away; `OnRemoved` does not tell of them.
    Observable<Unit> OnReset() const { return _reset; }
    Observable<int> OnCountChanged() const { return _countChanged; }
    /// Fires after a change of any kind.
    Observable<Unit> OnChanged() const
    {
        return Observable<Unit>(
            Untyped::Stream::Merge({_added.Core(), _removed.Core(), _replaced.Core(), _reset.Core()}).AsUnit());
    }

    virtual int Count() const = 0;
    bool IsEmpty() const { return Count() == 0; }

protected:
    void NotifyAdded(Item item) { NotifyWithCount(_added, std::move(item)); }
    void NotifyRemoved(Item item) { NotifyWithCount(_removed, std::move(item)); }
    void NotifyReplaced(Replacement replacement) { _replaced.Execute(std::move(replacement)); }
    void NotifyReset(bool hadItems) { hadItems ? NotifyWithCount(_reset, Unit()) : _reset.Execute(); }

private:
    template <class Event>
    void NotifyWithCount(ReactiveCommand<Event>& command, Event event)
    {
        const ObjectId self = GetObjectId();
        command.Execute(std::move(event));
        if (IsAlive(self))
            _countChanged.Execute(Count());
    }

    ReactiveCommand<Item> _added;
    ReactiveCommand<Item> _removed;
    ReactiveCommand<Replacement> _replaced;
    ReactiveCommand<Unit> _reset;
    ReactiveCommand<int> _countChanged;
};
}
