/*
 * Declares the step that starts the tutorial of a world.
 */
#pragma once

#include "Client/World/Steps/WorldStep.h"

namespace Game::Steps
{
void InitTutorial(WorldServices& world);
}
