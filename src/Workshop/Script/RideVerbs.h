#pragma once

#include "Engine/Base/Vector3.h"
#include "Runtime/Game.h"

#include <string>

namespace Game
{
class BikePhysics;

/// The bike that the steps ride: that of this game's player. Throws `std::runtime_error` if there is none.
BikePhysics& OwnBike();
/// A place as the steps take it.
std::string At(Vector3 place);
}
