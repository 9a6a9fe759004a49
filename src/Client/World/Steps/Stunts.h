#pragma once

// The scoring of jumps, and the checks of skill in the city.

#include "Client/World/Steps/WorldStep.h"

namespace Game::Steps
{
void InitStuntSystem(WorldServices& world);
}
