#pragma once

#include "Client/UI/Map/MapMarkRecords.h"
#include "Engine/Base/Ref.h"
#include "Engine/Base/Vector3.h"
#include "Runtime/Game.h"

#include <string>

namespace Game
{
class GaragePoint;

/// A garage's door. Two are the same if they are at exactly the same place.
struct GaragePointData
{
    bool operator==(const GaragePointData& other) const
    {
        return Point.X == other.Point.X && Point.Y == other.Point.Y && Point.Z == other.Point.Z;
    }

    Vector3 Point;
    /// The way that a bike faces when it leaves.
    Vector3 DirectionExit;
};

/// Where the bike appears in the city, and the way that it faces.
struct SpawnBikeData
{
    Vector3 Point;
    Vector3 Direction;
};

/// A garage of the city, owned or not.
struct Garage
{
    MapGaragePointMarkParams AsMark() const
    {
        return {Code, Number, GaragePointData.Point, GaragePointData.DirectionExit};
    }

    /// Its code in the game data.
    std::string Code;
    /// Its building's place in the city's list, from 1; 0 for one that was added by its code.
    int Number = 0;
    // The first part of its price; empty and 0 if it has none.
    std::string MoneyCode;
    int Price = 0;
    Game::GaragePointData GaragePointData;
    Ref<Game::GaragePoint> GaragePoint;
};

/// What the rest of the game reads.
using IGarage = const Garage;
}
