#pragma once

#include "RealtimeNetwork/Protocol/RoomRequests.h"
#include "RealtimeNetwork/Sync/SyncChat.h"
#include "RealtimeNetwork/Tree/RootNetworkContainerComponent.h"

namespace Game
{
/// What belongs to all players of a room; every client both writes and reads it.
class NetworkRoom final : public RootNetworkContainerComponent
{
    GAME_COMPONENT(NetworkRoom, NetworkContainerParams)

    Game::SyncChat& SyncChat() const { return *_chat; }
    /// What is known of the room that was joined last.
    const Game::RoomInfo& RoomInfo() const { return _roomInfo; }
    const ReadOnlyProperty<bool>& Connected() const { return _connected; }
    void SetNetworkRoomInfo(Game::RoomInfo roomInfo);

    bool CanRead() const override { return true; }
    bool CanWrite() const override { return true; }
    void Dispose() override;

private:
    void AttachComponents() override { Attach(_chat, Realtime::RoomComponentId::Chat); }
    Realtime::MessageType SentMessageType() const override { return Realtime::MessageType::RoomMessage; }

    Ref<Game::SyncChat> _chat;
    Game::RoomInfo _roomInfo = Game::RoomInfo::Default();
    ReactiveProperty<bool> _connected;
};
}
