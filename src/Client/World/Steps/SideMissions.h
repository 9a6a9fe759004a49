/*
 * Steps that set up fast tracks and bike deliveries.
 */
#pragma once

#include "Client/World/Steps/WorldStep.h"

namespace Game::Steps
{
void InitFastTracks(WorldServices& world);
void InitBikeDeliveries(WorldServices& world);
void ShowBikeDeliveries(WorldServices& world);
}
