/*
 * Publishes whether a room is joined, together with what is known of it.
 */
#include "RealtimeNetwork/Tree/NetworkRoom.h"

namespace Game
{
DESCRIBE_TYPE(NetworkRoom, RootNetworkContainerComponent);

void NetworkRoom::SetNetworkRoomInfo(Game::RoomInfo roomInfo)
{
    // The info is stored first, so whoever reacts to the flag already reads the new room's.
    _roomInfo = std::move(roomInfo);
    _connected.SetValue(true);
}

void NetworkRoom::Dispose()
{
    _connected.SetValue(false);
    RootNetworkContainerComponent::Dispose();
}
}
