#pragma once

#include "Client/World/Steps/WorldStep.h"

namespace Game::Steps
{
/// Once the player is in the world, the sound system is heard as their switches say, with music and the city's hum.
void InitSound(WorldServices& world);
/// The chime of a point that was reached, at each of them.
void ChimeAt(const Observable<>& points, WorldServices& world);
}
