/*
 * Publishes the local rider to the room in two ways: look, name and city state whenever a network
 * player arrives, and the physics in each late frame that has both a player and physics.
 */
#include "Client/Room/OwnRiderSender.h"

#include "Client/Player/Bike/Physics/BikePhysics.h"
#include "RealtimeNetwork/RealtimeClient.h"
#include "RealtimeNetwork/Tree/NetworkPlayer.h"

namespace Game
{
DESCRIBE_TYPE(OwnRiderSender, Component);

void OwnRiderSender::Init()
{
    InputParams()
        .Client->MyNetworkPlayer()
        .Subscribe([this](Ref<NetworkPlayer> player) {
            if (!player)
                return;
            const BikeLook& look = InputParams().Look;
            // The colours go rear, middle, front, the reverse of their order in `BikeLook`; all
            // are ints, so a swap would compile unnoticed.
            player->PlayerCustomization().CustomizationParams().UpdateParams(
                look.BikeId, look.ColorRearId, look.ColorMiddleId, look.ColorFrontId, look.FlagId, InputParams().Name);
            player->SyncActiveState().SetInCityState();
        })
        .AddTo(Disposables());
}

void OwnRiderSender::OnLateFrame()
{
    const Params& given = InputParams();
    const Ref<NetworkPlayer> player = given.Client ? given.Client->MyNetworkPlayer().Value() : nullptr;
    if (player && given.Physics)
        given.Physics->SyncPlayerNetworkData(player->SyncBykePhysicks(), false);
}
}
