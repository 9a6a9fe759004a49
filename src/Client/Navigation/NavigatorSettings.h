#pragma once

#include "Engine/Scene/Asset.h"
#include "Runtime/Game.h"

namespace Game
{
class NavigatorSettings final : public Asset
{
    OBJECT_TYPE(NavigatorSettings)

    /// Metres. A segment is cut into as many whole pieces of this length as fit.
    float MaxDistanceBetweenPoints = 10;
    /// A route with more corners is cut short.
    int PreAllocatedPointsLength = 1500;
    /// Metres from the route's current point beyond which the rider has strayed.
    float DistanceToRecalculatePath = 10;
    /// Seconds between two looks whether the rider has strayed.
    float MinTimeToRecalculatePath = 1;
};
}
