#pragma once

// The own player, and the others of the room.

#include "Client/World/Steps/WorldStep.h"

namespace Game::Steps
{
void InitLocalPlayer(WorldServices& world);
void InitNetwork(WorldServices& world);
}
