#pragma once

#include <cstdint>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>

// The frames of RFC 6455 without any socket, and a variant of them in which a connection id leads every frame.
namespace Engine
{
enum class Opcode : uint8_t
{
    Continuation = 0,
    Text = 1,
    Binary = 2,
    Close = 8,
    Ping = 9,
    Pong = 10,
};

/// The frames of one direction.
struct FrameFormat
{
    /// In the standard, only those from the client.
    bool IsMasked = false;
    /// Four big-endian bytes lead each frame.
    bool HasConnectionId = false;
    /// Only binary and close frames are read, and none that is empty.
    bool IsBinaryOnly = false;
    /// The limit for all fragments together, in bytes; checked before memory is taken.
    size_t MaxMessageSize = 4 << 20;
};

/// Appends one final frame, masked with a fresh key if the format says so.
void AppendFrame(std::string& bytes, const FrameFormat& format, Opcode opcode, std::string_view payload,
                 int32_t connectionId = 0);

/// Bytes that break the format. Nothing can be read after them.
class FrameError : public std::runtime_error
{
public:
    using runtime_error::runtime_error;
};

/// Turns a stream, cut anywhere, back into messages. Once its buffers have grown it allocates nothing.
class FrameReader
{
public:
    struct Message
    {
        Opcode Kind = Opcode::Binary;
        /// Unmasked and joined; valid until the reader's next call.
        std::string_view Payload;
        int32_t ConnectionId = 0;
    };

    explicit FrameReader(const FrameFormat& format) : _format(format) {}

    void Append(std::string_view bytes);
    /// The next whole message, or none until more bytes come. Throws `FrameError`.
    std::optional<Message> Next();
    /// Forgets what was appended, as between two datagrams.
    void Reset();

private:
    struct Header;

    std::optional<Header> ReadHeader() const;
    void Check(const Header& header) const;

    FrameFormat _format;
    std::string _bytes;
    size_t _position = 0;
    std::string _fragments;
    /// The kind of the message whose further fragments are awaited.
    std::optional<Opcode> _fragmentedKind;
};
}
