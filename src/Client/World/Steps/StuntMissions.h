#pragma once

#include "Client/World/Steps/WorldStep.h"

namespace Game
{
struct StuntMissionRider;
}

namespace Game::Steps
{
void CreateStuntMissionGenerator(WorldServices& world);
void InitStuntMissions(WorldServices& world);
/// For those of the city and of the campaigns.
void InitStuntMissionUi(WorldServices& world);

/// Once stunts have been set up.
StuntMissionRider RiderOf(WorldServices& world);
}
