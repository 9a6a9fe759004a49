#pragma once

#include <cstring>
#include <string>
#include <string_view>
#include <vector>

namespace Engine
{
/// Puts together a binary file of our own: a mark of its kind, a hash of the rest, and plain values as they lie in
/// memory. The hash finds damage, not malice.
class ByteWriter
{
public:
    template <class T>
    void Add(const T& value)
    {
        static_assert(std::is_trivially_copyable_v<T>);
        _body.append(reinterpret_cast<const char*>(&value), sizeof value);
    }

    /// A vector or a string, after its length.
    template <class List>
    void AddList(const List& list)
    {
        static_assert(std::is_trivially_copyable_v<typename List::value_type>);
        Add(static_cast<uint32_t>(list.size()));
        if (!list.empty())
            _body.append(reinterpret_cast<const char*>(list.data()), list.size() * sizeof list[0]);
    }

    std::string ToFile(std::string_view mark) const;

private:
    std::string _body;
};

/// Reads what a `ByteWriter` wrote. All of it throws `std::invalid_argument` for bytes that are not what is expected.
class ByteReader
{
public:
    /// `kind` is for error texts: "mesh". The bytes must outlive the reader.
    ByteReader(std::string_view file, std::string_view mark, std::string_view kind);

    bool IsAtEnd() const { return _rest.empty(); }

    template <class T>
    T Take()
    {
        T value;
        std::memcpy(static_cast<void*>(&value), TakeBytes(sizeof value).data(), sizeof value);
        return value;
    }

    template <class List>
    void TakeList(List& list)
    {
        const size_t count = Take<uint32_t>();
        const std::string_view bytes = TakeBytes(count * sizeof list[0]);
        list.resize(count);
        if (count > 0)
            std::memcpy(static_cast<void*>(list.data()), bytes.data(), bytes.size());
    }

private:
    std::string_view TakeBytes(size_t count);

    std::string_view _rest;
    std::string _kind;
};
}
