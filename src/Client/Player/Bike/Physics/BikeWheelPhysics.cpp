/*
 * Turns what the wheel collider reports into ground contact, a suspension position and a spin to
 * draw. `CheckGround` reads the ground and, on touchdown, stores the body's velocity along the
 * surface; a subscription at the end of the physics step hands it back to the body once.
 * `UpdateMesh` turns the wheel by the rpm set from outside, whatever the network type, but moves
 * the suspension and the anti-penetration sphere for local wheels alone.
 */
#include "Client/Player/Bike/Physics/BikeWheelPhysics.h"

#include "Engine/Base/Time.h"
#include "Engine/Physics/Collider.h"
#include "Engine/Physics/RigidBody.h"
#include "Engine/Physics/WheelCollider.h"
#include "Engine/Reactive/ClockStreams.h"

namespace Game
{
DESCRIBE_TYPE(BikeWheelPhysics, Component, FIELD(_physicMaterial));

namespace
{
constexpr float AntiPenetrationRadius = 0.05f;
// 1000 m in 60 minutes: 36 km/h is 600 metres a minute, or 300 rpm for a tyre 2 m round.
constexpr float MetersPerMinutePerKilometerPerHour = 16.666666f;
/// Metres per second.
constexpr float SubStepSpeed = 5;
constexpr int SlowSubSteps = 5;
constexpr int FastSubSteps = 3;
}

void BikeWheelPhysics::Init()
{
    const bool isLocal = InputParams().NetworkType == NetworkType::Local;
    Wheel().SetEnabled(isLocal);
    Wheel().SetSubSteps(SubStepSpeed, SlowSubSteps, FastSubSteps);
    // A pooled bike has served another player before.
    _rpm = 0;
    _localPositionDelta = Vector3::Zero;
    _isGrounded.SetValue(false);
    _surfaceInContact.SetValue(nullptr);
    _velocityToBeRestoredAfterGroundHit.reset();
    if (!isLocal)
        return;

    // Made once and kept when `Init` runs again for a pooled bike.
    if (!_antiPenetrationCollider)
        CreateAntiPenetrationCollider();
    Streams::Every(Phase::PhysicsStepEnd).Subscribe([this] { RestoreLandingSpeed(); }).AddTo(Disposables());
}

float BikeWheelPhysics::Radius() const
{
    return Wheel().Radius();
}

float BikeWheelPhysics::RestClearance() const
{
    return Wheel().Center().Y - Wheel().SuspensionDistance() / 2 - Radius();
}

float BikeWheelPhysics::LinearSpeedToRpm(float kilometersPerHour) const
{
    return kilometersPerHour * MetersPerMinutePerKilometerPerHour / Circumference();
}

void BikeWheelPhysics::CheckGround()
{
    const std::optional<GroundHit> hit = Wheel().Ground();
    _groundNormal = hit ? hit->Normal : Vector3::Zero;
    _surfaceInContact.SetValue(hit ? hit->Collider : nullptr);
    // `_isGrounded` still holds the last check's answer here, so this is true only on touchdown;
    // setting it any earlier would lose the landing.
    if (hit && !_isGrounded.Value())
        _velocityToBeRestoredAfterGroundHit = ProjectOnPlane(Wheel().Body()->Velocity(), hit->Normal);
    _isGrounded.SetValue(hit.has_value());
}

void BikeWheelPhysics::UpdateMesh()
{
    _rotationDegree = Math::Repeat(_rotationDegree + Time::Delta() * Rps() * 360, 360);
    if (InputParams().NetworkType != NetworkType::Local)
        return;
    const WheelCollider& wheel = Wheel();
    const Vector3 compressed = Vector3::Up * (wheel.SuspensionDistance() / 2);
    _suspensionExtensionPercent = wheel.Extension() / wheel.SuspensionDistance();
    // Half the travel up at extension 0, half down at 1: with 0.2 m of travel, 0.05 m of extension
    // is 25% and puts the hub 0.05 m above mid-travel.
    _localPositionDelta = Lerp(compressed, -compressed, _suspensionExtensionPercent);

    if (_antiPenetrationCollider)
        _antiPenetrationCollider->GetTransform().SetLocalPosition(
            wheel.Center() + Vector3::Up * (wheel.Radius() / 2 - wheel.Extension()));
}

WheelCollider& BikeWheelPhysics::Wheel() const
{
    if (!_wheelCollider)
        _wheelCollider = GetSceneObject().Find<WheelCollider>();
    return *_wheelCollider;
}

void BikeWheelPhysics::CreateAntiPenetrationCollider()
{
    SceneObject& wheel = GetSceneObject();
    SceneObject& guard = SceneObject::Create(wheel.Name() + " Anti Penetration Collider", &wheel);
    guard.SetLayer(wheel.Layer());
    guard.GetTransform().SetLocalPosition(Wheel().Center());
    _antiPenetrationCollider = &guard.AddComponent<SphereCollider>(AntiPenetrationRadius);
    _antiPenetrationCollider->SetMaterial(_physicMaterial);
}

// A landing keeps the speed along the ground that the wheel had when it touched down, whatever the impact took.
void BikeWheelPhysics::RestoreLandingSpeed()
{
    const std::optional<Vector3> alongGround = std::exchange(_velocityToBeRestoredAfterGroundHit, std::nullopt);
    if (!alongGround)
        return;
    // Swaps only the part along the stored direction: 7 m/s along and 1 m/s up, with 10 stored,
    // become 10 along and 1 up.
    if (RigidBody* body = Wheel().Body())
        body->SetVelocity(body->Velocity() - Project(body->Velocity(), alongGround->Normalized()) + *alongGround);
}
}
