#pragma once

#include "Client/World/Steps/WorldStep.h"

#include <span>

namespace Game
{
/// In the order in which they run.
std::span<const WorldStep> WorldSteps();
}
