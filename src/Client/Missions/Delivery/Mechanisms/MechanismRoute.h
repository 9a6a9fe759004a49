#pragma once

#include "Engine/Base/Vector3.h"
#include "Runtime/Game.h"

#include <vector>

namespace Game
{
/// The straight way from a delivery's start to the last of its ends.
struct MechanismRoute
{
    Vector3 Start;
    Vector3 End;
    /// The corners of the walls around the ride; empty if there are none.
    std::vector<Vector3> Walls;
};
}
