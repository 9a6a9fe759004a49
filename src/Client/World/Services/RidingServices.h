#pragma once

#include "Client/Nitro/NitroControllers.h"
#include "Client/Nitro/NitroRuntimeModel.h"
#include "Client/Nitro/NitroSystem.h"
#include "Client/Player/Bike/BikeFastBrakeController.h"
#include "Client/Player/ClientPlayerSpawner.h"
#include "Client/Player/LocalPlayer.h"
#include "Client/Player/PlayerFactories.h"
#include "Client/Player/RemoteNickNameShower.h"
#include "Client/Player/StuntOverrideMapper.h"
#include "Client/Respawn/BikeCrashAutoResetter.h"
#include "Client/Respawn/CustomRespawner.h"
#include "Client/ServerTime/ClientTimeProvider.h"
#include "Runtime/Made.h"

namespace Game
{
/// What moves.
struct RidingServices
{
    /// Counts from the world's start until there is a room.
    ClientTimeProvider TimeProvider{UtcNow()};

    /// The camera that follows the rider: what floats in the world turns to it.
    Ref<Transform> Camera;

    Made<StuntOverrideMapper> StuntClips;
    Made<PlayerFactories> Factories;
    Made<Game::LocalPlayer> LocalPlayer;
    Made<ClientPlayerSpawner> PlayerSpawner;
    Made<RemoteNickNameShower> NickNames;

    CustomRespawner Respawner;
    BikeCrashAutoResetter Resetter;
    /// Whoever has an area to stop in tells here when the bike enters it, and `None` when it leaves or is done there.
    ReactiveCommand<StopAreaType> StopAreas;
    Made<BikeFastBrakeController> FastBrake;

    NitroRuntimeModel Nitro;
    Made<NitroAirController> NitroInAir;
    Made<NitroAccelerationController> NitroAcceleration;
    Made<NitroRuntimeController> NitroBurner;
    Made<Game::NitroSystem> NitroSystem;
};
}
