#pragma once

// What content records are made of. All of it is plain data that views memory of the record's table, and all zero
// bytes are its default.

#include "Engine/Base/RecordDesc.h"

#include <algorithm>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace Game
{
class Content;

/// A text field. Absent text reads as empty; `HasValue` tells the two apart.
struct ContentText : std::string_view
{
    ContentText() = default;
    explicit ContentText(std::string_view text) : std::string_view(text) {}

    bool HasValue() const { return data() != nullptr; }
    operator std::string() const { return {begin(), end()}; }

    using Stored = std::optional<std::string>;
    Stored ToStored() const;
    /// Always throws, since nobody would own the letters.
    static ContentText FromStored(const Stored&);
};

struct Milliseconds
{
    int32_t Count = 0;

    float Seconds() const { return static_cast<float>(Count) / 1000; }
};

struct ContentDate
{
    int64_t UnixSeconds = 0;
    int32_t Nanoseconds = 0;

    using Stored = int64_t;
    Stored ToStored() const { return UnixSeconds; }
    static ContentDate FromStored(Stored seconds) { return {seconds}; }
};

/// A list that stands inside a record's file. An absent list reads as empty; `HasValue` tells the two apart.
template <class T>
struct ContentList : std::span<const T>
{
    bool HasValue() const { return this->data() != nullptr; }
};

/// The records of another table that name this one as their parent, in the order of their file.
template <class T>
class ChildList
{
public:
    class Iterator
    {
    public:
        using iterator_category = std::forward_iterator_tag;
        using value_type = T;
        using difference_type = ptrdiff_t;
        using pointer = const T*;
        using reference = const T&;

        Iterator() = default;
        explicit Iterator(const void* const* place) : _place(place) {}

        const T& operator*() const { return *operator->(); }
        const T* operator->() const { return static_cast<const T*>(*_place); }
        Iterator& operator++() { return *this = Iterator(_place + 1); }
        Iterator operator++(int) { return Iterator(_place++); }
        bool operator==(const Iterator&) const = default;

    private:
        const void* const* _place = nullptr;
    };

    using value_type = T;
    using const_iterator = Iterator;

    Iterator begin() const { return Iterator(_records.data()); }
    Iterator end() const { return Iterator(_records.data() + _records.size()); }
    size_t size() const { return _records.size(); }
    bool empty() const { return _records.empty(); }
    const T& operator[](size_t index) const { return *static_cast<const T*>(_records[index]); }
    /// Null if the list is empty.
    const T* First() const { return empty() ? nullptr : &(*this)[0]; }

    /// The records by ascending `Order`; equal ones stay as they are.
    std::vector<const T*> ByOrder() const
    {
        std::vector<const T*> sorted;
        for (const T& record : *this)
            sorted.push_back(&record);
        std::ranges::stable_sort(sorted, {}, &T::Order);
        return sorted;
    }

private:
    std::span<const void* const> _records;
};

/// Base of the records that tables hold. A record type bears the name of its table, so a `WebContent::Bikes` is one
/// bike; one that ends with "Translations" holds texts in one language. A call that follows a link looks its key up
/// anew; if no record has that key it logs an error and gives null.
class ContentRecord
{
protected:
    template <class Table, class Key>
    const typename Table::Record* Follow(Table Content::* table, Key key, const char* caller = __builtin_FILE()) const
    {
        return _content ? (_content->*table).Follow(key, caller) : nullptr;
    }

private:
    friend class Content;

    /// Null until the record is bound.
    const Content* _content = nullptr;
};
}

template <>
struct Engine::ValueTypeFor<Game::Milliseconds>
{
    static consteval ValueType Make() { return Describing::WholeNumber<int32_t>(); }
};

template <class T>
struct Engine::ValueTypeFor<Game::ContentList<T>>
{
    using List = Game::ContentList<T>;

    static size_t Count(const void* list) { return static_cast<const List*>(list)->size(); }
    static void* ItemAt(void* list, size_t index) { return const_cast<T*>(&(*static_cast<List*>(list))[index]); }

    static consteval ValueType Make()
    {
        return {.Kind = ValueKind::List,
                .IsPlain = true,
                .Size = sizeof(List),
                .Item = &TypeOf<T>,
                .Count = Count,
                .ItemAt = ItemAt};
    }
};
