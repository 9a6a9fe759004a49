#pragma once

#include "Client/Player/Bike/NetworkType.h"
#include "Engine/Base/Ref.h"
#include "Runtime/Game.h"

namespace Engine
{
class Transform;
}

namespace Game
{
class CitySpacialMap;
class Content;
class ICargoSystem;
class IPlayer;
class Skidmarks;
class User;

/// What all bikes and riders of a world share. They do without whatever is none.
struct PlayerWorld
{
    /// Gives upgrades, paint and gender.
    Ref<Game::User> User;
    const Game::Content* Content = nullptr;
    /// Without it only a garage shows skins.
    const CitySpacialMap* SpacialMap = nullptr;
    /// Lights face it, and other players are drawn only near it.
    Ref<Transform> Camera;
    Ref<ICargoSystem> CargoSystem;
    Ref<Skidmarks> LocalSkidmarks;
    Ref<Skidmarks> NetworkSkidmarks;
};

/// What a bike, a rider and their views are all told.
struct PlayerObjectParams
{
    /// Its id in the content.
    int BikeID = 0;
    Game::NetworkType NetworkType = Game::NetworkType::Local;
    /// None for one that is only on show.
    Ref<IPlayer> Player;
    /// A factory fills this in.
    PlayerWorld World;
};
}
