#pragma once

#include "Runtime/Game.h"

namespace Engine
{
class RigidBody;
}

namespace Game::CollisionPredictionHelper
{
/// Whether ground, a ramp or a house lies within so many seconds straight ahead of the body. For a body in slow
/// motion, `timeScale` makes those the seconds of its flight at full speed.
bool WillCollide(const RigidBody& body, float timeToCollision, float timeScale = 1);
}
