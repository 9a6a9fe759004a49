/*
 * Lists the tunable fields of a bike for the engine and turns raw tuning into speeds and garage
 * figures. `Derive` must run first: the conversions between rpm and speed divide by the wheel
 * circumference or the gear ratio, which are 0 until then, and `BikeSpecs` reads the derived
 * maximum speed and weight.
 */
#include "Client/Player/Bike/Settings/BikeSettings.h"

#include <algorithm>

namespace Game
{
DESCRIBE(TractionCoefficients, FIELD(SpeedCoefficient), FIELD(AccelerationCoefficient), FIELD(DecelerationCoefficient));
DESCRIBE(DriftGroundPhysicSetting, FIELD(DriftDeceleration), FIELD(DriftStarter), FIELD(DriftVelocityMultiplier),
         FIELD(DriftVelocityLimit), FIELD(DriftVelocityDeceleration), FIELD(DriftVelocityDecelerationPerAngle),
         FIELD(DriftAngularMultiplier), FIELD(DriftAngularLimit));
// The derived values at the end of the struct are not listed, because `Derive` works them out from
// these. A new tunable field has to be added here as well.
DESCRIBE(BikeSettings, FIELD(FakeMass), FIELD(FakeLoadCapacity), FIELD(CrashSpeed), FIELD(IdleEngineRpm),
         FIELD(MaxEngineRpm), FIELD(RpmIncreasePerSecond), FIELD(WheelRpmDecreasePerSecond),
         FIELD(WheelRpmBrakeDecreasePerSecond), FIELD(WheelRpmBrakeDecreasePerSecondOnPoint), FIELD(MaxReverseSpeed),
         FIELD(MaxTurnAnglePerSpeed), FIELD(MaxTurnAngleRecoveryPerSpeed), FIELD(TimeToSteerCurve),
         FIELD(TimeToSteerRecoveryCurve), FIELD(MaxTurnAnglePerSpeedManev), FIELD(MaxTurnAngleRecoveryPerSpeedManev),
         FIELD(TimeToSteerCurveManev), FIELD(TimeToSteerRecoveryCurveManev), FIELD(Maneuverability),
         FIELD(BaseManeuverability), FIELD(MaxSpeedPerTurnAngle), FIELD(MaxLeanAnglePerSpeed),
         FIELD(MinSpeedToVerticalSurface), FIELD(SpeedDeltaForMergeLeanNormals),
         FIELD(BikeCharacterLeanRelationCoefficient), FIELD(LeanSensitivityInAir), FIELD(TimeToBalanceLeanInAir),
         FIELD(MaxPitchSpeedInAir), FIELD(PitchSensitivityInAir), FIELD(PitchInertiaInAir), FIELD(MaxSteerSpeedInAir),
         FIELD(SteerSensitivityInAir), FIELD(SteerInertiaInAir), FIELD(AdditionalGravity), FIELD(WheeleLiftSpeed),
         FIELD(WheeleLiftingByBikeSpeed), FIELD(WheeleMaxAngle), FIELD(WheeleCrashAngle), FIELD(StoppieLiftSpeed),
         FIELD(StoppieLiftingByBikeSpeed), FIELD(StopieMaxAngle), FIELD(StopieCrashAngle), FIELD(StoppieSlowingSpeed),
         FIELD(DriftGrounds), FIELD(SlopeFrictionCurve), FIELD(SlopeAngleAcceleration), FIELD(Tractions),
         FIELD(TractionChangeSpeed), FIELD(TractionChangeSpeedRecovery), FIELD(Delay), FIELD(TimeChangeDuration),
         FIELD(MinTimeScale), FIELD(TimeToCollision));
DESCRIBE_TYPE(BikePhysicsSettings, Component, FIELD(Values));

namespace
{
// Looks only at the keys, not at what the curve does between them. The empty case is handled
// first, since `std::ranges::max` needs at least one element.
float HighestValue(const Curve& curve)
{
    return curve.IsEmpty() ? 0 : std::ranges::max(curve.Keys(), {}, &CurveKey::Value).Value;
}
}

void BikeSettings::Derive(float wheelCircumference, float minGearRatio)
{
    // Wheel and gear are stored before `MaxSpeed` is worked out, since `FromRpmToSpeed` reads both
    // members.
    WheelCircumference = wheelCircumference;
    MinGearRatio = minGearRatio;
    MaxSpeed = FromRpmToSpeed(MaxEngineRpm);
    MaxSteerAngle = HighestValue(MaxTurnAnglePerSpeed);
    MaxLeanAngle = HighestValue(MaxLeanAnglePerSpeed);
    Weight = FakeMass;
}

float BikeSettings::FromRpmToSpeed(float rpm) const
{
    // Metres per minute become km/h. With a circumference of 2 m and a ratio of 5, 10000 rpm give
    // 4000 m a minute, which is 240 km/h.
    return WheelCircumference * rpm / MinGearRatio / 1000 * 60;
}

float BikeSettings::FromSpeedToRpm(float speed) const
{
    return MinGearRatio * speed * 1000 / (WheelCircumference * 60);
}

// The rpm given here is the wheel's, so no gear ratio enters: 500 rpm on a 2 m wheel are 60 km/h,
// shown as 78. Braking stays in wheel rpm per second.
BikeSpecs::BikeSpecs(const BikeSettings& settings, float wheelRpmAfterStart)
    : MaxSpeed(settings.MaxSpeed * DisplayedSpeedFactor),
      Acceleration(wheelRpmAfterStart * settings.WheelCircumference / 1000 * 60 * DisplayedSpeedFactor),
      Braking(settings.WheelRpmBrakeDecreasePerSecond), Weight(settings.Weight),
      Maneuverability(settings.Maneuverability), LoadCapacity(settings.FakeLoadCapacity)
{
}
}
