#pragma once

// What the own bike does besides rolling: coming back to the road, stopping dead, and nitro.

#include "Client/World/Steps/WorldStep.h"

namespace Game::Steps
{
void InitCustomRespawner(WorldServices& world);
void InitFastBrake(WorldServices& world);
void InitNitroSystem(WorldServices& world);
void InitCrashAutoReset(WorldServices& world);
}
