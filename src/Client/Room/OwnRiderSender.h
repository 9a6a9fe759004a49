#pragma once

#include "Runtime/InitializableComponent.h"

namespace Game
{
class BikePhysics;
class RealtimeClient;

/// Ids of the game data; 0 is the default.
struct BikeLook
{
    int BikeId = 0;
    int ColorFrontId = 0;
    int ColorMiddleId = 0;
    int ColorRearId = 0;
    int FlagId = 0;
};

struct OwnRiderSenderParams
{
    Ref<RealtimeClient> Client;
    Ref<BikePhysics> Physics;
    std::string Name;
    BikeLook Look;
};

/// Shows the room a bike as the local player, in the city and under a name; again after every reconnect.
class OwnRiderSender final : public InitializableComponent<OwnRiderSenderParams>
{
    GAME_COMPONENT(OwnRiderSender, OwnRiderSenderParams)

private:
    void Init() override;
    void OnLateFrame() override;
};
}
