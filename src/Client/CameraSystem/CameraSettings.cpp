/*
 * Turns a speed, or a number of seconds of nitro, into damping times and fields of view. Each
 * result blends two tuned values: the input first becomes a share of its range, and that share
 * then picks the point between the least and the most. Both damping methods take their share from
 * one helper, so they grow over the same span of speeds.
 */
#include "Client/CameraSystem/CameraSettings.h"

#include "Engine/Base/Math.h"

namespace Game
{
DESCRIBE_TYPE(CameraBehaviourSettings, Asset, FIELD(FlatGroundDotThreshold), FIELD(SmoothPitchRotationPercent),
              FIELD(RotationSmoothDampTime), FIELD(SmoothYawRotation), FIELD(RotationRecenterInAir),
              FIELD(MinSpeedPositionDampingThreshold), FIELD(MaxSpeedPositionDampingThreshold),
              FIELD(MinHorizontalDampingTimeValue), FIELD(MaxHorizontalDampingTimeValue),
              FIELD(MinVerticalDampingTimeValue), FIELD(MaxVerticalDampingTimeValue), FIELD(MinSpeedWeightThreshold),
              FIELD(MaxSpeedWeightThreshold));
DESCRIBE_TYPE(CameraFOVSettings, Asset, FIELD(MinSpeedBike), FIELD(MaxSpeedBike), FIELD(MinFOV), FIELD(MaxFOV),
              FIELD(NitroFOVPower), FIELD(NitroFOVTimeSec), FIELD(NitroForwardCurve));

float CameraBehaviourSettings::GetHorizontalDampingValue(float speed) const
{
    return Math::Lerp(MinHorizontalDampingTimeValue, MaxHorizontalDampingTimeValue, DampingShare(speed));
}

float CameraBehaviourSettings::GetVerticalDampingValue(float speed) const
{
    return Math::Lerp(MinVerticalDampingTimeValue, MaxVerticalDampingTimeValue, DampingShare(speed));
}

float CameraBehaviourSettings::DampingShare(float speed) const
{
    // With the default thresholds of 20 and 50, a speed of 35 gives 0.5, hence a horizontal lag of
    // 0.01 s and a vertical one of 0.11 s.
    return Math::InverseLerp(MinSpeedPositionDampingThreshold, MaxSpeedPositionDampingThreshold, speed);
}

float CameraFOVSettings::FieldOfViewAt(float speed) const
{
    return Math::Lerp(MinFOV, MaxFOV, Math::InverseLerp(MinSpeedBike, MaxSpeedBike, speed));
}

float CameraFOVSettings::NitroFieldOfViewAfter(float seconds) const
{
    // A time of zero counts as finished, which also avoids dividing by it. With a time of 2 s, 0.5
    // s gives a share of 0.25.
    const float share = NitroFOVTimeSec > 0 ? Math::Clamp01(seconds / NitroFOVTimeSec) : 1;
    // The clamp keeps a curve that overshoots 0..1 from carrying the view past either end.
    return Math::Lerp(MinFOV, MaxFOV * NitroFOVPower, Math::Clamp01(NitroForwardCurve.Evaluate(share)));
}
}
