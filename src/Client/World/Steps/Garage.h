#pragma once

// The garages, and the room behind their doors.

#include "Client/World/Steps/WorldStep.h"

namespace Game::Steps
{
void InitGaragesSystem(WorldServices& world);
}
