#pragma once

// The stunt shop and its stage.

#include "Client/UI/Windows/WindowLease.h"
#include "Client/World/Steps/WorldStep.h"
#include "Shared/User/Parts/UserStuntChecks.h"

namespace Game::Steps
{
void InitStuntDemo(WorldServices& world);
/// Called by the steps whose windows lead there.
WindowLease<> OpenStuntShop(const WorldServices& world, std::shared_ptr<UserStuntChecks::StuntCheck> check = nullptr);
}
