#pragma once

// What is shown over the world.

#include "Client/World/Steps/WorldStep.h"

namespace Game::Steps
{
void InitMarkerSystem(WorldServices& world);
}
