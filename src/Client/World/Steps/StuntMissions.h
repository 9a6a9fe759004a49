#pragma once

#include "Client/World/Steps/WorldStep.h"

namespace Game::Steps
{
void InitStuntMissions(WorldServices& world);
void InitStuntMissionUi(WorldServices& world);
}
