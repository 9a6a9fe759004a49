/*
 * Rides the local bike: on each physics step it works out the body's velocity and local spin from
 * the tyre's speed, grip, slope, steering and slide. `FixedTick` reads both wheels, runs the
 * transmission, then `Ride`, and ends with `PublishStep`, which stores the contact, velocity and
 * rotation that the next step and the contact handlers compare with. Until then the grounded
 * properties lag the wheels by a step. A crashed bike skips `Ride`, but its wheels are still read
 * and its state is still published.
 */
#include "Client/Player/Bike/Physics/LocalBikePhysics.h"

#include "Client/Player/Bike/Transmission/BikeTransmission.h"
#include "Engine/Base/Time.h"
#include "Engine/Device/Preferences.h"
#include "Engine/Physics/Physics.h"
#include "Engine/Physics/RigidBody.h"
#include "Engine/Reactive/ClockStreams.h"
#include "RealtimeNetwork/Sync/SyncBikePhysics.h"

namespace Game
{
namespace
{
/// The preference that is 0 where probing the kind of ground costs too much.
constexpr std::string_view GroundCheckKey = "IsGroundCheck";
/// In m/s. A tyre that leaves the ground faster than this does not drive. It may brush the back of a ramp as it flies
/// off, and being brought up to speed along that face would fling the bike forward.
constexpr float TakeOffSpeed = 3;

/// The length of `vector` along `direction`; negative against it.
float SignedLengthAlong(Vector3 vector, Vector3 direction)
{
    const Vector3 part = Project(vector, direction);
    return part.Length() * Math::Sign(Dot(direction, part));
}
}

LocalBikePhysics::LocalBikePhysics(const BikeSettings& settings, const BikeParts& parts) : BikePhysics(settings, parts)
{
    RigidBody& body = Rigidbody();
    Streams::EveryPhysicsStep().Subscribe([this] { FixedTick(); }).AddTo(_disposables);
    body.OnContactBegun().Subscribe([this](const Contact& contact) { OnContactBegun(contact); }).AddTo(_disposables);
    body.OnContactContinuing()
        .Subscribe([this](const Contact& contact) { OnContactContinuing(contact); })
        .AddTo(_disposables);
    body.OnContactEnded()
        .Subscribe([this](const Contact& contact) {
            _collisionExit.Execute({SpeedKilometersPerHour(), contact, _isCrashed.Value()});
        })
        .AddTo(_disposables);
    body.OnTriggerEntered()
        .Subscribe([this](Ref<Collider> trigger) { _onTriggerEntered.Execute(trigger); })
        .AddTo(_disposables);
    _isOnGroundType
        .Subscribe([this](GroundPhysicMaterial ground) {
            // Sets only the target and restarts the clock, so `UpdateGroundTraction` blends
            // towards the new grip instead of jumping to it; a kind with no entry gets the default
            // coefficients.
            const TractionCoefficients* traction = _settings.Tractions.Find(ground);
            _newGroundTraction = traction ? *traction : TractionCoefficients();
            _timeOnNewGround = 0;
        })
        .AddTo(_disposables);
    SetCrashed(false);
}

Vector3 LocalBikePhysics::Velocity() const
{
    return Rigidbody().Velocity();
}

int LocalBikePhysics::RoundedSpeedKilometersPerHour() const
{
    return Math::RoundToInt(SpeedKilometersPerHour() * DisplayedSpeedFactor);
}

Vector3 LocalBikePhysics::GetGroundNormal() const
{
    if (IsFrontWheelGrounded())
        return FrontWheel().GroundNormal();
    if (IsRearWheelGrounded().Value())
        return RearWheel().GroundNormal();
    // In the air there is no surface, so world up stands in, or down for an overturned bike.
    return BikeTransform().Up().Y >= 0 ? Vector3::Up : Vector3::Down;
}

Vector3 LocalBikePhysics::GetAdditionalGravity() const
{
    const bool isRising = !_isAnyWheelGrounded.Value() && Velocity().Y > 0;
    return isRising ? Vector3::Down * _settings.AdditionalGravity : Vector3::Zero;
}

float LocalBikePhysics::GetSpeedProjectionOnGround() const
{
    return ProjectOnPlane(Velocity(), GetGroundNormal()).Length() * KilometersPerHourPerMeterPerSecond;
}

void LocalBikePhysics::SetInput(const BikeInputSnapshot& input)
{
    // Angles add up from step to step, so one value that is no number would stay in them for good.
    const auto axis = [](float value) { return std::isnan(value) ? 0 : Math::Clamp(value, -1, 1); };
    _input = {{axis(input.DriveAxes.X), axis(input.DriveAxes.Y)}, axis(input.WheelsAxis), input.FastBraking};
}

void LocalBikePhysics::UpdateManeuverability()
{
    _maneuverabilityBonus = _settings.Maneuverability - _settings.BaseManeuverability;
}

void LocalBikePhysics::SyncPlayerNetworkData(SyncBikePhysics& record, bool)
{
    record.GetTransform().SetPose(BikeTransform().Position(), BikeTransform().Rotation());
    record.UpdateBikePhysics(_isAnyWheelGrounded.Value(), IsRearWheelGrounded().Value(), _leanAngle, _steerAngle,
                             WheeleeVisualAngle(), Velocity(), _isDrifting.Value());
}

void LocalBikePhysics::FixedTick()
{
    if (!IsReady())
        return;
    FrontWheel().CheckGround();
    RearWheel().CheckGround();
    Vector3 spin = Rigidbody().LocalAngularVelocity();
    _signedSlopeAngle = SignedAngle(RearWheel().GroundNormal(), Vector3::Up, BikeTransform().Right());
    if (Preferences::GetInt(GroundCheckKey, 1) == 1)
        UpdateGroundType();

    const bool isRearGrounded = IsRearWheelGrounded().Value();
    const bool isAnyGrounded = isRearGrounded || IsFrontWheelGrounded();
    // The properties hold the last step's contact until `PublishStep`, so this catches a take-off,
    // a touchdown and a rear wheel that changes while the front stays down.
    if (isAnyGrounded != _isAnyWheelGrounded.Value() || isRearGrounded != _wasRearWheelGrounded)
    {
        SyncRearWheelRpmWithBikeSpeed();
        if (!isAnyGrounded)
            spin = Vector3::Zero; // a jump keeps the attitude that the ramp gave it
    }

    UpdateTransmission();
    if (!_isCrashed.Value())
        Ride(spin);
    FrontWheel().UpdateMesh();
    RearWheel().UpdateMesh();
    PublishStep();
}

bool LocalBikePhysics::IsReady() const
{
    return _parts.Body && Rigidbody().GetSceneObject().IsActiveInScene() && Transmission().IsInitialized().Value() &&
           FrontWheel().IsInitialized().Value() && RearWheel().IsInitialized().Value();
}

void LocalBikePhysics::UpdateTransmission()
{
    // By the last step's contact: on the step of a touchdown the time in the air still grows, and
    // the transmission runs again from the next step.
    if (!_isAnyWheelGrounded.Value())
    {
        _timeInAir += Time::PhysicsStep;
        return;
    }
    _timeInAir = 0;
    Transmission().FastBraking = _input.FastBraking;
    Transmission().Tick();
}

void LocalBikePhysics::Ride(Vector3 spin)
{
    // Friction and traction feed `UpdateVelocity`, which also works out the slide that
    // `UpdateDriftAngularVelocity` needs. That one scales the yaw in `spin`, so it comes after
    // steering.
    UpdateSlopeFriction();
    UpdateGroundTraction();
    UpdateVelocity();
    ApplyUnstuckGravity();
    UpdateSteering(spin);
    UpdateLean(spin);
    UpdatePitch(spin);
    UpdateDriftAngularVelocity(spin);
    // A spin that is NaN or infinite is dropped, and the body keeps the one it had.
    if (spin.IsFinite())
        Rigidbody().SetLocalAngularVelocity(spin);
}

void LocalBikePhysics::PublishStep()
{
    _wasRearWheelGrounded = IsRearWheelGrounded().Value();
    _isAnyWheelGrounded.SetValue(_wasRearWheelGrounded || IsFrontWheelGrounded());
    _isAllWheelsGrounded.SetValue(_wasRearWheelGrounded && IsFrontWheelGrounded());
    if (!_isAllWheelsGrounded.Value())
        EndDrift();
    _isMoving.SetValue(RoundedSpeedKilometersPerHour() > 0);
    _isBraking.SetValue(_input.IsBraking());
    _onPhysicsUpdated.Execute();

    // Stored after the subscribers have run, so a velocity they set is included; the contact
    // handlers take it for the velocity before an impact.
    _velocityInPreviousFrame = Velocity();
    // While an impact lasts, the rotation from before it is held: a count of 5 freezes it for five
    // steps, and the sixth stores a new one.
    if (_impactStepsLeft > 0)
        --_impactStepsLeft;
    else
        _rotationBeforeImpact = Rigidbody().Rotation();
    _isMovingBackward.SetValue(MoveDirection() < 0);
    _timeOnNewGround += Time::PhysicsStep;
    AddDistance();
}

void LocalBikePhysics::UpdateSlopeFriction()
{
    const float slope = Angle(RearWheel().GroundNormal(), Vector3::Up);
    // With the rear wheel off the ground the share is 0, so `ApplyUnstuckGravity` adds its full
    // amount if the front wheel still touches.
    _slopeFrictionPercent = IsRearWheelGrounded().Value() ? _settings.SlopeFrictionCurve.Evaluate(slope) : 0;
}

void LocalBikePhysics::UpdateGroundTraction()
{
    const bool isLosingGrip = _currentGroundTraction.SpeedCoefficient > _newGroundTraction.SpeedCoefficient;
    const Curve& change = isLosingGrip ? _settings.TractionChangeSpeed : _settings.TractionChangeSpeedRecovery;
    // The share is of the gap that is left, on each step: at 0.1, a coefficient going from 1 to
    // 0.6 is 0.96, then 0.924.
    const float share = change.Evaluate(_timeOnNewGround);
    for (const auto value : {&TractionCoefficients::SpeedCoefficient, &TractionCoefficients::AccelerationCoefficient,
                             &TractionCoefficients::DecelerationCoefficient})
        _currentGroundTraction.*value = Math::Lerp(_currentGroundTraction.*value, _newGroundTraction.*value, share);
}

void LocalBikePhysics::UpdateVelocity()
{
    Vector3 velocity = Velocity();
    if (IsRearWheelCarrying())
        velocity = DrivenVelocity(velocity);
    else if (IsFrontWheelGrounded() && WheeleeVisualAngle() > 0)
        velocity = MoveTowards(velocity, Vector3::Zero, _settings.StoppieSlowingSpeed * Time::PhysicsStep);
    UpdateDriftVelocity(velocity);

    _velocityDelta = velocity - _velocityInPreviousFrame;
    Rigidbody().SetVelocity(velocity);
}

Vector3 LocalBikePhysics::DrivenVelocity(Vector3 velocity) const
{
    if (Dot(velocity, RearWheel().GroundNormal()) > TakeOffSpeed)
        return velocity;
    const Vector3 ahead = ProjectOnPlane(BikeTransform().Forward(), RearWheel().GroundNormal()).Normalized();
    const float tyreSpeed = RearWheel().LinearSpeedMetersPerSecond() * _currentGroundTraction.SpeedCoefficient;
    // The push closes the gap between tyre and bike: a tyre at 20 m/s with a speed coefficient of
    // 0.9 aims at 18, so a bike at 15 gets 3, or 1.5 at half slope friction. A tyre slower than
    // that gives a negative push and brakes the bike.
    Vector3 push = ahead * (tyreSpeed - SignedLengthAlong(velocity, ahead)) * _slopeFrictionPercent;
    if (AccelerationState() != AccelerationState::Braking && _signedSlopeAngle > 0)
        push *= _settings.SlopeAngleAcceleration.Evaluate(_signedSlopeAngle);
    // The turn factor scales the whole velocity on each step, so it adds up: 0.99 leaves about 60%
    // after 50 steps.
    return (velocity + push * _currentGroundTraction.AccelerationCoefficient) *
           _settings.MaxSpeedPerTurnAngle.Evaluate(std::abs(_steerAngle));
}

// Where grip is missing, that share of gravity acts a second time, so that a bike does not cling to a steep slope.
void LocalBikePhysics::ApplyUnstuckGravity()
{
    if (!_isAnyWheelGrounded.Value())
        return;
    const Vector3 gravity = Physics::Gravity() + GetAdditionalGravity();
    Rigidbody().SetVelocity(Velocity() + gravity * Time::PhysicsStep * (1 - _slopeFrictionPercent));
}

void LocalBikePhysics::SyncRearWheelRpmWith(Vector3 velocity)
{
    const Vector3 normal = IsRearWheelGrounded().Value() ? RearWheel().GroundNormal() : BikeTransform().Up();
    const float speed = SignedLengthAlong(velocity, Cross(BikeTransform().Right(), normal));
    // On loose ground the tyre outruns the bike. Without that slip, every hop would cost the bike that share again.
    const float grip = _currentGroundTraction.SpeedCoefficient;
    // Undoes the coefficient in `DrivenVelocity`, so that a synced tyre neither pushes nor brakes:
    // 16 m/s at a grip of 0.8 gives 20 m/s, or 600 rpm at 2 m round. A grip of 0 must not be
    // divided by.
    const float tyreSpeed = grip > 0 ? speed / grip : speed;
    Transmission().CatchUpWithRearWheel(tyreSpeed / RearWheel().Circumference() * 60);
}

const DriftGroundPhysicSetting* LocalBikePhysics::DriftSettings() const
{
    // `None` is the entry for a rolling bike. Without it the result is null even when braking;
    // without the braking entry, a braking bike drifts as a rolling one.
    const DriftGroundPhysicSetting* rolling = _settings.DriftGrounds.Find(GroundPhysicMaterial::None);
    if (!rolling || !_input.IsBraking())
        return rolling;
    const DriftGroundPhysicSetting* braking = _settings.DriftGrounds.Find(GroundPhysicMaterial::RoadStopDrifting);
    return braking ? braking : rolling;
}

void LocalBikePhysics::UpdateDriftVelocity(Vector3& velocity)
{
    const DriftGroundPhysicSetting* drift = DriftSettings();
    if (!drift || !_isAnyWheelGrounded.Value())
        return;
    // Only across the ground: the heave of a landing or of a ramp's foot is no slide.
    const Vector3 sideways = Project(velocity, Cross(GetGroundNormal(), BikeTransform().Forward()));
    const Vector3 ahead = velocity - sideways;

    // Grip takes only the slide beyond this. At 36 km/h per second and a step of 0.02 s, 0.2 m/s
    // is kept: a slide of 2 m/s loses 1.8, one of 0.1 nothing.
    const float slipKept = drift->DriftDeceleration / KilometersPerHourPerMeterPerSecond * Time::PhysicsStep;
    const Vector3 gripped = MoveTowards(sideways.WithY(0), Vector3::Zero, slipKept);
    velocity -= gripped * _slopeFrictionPercent * _currentGroundTraction.DecelerationCoefficient;

    if (_isAllWheelsGrounded.Value())
        UpdateDrift(velocity, ahead, sideways);
}

// A drift gives back the slide that grip has just taken, and the more of it the further the bike leans.
void LocalBikePhysics::UpdateDrift(Vector3& velocity, Vector3 ahead, Vector3 sideways)
{
    const DriftGroundPhysicSetting& drift = *DriftSettings();
    const Vector3 forward = BikeTransform().Forward();
    const float groundSpeed = GetSpeedProjectionOnGround();
    const float slipAngle = Angle(velocity, forward);

    // A slide of 2 m/s with a multiplier of 0.5 grows to 3, then is capped by the speed ahead: 20
    // m/s at a limit of 0.1 leaves 2.
    Vector3 slide = sideways * (drift.DriftVelocityMultiplier.Evaluate(groundSpeed) + 1);
    slide = slide.Normalized() * std::min(ahead.Length() * drift.DriftVelocityLimit, slide.Length());
    if (_input.DriveAxes.Y <= Math::Epsilon)
        slide -= slide * drift.DriftVelocityDeceleration;
    _driftVelocityMagnitude = slide.Length();

    const bool isDrifting = _driftVelocityMagnitude > drift.DriftStarter;
    const Vector3 normal = GetGroundNormal();
    if (isDrifting && (_leanAngle == 0 || Math::Sign(SignedAngle(velocity, forward, normal)) == Math::Sign(_leanAngle)))
    {
        const float fullLean = _settings.MaxLeanAnglePerSpeed.Evaluate(groundSpeed);
        // Leaning 15 of 45 degrees gives back a third of the slide, an upright bike none.
        velocity = ahead + slide * Math::InverseLerp(0, fullLean, Angle(BikeTransform().Up(), normal));
    }
    velocity *= drift.DriftVelocityDecelerationPerAngle.Evaluate(slipAngle);
    // Holds the slide's speed in m/s, not a flag; it is set even where the lean denied the slide
    // above.
    _isDrifting.SetValue(isDrifting ? _driftVelocityMagnitude : 0);
}

// The extra yaw turns the bike further than its velocity, which keeps the slide alive.
void LocalBikePhysics::UpdateDriftAngularVelocity(Vector3& spin) const
{
    const DriftGroundPhysicSetting* drift = DriftSettings();
    const bool isSliding = _isDrifting.Value() > Math::Epsilon || _isBraking.Value();
    const float speed = Velocity().Length();
    if (!drift || !isSliding || !_isAllWheelsGrounded.Value() || speed <= Math::ShortestDirection)
        return;
    // A slide of 4 m/s at a speed of 10 is 0.4; with a limit of 0.1 and a multiplier of 2, the yaw
    // grows by 60%. A negative boost counts as 0, so the yaw is not reduced.
    const float boost = (_driftVelocityMagnitude / speed - drift->DriftAngularLimit) * drift->DriftAngularMultiplier;
    spin.Y *= 1 + std::max(boost, 0.0f);
}

void LocalBikePhysics::EndDrift()
{
    // Both are cleared, since the drift yaw reads the magnitude while braking even with
    // `_isDrifting` at 0.
    _driftVelocityMagnitude = 0;
    _isDrifting.SetValue(0);
}
}
