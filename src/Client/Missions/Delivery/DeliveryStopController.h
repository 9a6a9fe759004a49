#pragma once

#include "Runtime/Initializable.h"

namespace Game
{
class BikePhysicsInputHandler;
class DeliveryMissionsSystem;
class IPlayer;
class NitroSystem;
class PlayerMissionPointsInteractor;

struct DeliveryStopControllerParams
{
    Ref<Game::DeliveryMissionsSystem> DeliveryMissionsSystem;
    Ref<PlayerMissionPointsInteractor> Points;
    Ref<Game::NitroSystem> NitroSystem;
    Ref<IPlayer> LocalPlayer;
    Ref<BikePhysicsInputHandler> InputHandler;
};

/// Stops a bike that rides into the end of a city's delivery at speed, so that nobody has to turn round for it.
class DeliveryStopController final : public Initializable<DeliveryStopControllerParams>
{
    INITIALIZABLE(DeliveryStopController, DeliveryStopControllerParams)

private:
    void Init() override;
    void StopBike();
};
}
