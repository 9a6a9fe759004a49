#pragma once

#include "Client/World/Steps/WorldStep.h"

namespace Game::Steps
{
/// Lets the sound system be heard, as the player's switches say, and starts the music and the city's hum.
void InitSound(WorldServices& world);
/// The chime of a point that was reached, at each of them.
void ChimeAt(const Observable<>& points, WorldServices& world);
}
