#pragma once

#include "WebContent/KeyIndex.h"

#include <memory>
#include <span>
#include <type_traits>

namespace Game
{
struct ContentFile;

enum class TableShape : uint8_t
{
    ById,
    ByCode,
    Settings, ///< one record without a key
};

/// The records of one content file in the file's order, together with the memory that their texts and lists view.
class ContentTable
{
public:
    /// Takes plain or compressed bytes. Throws `ContentError`, so no table is ever half read. Keeps no state.
    static ContentTable Decode(const ContentFile& file, std::string_view bytes);

    size_t size() const { return _count; }
    bool empty() const { return _count == 0; }

    // Code that knows no record type calls these.
    const void* RecordAt(size_t row) const { return _records.data() + row * _recordSize; }
    void* RecordAt(size_t row) { return _records.data() + row * _recordSize; }
    const ContentKey& KeyAt(size_t row) const { return _index.KeyAt(row); }
    const void* FindRecord(const ContentKey& key) const;
    const KeyIndex& Index() const { return _index; }

protected:
    const void* FindRecordOrLog(const ContentKey& key, bool hasKey, const char* caller) const;
    const void* FindRecordOrThrow(const ContentKey& key) const;
    const void* FirstRecordOrThrow() const;

private:
    friend class TableDecoder;

    std::string NotFound(std::string_view key) const;

    std::string_view _name = "a table that is not loaded";
    size_t _count = 0;
    size_t _recordSize = 0;
    std::vector<std::byte> _records;
    KeyIndex _index;
    std::unique_ptr<char[]> _bytes;
    std::vector<std::unique_ptr<std::byte[]>> _lists;
};

/// Walk it with `for (const auto& record : table)`, or look a record up by the key that the file gives it.
template <class Key, class T>
class KeyedTable : public ContentTable
{
public:
    using Record = T;
    using value_type = T;
    using const_iterator = const T*;
    static constexpr TableShape Shape = std::is_integral_v<Key> ? TableShape::ById : TableShape::ByCode;

    const T* begin() const { return static_cast<const T*>(RecordAt(0)); }
    const T* end() const { return begin() + size(); }

    /// Null if there is no such record.
    const T* Find(Key key) const { return static_cast<const T*>(FindRecord(key)); }
    bool Contains(Key key) const { return FindRecord(key) != nullptr; }
    /// Throws `ContentError` if there is no such record.
    const T& At(Key key) const { return *static_cast<const T*>(FindRecordOrThrow(key)); }
    /// Null if the table is empty.
    const T* First() const { return empty() ? nullptr : begin(); }

    /// Like `Find`, but a miss is logged as an error of the calling file.
    const T* Follow(Key key, const char* caller = __builtin_FILE()) const
    {
        const ContentKey asKey(key);
        return static_cast<const T*>(FindRecordOrLog(asKey, Shape == TableShape::ById || asKey.IsCode(), caller));
    }
};

template <class T>
using TableById = KeyedTable<int32_t, T>;
template <class T>
using TableByCode = KeyedTable<std::string_view, T>;

/// A file of one record. Loaded content always has it; reading it before that throws `ContentError`.
template <class T>
class SettingsRecord : public ContentTable
{
public:
    using Record = T;
    static constexpr TableShape Shape = TableShape::Settings;

    const T* operator->() const { return static_cast<const T*>(FirstRecordOrThrow()); }
    const T& operator*() const { return *operator->(); }
};
}
