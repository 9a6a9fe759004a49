/*
 * Lists the fields of the shared slow motion settings for the engine.
 */
#include "Client/Player/Bike/Settings/BikeSlowMotionSettings.h"

namespace Game
{
DESCRIBE_TYPE(BikeSlowMotionSettings, Asset, FIELD(Delay), FIELD(TimeChangeDuration), FIELD(MinTimeScale),
              FIELD(TimeToCollision), FIELD(CapturedBikeReverseBlockTimeSec));
}
