#pragma once

#include "Engine/Physics/RigidBody.h"
#include "Engine/Physics/Simulation/Actor.h"
#include "Engine/Physics/Simulation/Pose.h"

namespace Engine::Simulation
{
/// A body as the world has it. The library places a body by its centre of mass; everything else here is the pose of
/// the object. It exists as long as its component, so velocities can be written before the body runs.
class BodyState
{
public:
    explicit BodyState(RigidBody& owner);

    static BodyState& Of(const RigidBody& body) { return *body._state; }
    /// The nearest running body on the object or above it, or null.
    static BodyState* Above(const SceneObject& object);

    RigidBody& Owner() const { return _owner; }
    btRigidBody& Rigid() { return _rigid; }
    const Actor& GetActor() const { return _actor; }
    bool IsInWorld() const { return _isInWorld; }
    bool IsDynamic() const { return _actor.IsDynamic; }
    bool IsAwake() const { return _rigid.isActive(); }
    bool IsJointed() const { return _rigid.getNumConstraintRefs() > 0; }
    /// How many objects are above its own.
    int Depth() const { return _depth; }

    // Members are all colliders that belong to the body; parts are the solid ones among them.
    void AddMember(Shape& shape) { _members.push_back(&shape); }
    void AddPart(Shape& shape);
    void MovePart(Shape& shape);
    void Remove(Shape& shape);

    void NoteTransformChanged();
    /// Takes the body out of the world, to be put together anew before the next query or step.
    void NoteChange();
    void CatchUp();
    /// Forgets its colliders, pose and velocities.
    void StartOver();
    void ForgetTouches();

    const Pose& TruePose() const { return _pose; }
    /// From the object's origin, along its axes, in metres.
    Vector3 CenterOfMass() const { return _centerOfMass; }
    void Teleport(const Pose& pose);
    /// Whether the body was put somewhere since the last step.
    bool WasPlaced() const { return _wasPlaced; }

    btVector3 VelocityAt(const btVector3& point) const
    {
        return _rigid.getVelocityInLocalPoint(point - _rigid.getCenterOfMassPosition());
    }
    void Stop();
    void Wake();
    void AddAcceleration(Vector3 acceleration) { _acceleration += acceleration; }

    // One step, in this order.
    /// `newFrames` is the game time of the frames since the last step; 0 in a frame's second step.
    void BeginStep(Vector3 gravity, float newFrames);
    /// What gravity and accelerations added to the velocity in this step.
    const btVector3& GainedVelocity() const { return _gainedVelocity; }
    const btVector3& VelocityBeforeStep() const { return _velocityBeforeStep; }
    const btTransform& PlacementBeforeStep() const { return _placementBeforeStep; }
    /// Whether senseless sizes, masses or forces have made its place or speed infinite or not a number.
    bool IsLost() const;
    /// Stops a lost body where the step began. It leaves the world for a moment, which drops its spoilt contacts.
    void Recover();
    void EndStep();

    /// Writes the transform of a dynamic body: `fraction` of the way through its last step, if it interpolates.
    void Show(float fraction);

private:
    void Queue(LayerMask touched);
    void Enter();
    void Leave();
    void ReadTransform();
    void Place();
    void WeighParts();
    void JoinParts();
    btTransform OffsetOf(const Shape& part) const;
    void FollowKinematicMove(float newFrames);

    RigidBody& _owner;
    btRigidBody _rigid;
    std::unique_ptr<btCompoundShape> _compound;
    Actor _actor;
    std::vector<Shape*> _members;
    Vector3 _centerOfMass;
    int _depth = 0;
    bool _isInWorld = false;
    bool _isQueued = false;
    bool _wasPlaced = false;
    /// Whether the game last moved it inside a step, and not between the frames.
    bool _isMovedBySteps = false;
    bool _wasEverLost = false;
    /// Whether the poses below were taken from the transform since the body started to run.
    bool _hasPose = false;
    /// A body above this one was shown elsewhere and took this transform along.
    bool _isDisplaced = false;

    Pose _pose;
    Pose _previousPose;
    /// What was last written to the transform, and what it read as then; a difference is the game's doing.
    Pose _writtenPose;
    Pose _readPose;

    Vector3 _acceleration;
    btVector3 _gainedVelocity{0, 0, 0};
    btVector3 _velocityBeforeStep{0, 0, 0};
    btTransform _placementBeforeStep = btTransform::getIdentity();
};
}
