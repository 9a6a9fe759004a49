#pragma once

#include "Engine/Scene/Asset.h"
#include "Runtime/Game.h"

namespace Game
{
class PedestrianAi;

/// How a pedestrian walks. A mission copies the city's and changes what it needs.
struct RuntimePedestrianSpawnSettings
{
    RECORD(RuntimePedestrianSpawnSettings)

    /// Metres a second; each pedestrian draws one speed between them.
    float MinSpeedMovement = 0;
    float MaxSpeedMovement = 0;
    /// Seconds of the longest walk between two pauses, and of every pause.
    float MaxTimeToStop = 0;
    float DurationStop = 0;
    /// Metres along x and z within which a waypoint is reached.
    float InaccuracyPosition = 0;
};

class PedestrianSpawnSettings final : public Asset
{
    OBJECT_TYPE(PedestrianSpawnSettings)

    RuntimePedestrianSpawnSettings Walking;
    int MaxPedestriansAroundPlayer = 0;
    /// At least one.
    std::vector<Ref<PedestrianAi>> PedestrianTemplates;
};
}
