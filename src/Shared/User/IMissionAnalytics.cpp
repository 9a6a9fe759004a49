/*
 * Joins rounded X and Z with an underscore and ignores Y: (12.5, 7, -40.5) becomes "13_-41".
 */
#include "Shared/User/IMissionAnalytics.h"

#include "Engine/Base/Format.h"
#include "Engine/Base/Math.h"

namespace Game
{
using namespace Engine;

std::string AnalyticConsts::ToAnalyticsCoords(Vector3 position)
{
    return Format("{0}_{1}", Math::RoundHalfAwayToInt(position.X), Math::RoundHalfAwayToInt(position.Z));
}
}
