// Steering, lean and pitch of `LocalBikePhysics`.

#include "Client/Player/Bike/Physics/LocalBikePhysics.h"
#include "Engine/Base/Time.h"
#include "Engine/Physics/RigidBody.h"

namespace Game
{
namespace
{
/// To full lock, in seconds, whatever the settings say.
constexpr float ShortestSteerTime = 0.1f;
/// In km/h; below it, steering no longer changes the lean.
constexpr float SlowestLeaningSpeed = 0.1f;
/// A slide leans the bike as far as a turn at this many times its speed.
constexpr float SlideLeanSpeedFactor = 3;
/// In m/s.
constexpr float SlowestStoppieSpeed = 1;
/// A lifted wheel comes down this many times as fast as it goes up.
constexpr float DropSpeedFactor = 2;

// A control within `Math::Epsilon` of zero counts as let go, whichever side it is on.
bool IsActive(float axis)
{
    return std::abs(axis) > Math::Epsilon;
}

/// Degrees in one step. The easier the rear lifts at a speed, the slower it comes down.
float RearDrop(float liftFactor, float liftSpeed)
{
    // The floor of one half keeps the drop from stalling: a factor of 0.2 gives 0.8 * 2 = 1.6
    // times the lift speed, a factor of 0.9 gives 0.5 * 2, the lift speed itself.
    return std::max(1 - liftFactor, 0.5f) * DropSpeedFactor * liftSpeed * Time::PhysicsStep;
}
}

// While the control is held, the passed rate moves towards its target and the result is stored.
// After release the stored rate is scaled by the curve and `rate` no longer counts. A fresh spin
// holds 0, so without any control in a flight the result is 0, however the bike was turning at
// take-off.
float LocalBikePhysics::AirSpin::Step(float rate, float control, float fullRate, float sensitivity,
                                      const Curve& inertia)
{
    if (!IsActive(control))
    {
        SecondsSinceRelease += Time::PhysicsStep;
        return HeldRate * inertia.Evaluate(SecondsSinceRelease);
    }
    SecondsSinceRelease = 0;
    HeldRate = Math::MoveTowards(rate, fullRate * control, sensitivity * Time::PhysicsStep);
    return HeldRate;
}

void LocalBikePhysics::UpdateSteering(Vector3& spin)
{
    // Stays 0 unless `TurnOnGround` measures it, so nothing of the last contact lingers in the air
    // or in a stoppie.
    _steerFrictionPercent = 0;
    // Comes before the branches: the angle keeps moving in the air, and `TurnOnGround` needs the
    // one of this step.
    UpdateSteerAngle();
    if (!IsFrontWheelGrounded() && !IsRearWheelGrounded().Value())
    {
        spin.Y = _airYaw.Step(spin.Y, _input.DriveAxes.X, _settings.MaxSteerSpeedInAir, _settings.SteerSensitivityInAir,
                              _settings.SteerInertiaInAir);
        return;
    }
    // Forgets the held rate, or the turn of the last jump would go on dying away in the next one.
    _airYaw = {};
    if (IsRearWheelCarrying())
        TurnOnGround(spin);
}

void LocalBikePhysics::UpdateSteerAngle()
{
    const auto withBonus = [this](const Curve& curve, float speed, float weight) {
        // The weight says how much of the bonus reaches a curve: a bonus of 0.2 at a weight of 0.5
        // multiplies it by 1.1.
        return curve.Evaluate(speed) * (1 + _maneuverabilityBonus * weight);
    };
    const BikeSettings& bike = _settings;
    const float steering = _input.DriveAxes.X;
    const float speed = SpeedKilometersPerHour();
    const float groundSpeed = _isAnyWheelGrounded.Value() ? GetSpeedProjectionOnGround() : 0;
    // False as well when either factor is 0, so the first step out of the straight position, and
    // the way back after letting go, use the recovery curves.
    const bool isTurningIn = steering * _steerAngle > 0;

    const float limit =
        isTurningIn ? withBonus(bike.MaxTurnAnglePerSpeed, groundSpeed, bike.MaxTurnAnglePerSpeedManev)
                    : withBonus(bike.MaxTurnAngleRecoveryPerSpeed, groundSpeed, bike.MaxTurnAngleRecoveryPerSpeedManev);
    const float seconds = isTurningIn
                              ? withBonus(bike.TimeToSteerCurve, speed, bike.TimeToSteerCurveManev)
                              : withBonus(bike.TimeToSteerRecoveryCurve, speed, bike.TimeToSteerRecoveryCurveManev);
    // A limit of 30 degrees reached in 0.3 s gives 100 degrees per second. The shortest time also
    // keeps a curve that reads 0 from dividing by zero.
    const float rate = limit / std::max(ShortestSteerTime, seconds);
    // The limit changes with speed, so the old angle is clamped first: one that has become too
    // wide is cut at once instead of easing back.
    _steerAngle =
        Math::MoveTowardsAngle(Math::Clamp(_steerAngle, -limit, limit), limit * steering, rate * Time::PhysicsStep);
}

// A bicycle without slip: the front wheel goes where it points, and the bike turns about the rear one to follow.
void LocalBikePhysics::TurnOnGround(Vector3& spin)
{
    const Vector3 normal = FrontWheel().GroundNormal();
    const Vector3 wheelbase = FrontWheel().GetTransform().Position() - RearWheel().GetTransform().Position();
    const Vector3 heading = ProjectOnPlane(wheelbase, normal);
    // The cosine between path and heading, without its sign: 1 when rolling straight forwards or
    // backwards, 0 when sliding fully sideways, where steering then turns nothing.
    const float alignment = std::abs(Dot(ProjectOnPlane(Velocity(), normal).Normalized(), heading.Normalized()));
    _steerFrictionPercent = alignment;

    const Vector3 steered = Quaternion::FromAngleAxis(_steerAngle, normal) * wheelbase.Normalized();
    // How far the front wheel goes in this step. With a wheelbase of 1.4 m on flat ground, 30
    // degrees of steering and 0.2 m of advance, the new heading is 1.573 m ahead and 0.1 m aside,
    // a turn of about 3.6 degrees.
    const Vector3 advance = steered * (Time::PhysicsStep * alignment * SpeedMetersPerSecond() * MoveDirection());
    const Vector3 newHeading = ProjectOnPlane(heading + advance, normal);
    // By the tangent: the cosine of a gentle turn is 1 to the last digit, and the steering would come in jerks.
    const float turn = std::atan2(Dot(normal, Cross(heading, newHeading)), Dot(heading, newHeading));

    // The rate that makes exactly this turn within one step.
    spin.Y = turn / Time::PhysicsStep;
    if (!_input.IsBraking()) // under the brake the bike turns and its path does not, which starts a drift
        Rigidbody().SetVelocity(Quaternion::FromAngleAxis(Math::Degrees(turn), normal) * Velocity());
}

void LocalBikePhysics::UpdateLean(Vector3& spin)
{
    const bool isGrounded = _isAnyWheelGrounded.Value();
    // In a stoppie, or on the front wheel alone, both the roll rate and the lean angle stay as
    // they were.
    if (isGrounded && !IsRearWheelCarrying())
        return;
    const float groundSpeed = GetSpeedProjectionOnGround();
    UpdateLeanAngle(groundSpeed);
    // Early in a jump the roll from take-off is kept, while the lean angle above already moves on,
    // so that balancing starts from a current value.
    if (!isGrounded && _timeInAir < _settings.TimeToBalanceLeanInAir)
        return;

    const Vector3 up = BikeTransform().Up();
    const Vector3 forward = BikeTransform().Forward();
    // With a minimum of 40 and a delta of 20, a speed of 50 km/h is halfway from the world's
    // vertical to the ground's normal, so a fast bike stands square to a steep wall.
    const float ontoGround = Math::InverseLerp(0, _settings.SpeedDeltaForMergeLeanNormals,
                                               groundSpeed - _settings.MinSpeedToVerticalSurface);
    // An overturned bike is balanced towards straight down, its nearer vertical, instead of being
    // rolled all the way round.
    const Vector3 upright = Lerp(up.Y > 0 ? Vector3::Up : Vector3::Down, GetGroundNormal(), ontoGround);
    const Vector3 leant = Quaternion::FromAngleAxis(-_leanAngle, forward) * ProjectOnPlane(upright, forward);
    // Closes the whole gap in one step, which the clamp below then slows: 1 degree in a step of
    // 0.02 s would already be 50 degrees per second.
    const float rate = SignedAngle(up, leant, forward) / Time::PhysicsStep;
    spin.Z = Math::Radians(Math::Clamp(rate, -_settings.LeanSensitivityInAir, _settings.LeanSensitivityInAir));
}

// The lean follows the steering, or the slide where that asks for more.
void LocalBikePhysics::UpdateLeanAngle(float groundSpeed)
{
    const float steering = _input.DriveAxes.X;
    // The sine of the angle between path and heading: 0 when going straight, and 1 or -1 when
    // fully sideways.
    const float slide = Dot(BikeTransform().Right(), Velocity().Normalized());
    const float slideLean = -slide * _settings.MaxLeanAnglePerSpeed.Evaluate(SlideLeanSpeedFactor * groundSpeed);
    const float fullLean = _settings.MaxLeanAnglePerSpeed.Evaluate(groundSpeed) * (1 - std::abs(slide));

    // If both curve readings are 40, a slide of 0.25 leaves 30 for steering against 10 for the
    // slide, so steering leads; from 0.5 on, 20 against 20, the slide does.
    if (!_isAnyWheelGrounded.Value() || std::abs(fullLean) <= std::abs(slideLean))
        _leanAngle = Math::MoveTowardsAngle(_leanAngle, slideLean, _settings.LeanSensitivityInAir * Time::PhysicsStep);
    else if (groundSpeed > SlowestLeaningSpeed || (!IsActive(steering) && _steerAngle == 0))
    {
        const float fullLock = _settings.MaxTurnAnglePerSpeed.Evaluate(groundSpeed);
        // The share of full lock becomes the share of full lean: 15 of 30 degrees gives half. A
        // curve that reads 0 would otherwise divide by zero.
        _leanAngle = fullLock == 0 ? 0 : fullLean * (_steerAngle / fullLock);
    }

    // Steering against the lean during a drift sets the bike upright at once, without easing.
    const bool isCountersteering = Math::Sign(steering) != Math::Sign(_leanAngle);
    if (isCountersteering && _isDrifting.Value() > Math::Epsilon)
        _leanAngle = 0;
}

void LocalBikePhysics::UpdatePitch(Vector3& spin)
{
    if (!_isAnyWheelGrounded.Value())
    {
        LowerLiftedWheelInAir();
        spin.X = _airPitch.Step(spin.X, _input.WheelsAxis, _settings.MaxPitchSpeedInAir,
                                _settings.PitchSensitivityInAir, _settings.PitchInertiaInAir);
        return;
    }
    // As with `_airYaw`, the next flight must not inherit a held rate.
    _airPitch = {};
    _pitchAngle = _input.WheelsAxis;
    // Climbing and descending read alike: a nose 20 degrees up is 70 from the vertical, one 20
    // down is 110, and both give 20.
    _slopeAngle = std::abs(Angle(BikeTransform().Forward(), Vector3::Up) - 90);
    UpdateWheelLift();
}

// One signed angle serves both lifts: positive is a stoppie, negative a wheelie. A lifted wheel
// has to come down to 0 before the other can rise. Whenever the conditions for lifting fail, even
// with the control still held, the wheel sinks.
void LocalBikePhysics::UpdateWheelLift()
{
    const BikeSettings& bike = _settings;
    const float control = _input.WheelsAxis;
    const float angle = _wheeleeVisualAngle;
    const float speed = RoundedSpeedKilometersPerHour();

    if (control > Math::Epsilon && angle >= 0 && IsFrontWheelGrounded() && Velocity().Length() > SlowestStoppieSpeed)
    {
        const float lift = bike.StoppieLiftingByBikeSpeed.Evaluate(speed) * bike.StoppieLiftSpeed * Time::PhysicsStep;
        // The cap comes before the crash test, so a maximum below the crash angle means that a
        // stoppie cannot crash the bike.
        _wheeleeVisualAngle = std::min(angle + control * lift, bike.StopieMaxAngle);
        if (_wheeleeVisualAngle >= bike.StopieCrashAngle)
            CrushBike();
    }
    else if (control < -Math::Epsilon && IsRearWheelCarrying() && RearWheel().Rpm() > 0)
    {
        const float lift = bike.WheeleLiftingByBikeSpeed.Evaluate(speed) * bike.WheeleLiftSpeed * Time::PhysicsStep;
        // The control is negative here, so adding it takes the angle further below zero.
        _wheeleeVisualAngle = std::max(angle + control * lift, -bike.WheeleMaxAngle);
        if (-_wheeleeVisualAngle >= bike.WheeleCrashAngle)
            CrushBike();
    }
    else if (angle < 0)
    {
        const float drop = DropSpeedFactor * std::abs(bike.WheeleLiftSpeed) * Time::PhysicsStep;
        _wheeleeVisualAngle = std::min(angle + drop, 0.0f);
    }
    else if (angle > 0)
    {
        const float drop = RearDrop(bike.StoppieLiftingByBikeSpeed.Evaluate(speed), bike.StoppieLiftSpeed);
        _wheeleeVisualAngle = std::max(angle - drop, 0.0f);
        // `std::max` returns exactly 0 at touchdown, so the comparison holds. The rear wheel
        // drives the bike again from here, and a stale rpm would jerk its speed.
        if (_wheeleeVisualAngle == 0)
            SyncRearWheelRpmWithBikeSpeed();
    }
}

void LocalBikePhysics::LowerLiftedWheelInAir()
{
    const float angle = _wheeleeVisualAngle;
    if (angle == 0)
        return;
    const float factor = _settings.WheeleLiftingByBikeSpeed.Evaluate(RoundedSpeedKilometersPerHour());
    // Unlike on the ground, a raised front wheel sinks by the curve: a factor of 0.5 lowers it at
    // the lift speed, a factor of 0 leaves it up.
    const float drop = angle < 0 ? factor * DropSpeedFactor * _settings.WheeleLiftSpeed * Time::PhysicsStep
                                 : RearDrop(factor, _settings.WheeleLiftSpeed);
    _wheeleeVisualAngle = Math::MoveTowards(angle, 0, drop);
}
}
