#pragma once

#include "Runtime/InitializableComponent.h"

namespace Game
{
class BikePhysics;

struct BikeFxParams
{
    Ref<Game::BikePhysics> BikePhysics;
};

/// A part of a skin that follows the bike's physics and never changes it: particles, a sound, an animation.
using BikeFx = InitializableComponent<BikeFxParams>;
}
