/*
 * Holds the readings that simulated and followed bikes share, worked out from the velocity, input
 * and reactive state that the derived classes keep up to date. Those classes also have to call the
 * ground and distance updates once in each physics step, since both count steps.
 */
#include "Client/Player/Bike/Physics/BikePhysics.h"

#include "Client/Player/Bike/Transmission/BikeTransmission.h"
#include "Engine/Base/Time.h"
#include "Engine/Physics/Collider.h"
#include "Engine/Physics/RigidBody.h"

namespace Game
{
DESCRIBE(BikeParts, FIELD(Body), FIELD(MainCollider), FIELD(RidingSurface), FIELD(FrontWheel), FIELD(RearWheel),
         FIELD(Transmission), FIELD(CenterOfMass), FIELD(GroundLayers));

namespace
{
constexpr float PedalThreshold = std::numeric_limits<float>::epsilon();
constexpr int StepsBetweenGroundProbes = 6;
/// In m/s; a bike that is slower covers no distance.
constexpr float CreepSpeed = 0.1f;
}

// BikeTransform() reads _parts, so _parts must stay declared before the two initial values in the
// class.
BikePhysics::BikePhysics(const BikeSettings& settings, const BikeParts& parts)
    : _settings(settings), _parts(parts), _initialPosition(BikeTransform().Position()),
      _initialDirection(BikeTransform().Rotation()), _groundChecker(parts.Body)
{
}

// A crash overrides the pedals, so a held throttle reads as engine braking.
AccelerationState BikePhysics::AccelerationState() const
{
    if (_isCrashed.Value() || std::abs(_input.DriveAxes.Y) <= PedalThreshold)
        return AccelerationState::EngineBraking;
    return _input.DriveAxes.Y > 0 ? AccelerationState::Accelerating : AccelerationState::Braking;
}

float BikePhysics::SpeedKilometersPerHour() const
{
    return SpeedMetersPerSecond() * KilometersPerHourPerMeterPerSecond;
}

float BikePhysics::HorizontalSpeedKilometersPerHour() const
{
    return HorizontalSpeedMetersPerSecond() * KilometersPerHourPerMeterPerSecond;
}

float BikePhysics::TransmissionSpeedKilometersPerHour() const
{
    return Transmission().IsReverse() ? -SpeedKilometersPerHour() : SpeedKilometersPerHour();
}

Observable<BikeCollision> BikePhysics::OnCrash() const
{
    return _onCollision.Filter([](const BikeCollision& collision) { return collision.IsCrash; });
}

Transform& BikePhysics::BikeTransform() const
{
    return Rigidbody().GetTransform();
}

float BikePhysics::MoveDirection() const
{
    // A bike not flagged as moving has no direction, whatever small velocity is left, and so its
    // signed speed is 0.
    const float ahead = _isMoving.Value() ? Dot(Velocity(), BikeTransform().Forward()) : 0;
    return ahead == 0 ? 0 : Math::Sign(ahead);
}

void BikePhysics::UpdateGroundType()
{
    // Leaving the ground shows at once, but the count is kept in the air. After a landing the type
    // can therefore stay None for up to six steps, until the count passes 6 and the ground is
    // probed.
    if (!IsRearWheelGrounded().Value())
        _isOnGroundType.SetValue(GroundPhysicMaterial::None);
    else if (++_currentGroundCheckCount > StepsBetweenGroundProbes)
    {
        _currentGroundCheckCount = 0;
        _isOnGroundType.SetValue(_groundChecker.GetGroundType());
    }
}

void BikePhysics::AddDistance()
{
    // The threshold looks at the whole speed, but only the horizontal part adds distance: 10 m/s
    // over a step of 0.02 s adds 0.2 m.
    if (SpeedMetersPerSecond() > CreepSpeed)
        _totalDistance.SetValue(_totalDistance.Value() + HorizontalSpeedMetersPerSecond() * Time::PhysicsStep);
}
}
