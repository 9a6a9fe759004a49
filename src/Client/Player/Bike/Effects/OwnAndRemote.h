#pragma once

// Where the effects of the own bike and of another player's differ.

#include "Client/Audio/AudioSettings.h"
#include "Engine/Physics/Physics.h"

namespace Game
{
class BikePhysics;

bool IsOwnBike(const BikePhysics& bike);
/// The ground just above or below a point; for another player's bike, whose wheels report none.
std::optional<CastHit> FindGroundUnder(const BikePhysics& bike, Vector3 point);
/// Any sound of the own bike takes the source of any of another player's.
AudioSettings RankedFor(const BikePhysics& bike, AudioSettings settings);
}
