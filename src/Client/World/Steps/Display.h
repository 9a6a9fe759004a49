#pragma once

// What is shown over the world.

#include "Client/World/Steps/WorldStep.h"

namespace Game::Steps
{
void InitUi(WorldServices& world);
void InitUIEffects(WorldServices& world);
void InitMarkerSystem(WorldServices& world);
}
