#pragma once

#include "Engine/Base/HashIndex.h"

#include <initializer_list>
#include <stdexcept>
#include <utility>

namespace Engine
{
/// A hash map that keeps its entries in the order they were added: `for (const auto& [key, value] : map)`.
/// The entries lie in one vector, so adding or removing moves them, and removing takes time in proportion to the size.
template <class K, class V>
class OrderedMap
{
public:
    struct Entry
    {
        K Key; ///< must not be changed in place
        V Value;

        bool operator==(const Entry&) const = default;
    };

    OrderedMap() = default;
    OrderedMap(std::initializer_list<Entry> entries)
    {
        for (const Entry& entry : entries)
            Set(entry.Key, entry.Value);
    }

    int Count() const { return static_cast<int>(_entries.size()); }
    bool IsEmpty() const { return _entries.empty(); }
    Entry& EntryAt(int position) { return _entries[position]; }
    const Entry& EntryAt(int position) const { return _entries[position]; }

    /// The position of a key, or -1.
    int IndexOf(KeyView<K> key) const { return _index.Find<K>(_entries, key); }
    bool Contains(KeyView<K> key) const { return IndexOf(key) != HashIndex::NotFound; }

    /// The value of a key, or null.
    V* Find(KeyView<K> key) { return const_cast<V*>(std::as_const(*this).Find(key)); }
    const V* Find(KeyView<K> key) const
    {
        const int position = IndexOf(key);
        return position == HashIndex::NotFound ? nullptr : &_entries[position].Value;
    }

    /// The value of a key that must be there; throws otherwise.
    V& At(KeyView<K> key) { return const_cast<V&>(std::as_const(*this).At(key)); }
    const V& At(KeyView<K> key) const
    {
        if (const V* value = Find(key))
            return *value;
        _index.FailToFind<K>(key);
    }

    /// The value of a key, which is added with a default value if it is new.
    V& operator[](KeyView<K> key)
    {
        V* value = Find(key);
        return value ? *value : Append(key, V());
    }

    /// Adds a new key; false, and no change, if it is there already.
    bool Add(KeyView<K> key, V value)
    {
        if (Contains(key))
            return false;
        Append(key, std::move(value));
        return true;
    }

    /// Adds a key, or replaces its value where it stands.
    V& Set(KeyView<K> key, V value)
    {
        if (V* present = Find(key))
            return *present = std::move(value);
        return Append(key, std::move(value));
    }

    bool Remove(KeyView<K> key)
    {
        const int position = IndexOf(key);
        if (position == HashIndex::NotFound)
            return false;
        // The value ends once the map is whole again: its destructor may use the map.
        [[maybe_unused]] const Entry removed = std::move(_entries[position]);
        _entries.erase(_entries.begin() + position);
        _index.Erase(position);
        return true;
    }

    void Clear()
    {
        _index.Clear();
        _entries.clear();
    }

    auto begin() { return _entries.begin(); }
    auto end() { return _entries.end(); }
    auto begin() const { return _entries.begin(); }
    auto end() const { return _entries.end(); }

    /// The same entries in the same order.
    bool operator==(const OrderedMap& other) const { return _entries == other._entries; }

private:
    V& Append(KeyView<K> key, V&& value)
    {
        const size_t hash = HashIndex::HashOf<K>(key);
        _entries.push_back(Entry{K(key), std::move(value)});
        _index.Add(hash, Count() - 1);
        return _entries.back().Value;
    }

    std::vector<Entry> _entries;
    HashIndex _index;
};
}
