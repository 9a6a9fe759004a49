/*
 * Declares the curves and numbers that a nitro settings asset holds.
 */
#include "Client/Presets/NitroRuntimeSettings.h"

namespace Game
{
DESCRIBE_TYPE(NitroRuntimeSettings, Asset, FIELD(_nitroAccelerationBySpeedCurve), FIELD(_nitroPowerByTimeCurve),
              FIELD(_nitroFullPowerTimeSec), FIELD(_nitroFlyCoeff));
}
