#pragma once

// The timed events that are played as missions, their notices, and the results that have waited.

#include "Client/World/Steps/WorldStep.h"

namespace Game
{
struct EventWorld;
}

namespace Game::Steps
{
EventWorld EventWorldOf(WorldServices& world);

void InitMassDeliverySystem(WorldServices& world);
void InitMassDeliveryUi(WorldServices& world);
void InitMasterySystem(WorldServices& world);
void InitEventMissionSystems(WorldServices& world);
void AskEventRewardsOnRideOut(WorldServices& world);
void RestoreMassDelivery(WorldServices& world);
}
