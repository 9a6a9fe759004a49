#pragma once

#include "Client/Player/Bike/Physics/BikePhysics.h"

namespace Game
{
/// The arcade model of the bike that the player rides. The wheels only carry it: every step writes the body's velocity
/// and rotation from the rear wheel's rpm, the ground and the input. Once it has crashed, it is left to the engine.
///
/// The order inside the step is part of the feel. `IsAnyWheelGrounded` and `IsAllWheelsGrounded` change at its end, so
/// during the step they tell of the one before, while the wheels themselves tell of this one.
class LocalBikePhysics final : public BikePhysics
{
public:
    /// It steps from when the wheels and the transmission are initialised.
    LocalBikePhysics(const BikeSettings& settings, const BikeParts& parts);

    Vector3 Velocity() const override;
    int RoundedSpeedKilometersPerHour() const override;
    const ReadOnlyProperty<bool>& IsRearWheelGrounded() const override { return RearWheel().IsGrounded(); }
    Vector3 GetGroundNormal() const override;
    Vector3 GetAdditionalGravity() const override;
    /// 0..1: the grip that the slope leaves, and how well the bike goes where it points while it steers on the ground.
    float SlopeFrictionPercent() const { return _slopeFrictionPercent; }
    float SteerFrictionPercent() const { return _steerFrictionPercent; }

    void SetInput(const BikeInputSnapshot& input) override;
    void CrushBike() override;
    void ResetState(Vector3 position, Quaternion rotation) override;
    void UpdateManeuverability() override;
    void SyncPlayerNetworkData(SyncBikePhysics& record, bool isForce) override;
    /// Spins the rear wheel as the ground would at that velocity.
    void SyncRearWheelRpmWith(Vector3 velocity);

private:
    /// A turn in the air about one axis, which dies away after its control is let go.
    struct AirSpin
    {
        /// The rate after this step, in rad/s.
        float Step(float rate, float control, float fullRate, float sensitivity, const Curve& inertia);

        float HeldRate = 0;
        float SecondsSinceRelease = 0;
    };

    /// It lasts for as long as the bike touches the thing, with no more than a moment in between.
    struct Hit
    {
        Ref<SceneObject> Thing;
        Vector3 Front;
        double LastTouch = 0;
    };

    // LocalBikePhysics.cpp: the step, the drive and the drift.
    void FixedTick();
    bool IsReady() const;
    void UpdateTransmission();
    void Ride(Vector3 spin);
    void PublishStep();
    void UpdateSlopeFriction();
    void UpdateGroundTraction();
    void UpdateVelocity();
    Vector3 DrivenVelocity(Vector3 velocity) const;
    void ApplyUnstuckGravity();
    void SyncRearWheelRpmWithBikeSpeed() { SyncRearWheelRpmWith(_velocityInPreviousFrame); }
    void UpdateDriftVelocity(Vector3& velocity);
    void UpdateDrift(Vector3& velocity, Vector3 ahead, Vector3 sideways);
    void UpdateDriftAngularVelocity(Vector3& spin) const;
    const DriftGroundPhysicSetting* DriftSettings() const;
    void EndDrift();
    /// In km/h.
    float GetSpeedProjectionOnGround() const;
    bool IsFrontWheelGrounded() const { return FrontWheel().IsGrounded().Value(); }
    /// On the ground and not lifted by a stoppie: only then can the bike be driven, steered and leant.
    bool IsRearWheelCarrying() const { return IsRearWheelGrounded().Value() && WheeleeVisualAngle() <= 0; }

    // LocalBikeRotation.cpp. `spin` is the angular velocity being built: x pitch, y yaw, z roll, in rad/s.
    void UpdateSteering(Vector3& spin);
    void UpdateSteerAngle();
    void TurnOnGround(Vector3& spin);
    void UpdateLean(Vector3& spin);
    void UpdateLeanAngle(float groundSpeed);
    void UpdatePitch(Vector3& spin);
    void UpdateWheelLift();
    void LowerLiftedWheelInAir();

    // LocalBikeContacts.cpp
    void OnContactBegun(const Contact& contact);
    void OnContactContinuing(const Contact& contact);
    void OnGroundLikeContact(const BikeCollision& collision, Vector3 normal, bool isLanding);
    void TellHit(const BikeCollision& collision, Vector3 normal);
    bool ContinuesHit(const Contact& contact, Vector3 normal);
    void StallAgainst(Vector3 normal);
    void TakeBackRearing(float drivenSide);
    Vector3 GetHitNormal(const Contact& contact) const;
    bool IsWheelGuard(Ref<Collider> collider) const;
    void SetCrashed(bool isCrashed);

    Vector3 _velocityInPreviousFrame;
    /// Contacts are told after the solver has turned the bike, and are judged by how it met them.
    Quaternion _rotationBeforeImpact;
    /// One impact takes several steps, in which one collider after the other meets the obstacle.
    int _impactStepsLeft = 0;
    bool _wasRearWheelGrounded = false;
    /// The share of grip that the slope leaves; 0 without the rear wheel.
    float _slopeFrictionPercent = 0;
    float _steerFrictionPercent = 0;
    float _maneuverabilityBonus = 0;
    TractionCoefficients _newGroundTraction;
    float _timeOnNewGround = 0;
    float _timeInAir = 0;
    AirSpin _airPitch;
    AirSpin _airYaw;
    /// The slide in m/s, also while it is too small to count as a drift.
    float _driftVelocityMagnitude = 0;
    std::optional<Contact> _lastCollision;
    std::vector<Hit> _hits;
    bool _hasBeenRidden = false;
};
}
