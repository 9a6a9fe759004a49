#pragma once

#include "Engine/Base/OrderedMap.h"
#include "RealtimeNetwork/Protocol/Wire.h"

#include <cstring>
#include <tuple>

namespace Game
{
/// Takes one message apart from its end: values come out in the reverse of the order they were written in. It only
/// views the bytes. Whatever would reach outside the message throws `Realtime::MessageError`.
class NetworkBinaryReader
{
public:
    /// `bytes` may go on behind the message.
    explicit NetworkBinaryReader(std::string_view bytes) : _bytes(bytes.data())
    {
        if (bytes.size() < Realtime::HeaderSize)
            Fail("A message is shorter than its header");
        std::memcpy(&_length, _bytes, sizeof _length);
        if (_length < Realtime::HeaderSize || _length > bytes.size())
            Fail("A message's length lies outside what arrived");
        _end = _length;
    }

    Realtime::MessageType GetMessageType() const
    {
        return static_cast<Realtime::MessageType>(_bytes[Realtime::MessageTypeOffset]);
    }

    /// All of the message and nothing behind it, whatever was read.
    std::string_view Message() const { return {_bytes, _length}; }

    template <class T>
    T Read()
    {
        T value{};
        ReadInto(value);
        return value;
    }

    /// Valid as long as the bytes are.
    std::string_view ReadString();

private:
    template <Realtime::PlainValue T>
    void ReadInto(T& value)
    {
        std::memcpy(&value, Take(sizeof value), sizeof value);
    }

    void ReadInto(bool& value) { value = *Take(1) != 0; }
    void ReadInto(std::string& text) { text = ReadString(); }
    void ReadInto(OrderedMap<int32_t, std::string>& map);

    template <Realtime::Payload T>
    void ReadInto(T& payload)
    {
        std::apply([this](auto&... field) { ReadLastToFirst(field...); }, T::Fields(payload));
    }

    void ReadLastToFirst(auto& first, auto&... others)
    {
        if constexpr (sizeof...(others) > 0)
            ReadLastToFirst(others...);
        ReadInto(first);
    }

    const char* Take(size_t count)
    {
        if (count > _end - Realtime::HeaderSize)
            Fail("A message is shorter than its fields");
        _end -= count;
        return _bytes + _end;
    }

    [[noreturn]] static void Fail(const char* reason);

    const char* _bytes;
    uint64_t _length = 0;
    size_t _end = 0;
};
}
