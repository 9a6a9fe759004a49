#pragma once

#include "Engine/Base/Json.h"

namespace LocalRealm
{
class PlayerState;
struct Heat;

/// Gives the player what a decided heat owes, and returns its result as the rewards call of its kind words it. Null if
/// the game data has lost the event since.
Engine::Json PayOutHeat(PlayerState& player, const Heat& heat);
}
