#pragma once

#include "Engine/Base/HashIndex.h"
#include "Engine/Base/RecordDesc.h"
#include "Runtime/Game.h"

#include <algorithm>
#include <optional>
#include <stdexcept>
#include <utility>

namespace Game
{
/// A dictionary with keys of any described type, references too, that asset files hold as a list of records:
/// `{"list": [{"Key": "Red", "Value": "#ff0000"}]}`. It is walked in that order. Of records with the same key the first
/// counts; the others, and those without a key, are passed over but stored again.
template <class TKey, class TValue>
class SerializableDictionary
{
    RECORD(SerializableDictionary)

    struct KeyValuePair
    {
        RECORD(KeyValuePair)
        TKey Key{};
        TValue Value{};
    };

    class Iterator
    {
    public:
        Iterator(const SerializableDictionary& dictionary, int position) : _dictionary(&dictionary), _position(position)
        {
            while (_position < dictionary.ListLength() && dictionary.IsSkipped(_position))
                ++_position;
        }
        const KeyValuePair& operator*() const { return _dictionary->_list[_position]; }
        const KeyValuePair* operator->() const { return &**this; }
        Iterator& operator++() { return *this = Iterator(*_dictionary, _position + 1); }
        bool operator==(const Iterator&) const = default;

    private:
        const SerializableDictionary* _dictionary;
        int _position;
    };

    SerializableDictionary() = default;
    SerializableDictionary(std::initializer_list<KeyValuePair> pairs) : _list(pairs) { OnLoaded(); }

    int Count() const { return _indexByKey.Count(); }
    Iterator begin() const { return Iterator(*this, 0); }
    Iterator end() const { return Iterator(*this, ListLength()); }
    /// Copies, in the same order.
    std::vector<TKey> Keys() const { return Column(&KeyValuePair::Key); }
    std::vector<TValue> Values() const { return Column(&KeyValuePair::Value); }
    /// Whether the last load passed over a record.
    bool HasKeyCollision() const { return _keyCollision; }

    bool ContainsKey(KeyView<TKey> key) const { return Find(key) != nullptr; }
    bool ContainsValue(const TValue& value) const
    {
        for (const KeyValuePair& pair : *this)
            if (pair.Value == value)
                return true;
        return false;
    }

    /// The value of a key, or null.
    TValue* Find(KeyView<TKey> key) { return const_cast<TValue*>(std::as_const(*this).Find(key)); }
    const TValue* Find(KeyView<TKey> key) const
    {
        const int position = _indexByKey.Find<TKey>(_list, key);
        return position == HashIndex::NotFound ? nullptr : &_list[position].Value;
    }

    /// Throws `std::out_of_range` if the key is not there.
    const TValue& At(KeyView<TKey> key) const
    {
        if (const TValue* value = Find(key))
            return *value;
        _indexByKey.FailToFind<TKey>(key);
    }

    /// Throws `std::invalid_argument` if the key is none or is there already.
    void Add(TKey key, TValue value)
    {
        if (!CanTake(key))
            throw std::invalid_argument("A key was added to a dictionary that is none or is there already");
        _indexByKey.Add(HashIndex::HashOf<TKey>(key), ListLength());
        _list.push_back({std::move(key), std::move(value)});
    }

    /// Adds a key, or replaces its value where it stands.
    void Set(TKey key, TValue value)
    {
        if (TValue* present = Find(key))
            *present = std::move(value);
        else
            Add(std::move(key), std::move(value));
    }

    /// Also drops the key's records that were passed over, or the next load would bring it back.
    bool Remove(TKey key)
    {
        if (!ContainsKey(key))
            return false;
        for (int position = ListLength() - 1; position >= 0; --position)
        {
            if (!(_list[position].Key == key))
                continue;
            _list.erase(_list.begin() + position);
            _indexByKey.Erase(position);
        }
        return true;
    }

    void Clear()
    {
        _list.clear();
        _indexByKey.Clear();
    }

    void OnLoaded()
    {
        _indexByKey.Clear();
        for (int position = 0; position < ListLength(); ++position)
            if (const TKey& key = _list[position].Key; CanTake(key))
                _indexByKey.Add(HashIndex::HashOf<TKey>(key), position);
        _keyCollision = Count() < ListLength();
    }

private:
    int ListLength() const { return static_cast<int>(_list.size()); }

    template <class T>
    std::vector<T> Column(T KeyValuePair::* member) const
    {
        std::vector<T> column;
        for (const KeyValuePair& pair : *this)
            column.push_back(pair.*member);
        return column;
    }

    bool IsSkipped(int position) const
    {
        return Count() < ListLength() && _indexByKey.Find<TKey>(_list, _list[position].Key) != position;
    }

    bool CanTake(const TKey& key) const
    {
        if constexpr (std::is_base_of_v<RefBase, TKey> || requires { key.has_value(); })
            return key && !ContainsKey(key);
        else
            return !ContainsKey(key);
    }

    std::vector<KeyValuePair> _list;
    HashIndex _indexByKey;
    bool _keyCollision = false;
};

template <class TKey, class TValue>
constinit const RecordDesc SerializableDictionary<TKey, TValue>::KeyValuePair::Desc = {"KeyValuePair",
                                                                                       {FIELD(Key), FIELD(Value)}};

template <class TKey, class TValue>
constinit const RecordDesc SerializableDictionary<TKey, TValue>::Desc = {
    "SerializableDictionary",
    {FIELD_AS(_list, "list"), FIELD_AS(_keyCollision, "keyCollision")},
    Describing::LoadedHook<Self>()};
}
