#pragma once

#include "Engine/Base/OrderedMap.h"
#include "Engine/Reactive/CollectionEvents.h"

namespace Engine
{
template <class K, class V>
struct DictionaryReplacement
{
    K Key;
    V OldValue;
    V NewValue;
};

/// An `OrderedMap` that tells of its changes; added and removed entries have `Key` and `Value`.
/// Hand it out by const reference.
template <class K, class V>
class ReactiveDictionary : public CollectionEvents<typename OrderedMap<K, V>::Entry, DictionaryReplacement<K, V>>
{
public:
    using Entry = typename OrderedMap<K, V>::Entry;

    int Count() const final { return _map.Count(); }
    const OrderedMap<K, V>& Entries() const { return _map; }
    bool Contains(KeyView<K> key) const { return _map.Contains(key); }
    const V* Find(KeyView<K> key) const { return _map.Find(key); }
    const V& At(KeyView<K> key) const { return _map.At(key); }
    auto begin() const { return _map.begin(); }
    auto end() const { return _map.end(); }

    /// Adds a new key; false, and no change, if it is there already.
    bool Add(KeyView<K> key, V value)
    {
        if (!_map.Add(key, std::move(value)))
            return false;
        this->NotifyAdded(_map.EntryAt(Count() - 1));
        return true;
    }

    /// Adds a key or replaces its value; a replacement is told also if the value is the same.
    void Set(KeyView<K> key, V value)
    {
        V* present = _map.Find(key);
        if (!present)
        {
            Add(key, std::move(value));
            return;
        }
        K ownKey(key);
        V old = std::exchange(*present, value);
        this->NotifyReplaced({std::move(ownKey), std::move(old), std::move(value)});
    }

    bool Remove(KeyView<K> key)
    {
        const int position = _map.IndexOf(key);
        if (position < 0)
            return false;
        Entry entry = _map.EntryAt(position);
        _map.Remove(entry.Key);
        this->NotifyRemoved(std::move(entry));
        return true;
    }

    void Clear()
    {
        const OrderedMap<K, V> old = std::exchange(_map, {});
        this->NotifyReset(!old.IsEmpty());
    }

private:
    OrderedMap<K, V> _map;
};
}
