#pragma once

#include "Client/City/CitySpacialMap.h"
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

    /// The cells of the city's grid, by which views tell near from far.
    CitySpacialMap ViewGrid;
    std::unique_ptr<PlayerFactories> Factories;
    std::unique_ptr<Game::LocalPlayer> LocalPlayer;
    std::unique_ptr<SafePlaceResetter> Resetter;
    std::unique_ptr<ClientPlayerSpawner> PlayerSpawner;
    std::unique_ptr<RemoteNickNameShower> NickNames;
};
}
