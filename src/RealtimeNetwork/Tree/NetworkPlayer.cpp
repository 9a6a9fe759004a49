/*
 * Pairs each synced part of a player with its component id. Clients find a part by that id, so a
 * pairing changed on one side alone would send data to the wrong part.
 */
#include "RealtimeNetwork/Tree/NetworkPlayer.h"

namespace Game
{
DESCRIBE_TYPE(NetworkPlayer, RootNetworkContainerComponent);

void NetworkPlayer::AttachComponents()
{
    using enum Realtime::PlayerComponentId;
    Attach(_position, Position);
    Attach(_bikePhysics, BikePhysics);
    Attach(_stunt, Stunt);
    Attach(_customization, Customization);
    Attach(_emoticon, Emoticon);
    Attach(_activeState, ActiveState);
    Attach(_nitroActivity, NitroActivity);
    Attach(_nitroCustomization, NitroCustomization);
    Attach(_cargo, Cargo);
    Attach(_gender, Gender);
    Attach(_events, EventParams);
    Attach(_register, EventRegister);
    Attach(_unregister, EventUnregister);
    Attach(_scores, EventScores);
    Attach(_readyToStart, EventReadyToStart);
}
}
