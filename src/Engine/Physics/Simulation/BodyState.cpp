/*
 * Keeps a rigid body of the library in step with the transform of its object. NoteChange takes the
 * body out of the world and queues it; CatchUp later reads the transform and enters it again,
 * weighed, joined into one shape and placed. In a step, BeginStep sets the velocities, EndStep
 * turns the result back into a pose and Show writes that to the transform. The true pose is kept
 * apart from what the transform last held, so that writes by the game can be told from the body's
 * own.
 */
#include "Engine/Physics/Simulation/BodyState.h"

#include "Engine/Base/LogSink.h"
#include "Engine/Base/Time.h"
#include "Engine/Physics/Simulation/PhysicsWorld.h"
#include "Engine/Physics/Simulation/Shape.h"
#include "Engine/Scene/SceneObject.h"

namespace Engine::Simulation
{
namespace
{
/// Below both, in metres and radians per second, a body falls asleep after two seconds.
constexpr float RestingSpeed = 0.1f;
constexpr float RestingSpin = 0.3f;
/// Tangled limbs never stop trembling, so they may move this many times as fast.
constexpr float LimbRestlessness = 4;
/// A kinematic body that moves faster, in metres per second, was put there and throws nothing.
constexpr float TeleportSpeed = 150;
// Bullet takes zero mass to mean immovable, so a dynamic body never gets less than this.
constexpr float SmallestMass = 1e-4f;
/// Moment of inertia per kilogram of a body without solid colliders: that of a ball one metre across.
constexpr float BareInertia = 0.1f;
/// With more parts, a search tree over them pays.
constexpr size_t FewParts = 8;

const btVector3 Zero(0, 0, 0);

float VolumeOf(const Shape& part)
{
    const btVector3& half = part.GetSolid().HalfSize();
    // The floor gives a flat part some weight and keeps WeighParts from dividing by zero.
    return std::max(8 * half.x() * half.y() * half.z(), Math::ShortestDirection);
}

btVector3 MiddleOf(const Shape& part)
{
    return part.PoseInBody().ToPlacement() * part.GetSolid().Middle();
}

/// Per kilogram, about the body's axes through `center`. Products of inertia are left out.
btVector3 InertiaOf(const Shape& part, const btVector3& center)
{
    btVector3 own = Zero;
    if (const btConvexShape* convex = part.GetSolid().Convex())
        convex->calculateLocalInertia(1, own);
    // Row i holds the body's axis i along the part's axes, so its squares weight the part's own
    // moments. The arm follows the parallel axis rule: (3, 0, 0) adds 0 about x and 9 about y and
    // z.
    const btMatrix3x3 axes(ToBullet(part.PoseInBody().Rotation));
    const btVector3 arm = MiddleOf(part) - center;
    btVector3 inertia;
    for (int axis = 0; axis < 3; ++axis)
        inertia[axis] = own.dot(axes[axis] * axes[axis]) + arm.length2() - arm[axis] * arm[axis];
    return inertia;
}
}

BodyState::BodyState(RigidBody& owner) : _owner(owner), _rigid(1, nullptr, nullptr)
{
    _actor.Object = &_rigid;
    _actor.Body = this;
    _actor.IsMover = true;
    _rigid.setUserPointer(&_actor);
    _rigid.setFlags(0); // no gyroscopic term: it would bend a written angular velocity
}

BodyState* BodyState::Above(const SceneObject& object)
{
    for (const SceneObject* level = &object; level; level = level->Parent())
        if (const RigidBody* body = level->Find<RigidBody>(); body && body->IsRunning())
            return body->_state.get();
    return nullptr;
}

void BodyState::AddPart(Shape& shape)
{
    NoteChange();
    _actor.Shapes.push_back(&shape);
}

void BodyState::MovePart(Shape& shape)
{
    // Only a compound can be corrected in place. A plain body uses the part's bare geometry, which
    // has no offset to change.
    if (!_isInWorld || !_compound)
    {
        NoteChange();
        return;
    }
    shape.BecomePart(_actor, shape.IndexInActor(), OffsetOf(shape));
    _compound->updateChildTransform(shape.IndexInActor(), OffsetOf(shape));
    PhysicsWorld::Get().UpdateExtent(_rigid);
    // Waking a body that is awake would restart its rest timer, so one with a steadily moving part
    // could never fall asleep.
    if (IsDynamic() && !IsAwake())
        Wake();
}

void BodyState::Remove(Shape& shape)
{
    std::erase(_members, &shape);
    if (std::ranges::find(_actor.Shapes, &shape) == _actor.Shapes.end())
        return;
    // Must come before NoteChange, because the search needs the body's box, which leaves the broad
    // phase with it.
    if (_isInWorld)
        PhysicsWorld::Get().WakeAround(_actor);
    NoteChange();
    std::erase(_actor.Shapes, &shape);
}

void BodyState::NoteTransformChanged()
{
    if (!_owner.IsRunning())
        return;
    _isMovedBySteps = Time::IsInPhysicsStep();
    // While bodies are shown, one above has carried this one along. That is no teleport, so Show
    // just writes the pose again.
    if (_isInWorld && IsDynamic() && PhysicsWorld::Get().IsShowingBodies())
        _isDisplaced = true;
    else if (_isInWorld) // any other is waiting already, or nothing collides with it
        Queue(_actor.Layers);
}

void BodyState::NoteChange()
{
    Leave();
    if (_owner.IsRunning())
        Queue(LayerMask::All());
}

void BodyState::Queue(LayerMask touched)
{
    PhysicsWorld& world = PhysicsWorld::Get();
    world.NoteChangeOn(touched);
    if (!std::exchange(_isQueued, true))
        world.Queue(_owner);
}

void BodyState::CatchUp()
{
    if (!std::exchange(_isQueued, false) || !_owner.IsRunning())
        return;
    // Such are the limbs of every animated rider.
    if (_owner._isKinematic && !_owner._detectsCollisions)
    {
        _hasPose = false;
        return;
    }
    ReadTransform();
    if (!_isInWorld)
        Enter();
}

void BodyState::ForgetTouches()
{
    for (Shape* member : _members)
        member->ForgetTouches();
}

void BodyState::StartOver()
{
    while (!_members.empty())
        _members.back()->LoseBody();
    NoteChange();
    Stop();
    Wake();
    _hasPose = false;
}

void BodyState::Enter()
{
    // The order counts: WeighParts asks whether the body is dynamic, JoinParts and Place need the
    // centre of mass it finds, and Add needs the finished shape and the depth to sort by.
    _actor.IsDynamic = !_owner._isKinematic;
    WeighParts();
    JoinParts();
    // Must follow WeighParts: Bullet marks a body of zero mass as static, and this replaces the
    // mark with the kinematic one.
    _rigid.setCollisionFlags(btCollisionObject::CF_CUSTOM_MATERIAL_CALLBACK |
                             (IsDynamic() ? 0 : btCollisionObject::CF_KINEMATIC_OBJECT));
    Place();

    _depth = 0;
    for (const SceneObject* above = _owner.GetSceneObject().Parent(); above; above = above->Parent())
        ++_depth;
    PhysicsWorld::Get().Add(*this);
    _isInWorld = true;
    Wake(); // the library looks for no contacts of a sleeper, so those it had would count as ended
}

void BodyState::Leave()
{
    if (std::exchange(_isInWorld, false))
        PhysicsWorld::Get().Remove(*this);
}

void BodyState::WeighParts()
{
    // The middle is weighted by volume: parts of 1 and 3 at x = 0 and x = 4 give (0 + 12) / 4 = 3.
    // Without parts it stays at the origin.
    float volume = 0;
    btVector3 middle = Zero;
    for (const Shape* part : _actor.Shapes)
    {
        volume += VolumeOf(*part);
        middle += MiddleOf(*part) * VolumeOf(*part);
    }
    if (volume > 0)
        middle /= volume;

    // About the middle, not the centre of mass: a rule that moves the centre wants another balance, not a slower turn.
    btVector3 inertia = volume > 0 ? Zero : btVector3(BareInertia, BareInertia, BareInertia);
    for (const Shape* part : _actor.Shapes)
        inertia += InertiaOf(*part, middle) * (VolumeOf(*part) / volume);

    const float mass = std::max(SmallestMass, _owner._mass);
    _centerOfMass =
        _owner._centerOfMass ? Scale(*_owner._centerOfMass, _owner.GetTransform().Scale()) : FromBullet(middle);
    if (IsDynamic())
        _rigid.setMassProps(mass, _owner._inertia ? ToBullet(*_owner._inertia) : inertia * mass);
    else
        _rigid.setMassProps(0, Zero);
}

void BodyState::JoinParts()
{
    const std::vector<Shape*>& parts = _actor.Shapes;
    const bool isPlain = parts.size() == 1 && parts[0]->PoseInBody() == Pose{_centerOfMass};
    // This frees the old compound while the rigid body still points to it, so it may run only
    // while the body is out of the world.
    _compound = isPlain ? nullptr : std::make_unique<btCompoundShape>(parts.size() > FewParts);
    _actor.Layers = _actor.LayersMet = {};
    for (int i = 0; i < std::ssize(parts); ++i)
    {
        Shape& part = *parts[i];
        part.BecomePart(_actor, i, OffsetOf(part));
        _actor.Layers = _actor.Layers | LayerMask::Of(part.Layer());
        _actor.LayersMet = _actor.LayersMet | part.LayersMet();
        if (_compound)
            _compound->addChildShape(OffsetOf(part), &part.GetSolid().Geometry());
    }
    _rigid.setCollisionShape(isPlain ? &parts[0]->GetSolid().Geometry() : _compound.get());
}

btTransform BodyState::OffsetOf(const Shape& part) const
{
    return Pose{part.PoseInBody().Position - _centerOfMass, part.PoseInBody().Rotation}.ToPlacement();
}

void BodyState::ReadTransform()
{
    const Pose read = Pose::InWorld(_owner.GetTransform());
    if (!read.IsFinite())
    {
        // The last good pose stays, and the mark makes Show write it back even if it has not
        // changed.
        _isDisplaced = true;
        return;
    }
    if (!std::exchange(_hasPose, true))
    {
        _previousPose = _writtenPose = _readPose = read;
        Teleport(read); // it is in the world already if its first pose was unusable
        return;
    }
    // Position and rotation are told apart below. If the game only turns a body shown at x = 9.5
    // whose true x is 10, the position still matches the last reading and 10 is kept.
    if (read == _readPose)
        return;

    // What the game left alone may be an interpolated value, which must not become the true one.
    const Pose pose{read.Position == _readPose.Position ? _pose.Position : read.Position,
                    read.Rotation == _readPose.Rotation ? _pose.Rotation : read.Rotation};
    _writtenPose = _readPose = read;
    Teleport(pose);
}

void BodyState::Teleport(const Pose& pose)
{
    // A dynamic body jumps: its old neighbours wake before its box moves, and nothing is
    // interpolated. A kinematic one keeps its previous pose, from which FollowKinematicMove finds
    // its speed.
    if (!_owner._isKinematic)
    {
        if (_isInWorld)
            PhysicsWorld::Get().WakeAround(_actor);
        _previousPose = pose;
    }
    _pose = pose;
    if (!_isInWorld)
        return;
    Place();
    PhysicsWorld::Get().UpdateExtent(_rigid);
}

void BodyState::Place()
{
    // An unturned object at (5, 0, 0) with its centre of mass at (0, 1, 0) is placed at (5, 1, 0).
    // EndStep goes the same way back.
    _rigid.setCenterOfMassTransform(
        Pose{_pose.Position + _pose.Rotation * _centerOfMass, _pose.Rotation}.ToPlacement());
    _wasPlaced = true;
}

void BodyState::Stop()
{
    _rigid.setLinearVelocity(Zero);
    _rigid.setAngularVelocity(Zero);
    _acceleration = {};
    _previousPose = _pose;
}

void BodyState::Wake()
{
    _rigid.activate(true);
}

void BodyState::BeginStep(Vector3 gravity, float newFrames)
{
    // Comes first because it needs the previous pose, which is overwritten next, and sets the
    // velocity that is saved below.
    if (!IsDynamic())
        FollowKinematicMove(newFrames);
    _previousPose = _pose;
    _placementBeforeStep = _rigid.getWorldTransform();
    _velocityBeforeStep = _rigid.getLinearVelocity();

    const Vector3 acceleration = std::exchange(_acceleration, {}) + (_owner._usesGravity ? gravity : Vector3::Zero);
    if (!IsDynamic() || !IsAwake())
        return;
    const float restlessness = IsJointed() ? LimbRestlessness : 1;
    _rigid.setSleepingThresholds(RestingSpeed * restlessness, RestingSpin * restlessness);

    // The share of the speed that is left after a step. The clamp lets strong damping stop a body
    // but not reverse it: with steps of 0.02 s, 5 leaves 0.9 and 60 leaves 0.
    const auto keptOf = [](float damping) { return Math::Clamp01(1 - damping * Time::PhysicsStep); };
    _gainedVelocity = ToBullet(acceleration * Time::PhysicsStep);
    _rigid.setLinearVelocity(_velocityBeforeStep * keptOf(_owner._linearDamping) + _gainedVelocity);
    _rigid.setAngularVelocity(_rigid.getAngularVelocity() * keptOf(_owner._angularDamping));
}

void BodyState::FollowKinematicMove(float newFrames)
{
    // What moves once a frame stands still in the frame's later steps, and yet goes on.
    if (!_isMovedBySteps && newFrames == 0)
        return;
    // The time the move took: 0.2 m during frames of 0.04 s in all makes 5 m/s, however long a
    // step is.
    const float seconds = _isMovedBySteps ? Time::PhysicsStep : newFrames;
    btVector3 velocity = Zero;
    btVector3 spin = Zero;
    const bool hasMoved = _pose != _previousPose;
    const btVector3 before = ToBullet(_previousPose.Position + _previousPose.Rotation * _centerOfMass);
    const btVector3 travel = _rigid.getCenterOfMassPosition() - before;
    if (hasMoved && travel.length() < TeleportSpeed * seconds)
    {
        // The vector part of a small turn is its axis times half its angle.
        const Quaternion turn = _pose.Rotation * _previousPose.Rotation.Inverse();
        // A negative W means the same turn the long way round, so the sign picks the short way. Y
        // = 0.05 over 0.02 s gives 5 radians per second.
        spin = btVector3(turn.X, turn.Y, turn.Z) * (2 * Math::Sign(turn.W) / seconds);
        velocity = travel / seconds;
    }
    _rigid.setLinearVelocity(velocity);
    _rigid.setAngularVelocity(spin);
    // In Bullet an active kinematic body wakes whatever it touches, so one that stands still has
    // to sleep, or nothing could rest on it.
    _rigid.forceActivationState(hasMoved ? ACTIVE_TAG : ISLAND_SLEEPING);
    _rigid.setDeactivationTime(0);
}

bool BodyState::IsLost() const
{
    // One sum will do, since an infinite or NaN term leaves it not finite. One row stands for the
    // whole rotation.
    const btTransform& placement = _rigid.getWorldTransform();
    const btVector3 sum =
        placement.getOrigin() + placement.getBasis()[0] + _rigid.getLinearVelocity() + _rigid.getAngularVelocity();
    return IsDynamic() && !FromBullet(sum).IsFinite();
}

void BodyState::Recover()
{
    if (!std::exchange(_wasEverLost, true))
        LogSink::Error("The body of " + _owner.GetSceneObject().Path() +
                       " was stopped, because a step left it without a finite place or speed");
    // EndStep has not run yet, so the pose is still the one from before the step, and the body
    // enters again there.
    Stop();
    NoteChange();
}

void BodyState::EndStep()
{
    _wasPlaced = false;
    // A body that did not move keeps its pose exactly, without rounding errors from the way
    // through the centre of mass.
    if (!IsDynamic() || _rigid.getWorldTransform() == _placementBeforeStep)
        return;
    const btTransform& placement = _rigid.getWorldTransform();
    _pose = {FromBullet(placement * -ToBullet(_centerOfMass)), FromBullet(placement.getRotation())};
    PhysicsWorld::Get().UpdateExtent(_rigid);
}

void BodyState::Show(float fraction)
{
    Pose pose = _pose;
    if (_owner._interpolates && fraction < 1 && _previousPose != _pose)
        pose = {Lerp(_previousPose.Position, _pose.Position, fraction),
                Lerp(_previousPose.Rotation, _pose.Rotation, fraction)};
    if (pose == _writtenPose && !_isDisplaced)
        return;

    Transform& transform = _owner.GetTransform();
    transform.SetPose(pose.Position, pose.Rotation);
    _writtenPose = pose;
    // Read back and not copied, because the transform may round what it is given, and the
    // difference would pass for a write by the game.
    _readPose = Pose::InWorld(transform);
    _isDisplaced = false;
}
}
