#pragma once

#include "Runtime/Game.h"

namespace Game
{
class BikePhysics;

/// The bike that the steps ride: that of this game's player. Throws `std::runtime_error` if there is none.
BikePhysics& OwnBike();
}
