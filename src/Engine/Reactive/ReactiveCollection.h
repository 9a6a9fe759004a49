/*
 * Keeps a vector and reports each change through the `Notify` methods of the base once the vector
 * has changed, so a handler that reads the list finds the new state. `Add` goes through `Insert`
 * and `Remove` through `RemoveAt`, whose range checks and notices serve them too. A notice carries
 * its own items, not references into the vector, because a handler may change the list again.
 */
#pragma once

#include "Engine/Reactive/CollectionEvents.h"

#include <algorithm>

namespace Engine
{
template <class T>
struct CollectionItem
{
    int Index;
    T Value;
};

template <class T>
struct CollectionReplacement
{
    int Index;
    T OldValue;
    T NewValue;
};

/// A list that tells of its changes. Hand it out by const reference. An index out of range throws.
template <class T>
class ReactiveCollection : public CollectionEvents<CollectionItem<T>, CollectionReplacement<T>>
{
public:
    int Count() const final { return static_cast<int>(_items.size()); }
    const std::vector<T>& Items() const { return _items; }
    decltype(auto) operator[](int index) const { return _items.at(index); }
    auto begin() const { return _items.begin(); }
    auto end() const { return _items.end(); }

    /// The index of the first equal item, or -1.
    int IndexOf(const T& item) const
    {
        const auto found = std::find(begin(), end(), item);
        return found == end() ? -1 : static_cast<int>(found - begin());
    }
    bool Contains(const T& item) const { return IndexOf(item) >= 0; }

    void Add(T item) { Insert(Count(), std::move(item)); }

    void Insert(int index, T item)
    {
        // `Count()` itself is allowed and appends. The check comes first because `begin() + index`
        // is undefined outside the vector.
        if (index < 0 || index > Count())
            throw std::out_of_range("An item was inserted outside its collection");
        _items.insert(_items.begin() + index, item);
        this->NotifyAdded({index, std::move(item)});
    }

    void Set(int index, T item)
    {
        // `at` throws before anything has changed, also for a negative index, which converts to a
        // huge unsigned one.
        T old = std::exchange(_items.at(index), item);
        this->NotifyReplaced({index, std::move(old), std::move(item)});
    }

    /// Removes the first equal item; false if there is none.
    bool Remove(const T& item)
    {
        // `item` may be an element of this very list, as it is not read after the search.
        const int index = IndexOf(item);
        if (index >= 0)
            RemoveAt(index);
        return index >= 0;
    }

    void RemoveAt(int index)
    {
        T item = std::move(_items.at(index));
        _items.erase(_items.begin() + index);
        this->NotifyRemoved({index, std::move(item)});
    }

    void Clear()
    {
        const std::vector<T> old = std::exchange(_items, {});
        this->NotifyReset(!old.empty());
    }

private:
    std::vector<T> _items;
};
}
