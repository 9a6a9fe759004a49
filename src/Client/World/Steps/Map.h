#pragma once

#include "Client/World/Steps/WorldStep.h"

namespace Game::Steps
{
void InitMapFactory(WorldServices& world);
/// Makes the mini-map and the markers over the city. It comes after all that is marked, and after the camera, which
/// they follow.
void InitMiniMap(WorldServices& world);
}
