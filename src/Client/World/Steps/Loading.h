#pragma once

// The beginning and the end of loading a world.

#include "Client/World/Steps/WorldStep.h"

namespace Game::Steps
{
/// From now on a start that comes to nothing is told to the player, with the reason. It needs no other step.
void WatchStart(WorldServices& world);
void PrewarmAssets(WorldServices& world);
/// Fails if something is missing in the world's scene that the steps will look for there.
void CheckScene(WorldServices& world);
/// Makes the first bike once the room has answered, or has been waited for long enough, and closes the loading screen
/// when the player is in the world.
void BringPlayerIn(WorldServices& world);

void TellDebugWindow(WorldServices& world);
}
