#pragma once

#include "Runtime/Game.h"

namespace Game
{
class ScriptPlayer;

/// The step "ride out": from the garage's main window to the street, by its buttons and the garage that it suggests.
void RideOutOfGarage(ScriptPlayer& player);

/// Sends a player who is in the garage to the world's start, behind the window that loads the city.
void SkipGarage();
}
