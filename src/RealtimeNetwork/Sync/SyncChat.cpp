#include "RealtimeNetwork/Sync/SyncChat.h"

namespace Game
{
DESCRIBE_TYPE(SyncChat, NetworkContainerComponent);

void SyncChat::SendMessage(std::string nickname, std::string message)
{
    ChatMessage sent{OwnerId(), std::move(nickname), std::move(message), IsoTime::Now()};
    sent.Limit();
    Publish({Realtime::ToJson(std::vector{sent})});
}

void SyncChat::Apply(Realtime::ChatPayload received)
{
    const auto batch = Realtime::FromJsonInMessage<std::optional<std::vector<ChatMessage>>>(received.Messages);
    if (!batch)
        return;
    const bool isHistory = _messages.empty();
    for (const ChatMessage& message : *batch)
    {
        if (message.Message.empty())
            continue;
        if (_messages.size() == MaxKeptMessages)
            _messages.erase(_messages.begin());
        _messages.push_back(message);
        if (!isHistory)
            _newMessageReceived.Execute(message);
    }
}
}
