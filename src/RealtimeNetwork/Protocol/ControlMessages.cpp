#include "RealtimeNetwork/Protocol/ControlMessages.h"

#include "Engine/Base/Format.h"
#include "Engine/Base/Text.h"
#include "RealtimeNetwork/Protocol/NetworkBinaryWriter.h"
#include "Runtime/Log.h"

namespace Game
{
DESCRIBE(PlayerInfo, FIELD(RealtimeId), FIELD(NakamaId), FIELD(Endpoint));
DESCRIBE(ChatMessage, FIELD(PlayerId), FIELD(Nickname), FIELD(Message), FIELD(Date), FIELD(MessageType));

void ChatMessage::Limit()
{
    Nickname = Text::Encode(Text::Decode(Text::Cut(Nickname, MaxNicknameLength)));
    Message = Text::Encode(Text::Decode(Text::Cut(Message, MaxMessageLength)));
}
}

namespace Game::Realtime
{
DESCRIBE(Id, FIELD(PlayerId));
DESCRIBE(PlayerConnected, FIELD(PlayerInfo));
DESCRIBE(CreateObject, FIELD(OwnerId), FIELD(ObjectId), FIELD(ObjectType));
DESCRIBE(DestroyObject, FIELD(OwnerId), FIELD(ObjectId));

std::string TextMessage(MessageType type, std::string_view text, std::initializer_list<int64_t> ids)
{
    std::string message(HeaderSize + NetworkBinaryWriter::TextOverhead + text.size() + ids.size() * sizeof(int64_t), 0);
    NetworkBinaryWriter writer(message);
    writer.Write(text);
    for (const int64_t id : ids)
        writer.Write(id);
    writer.Finish(type);
    message.resize(writer.Length());
    return message;
}

std::string DescribeUnreadable(std::string_view text, const JsonError& error)
{
    constexpr int LongestQuote = 500;
    return Format("Can't deserialize object \nvalue:\n'{0}'\n{1}", Text::Cut(text, LongestQuote), error.what());
}

void LogUnreadable(std::string_view text, const JsonError& error)
{
    Log::Error(DescribeUnreadable(text, error));
}
}
