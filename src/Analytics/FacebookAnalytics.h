#pragma once

#include "Engine/Device/DeviceServices.h"
#include "Runtime/Game.h"

namespace Game::FacebookAnalytics
{
/// Starts the network's client if need be, and has it count this start of the game. A failure is passed over.
Task<> Activate(ISocialNetworkService& network);
}
