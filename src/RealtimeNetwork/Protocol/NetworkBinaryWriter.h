#pragma once

#include "Engine/Base/OrderedMap.h"
#include "RealtimeNetwork/Protocol/Wire.h"

#include <cstring>
#include <span>
#include <tuple>

namespace Game
{
/// Writes one message forwards into a buffer that it does not own. What does not fit throws `std::length_error`.
class NetworkBinaryWriter
{
public:
    explicit NetworkBinaryWriter(std::span<char> buffer) : _buffer(buffer) { Take(Realtime::HeaderSize); }

    template <Realtime::PlainValue T>
    void Write(const T& value)
    {
        std::memcpy(Take(sizeof value), &value, sizeof value);
    }

    /// Its length in groups of 7 bits, its bytes, and the size of both, by which a reader finds the start.
    void Write(std::string_view text);
    /// Key and value of each entry, then their number.
    void Write(const OrderedMap<int32_t, std::string>& map);

    template <Realtime::Payload T>
    void Write(const T& payload)
    {
        std::apply([this](const auto&... field) { (Write(field), ...); }, T::Fields(payload));
    }

    /// Fills the header in and gives the whole buffer, zeroed behind the message so that no older one leaks.
    std::string_view Finish(Realtime::MessageType type)
    {
        const int64_t length = _length;
        std::memcpy(_buffer.data(), &length, sizeof length);
        _buffer[Realtime::MessageTypeOffset] = static_cast<char>(type);
        std::memset(_buffer.data() + length, 0, _buffer.size() - length);
        return {_buffer.data(), _buffer.size()};
    }

    /// Includes the header.
    size_t Length() const { return _length; }

    /// The most that a text adds to its own bytes.
    static constexpr size_t TextOverhead = 5 + sizeof(int32_t);

private:
    char* Take(size_t count)
    {
        if (count > _buffer.size() - _length)
            ThrowFull(_length + count, _buffer.size());
        return _buffer.data() + std::exchange(_length, _length + count);
    }

    [[noreturn]] static void ThrowFull(size_t needed, size_t size);

    std::span<char> _buffer;
    size_t _length = 0;
};
}
