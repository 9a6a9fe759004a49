#pragma once

#include "Client/Player/Bike/BikeInputSnapshot.h"
#include "Client/Player/Bike/Physics/BikeWheelPhysics.h"
#include "Client/Player/Bike/Physics/GroundChecker.h"
#include "Client/Player/Bike/Settings/BikeSettings.h"
#include "Engine/Physics/Contact.h"
#include "Engine/Reactive/ReactiveCommand.h"
#include "Engine/Scene/Layers.h"

namespace Game
{
class BikeTransmission;
class SyncBikePhysics;

enum class AccelerationState
{
    EngineBraking, ///< neither pedal, or crashed
    Accelerating,
    Braking, ///< which also reverses
};

struct BikeCollision
{
    float SpeedKilometersPerHourBeforeCollision = 0;
    /// None for a crash before the bike has touched anything.
    std::optional<Contact> Collision;
    bool IsCrash = false;
};

/// The pieces of a bike's template that its physics works with.
struct BikeParts
{
    RECORD(BikeParts)

    /// Its object is the bike's root. It turns about its origin, which lies between the tyres' contact points.
    Ref<RigidBody> Body;
    Ref<Collider> MainCollider;
    /// The surface of the main collider until a crash: slippery, so that a wall that is scraped turns the bike away.
    Ref<PhysicsMaterial> RidingSurface;
    Ref<BikeWheelPhysics> FrontWheel;
    Ref<BikeWheelPhysics> RearWheel;
    Ref<BikeTransmission> Transmission;
    /// A child of the root: the centre of mass of a crashed bike.
    Ref<Transform> CenterOfMass;
    /// What another player's bike is kept on top of.
    LayerMask GroundLayers;
};

/// A moving bike as the rest of the game sees it, whether it is simulated here or follows another player.
/// Angles are in degrees. Views only read it.
class BikePhysics : public Object
{
public:
    const BikeSettings& Settings() const { return _settings; }
    BikeTransmission& Transmission() const { return *_parts.Transmission; }
    RigidBody& Rigidbody() const { return *_parts.Body; }
    BikeWheelPhysics& FrontWheel() const { return *_parts.FrontWheel; }
    BikeWheelPhysics& RearWheel() const { return *_parts.RearWheel; }
    /// Where the bike stood before it was first ridden.
    Vector3 InitialPosition() const { return _initialPosition; }
    Quaternion InitialDirection() const { return _initialDirection; }

    const BikeInputSnapshot& Input() const { return _input; }
    Game::AccelerationState AccelerationState() const;

    virtual Vector3 Velocity() const = 0;
    /// What the last step changed of it.
    Vector3 VelocityDelta() const { return _velocityDelta; }
    float SpeedMetersPerSecond() const { return (Velocity() - GetAdditionalGravity()).Length(); }
    float HorizontalSpeedMetersPerSecond() const { return Velocity().XZ().Length(); }
    float SpeedKilometersPerHour() const;
    float HorizontalSpeedKilometersPerHour() const;
    /// Negative while the bike moves backwards.
    float SignedSpeedKilometersPerHour() const { return SpeedKilometersPerHour() * MoveDirection(); }
    /// Negative in reverse gear.
    float TransmissionSpeedKilometersPerHour() const;
    /// What the speedometer shows.
    virtual int RoundedSpeedKilometersPerHour() const = 0;
    /// The present speed as a share of the top speed, 0..1.
    float CurrentSpeedRatio() const { return Math::Clamp01(SpeedKilometersPerHour() / _settings.MaxSpeed); }
    /// Metres since the last reset.
    const ReadOnlyProperty<float>& TotalDistance() const { return _totalDistance; }

    // Positive to the right; the normalised ones are shares of the bike's largest.
    float SteerAngle() const { return _steerAngle; }
    float LeanAngle() const { return _leanAngle; }
    float NormalizedSteerAngle() const { return _steerAngle / _settings.MaxSteerAngle; }
    float NormalizedLeanAngle() const { return _leanAngle / _settings.MaxLeanAngle; }
    /// The wheels axis as of the last step on the ground, -1..1.
    float PitchAngle() const { return _pitchAngle; }
    /// How far the bike points up or down; and the slope under the rear wheel, positive uphill.
    float SlopeAngle() const { return _slopeAngle; }
    float SignedSlopeAngle() const { return _signedSlopeAngle; }
    /// Below 0 a wheelie, above 0 a stoppie. The view turns the model by it; the body stays level.
    float WheeleeVisualAngle() const { return _wheeleeVisualAngle; }

    bool IsMovingForward() const { return MoveDirection() > 0; }
    const ReadOnlyProperty<bool>& IsMovingBackward() const { return _isMovingBackward; }
    const ReadOnlyProperty<bool>& IsMoving() const { return _isMoving; }
    const ReadOnlyProperty<bool>& IsBraking() const { return _isBraking; }
    /// The drift power: the slide in m/s while the bike drifts, else 0.
    const ReadOnlyProperty<float>& IsDrifting() const { return _isDrifting; }
    const ReadOnlyProperty<bool>& IsCrashed() const { return _isCrashed; }

    const ReadOnlyProperty<bool>& IsAnyWheelGrounded() const { return _isAnyWheelGrounded; }
    const ReadOnlyProperty<bool>& IsAllWheelsGrounded() const { return _isAllWheelsGrounded; }
    virtual const ReadOnlyProperty<bool>& IsRearWheelGrounded() const = 0;
    const ReadOnlyProperty<GroundPhysicMaterial>& IsOnGroundType() const { return _isOnGroundType; }
    void SetPhysicGround(GroundPhysicMaterial groundType) { _isOnGroundType.SetValue(groundType); }
    const TractionCoefficients& CurrentGroundTraction() const { return _currentGroundTraction; }
    const auto& FrontWheelSurfaceInContact() const { return FrontWheel().SurfaceInContact(); }
    const auto& RearWheelSurfaceInContact() const { return RearWheel().SurfaceInContact(); }
    /// In the air: world up, or down for a bike that is turned over.
    virtual Vector3 GetGroundNormal() const = 0;
    virtual Vector3 GetAdditionalGravity() const = 0;

    /// Fires at the end of a frame, with the last trigger entered in it.
    Observable<Ref<Collider>> OnTriggerEntered() const { return _onTriggerEntered.SampleAtEndOfFrame(); }
    /// Blows worth showing, and all crashes.
    Observable<BikeCollision> OnCollision() const { return _onCollision; }
    Observable<BikeCollision> OnCrash() const;
    Observable<BikeCollision> MainColliderCollisionStay() const { return _mainColliderCollisionStay; }
    Observable<BikeCollision> OtherColliderCollisionStay() const { return _otherColliderCollisionStay; }
    Observable<BikeCollision> CollisionExit() const { return _collisionExit; }
    /// Fires after each step.
    Observable<> OnPhysicsUpdated() const { return _onPhysicsUpdated; }
    Observable<> OnReset() const { return _onReset; }

    /// Counts from the next step on, until another is set.
    virtual void SetInput(const BikeInputSnapshot& input) = 0;
    virtual void CrushBike() = 0;
    /// Stands the bike there, at rest and in neutral. It is the only way out of a crash.
    virtual void ResetState(Vector3 position, Quaternion rotation) = 0;
    /// Takes over the manoeuvrability bonus of the settings.
    virtual void UpdateManeuverability() = 0;
    /// Once a frame: a local bike writes the record and a remote one follows it, without smoothing if `isForce`.
    virtual void SyncPlayerNetworkData(SyncBikePhysics& record, bool isForce) = 0;
    /// Ends the stepping and the handling of contacts; the readings stay.
    void Dispose() { _disposables.Clear(); }

protected:
    /// `settings` must outlive it, and may change meanwhile.
    BikePhysics(const BikeSettings& settings, const BikeParts& parts);

    Transform& BikeTransform() const;
    /// 1 forwards, -1 backwards, 0 at rest.
    float MoveDirection() const;
    /// Call it once a step; it probes only now and then.
    void UpdateGroundType();
    /// Call it once a step.
    void AddDistance();

    const BikeSettings& _settings;
    const BikeParts _parts;
    Vector3 _initialPosition;
    Quaternion _initialDirection;
    BikeInputSnapshot _input;
    Vector3 _velocityDelta;
    TractionCoefficients _currentGroundTraction;
    float _steerAngle = 0;
    float _leanAngle = 0;
    float _pitchAngle = 0;
    float _slopeAngle = 0;
    float _signedSlopeAngle = 0;
    float _wheeleeVisualAngle = 0;

    ReactiveProperty<float> _totalDistance;
    ReactiveProperty<float> _isDrifting;
    ReactiveProperty<bool> _isCrashed;
    ReactiveProperty<bool> _isMoving;
    ReactiveProperty<bool> _isMovingBackward;
    ReactiveProperty<bool> _isBraking;
    ReactiveProperty<bool> _isAnyWheelGrounded;
    ReactiveProperty<bool> _isAllWheelsGrounded;
    ReactiveProperty<GroundPhysicMaterial> _isOnGroundType;
    ReactiveCommand<Ref<Collider>> _onTriggerEntered;
    ReactiveCommand<BikeCollision> _onCollision;
    ReactiveCommand<BikeCollision> _mainColliderCollisionStay;
    ReactiveCommand<BikeCollision> _otherColliderCollisionStay;
    ReactiveCommand<BikeCollision> _collisionExit;
    ReactiveCommand<> _onPhysicsUpdated;
    ReactiveCommand<> _onReset;
    DisposableGroup _disposables;
    GroundChecker _groundChecker;

private:
    int _currentGroundCheckCount = 0;
};

}
