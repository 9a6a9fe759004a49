#pragma once

#include "Client/Player/Bike/NetworkType.h"
#include "Runtime/InitializableComponent.h"

namespace Engine
{
class Collider;
class PhysicsMaterial;
class WheelCollider;
}

namespace Game
{
struct BikeWheelPhysicsParams
{
    Game::NetworkType NetworkType = Game::NetworkType::Local;
};

/// One wheel, beside its `WheelCollider`. It carries the bike and reports the ground; it neither drives nor grips.
class BikeWheelPhysics final : public InitializableComponent<BikeWheelPhysicsParams>
{
    GAME_COMPONENT(BikeWheelPhysics, BikeWheelPhysicsParams)

    // Metres; valid before `Init` too.
    float Radius() const;
    float Circumference() const { return Radius() * 2 * Math::Pi; }
    /// How far the tyre's bottom is above the bike's origin at mid-travel.
    float RestClearance() const;

    /// Negative backwards.
    float Rpm() const { return _rpm; }
    void SetRpm(float rpm) { _rpm = rpm; }
    float Rps() const { return _rpm / 60; }
    float LinearSpeedMetersPerSecond() const { return Rps() * Circumference(); }
    float LinearSpeedToRpm(float kilometersPerHour) const;

    // As of the last `CheckGround`. In the air the normal is zero and the surface none.
    const ReadOnlyProperty<bool>& IsGrounded() const { return _isGrounded; }
    Vector3 GroundNormal() const { return _groundNormal; }
    const ReadOnlyProperty<Ref<Collider>>& SurfaceInContact() const { return _surfaceInContact; }

    // What the view shows, as of the last `UpdateMesh`: 0 is fully compressed; the hub's way from mid-travel; its spin.
    float SuspensionExtensionPercent() const { return _suspensionExtensionPercent; }
    Vector3 LocalPositionDelta() const { return _localPositionDelta; }
    Quaternion LocalRotation() const { return Quaternion::FromAngleAxis(_rotationDegree, Vector3::Right); }

    /// A small solid above the hub that keeps the wheel out of what its suspension cannot see. Local wheels only.
    Ref<Collider> AntiPenetrationCollider() const { return _antiPenetrationCollider; }

    void CheckGround();
    void UpdateMesh();

protected:
    void Init() override;

private:
    WheelCollider& Wheel() const;
    void CreateAntiPenetrationCollider();
    void RestoreLandingSpeed();

    /// The surface of the anti-penetration collider.
    Ref<PhysicsMaterial> _physicMaterial;

    mutable Ref<WheelCollider> _wheelCollider;
    Ref<Collider> _antiPenetrationCollider;
    ReactiveProperty<bool> _isGrounded;
    ReactiveProperty<Ref<Collider>> _surfaceInContact;
    Vector3 _groundNormal;
    Vector3 _localPositionDelta;
    std::optional<Vector3> _velocityToBeRestoredAfterGroundHit;
    float _rpm = 0;
    float _rotationDegree = 0;
    float _suspensionExtensionPercent = 0.5f;
};

}
