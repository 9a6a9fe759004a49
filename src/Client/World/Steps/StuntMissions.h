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
/// Serves the missions of the city and of the campaigns.
void InitStuntMissionUi(WorldServices& world);

/// Valid once stunts have been set up.
StuntMissionRider RiderOf(WorldServices& world);
}
