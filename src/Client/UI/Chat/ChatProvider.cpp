#include "Client/UI/Chat/ChatProvider.h"

#include "Engine/Base/Format.h"
#include "Engine/Base/Text.h"
#include "Engine/Canvas/Markup.h"
#include "Engine/Reactive/Streams.h"
#include "RealtimeNetwork/RealtimeClient.h"
#include "RealtimeNetwork/Tree/NetworkRoom.h"

namespace Game
{
SyncChat& ChatProvider::Chat() const
{
    return _client->Room().Value()->SyncChat();
}

Observable<ChatMessage> ChatProvider::NewMessageReceived() const
{
    return Chat().NewMessageReceived();
}

Observable<> ChatProvider::HistoryReceived() const
{
    return Chat().HistoryReceived();
}

std::span<const ChatMessage> ChatProvider::LastMessages(int count) const
{
    const std::span<const ChatMessage> all = Chat().Messages();
    return all.last(std::min<size_t>(all.size(), std::max(count, 0)));
}

bool ChatProvider::SendMessage(std::string nickname, std::string message) const
{
    if (!_client->IsInRoom())
        return false;
    Chat().SendMessage(std::move(nickname), std::move(message));
    return true;
}

Observable<std::optional<ChatProvider::Audience>> ChatProvider::CurrentAudience() const
{
    return Streams::Merge(_client->Ready(), _client->PlayerConnectedToRoom(), _client->OnPlayerCreated(),
                          _client->OnPlayerDestroyed())
        .Map([client = _client]() -> std::optional<Audience> {
            if (!client->IsInRoom())
                return std::nullopt;
            return Audience{client->Room().Value()->RoomInfo().RoomName, client->NetworkPlayers().Count()};
        });
}

std::string ChatProvider::Formatted(const ChatMessage& message)
{
    if (message.IsFromServer())
        return Format("<i>{0}</i>", Harmless(message.Message));
    return Format("<b>{0}</b>: {1}", Harmless(message.Nickname), Harmless(message.Message));
}

std::string ChatProvider::Harmless(std::string_view text)
{
    return Markup::Escape(Text::Replace(text, "\n", " "));
}
}
