#pragma once

// The garages, and the room behind their doors.

#include "Client/World/Steps/WorldStep.h"

namespace Game::Steps
{
/// From here on the client has its `RewardsController`.
void InitRewards(WorldServices& world);
void InitGaragesSystem(WorldServices& world);
}
