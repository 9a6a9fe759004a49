#pragma once

#include "Engine/Base/Curve.h"
#include "Engine/Scene/Asset.h"
#include "Runtime/Game.h"

namespace Game
{
/// How the following camera trails its target. Speeds are true km/h, times seconds.
class CameraBehaviourSettings final : public Asset
{
    OBJECT_TYPE(CameraBehaviourSettings)

    // The lag along the ground, and in height, at a speed.
    float GetHorizontalDampingValue(float speed) const;
    float GetVerticalDampingValue(float speed) const;

    /// Ground whose normal has at least this cosine to the vertical does not tilt the camera.
    float FlatGroundDotThreshold = 0.98f;
    /// The share of the way to the slope's tilt that a frame aims for.
    float SmoothPitchRotationPercent = 0.4f;
    float RotationSmoothDampTime = 0.3f; ///< Seconds in which it gets there.
    // Rates per second: of following the heading on the ground, and of heading and levelling in the air.
    float SmoothYawRotation = 5;
    float RotationRecenterInAir = 3;

    // Between these two speeds each lag grows from its least to its most.
    float MinSpeedPositionDampingThreshold = 20;
    float MaxSpeedPositionDampingThreshold = 50;
    float MinHorizontalDampingTimeValue = 0;
    float MaxHorizontalDampingTimeValue = 0.02f;
    float MinVerticalDampingTimeValue = 0.02f;
    float MaxVerticalDampingTimeValue = 0.2f;

    // Between these two speeds the dip of a landing grows from none to a whole one.
    float MinSpeedWeightThreshold = 20;
    float MaxSpeedWeightThreshold = 50;

private:
    float DampingShare(float speed) const;
};

/// The field of view widens with the bike's speed.
class CameraFOVSettings final : public Asset
{
    OBJECT_TYPE(CameraFOVSettings)

    float FieldOfViewAt(float speed) const;
    float NitroFieldOfViewAfter(float seconds) const;

    // True km/h, and the vertical degrees at each.
    float MinSpeedBike = 0;
    float MaxSpeedBike = 0;
    float MinFOV = 60;
    float MaxFOV = 60;

    /// Nitro goes from `MinFOV` to this many times `MaxFOV`.
    float NitroFOVPower = 1;
    float NitroFOVTimeSec = 0;                           ///< Seconds in which it gets there.
    Curve NitroForwardCurve = Curve::Linear(0, 0, 1, 1); ///< How it gets there, over 0..1.
};
}
