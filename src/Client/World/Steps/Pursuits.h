#pragma once

#include "Client/World/Steps/WorldStep.h"

namespace Game::Steps
{
/// Needs no player yet.
void CreateFollowTutorial(WorldServices& world);
void InitFollowMissions(WorldServices& world);
}
