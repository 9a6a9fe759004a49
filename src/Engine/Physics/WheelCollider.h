#pragma once

#include "Engine/Base/Vector3.h"
#include "Engine/Scene/Component.h"

#include <optional>

namespace Engine::Simulation
{
class Suspension;
}

namespace Engine
{
class Collider;
class RigidBody;

struct GroundHit
{
    Vector3 Point;
    Vector3 Normal;
    Ref<Engine::Collider> Collider;
    /// Newtons with which the wheel carried the body in the last step.
    float Force = 0;
};

/// Carries the dynamic body on its object or above on a spring, along the object's down axis. It only ever pushes
/// along the ground's normal: driving, braking and grip are up to whoever writes the body's velocity.
///
/// It stands on static and kinematic colliders that its layer meets, and rolls through dynamic ones. At the end of its
/// travel it is rigid and does not bounce. Lengths are in metres and do not follow the scale.
class WheelCollider final : public Component
{
    OBJECT_TYPE(WheelCollider)

    struct Settings
    {
        RECORD(Settings)

        float Radius = 0.3f;
        /// The hub at full compression, in the object's own space.
        Vector3 Center;
        /// How far the hub can go down from its place at full compression.
        float SuspensionDistance = 0.3f;
        /// The share of `SuspensionDistance` at which the hub rests. The spring is preloaded to match, whatever the
        /// mass.
        float RestExtension = 0.5f;
        /// Newtons per metre.
        float Spring = 12000;
        /// Newtons per metre per second.
        float Damper = 1400;
    };

    WheelCollider() = default;
    explicit WheelCollider(const Settings& settings) : _settings(settings) {}

    const Settings& GetSettings() const { return _settings; }
    float Radius() const { return _settings.Radius; }
    Vector3 Center() const { return _settings.Center; }
    float SuspensionDistance() const { return _settings.SuspensionDistance; }
    /// Into how many parts the suspension divides a step below and above a speed of the body, in metres per second.
    /// A body takes the largest count among its wheels.
    void SetSubSteps(float speedThreshold, int below, int above);

    /// Null if there is none.
    RigidBody* Body() const;

    /// The ground as of the end of the last step; none in the air.
    const std::optional<GroundHit>& Ground() const { return _ground; }
    bool IsGrounded() const { return _ground.has_value(); }
    /// How far the hub is below `Center`, in metres.
    float Extension() const;
    /// The hub in the world. The wheel's rotation is its object's: it neither spins nor steers.
    Vector3 WorldPosition() const;

private:
    friend class Simulation::Suspension;

    void OnEnabled() override;
    void OnDisabled() override;
    void OnParentChanged() override;

    Settings _settings;
    float _subStepSpeed = 5;
    int _slowSubSteps = 5;
    int _fastSubSteps = 3;
    std::optional<GroundHit> _ground;
    /// None until the ground was looked for.
    std::optional<float> _extension;
};
}
