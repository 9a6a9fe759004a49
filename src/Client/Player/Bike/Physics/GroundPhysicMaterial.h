#pragma once

#include "Engine/Base/EnumDesc.h"

namespace Game
{
/// The kind of ground under a bike.
enum class GroundPhysicMaterial
{
    None = 0, ///< in the air, or on something that is not seen
    Road = 1,
    Grass = 2,
    Sand = 4,
    Dirt = 5,
    RoadStopDrifting = 6, ///< no ground of its own: names how a braking bike drifts
};
DESCRIBE_ENUM(GroundPhysicMaterial, None, Road, Grass, Sand, Dirt, RoadStopDrifting)
}
