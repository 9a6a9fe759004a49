#pragma once

// The beginning and the end of loading a world.

#include "Client/World/Steps/WorldStep.h"

namespace Game::Steps
{
void PrewarmAssets(WorldServices& world);
Observable<> PlayerReady(WorldServices& world);
void HideLoadingScreen(WorldServices& world);
}
