/*
 * Tells when the player has got into the room and sets the riding clock to that room's creation
 * time.
 */
#include "Client/World/Steps/Room.h"

#include "Client/World/Services/RidingServices.h"
#include "Client/World/WorldServices.h"
#include "RealtimeNetwork/RealtimeClient.h"
#include "RealtimeNetwork/Tree/NetworkRoom.h"

namespace Game::Steps
{
Observable<> RoomJoined(WorldServices& world)
{
    return world.Client.RealtimeClient->PlayerConnectedToRoom().When(true).AsUnit();
}

void SetRoomClock(WorldServices& world)
{
    // The room is dereferenced unchecked, so one has to be joined first.
    const IsoTime createTime = world.Client.RealtimeClient->Room().Value()->RoomInfo().CreateTime;
    world.Riding.TimeProvider.SetTime(EpochTime + std::chrono::milliseconds(createTime.UnixMilliseconds));
}
}
