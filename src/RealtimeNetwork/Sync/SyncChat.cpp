#include "RealtimeNetwork/Sync/SyncChat.h"

namespace Game
{
DESCRIBE_TYPE(SyncChat, NetworkContainerComponent);

namespace
{
/// A link that is silent for ten seconds has ended. What an earlier moment has not brought back, the server has
/// refused.
constexpr int64_t LongestSilenceMilliseconds = 12'000;
}

void SyncChat::SendMessage(std::string nickname, std::string message)
{
    ChatMessage sent{OwnerId(), std::move(nickname), std::move(message), IsoTime::Now()};
    sent.Limit();
    _unheard.push_back(sent);
    Publish({Realtime::ToJson(std::vector{sent})});
}

std::vector<ChatMessage> SyncChat::TakeUnheard()
{
    const int64_t earliest = IsoTime::Now().UnixMilliseconds - LongestSilenceMilliseconds;
    std::erase_if(_unheard, [earliest](const ChatMessage& sent) { return sent.Date.UnixMilliseconds < earliest; });
    // The server's own lines, such as a greeting, are in no history.
    const auto last = std::ranges::find_if_not(_messages.rbegin(), _messages.rend(), &ChatMessage::IsFromServer);
    for (ChatMessage& sent : _unheard)
        sent.Date = last == _messages.rend() ? IsoTime{} : last->Date;
    return std::exchange(_unheard, {});
}

/// They come back in their order.
void SyncChat::NoteAsHeard(const ChatMessage& message)
{
    const auto own =
        std::ranges::find_if(_unheard, [&message](const ChatMessage& sent) { return sent.IsLike(message); });
    if (own != _unheard.end())
        _unheard.erase(_unheard.begin(), own + 1);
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
        NoteAsHeard(message);
        if (!isHistory)
            _newMessageReceived.Execute(message);
    }
    if (isHistory)
        _historyReceived.Execute();
}

void SyncChat::Reset()
{
    _messages.clear();
    _unheard.clear();
}
}
