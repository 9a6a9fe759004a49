#pragma once

#include "Client/Player/Bike/Physics/GroundPhysicMaterial.h"
#include "Engine/Base/Curve.h"
#include "Engine/Base/OrderedMap.h"
#include "Engine/Scene/Component.h"
#include "Runtime/Game.h"

namespace Game
{
constexpr float KilometersPerHourPerMeterPerSecond = 3.6f;
/// The player is shown this much more than the bike's true speed.
constexpr float DisplayedSpeedFactor = 1.3f;

/// What a kind of ground leaves of a bike's abilities.
struct TractionCoefficients
{
    RECORD(TractionCoefficients)

    /// The share of the rear tyre's speed that the bike reaches.
    float SpeedCoefficient = 1;
    /// The share of what it lacks of that speed that it gains in one step.
    float AccelerationCoefficient = 1;
    /// Scales braking, coasting and sideways grip.
    float DecelerationCoefficient = 1;
};

/// How a bike slides sideways.
struct DriftGroundPhysicSetting
{
    RECORD(DriftGroundPhysicSetting)

    /// Grip removes all sideways speed but this many km/h times the length of a step.
    float DriftDeceleration = 180;
    /// The slide, in m/s, above which the bike drifts.
    float DriftStarter = 1;
    /// What a step adds to the slide, as a share of it, by km/h.
    Curve DriftVelocityMultiplier;
    /// The largest slide as a share of the forward speed.
    float DriftVelocityLimit = 0.5f;
    /// The share of the slide that a step without throttle removes.
    float DriftVelocityDeceleration = 0.3f;
    /// The share of the velocity that a step keeps, by its angle to the heading. Without keys the bike cannot move.
    Curve DriftVelocityDecelerationPerAngle;
    /// Extra yaw for each unit by which slide over speed exceeds `DriftAngularLimit`.
    float DriftAngularMultiplier = 6;
    float DriftAngularLimit = 0.1f;
};

/// Everything that tells one bike's ride from another's. Speeds are true km/h and angles degrees, unless said
/// otherwise. A value that ends in "Manev" weighs the manoeuvrability bonus on the curve it is named after.
struct BikeSettings
{
    RECORD(BikeSettings)

    /// Works out the derived values below from the others and from the bike's rear wheel and top gear.
    void Derive(float wheelCircumference, float minGearRatio);
    /// The speed that an engine rpm gives in top gear, and back.
    float FromRpmToSpeed(float rpm) const;
    float FromSpeedToRpm(float speed) const;

    // Figures for the garage; they do not move the bike.
    int FakeMass = 0;
    float FakeLoadCapacity = 10;

    /// An impact along the contact's normal above this crashes.
    float CrashSpeed = 10;

    int IdleEngineRpm = 0;
    int MaxEngineRpm = 0;
    /// How fast the engine's revs rise at full throttle.
    int RpmIncreasePerSecond = 0;
    // What the rear wheel loses when coasting, braking, and braking fast.
    int WheelRpmDecreasePerSecond = 0;
    int WheelRpmBrakeDecreasePerSecond = 0;
    int WheelRpmBrakeDecreasePerSecondOnPoint = 2000;
    float MaxReverseSpeed = 5;

    // The steering's limit, and the seconds it takes to get there, by speed: turning in, and coming back.
    Curve MaxTurnAnglePerSpeed = Curve::Ease(10, 55, 100, 10);
    Curve MaxTurnAngleRecoveryPerSpeed = Curve::Ease(10, 55, 100, 10);
    Curve TimeToSteerCurve = Curve::Constant(0, 100, 0.3f);
    Curve TimeToSteerRecoveryCurve = Curve::Constant(0, 100, 0.3f);
    float MaxTurnAnglePerSpeedManev = 0;
    float MaxTurnAngleRecoveryPerSpeedManev = 0;
    float TimeToSteerCurveManev = 0;
    float TimeToSteerRecoveryCurveManev = 0;
    /// The manoeuvrability bonus is the difference of these two.
    float Maneuverability = 10;
    float BaseManeuverability = 10;
    /// The share of the velocity that is left, by steering angle.
    Curve MaxSpeedPerTurnAngle = Curve::Ease(0, 1, 90, 0);

    /// The lean at full lock, by speed.
    Curve MaxLeanAnglePerSpeed = Curve::Ease(10, 5, 100, 60);
    /// From this speed on the bike stands on the ground's normal rather than upright.
    float MinSpeedToVerticalSurface = 30;
    float SpeedDeltaForMergeLeanNormals = 30; ///< It does so fully when it is faster by this.
    /// The rider's lean relative to the bike's.
    float BikeCharacterLeanRelationCoefficient = 1;

    /// The fastest roll, in degrees per second; on the ground too.
    float LeanSensitivityInAir = 200;
    /// Seconds in the air before the bike rolls level.
    float TimeToBalanceLeanInAir = 0.5f;
    // Pitch and yaw in the air: the full rate in rad/s, how fast it is reached in rad/s², and the share of it that is
    // left by seconds since the control was let go.
    float MaxPitchSpeedInAir = 2;
    float PitchSensitivityInAir = 60;
    Curve PitchInertiaInAir = Curve::Ease(0, 1, 1, 0);
    float MaxSteerSpeedInAir = 2;
    float SteerSensitivityInAir = 10;
    Curve SteerInertiaInAir = Curve::Ease(0, 1, 1, 0);
    /// Counts into the measured speed of a bike that rises in the air.
    float AdditionalGravity = 0;

    // Wheelie and stoppie: degrees per second, a factor on that by displayed speed, the highest angle, and the angle
    // that crashes. With the highest below the crashing one the trick is safe.
    float WheeleLiftSpeed = 0;
    Curve WheeleLiftingByBikeSpeed;
    float WheeleMaxAngle = 60;
    float WheeleCrashAngle = 60;
    float StoppieLiftSpeed = 0;
    Curve StoppieLiftingByBikeSpeed;
    float StopieMaxAngle = 60;
    float StopieCrashAngle = 60;
    /// What a stoppie costs, in m/s².
    float StoppieSlowingSpeed = 0;

    /// `None` counts on every ground, `RoadStopDrifting` instead while braking. Without `None` nothing grips sideways.
    OrderedMap<GroundPhysicMaterial, DriftGroundPhysicSetting> DriftGrounds;

    /// The share of grip by the ground's slope.
    Curve SlopeFrictionCurve = Curve::Linear(0, 1, 60, 0);
    Curve SlopeAngleAcceleration = Curve::Linear(0, 1, 60, 0); ///< The share of throttle by the slope ahead.

    /// Ground that is not listed leaves everything.
    OrderedMap<GroundPhysicMaterial, TractionCoefficients> Tractions;
    /// How far a step goes towards the traction of a slower ground, by seconds on it.
    Curve TractionChangeSpeed = Curve::Linear(0, 0, 3, 1);
    Curve TractionChangeSpeedRecovery = Curve::Linear(0, 0, 3, 1); ///< The same for any other ground.

    // Slow motion in a jump: seconds before it, seconds of its fade, its time scale, and seconds it looks ahead.
    float Delay = 0.2f;
    float TimeChangeDuration = 0.2f;
    float MinTimeScale = 0.5f;
    float TimeToCollision = 0.3f;

    // Derived.
    float MaxSpeed = 0;
    float MaxSteerAngle = 0;
    float MaxLeanAngle = 0;
    float Weight = 0;
    float WheelCircumference = 0;
    float MinGearRatio = 0;
};

/// A bike's settings without upgrades, on its template.
class BikePhysicsSettings final : public Component
{
    OBJECT_TYPE(BikePhysicsSettings)

    BikeSettings Values;
};

/// The figures that the garage shows.
struct BikeSpecs
{
    static constexpr float SecondsOfAcceleration = 4;

    BikeSpecs(const BikeSettings& settings, float wheelRpmAfterStart);

    // As the speedometer would show them. The second is the speed after `SecondsOfAcceleration` from a standstill: the
    // engine's own figure would not compare, as each bike has other gears.
    float MaxSpeed;
    float Acceleration;
    float Braking;
    float Weight;
    float Maneuverability;
    float LoadCapacity;
};
}
