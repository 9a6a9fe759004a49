#pragma once

#include "Client/World/Steps/WorldStep.h"

namespace Game::Steps
{
void InitDistrictGoals(WorldServices& world);
void InitDailyTasks(WorldServices& world);
}
