/*
 * Writes WebSocket frames into a buffer and reads them back from a stream. The reader keeps the
 * bytes it was given and a position up to which they are used. For each frame it reads the header,
 * checks it against the format and waits for the payload; then it hands the payload out in place
 * or gathers it with other fragments. A breach of the format is thrown as soon as the header shows
 * it.
 */
#include "Engine/Net/WebSocketCodec.h"

#include "Engine/Net/SecureRandom.h"

#include <array>
#include <cstring>
#include <utility>

namespace Engine
{
namespace
{
constexpr uint8_t FinalBit = 0x80;
constexpr uint8_t OpcodeBits = 0x0F;
constexpr uint8_t MaskBit = 0x80;
constexpr uint8_t LengthBits = 0x7F;
constexpr uint8_t LargestShortLength = 125;
constexpr uint8_t TwoLengthBytesFollow = 126;
constexpr uint8_t EightLengthBytesFollow = 127;
constexpr size_t ConnectionIdSize = 4;

using MaskKey = std::array<char, 4>;

/// Keys are fetched in batches: a system call for each frame would cost more than the frame.
MaskKey NextMaskKey()
{
    // Good for 64 keys of four bytes. Keys are taken from the end, and as the size is a multiple
    // of four the stock runs out exactly.
    constexpr size_t BatchSize = 256;
    thread_local std::string stock;
    if (stock.empty())
    {
        stock.resize(BatchSize);
        SecureRandom::Fill(stock);
    }
    MaskKey key;
    std::memcpy(key.data(), stock.data() + stock.size() - key.size(), key.size());
    stock.resize(stock.size() - key.size());
    return key;
}

// Applying the same key twice restores the bytes, so this serves for sending and receiving alike.
// The key starts anew with each payload.
void ApplyMask(char* bytes, size_t count, const MaskKey& key)
{
    const char* keyBytes = key.data();
    for (size_t index = 0; index < count; ++index)
        bytes[index] ^= keyBytes[index % sizeof key];
}

void AppendBigEndian(std::string& bytes, uint64_t value, size_t size)
{
    // Highest byte first: 300 in two bytes gives 1 and then 44.
    while (size-- > 0)
        bytes += static_cast<char>(value >> (8 * size));
}

uint64_t ReadBigEndian(std::string_view bytes)
{
    uint64_t value = 0;
    // The unsigned type matters: a plain char may be negative from 0x80 on and would spill into
    // the higher bits. No bytes at all give 0.
    for (const uint8_t byte : bytes)
        value = value << 8 | byte;
    return value;
}

bool IsControl(Opcode kind)
{
    return kind == Opcode::Close || kind == Opcode::Ping || kind == Opcode::Pong;
}

std::string FlagText(bool flag)
{
    return flag ? "True" : "False";
}
}

void AppendFrame(std::string& bytes, const FrameFormat& format, Opcode opcode, std::string_view payload,
                 int32_t connectionId)
{
    if (format.HasConnectionId)
        AppendBigEndian(bytes, static_cast<uint32_t>(connectionId), ConnectionIdSize);
    bytes += static_cast<char>(FinalBit | static_cast<uint8_t>(opcode));

    const uint8_t mask = format.IsMasked ? MaskBit : 0;
    // The length takes the shortest form that fits: 125 stands in the byte itself, 126 to 65535
    // follow in two bytes, more in eight. A masked text of 300 bytes thus starts with 0x81, 0xFE,
    // 0x01, 0x2C, and then the key.
    if (payload.size() <= LargestShortLength)
    {
        bytes += static_cast<char>(mask | payload.size());
    }
    else
    {
        const bool fitsTwo = payload.size() <= UINT16_MAX;
        bytes += static_cast<char>(mask | (fitsTwo ? TwoLengthBytesFollow : EightLengthBytesFollow));
        AppendBigEndian(bytes, payload.size(), fitsTwo ? 2 : 8);
    }

    if (!format.IsMasked)
    {
        bytes += payload;
        return;
    }
    const MaskKey key = NextMaskKey();
    bytes.append(key.data(), key.size()).append(payload);
    // Only the tail is masked, since the buffer may already hold other frames. The caller's
    // payload stays as it was.
    ApplyMask(bytes.data() + bytes.size() - payload.size(), payload.size(), key);
}

struct FrameReader::Header
{
    int32_t ConnectionId = 0;
    Opcode Kind = Opcode::Binary;
    bool IsFinal = false;
    bool IsMasked = false;
    uint64_t PayloadSize = 0;
    size_t Size = 0; ///< without the mask key
};

void FrameReader::Append(std::string_view bytes)
{
    // Used bytes are dropped here and not in `Next`, because the message returned last may still
    // point into them.
    _bytes.erase(0, std::exchange(_position, 0));
    _bytes += bytes;
}

void FrameReader::Reset()
{
    _bytes.clear();
    _position = 0;
    // `_fragments` can stay, as `Next` clears it when a new fragmented message starts.
    _fragmentedKind.reset();
}

std::optional<FrameReader::Message> FrameReader::Next()
{
    while (const std::optional<Header> header = ReadHeader())
    {
        // Before waiting for the payload, so that a frame too large fails at its header instead of
        // filling the buffer.
        Check(*header);
        const size_t keyStart = _position + header->Size;
        const size_t start = keyStart + (header->IsMasked ? sizeof(MaskKey) : 0);
        if (_bytes.size() < start + header->PayloadSize)
            break;
        // The position moves only when the whole frame is there; until then its header is simply
        // read again. It also makes sure that a payload is unmasked only once.
        _position = start + header->PayloadSize;
        if (header->IsMasked)
        {
            MaskKey key;
            std::memcpy(key.data(), _bytes.data() + keyStart, key.size());
            ApplyMask(_bytes.data() + start, header->PayloadSize, key);
        }

        const std::string_view payload(_bytes.data() + start, header->PayloadSize);
        // A control frame between fragments leaves here too and does not disturb them: text "ab"
        // unfinished, a ping, then a final continuation "c" give the ping and after it the text
        // "abc".
        if (header->IsFinal && header->Kind != Opcode::Continuation)
            return Message{header->Kind, payload, header->ConnectionId};
        if (!_fragmentedKind)
        {
            _fragmentedKind = header->Kind;
            _fragments.clear();
        }
        _fragments += payload;
        // Clearing the kind lets the next message begin, while the joined bytes stay for the
        // caller to read.
        if (header->IsFinal)
            return Message{*std::exchange(_fragmentedKind, std::nullopt), _fragments, header->ConnectionId};
    }
    return std::nullopt;
}

std::optional<FrameReader::Header> FrameReader::ReadHeader() const
{
    const std::string_view bytes = std::string_view(_bytes).substr(_position);
    const size_t lead = _format.HasConnectionId ? ConnectionIdSize : 0;
    if (bytes.size() < lead + 2)
        return std::nullopt;
    const uint8_t first = bytes[lead];
    const uint8_t second = bytes[lead + 1];
    const uint8_t length = second & LengthBits;
    // The values 126 and 127 announce a longer field; any smaller one is the length itself.
    const size_t lengthSize = length == EightLengthBytesFollow ? 8 : length == TwoLengthBytesFollow ? 2 : 0;
    if (bytes.size() < lead + 2 + lengthSize)
        return std::nullopt;
    return Header{
        .ConnectionId = static_cast<int32_t>(ReadBigEndian(bytes.substr(0, lead))),
        .Kind = static_cast<Opcode>(first & OpcodeBits),
        .IsFinal = (first & FinalBit) != 0,
        .IsMasked = (second & MaskBit) != 0,
        .PayloadSize = lengthSize > 0 ? ReadBigEndian(bytes.substr(lead + 2, lengthSize)) : length,
        .Size = lead + 2 + lengthSize,
    };
}

void FrameReader::Check(const Header& header) const
{
    if (header.PayloadSize > INT32_MAX)
        throw FrameError("Can't receive payloads larger that int.max: " + std::to_string(INT32_MAX));
    if (header.IsMasked != _format.IsMasked)
        throw FrameError("Message expected mask to be " + FlagText(_format.IsMasked) + " but was " +
                         FlagText(header.IsMasked));

    // The standard lets whole, short control frames come at any time, also between fragments.
    if (!_format.IsBinaryOnly && IsControl(header.Kind))
    {
        if (!header.IsFinal || header.PayloadSize > LargestShortLength)
            throw FrameError("Expected a control frame to be final and short");
        return;
    }

    // A continuation starts nothing, so without a message under way it fails below.
    const bool startsMessage = header.Kind == Opcode::Binary || (header.Kind == Opcode::Text && !_format.IsBinaryOnly);
    if (_fragmentedKind && header.Kind != Opcode::Continuation)
        throw FrameError("Expected opcode to be Continuation");
    // Close matters here only for a binary-only format; otherwise control frames have already
    // returned above.
    if (!_fragmentedKind && header.IsFinal && !startsMessage && header.Kind != Opcode::Close)
        throw FrameError("Expected opcode to be binary or close");
    if (!_fragmentedKind && !header.IsFinal && !startsMessage)
        throw FrameError("Expected opcode to be binary");
    if (_format.IsBinaryOnly && header.PayloadSize == 0)
        throw FrameError("Message length was zero");
    // With the default limit of 4 MiB, a fragment of 2 MiB fails if 3 MiB are already gathered.
    // The first check keeps this sum from overflowing.
    if (header.PayloadSize + (_fragmentedKind ? _fragments.size() : 0) > _format.MaxMessageSize)
        throw FrameError("Message length is greater than max length");
}
}
