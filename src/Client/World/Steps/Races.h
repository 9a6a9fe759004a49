#pragma once

// The timed races: through the city, and on a circuit.

#include "Client/World/Steps/WorldStep.h"

namespace Game::Steps
{
void InitCityRaces(WorldServices& world);
void InitTrackRaces(WorldServices& world);
void InitCityRaceUi(WorldServices& world);
void InitTrackRaceUi(WorldServices& world);
}
