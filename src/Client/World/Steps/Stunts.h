#pragma once

// The scoring of jumps, and the checks of skill in the city.

#include "Client/World/Steps/WorldStep.h"

namespace Game::Steps
{
void InitJumpChecks(WorldServices& world);
void InitStuntChecks(WorldServices& world);
void InitSpeedChecks(WorldServices& world);
void InitStuntSystem(WorldServices& world);
/// Shows the buttons for stunts and nitro, and the score.
void InitStuntUi(WorldServices& world);
void InitCheckPointsController(WorldServices& world);
}
