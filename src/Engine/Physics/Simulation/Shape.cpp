/*
 * Keeps one collider's solid in step with its scene object. Moves and changes only mark the shape
 * and queue its collider once; `CatchUp` later does the work, either a `Follow` to the new pose or
 * a full `Rebuild` that leaves the world and enters it again. A solid collider below a body
 * becomes part of that body's actor, while a trigger or a collider without a body gets an actor of
 * its own in the broad phase.
 */
#include "Engine/Physics/Simulation/Shape.h"

#include "Engine/Geometry/Mesh.h"
#include "Engine/Physics/CharacterController.h"
#include "Engine/Physics/Simulation/PhysicsWorld.h"
#include "Engine/Scene/SceneObject.h"

namespace Engine::Simulation
{
Shape::Shape(Collider& owner) : _owner(owner)
{
    NoteChange();
}

Shape::~Shape()
{
    Leave();
}

void Shape::NoteMove()
{
    // Any other is waiting already, or belongs to a body that nothing collides with.
    if (_solid || _number != 0)
        Queue(LayerMask::Of(_layer));
}

void Shape::NoteChange()
{
    _isChanged = true;
    Queue(LayerMask::All());
}

void Shape::Queue(LayerMask touched)
{
    PhysicsWorld& world = PhysicsWorld::Get();
    // The layers are noted even when the shape is queued already, since this change may touch
    // others.
    world.NoteChangeOn(touched);
    if (!std::exchange(_isQueued, true))
        world.Queue(_owner);
}

void Shape::NoteIfMeshChanged()
{
    if (_form.Source && _form.Source->Version() != _meshVersion)
        NoteChange();
}

void Shape::CatchUp()
{
    if (!std::exchange(_isQueued, false))
        return;
    if (std::exchange(_isChanged, false) || (_solid && !Approximately(_owner.GetTransform().Scale(), _scale)))
        Rebuild();
    else if (_solid)
        Follow();
    else if (_number != 0)
        Rebuild(); // its scale or pose may have become usable
}

void Shape::BecomePart(const Actor& actor, int index, const btTransform& offset)
{
    _actor = &actor;
    _indexInActor = index;
    _offset = offset;
}

void Shape::LoseBody()
{
    Leave();
    NoteChange();
}

void Shape::Rebuild()
{
    const std::unique_ptr<Solid> previous = std::move(_solid); // its body still points at it until it has left
    Leave();

    PhysicsWorld& world = PhysicsWorld::Get();
    _body = BodyState::Above(_owner.GetSceneObject());
    if (_body)
        _body->AddMember(*this);
    if (_body && !_body->Owner().DetectsCollisions())
    {
        // 0 marks a shape whose body detects no collisions; `NoteMove` and `CatchUp` then leave it
        // alone until `NoteChange`.
        _number = 0;
        return;
    }

    if (_number == 0)
        _number = world.NextShapeNumber();
    _layer = _owner.GetSceneObject().Layer();
    _layersMet = world.LayersMetBy(_layer);
    BuildSolid();
    // The number stays set, so the next move queues the shape and `CatchUp` tries again.
    if (!_solid)
        return;
    if (_body && !_owner.IsTrigger())
        _body->AddPart(*this);
    else
        EnterAlone();
}

void Shape::BuildSolid()
{
    PhysicsWorld& world = PhysicsWorld::Get();
    _scale = _owner.GetTransform().Scale();
    _form = _owner.FormAt(_scale);
    // Triggers and bodies that are not kinematic need a volume, which a triangle surface lacks:
    // meshes become hulls, and height fields get no solid.
    const bool needsVolume = _owner.IsTrigger() || (_body && !_body->Owner().IsKinematic());
    if (_form.IsOfMesh() && needsVolume)
        _form.Kind = ShapeForm::Kinds::Hull;
    if (_form.Source)
    {
        _form.Source->Watch();
        _meshVersion = _form.Source->Version();
        _placeAmongMeshUsers = world.MeshUsers().insert(world.MeshUsers().end(), this);
    }

    // Needs `_form` and `_body` to be set, which give the centre and the frame.
    _pose = ReadPose();
    if (_pose.IsFinite() && !(_form.Heights && needsVolume))
        _solid = Solid::Make(_form, world.Trees());
    KeepTree(_owner, _solid ? _solid->Tree() : nullptr);
    if (_solid)
        _solid->Geometry().setUserPointer(this);
}

void Shape::EnterAlone()
{
    const bool isTrigger = _owner.IsTrigger();
    _alone = std::make_unique<OwnActor>();
    _alone->Actor = {.Object = &_alone->Object,
                     .Shapes = {this},
                     .Body = _body,
                     .Layers = LayerMask::Of(_layer),
                     .LayersMet = _layersMet,
                     .IsTrigger = isTrigger,
                     .IsMover = _body || dynamic_cast<CharacterController*>(&_owner)};
    _actor = &_alone->Actor;
    _indexInActor = 0;

    btCollisionObject& object = _alone->Object;
    object.setUserPointer(&_alone->Actor);
    object.setCollisionShape(&_solid->Geometry());
    object.setWorldTransform(_pose.ToPlacement());
    object.forceActivationState(ISLAND_SLEEPING);
    PhysicsWorld::Get().AddFixed(object);
    PhysicsWorld::Get().WakeAround(*_actor);
}

void Shape::Follow()
{
    const Pose pose = ReadPose();
    // Compared exactly: below a body the pose keeps its bits while only the body moves, so the
    // work ends here.
    if (pose == _pose || !pose.IsFinite())
        return;
    _pose = pose;
    if (!_alone)
    {
        _body->MovePart(*this);
        return;
    }

    PhysicsWorld& world = PhysicsWorld::Get();
    // What rested on it at the old place must wake, and so must what it meets at the new one.
    world.WakeAround(*_actor);
    _alone->Object.setWorldTransform(pose.ToPlacement());
    world.UpdateExtent(_alone->Object);
    world.WakeAround(*_actor);
}

void Shape::Leave()
{
    PhysicsWorld& world = PhysicsWorld::Get();
    if (_alone)
    {
        world.WakeAround(*_actor);
        world.RemoveFixed(_alone->Object);
    }
    if (_body)
        _body->Remove(*this);
    if (_placeAmongMeshUsers)
        world.MeshUsers().erase(*_placeAmongMeshUsers);
    _placeAmongMeshUsers.reset();
    // The object goes before the geometry it points to.
    _alone.reset();
    _solid.reset();
    _actor = nullptr;
    _body = nullptr;
}

Pose Shape::ReadPose() const
{
    const Transform& transform = _owner.GetTransform();
    // A part is placed relative to its body. A trigger is in the broad phase by itself, even below
    // a body, and needs its world pose.
    if (_body && !_owner.IsTrigger())
        return Pose::Below(_body->Owner().GetTransform(), transform, _form.Center);
    return {transform.PointToWorld(_form.Center), transform.Rotation()};
}
}
