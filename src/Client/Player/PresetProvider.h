#pragma once

#include "Engine/Tasks/Task.h"
#include "Runtime/Game.h"

namespace Game
{
class BikePreset;
class Content;

/// Loads each bike's preset once, for all who ask, and keeps it for the rest of the run.
namespace PresetProvider
{
/// None for a bike that the content lacks, and if the load fails; the next call then tries again. A preset that is
/// loaded is there at once. Cancelling the task does not stop the load.
Task<Ref<BikePreset>> GetBikePreset(const Content& content, int bikeId);
}
}
