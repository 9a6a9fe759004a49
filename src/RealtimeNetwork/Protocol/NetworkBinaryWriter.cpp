/*
 * Encodes texts and maps so that they can be read from the end: sizes and counts follow the data
 * they describe.
 */
#include "RealtimeNetwork/Protocol/NetworkBinaryWriter.h"

#include "Engine/Base/Format.h"

namespace Game
{
void NetworkBinaryWriter::Write(std::string_view text)
{
    constexpr uint8_t MoreFollows = 0x80;
    const size_t start = _length;
    size_t count = text.size();
    // 300 becomes 0xAC, 0x02; a length below 128 takes one byte.
    for (; count >= MoreFollows; count >>= 7)
        Write(static_cast<uint8_t>(count | MoreFollows));
    Write(static_cast<uint8_t>(count));
    text.copy(Take(text.size()), text.size());
    // Prefix and text both count: "abc" is followed by 4.
    Write(static_cast<int32_t>(_length - start));
}

void NetworkBinaryWriter::Write(const OrderedMap<int32_t, std::string>& map)
{
    for (const auto& [key, value] : map)
    {
        Write(key);
        Write(value);
    }
    Write(static_cast<int32_t>(map.Count()));
}

void NetworkBinaryWriter::ThrowFull(size_t needed, size_t size)
{
    throw std::length_error(
        Format("A room message of at least {0} bytes does not fit its buffer of {1}", needed, size));
}
}
