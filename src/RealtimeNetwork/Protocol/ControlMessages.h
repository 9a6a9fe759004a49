#pragma once

#include "Engine/Base/Records.h"
#include "RealtimeNetwork/Protocol/IsoTime.h"
#include "RealtimeNetwork/Protocol/Wire.h"

// The records that travel as JSON inside messages.
namespace Game
{
struct PlayerInfo
{
    RECORD(PlayerInfo)

    /// Given by the room server, anew for each connection.
    int64_t RealtimeId = 0;
    /// The user's id on the meta server, on the player's own word.
    std::string NakamaId;
    /// "host:port" for datagrams, or empty.
    std::string Endpoint;
};

enum class ChatMessageType : int32_t
{
    Player = 0,
    Server = 1,
};

/// Nickname and text are a stranger's: show them with `Label::SetPlainText`.
struct ChatMessage
{
    RECORD(ChatMessage)

    /// In characters. A message within both always fits the chat's buffer, however it is escaped.
    static constexpr int MaxNicknameLength = 32;
    static constexpr int MaxMessageLength = 256;

    /// Makes both texts valid UTF-8 and cuts them to their limits.
    void Limit();
    /// Whether the same name says the same.
    bool IsLike(const ChatMessage& other) const { return Nickname == other.Nickname && Message == other.Message; }
    bool IsFromServer() const { return MessageType == ChatMessageType::Server; }

    int64_t PlayerId = 0;
    std::string Nickname;
    std::string Message;
    IsoTime Date;
    /// Only a server writes it.
    std::optional<ChatMessageType> MessageType;
};
}

namespace Game::Realtime
{
struct Id
{
    RECORD(Id)
    int64_t PlayerId = 0;
};

struct PlayerConnected
{
    RECORD(PlayerConnected)
    std::optional<Game::PlayerInfo> PlayerInfo;
};

using PlayerDisconnected = PlayerConnected;

struct CreateObject
{
    RECORD(CreateObject)

    int64_t OwnerId = 0;
    /// Its id among the components and objects of its owner.
    int32_t ObjectId = 0;
    int32_t ObjectType = 0;
};

struct DestroyObject
{
    RECORD(DestroyObject)

    int64_t OwnerId = 0;
    int64_t ObjectId = 0;
};

template <class Record>
std::string ToJson(const Record& record)
{
    return Records::ToText(record, {.SkipNone = true});
}

/// Throws `JsonError`.
template <class Record>
Record FromJson(std::string_view text)
{
    return Records::FromText<Record>(text, {.IgnoreCase = true});
}

/// A whole message of one text, with the `ids` behind it that lead a receiver to a component.
std::string TextMessage(MessageType type, std::string_view text, std::initializer_list<int64_t> ids = {});

template <class Record>
std::string ControlMessage(MessageType type, const Record& record)
{
    return TextMessage(type, ToJson(record));
}

/// What the log says of a text that is no such record.
std::string DescribeUnreadable(std::string_view text, const JsonError& error);
void LogUnreadable(std::string_view text, const JsonError& error);

/// A message whose JSON cannot be read. Its text describes it for the log.
class UnreadableJson final : public MessageError
{
public:
    using MessageError::MessageError;
};

/// None, and an error in the log, if the text is no such record.
template <class Record>
std::optional<Record> TryFromJson(std::string_view text)
{
    try
    {
        return FromJson<Record>(text);
    }
    catch (const JsonError& error)
    {
        LogUnreadable(text, error);
        return std::nullopt;
    }
}

/// Reads a record that is a part of a message. Throws `UnreadableJson` if the text is no such record, which drops the
/// message.
template <class Record>
Record FromJsonInMessage(std::string_view text)
{
    try
    {
        return FromJson<Record>(text);
    }
    catch (const JsonError& error)
    {
        throw UnreadableJson(DescribeUnreadable(text, error));
    }
}
}
