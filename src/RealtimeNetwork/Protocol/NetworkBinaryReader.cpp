/*
 * Decodes texts and maps from the end of a message, undoing what `NetworkBinaryWriter` lays down:
 * a trailing size finds where a text starts, and its own length prefix then has to agree.
 */
#include "RealtimeNetwork/Protocol/NetworkBinaryReader.h"

namespace Game
{
std::string_view NetworkBinaryReader::ReadString()
{
    constexpr size_t LongestPrefix = 5;
    constexpr uint8_t MoreFollows = 0x80;

    const uint32_t size = Read<uint32_t>();
    const std::string_view encoded(Take(size), size);
    uint64_t length = 0;
    for (size_t index = 0; index < std::min(encoded.size(), LongestPrefix); ++index)
    {
        const uint8_t group = encoded[index];
        // Low groups come first: 0xAC, 0x02 gives 44 + 2 * 128 = 300.
        length |= static_cast<uint64_t>(group & ~MoreFollows) << (7 * index);
        if (group & MoreFollows)
            continue;
        const std::string_view text = encoded.substr(index + 1);
        if (text.size() != length)
            Fail("The two lengths of a text differ");
        return text;
    }
    Fail("The length of a text has no end");
}

void NetworkBinaryReader::ReadInto(OrderedMap<int32_t, std::string>& map)
{
    // No memory is taken on the word of the count: a wrong one runs into the start of the message.
    std::vector<std::pair<int32_t, std::string_view>> lastToFirst;
    for (uint32_t count = Read<uint32_t>(); count > 0; --count)
    {
        // The writer puts the key before the value, so the value is met first here.
        const std::string_view value = ReadString();
        lastToFirst.emplace_back(Read<int32_t>(), value);
    }
    // Walking backwards restores the order in which the entries were written.
    for (auto entry = lastToFirst.rbegin(); entry != lastToFirst.rend(); ++entry)
        if (!map.Add(entry->first, std::string(entry->second)))
            Fail("A map has a key twice");
}

void NetworkBinaryReader::Fail(const char* reason)
{
    throw Realtime::MessageError(reason);
}
}
