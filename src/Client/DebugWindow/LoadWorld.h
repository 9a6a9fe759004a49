#pragma once

#include "Client/Scenes/WorldEntryPointParams.h"
#include "Engine/Tasks/Task.h"

namespace Game
{
class ScenesLoader;

/// Puts another world in the place of the present one. `params` are those that the present one was given.
Task<> LoadWorld(Ref<ScenesLoader> scenes, WorldEntryPointParams params, std::string address);
}
