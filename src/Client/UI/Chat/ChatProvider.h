#pragma once

#include "Engine/Reactive/Observable.h"
#include "RealtimeNetwork/Protocol/ControlMessages.h"

namespace Game
{
class RealtimeClient;
class SyncChat;

/// The chat of whichever room the client is in, and who is there to read it.
class ChatProvider
{
public:
    explicit ChatProvider(Ref<RealtimeClient> client) : _client(client) {}

    Observable<ChatMessage> NewMessageReceived() const;
    /// Fires on coming into a room, and on coming back after a lost link, with what was said meanwhile.
    Observable<> HistoryReceived() const;
    /// Gives at most that many of the newest, the oldest first.
    std::span<const ChatMessage> LastMessages(int count) const;
    /// False outside a room, where nothing is sent.
    bool SendMessage(std::string nickname, std::string message) const;

    struct Audience
    {
        std::string RoomName;
        int RiderCount = 0;
    };
    /// Now and at each change; none outside a room.
    Observable<std::optional<Audience>> CurrentAudience() const;

    /// Marked up, on one line, with the sender's name in bold. Name and message are shown letter for letter.
    static std::string Formatted(const ChatMessage& message);
    /// What a stranger wrote, safe to stand between tags and unable to begin a line of its own.
    static std::string Harmless(std::string_view text);

private:
    SyncChat& Chat() const;

    Ref<RealtimeClient> _client;
};
}
