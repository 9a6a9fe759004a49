#pragma once

#include "Client/World/Steps/WorldStep.h"

namespace Game::Steps
{
/// Makes the system by which the tutorial places pursuits. It needs no player yet.
void CreateFollowTutorial(WorldServices& world);
void InitFollowMissions(WorldServices& world);
}
