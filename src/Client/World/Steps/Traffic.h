#pragma once

// Cars, pedestrians, and the way to the tracked place.

#include "Client/World/Steps/WorldStep.h"

namespace Game::Steps
{
void SetUpCarSpawner(WorldServices& world);
void SetUpPedestrianSpawner(WorldServices& world);
void InitNavigator(WorldServices& world);
}
