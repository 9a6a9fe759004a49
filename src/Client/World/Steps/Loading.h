#pragma once

// The beginning and the end of loading a world.

#include "Client/World/Steps/WorldStep.h"

namespace Game::Steps
{
void PrewarmAssets(WorldServices& world);
/// Makes the first bike once the room has answered, or has been waited for long enough, and closes the loading screen
/// when the player is in the world.
void BringPlayerIn(WorldServices& world);

void TellDebugWindow(WorldServices& world);
}
