#pragma once

#include "Engine/Base/Quaternion.h"
#include "Engine/Physics/PhysicsComponent.h"

#include <optional>

namespace Engine::Simulation
{
class BodyState;
}

namespace Engine
{

/// What keeps a fast body from passing through thin things between two steps. It costs nothing while the body is slow.
enum class CollisionDetection
{
    Discrete,         ///< it may pass through thin things
    Continuous,       ///< it stops at static and kinematic colliders on its way
    ContinuousForAll, ///< it stops at dynamic colliders too
};
DESCRIBE_ENUM(CollisionDetection, Discrete, Continuous, ContinuousForAll)

/// Moves its object, with the colliders on it and below it. A dynamic body follows gravity, forces and contacts;
/// writing its transform puts it there at once. A kinematic one goes where its transform is put and pushes dynamic ones
/// away. Vectors are in the world and in SI units; one that is not finite is refused with an error in the log.
class RigidBody final : public PhysicsComponent
{
    OBJECT_TYPE(RigidBody)

    explicit RigidBody(float mass = 1);
    ~RigidBody() override;

    float Mass() const { return _mass; }
    void SetMass(float mass);
    /// In the object's own space. Unless it is set, it is the middle of the solid colliders.
    Vector3 CenterOfMass() const;
    /// Moves neither the object nor changes its velocities.
    void SetCenterOfMass(Vector3 local);
    /// The share of each velocity that is lost per second; 0 unless set.
    void SetDamping(float linear, float angular);

    bool IsKinematic() const { return _isKinematic; }
    /// A change stops the body.
    void SetKinematic(bool isKinematic);
    bool UsesGravity() const { return _usesGravity; }
    void SetUsesGravity(bool usesGravity);
    /// Off takes the body's colliders and wheels out of all contacts, triggers and queries.
    bool DetectsCollisions() const { return _detectsCollisions; }
    void SetDetectsCollisions(bool detectsCollisions);
    CollisionDetection Detection() const { return _detection; }
    void SetDetection(CollisionDetection detection) { _detection = detection; }
    /// Whether frames show a dynamic body between its last two steps. Inside a step the transform has the true pose.
    void SetInterpolates(bool interpolates) { _interpolates = interpolates; }

    /// The true pose of the object, never an interpolated one.
    Vector3 Position() const;
    Quaternion Rotation() const;
    /// Keeps the velocities.
    void SetPose(Vector3 position, Quaternion rotation);

    // A kinematic body ignores what is written here, and reads as moving like its transform did in the last step.
    // A body that stops running loses its velocities.

    /// The velocity of the centre of mass. The step adds gravity to it, once, before the body moves.
    Vector3 Velocity() const;
    void SetVelocity(Vector3 velocity);
    /// Radians per second.
    Vector3 AngularVelocity() const;
    void SetAngularVelocity(Vector3 velocity);
    /// About the object's own axes: x pitch, y yaw, z roll.
    Vector3 LocalAngularVelocity() const { return Rotation().Inverse() * AngularVelocity(); }
    void SetLocalAngularVelocity(Vector3 velocity) { SetAngularVelocity(Rotation() * velocity); }
    Vector3 VelocityAt(Vector3 point) const;

    /// Summed until the next step, and acts during that step only.
    void AddAcceleration(Vector3 acceleration);
    /// Changes the velocity at once.
    void AddImpulse(Vector3 impulse);

    /// A body at rest falls asleep and then costs next to nothing; a push, a touch or a new velocity wakes it.
    /// One that stands on running wheels never sleeps by itself.
    bool IsSleeping() const;
    /// Stops the body.
    void Sleep();
    void Wake();

private:
    friend class Simulation::BodyState;

    void OnEnabled() override;
    void OnDisabled() override;
    void OnTransformChanged() override;
    void OnParentChanged() override;

    /// Brings the world up to date first.
    bool IsSimulated() const;
    bool IsUsable(Vector3 value, const char* what) const;
    /// Wakes the body for a value that would move it.
    bool TakesPush(Vector3 value, const char* what);
    void ReattachColliders();

    float _mass;
    std::optional<Vector3> _centerOfMass;
    /// Moments about the object's own axes, in kg m². Unless they are set, they follow from the solid colliders.
    std::optional<Vector3> _inertia;
    float _linearDamping = 0;
    float _angularDamping = 0;
    bool _isKinematic = false;
    bool _usesGravity = true;
    bool _detectsCollisions = true;
    bool _interpolates = false;
    CollisionDetection _detection = CollisionDetection::Continuous;
    std::unique_ptr<Simulation::BodyState> _state;
};
}
