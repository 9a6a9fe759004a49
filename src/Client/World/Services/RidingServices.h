#pragma once

#include "Client/Player/ClientPlayerSpawner.h"
#include "Client/Player/LocalPlayer.h"
#include "Client/Player/PlayerFactories.h"
#include "Client/Player/RemoteNickNameShower.h"
#include "Client/Player/SafePlaceResetter.h"
#include "Client/ServerTime/ClientTimeProvider.h"

namespace Game
{
/// What moves.
struct RidingServices
{
    /// Counts from the world's start until there is a room.
    ClientTimeProvider TimeProvider{UtcNow()};

    std::unique_ptr<PlayerFactories> Factories;
    std::unique_ptr<Game::LocalPlayer> LocalPlayer;
    std::unique_ptr<SafePlaceResetter> Resetter;
    std::unique_ptr<ClientPlayerSpawner> PlayerSpawner;
    std::unique_ptr<RemoteNickNameShower> NickNames;
};
}
