#pragma once

#include "Engine/Base/Curve.h"
#include "Engine/Scene/Asset.h"
#include "Runtime/Game.h"

namespace Game
{
/// The feel of nitro.
class NitroRuntimeSettings final : public Asset
{
    OBJECT_TYPE(NitroRuntimeSettings)

    /// From the bike's share of its top speed to the share of the boost that it gets.
    const Curve& NitroAccelerationBySpeedCurve() const { return _nitroAccelerationBySpeedCurve; }
    /// From the place on the ramp, 0..1, to the share of full power.
    const Curve& NitroPowerByTimeCurve() const { return _nitroPowerByTimeCurve; }
    /// Seconds for the whole ramp: up while nitro runs, and down while it does not.
    float NitroFullPowerTimeSec() const { return _nitroFullPowerTimeSec; }
    /// Multiplies the push while no wheel touches the ground.
    float NitroFlyCoeff() const { return _nitroFlyCoeff; }

private:
    Curve _nitroAccelerationBySpeedCurve;
    Curve _nitroPowerByTimeCurve;
    float _nitroFullPowerTimeSec = 0;
    float _nitroFlyCoeff = 1.5f;
};
}
