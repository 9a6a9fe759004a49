/*
 * Controls and reads a body whose simulated side is held by `BodyState`. Some setters only store a
 * value, others also note a change for the world to take in later, and velocities go straight to
 * the Bullet body. Changes that alter what the colliders belong to or meet also reshape those
 * colliders. Reads of the pose go through `IsSimulated`, which first brings the world up to date,
 * and fall back on the transform when the body is not simulated.
 */
#include "Engine/Physics/RigidBody.h"

#include "Engine/Base/LogSink.h"
#include "Engine/Physics/Simulation/PhysicsWorld.h"
#include "Engine/Scene/SceneObject.h"

namespace Engine
{
using namespace Simulation;

DESCRIBE_TYPE(RigidBody, Component, FIELD(_mass), FIELD(_centerOfMass), FIELD(_inertia), FIELD(_linearDamping),
              FIELD(_angularDamping), FIELD(_isKinematic), FIELD(_usesGravity), FIELD(_detectsCollisions),
              FIELD(_interpolates), FIELD(_detection));

RigidBody::RigidBody(float mass) : _mass(mass), _state(std::make_unique<BodyState>(*this)) {}
RigidBody::~RigidBody() = default;

void RigidBody::SetMass(float mass)
{
    _mass = mass;
    _state->NoteChange();
}

Vector3 RigidBody::CenterOfMass() const
{
    // A centre that was set is returned as it is. Without one, a body that is not simulated has
    // nothing to work it out from and gives zero.
    if (_centerOfMass || !IsSimulated())
        return _centerOfMass.value_or(Vector3::Zero);
    const Transform& transform = GetTransform();
    return transform.PointToLocal(transform.Position() + transform.DirectionToWorld(_state->CenterOfMass()));
}

void RigidBody::SetCenterOfMass(Vector3 local)
{
    // The check comes first, so a refused value never replaces the old one. An empty optional
    // differs from every vector, so the first centre set counts as a change even if it is zero.
    if (IsUsable(local, "centre of mass") && std::exchange(_centerOfMass, local) != local)
    {
        _state->NoteChange();
        Wake();
    }
}

void RigidBody::SetDamping(float linear, float angular)
{
    _linearDamping = linear;
    _angularDamping = angular;
}

void RigidBody::SetKinematic(bool isKinematic)
{
    // Setting the same value again must not reach `StartOver`, which would stop the body.
    if (std::exchange(_isKinematic, isKinematic) == isKinematic)
        return;
    _state->StartOver();
    ReattachColliders();
}

void RigidBody::SetUsesGravity(bool usesGravity)
{
    _usesGravity = usesGravity;
    // A sleeping body would not start to fall by itself. Switching gravity off needs no waking.
    if (usesGravity)
        Wake();
}

void RigidBody::SetDetectsCollisions(bool detectsCollisions)
{
    if (std::exchange(_detectsCollisions, detectsCollisions) == detectsCollisions)
        return;
    _state->ForgetTouches();
    _state->NoteChange();
    ReattachColliders();
}

Vector3 RigidBody::Position() const
{
    return IsSimulated() ? _state->TruePose().Position : GetTransform().Position();
}

Quaternion RigidBody::Rotation() const
{
    return IsSimulated() ? _state->TruePose().Rotation : GetTransform().Rotation();
}

void RigidBody::SetPose(Vector3 position, Quaternion rotation)
{
    // Turning a vector by the rotation lets the same check serve for a quaternion: a NaN in it
    // carries over into the result.
    if (!IsUsable(position, "position") || !IsUsable(rotation * Vector3::One, "rotation"))
        return;
    GetTransform().SetPose(position, rotation);
    // The simulated body is moved along with the transform; one that is not simulated needs only
    // the transform.
    if (IsSimulated())
        _state->Teleport({position, rotation.Normalized()});
}

Vector3 RigidBody::Velocity() const
{
    return FromBullet(_state->Rigid().getLinearVelocity());
}

void RigidBody::SetVelocity(Vector3 velocity)
{
    if (TakesPush(velocity, "velocity"))
        _state->Rigid().setLinearVelocity(ToBullet(velocity));
}

Vector3 RigidBody::AngularVelocity() const
{
    return FromBullet(_state->Rigid().getAngularVelocity());
}

void RigidBody::SetAngularVelocity(Vector3 velocity)
{
    if (TakesPush(velocity, "angular velocity"))
        _state->Rigid().setAngularVelocity(ToBullet(velocity));
}

Vector3 RigidBody::VelocityAt(Vector3 point) const
{
    // Outside the simulation the point is ignored and the linear velocity is returned.
    return IsSimulated() ? FromBullet(_state->VelocityAt(ToBullet(point))) : Velocity();
}

void RigidBody::AddAcceleration(Vector3 acceleration)
{
    if (TakesPush(acceleration, "acceleration"))
        _state->AddAcceleration(acceleration);
}

void RigidBody::AddImpulse(Vector3 impulse)
{
    // Going through `SetVelocity` applies its rules: a kinematic body ignores the impulse, and a
    // result that is not finite is refused. An impulse of 10 on a mass of 2 adds 5 metres per
    // second.
    SetVelocity(Velocity() + impulse / _mass);
}

bool RigidBody::IsSleeping() const
{
    return !_state->IsAwake();
}

void RigidBody::Sleep()
{
    if (IsRunning())
        PhysicsWorld::UpToDate(); // a change that is still waiting would wake it again
    _state->Stop();
    // Bullet's plain setter leaves a body alone whose deactivation is disabled; the forced one
    // puts that to sleep too.
    _state->Rigid().forceActivationState(ISLAND_SLEEPING);
}

void RigidBody::Wake()
{
    _state->Wake();
}

void RigidBody::OnEnabled()
{
    WatchTransform();
    _state->NoteChange();
    ReattachColliders();
}

void RigidBody::OnDisabled()
{
    _state->StartOver();
}

void RigidBody::OnTransformChanged()
{
    _state->NoteTransformChanged();
}

void RigidBody::OnParentChanged()
{
    _state->NoteChange();
}

bool RigidBody::IsSimulated() const
{
    if (!IsRunning())
        return false;
    // Must come before the question below, since a waiting change can decide whether the body is
    // in the world. A running body may still be outside it.
    PhysicsWorld::UpToDate();
    return _state->IsInWorld();
}

bool RigidBody::IsUsable(Vector3 value, const char* what) const
{
    if (!value.IsFinite())
        LogSink::Error(std::string("Expected a finite ") + what + " for the body of " + GetSceneObject().Path());
    return value.IsFinite();
}

bool RigidBody::TakesPush(Vector3 value, const char* what)
{
    // Kinematic is tested first, so such a body ignores even a bad value without an error in the
    // log.
    if (_isKinematic || !IsUsable(value, what))
        return false;
    // Zero is accepted but wakes nothing, so a body told to stand still can stay asleep.
    if (value != Vector3::Zero)
        Wake();
    return true;
}

void RigidBody::ReattachColliders()
{
    // Nothing is lost by returning: `OnEnabled` calls this again when the body starts to run.
    if (!IsRunning())
        return;
    for (const Ref<Collider>& collider : GetSceneObject().FindAllBelow<Collider>())
        collider->Reshape();
}
}
