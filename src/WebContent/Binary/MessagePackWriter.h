#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace Game
{
/// Appends MessagePack values, each in its shortest form.
class MessagePackWriter
{
public:
    const std::string& Bytes() const { return _bytes; }

    MessagePackWriter& Nil();
    MessagePackWriter& Bool(bool value);
    MessagePackWriter& Integer(int64_t value);
    MessagePackWriter& Float(float value);
    MessagePackWriter& Text(std::string_view text);
    MessagePackWriter& Binary(std::string_view bytes);
    MessagePackWriter& Extension(int8_t type, std::string_view data);
    MessagePackWriter& Timestamp(int64_t unixSeconds);
    /// Begins a list, whose items follow.
    MessagePackWriter& Array(size_t count);
    /// Begins a map, whose keys and values follow in turns.
    MessagePackWriter& Map(size_t count);
    /// Bytes that are MessagePack already.
    MessagePackWriter& Raw(std::string_view bytes);

private:
    MessagePackWriter& Number(uint64_t value, size_t width);
    /// The code and the number of the narrowest form that holds `value`; the width doubles from form to form.
    MessagePackWriter& Sized(uint8_t firstCode, size_t firstWidth, uint64_t value);

    std::string _bytes;
};
}
