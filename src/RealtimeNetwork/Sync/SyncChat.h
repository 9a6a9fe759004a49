#pragma once

#include "RealtimeNetwork/Sync/SyncComponent.h"

namespace Game
{
/// The room's chat. A client's own message comes back from the server like anyone else's.
class SyncChat final : public SyncComponent<Realtime::ChatPayload>
{
    GAME_COMPONENT(SyncChat, NetworkContainerParams)

    /// Beyond that many, the oldest messages are forgotten.
    static constexpr size_t MaxKeptMessages = 1000;

    /// Both texts are cut to the limits of `ChatMessage`.
    void SendMessage(std::string nickname, std::string message);
    /// Gives the sent messages that a link which has just ended may have lost, and forgets them. They bear the date of
    /// the last player's message that was heard, behind which the room's history has those that got through. Their own
    /// dates would not tell, as each is of another clock.
    std::vector<ChatMessage> TakeUnheard();

    /// The oldest first.
    const std::vector<ChatMessage>& Messages() const { return _messages; }
    /// Fires for each message that is written from now on.
    Observable<ChatMessage> NewMessageReceived() const { return _newMessageReceived; }
    /// Fires for the first batch after joining, also after a lost link.
    Observable<> HistoryReceived() const { return _historyReceived; }

    bool CanRead() const override { return true; }
    bool CanWrite() const override { return true; }
    void ResendData() override {}

private:
    Realtime::MessageType SentMessageType() const override { return Realtime::MessageType::RoomMessage; }
    void Apply(Realtime::ChatPayload received) override;
    void Reset() override;
    void NoteAsHeard(const ChatMessage& message);

    std::vector<ChatMessage> _messages;
    /// The own ones that the server has not sent back.
    std::vector<ChatMessage> _unheard;
    ReactiveCommand<ChatMessage> _newMessageReceived;
    ReactiveCommand<> _historyReceived;
};
}
