#pragma once

#include "Runtime/InitializableComponent.h"

namespace Game
{
class RealtimeClient;

struct OwnRiderSenderParams
{
    Ref<RealtimeClient> Client;
    /// The bike: where it touches the ground, and how it leans.
    Ref<Transform> Rider;
    std::string Name;
};

/// Shows the room a transform as the local player, in the city and under a name; again after every reconnect.
class OwnRiderSender final : public InitializableComponent<OwnRiderSenderParams>
{
    GAME_COMPONENT(OwnRiderSender, OwnRiderSenderParams)

private:
    void Init() override;
    void OnLateFrame() override;

    Vector3 _lastPosition;
};
}
