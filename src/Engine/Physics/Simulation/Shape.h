#pragma once

#include "Engine/Physics/Collider.h"
#include "Engine/Physics/Simulation/Actor.h"
#include "Engine/Physics/Simulation/Pose.h"
#include "Engine/Physics/Simulation/Solid.h"

#include <list>

namespace Engine::Simulation
{
/// A running collider in the world. Changes are only noted, and carried out together before the next query or step.
class Shape
{
public:
    explicit Shape(Collider& owner);
    ~Shape();

    /// Null unless the collider runs.
    static Shape* Of(const Collider& collider) { return collider._shape.get(); }
    static void KeepTree(Collider& collider, std::shared_ptr<TriangleTree> tree) { collider._tree = std::move(tree); }

    void NoteMove();
    /// Notes a change of form, layer, kind or body.
    void NoteChange();
    /// The collider will be met as a new one: its present touches are dropped without a report.
    void ForgetTouches() { _number = 0; }
    void NoteIfMeshChanged();
    void CatchUp();

    /// The body calls these when it puts its parts together, and when it stops running.
    void BecomePart(const Actor& actor, int index, const btTransform& offset);
    void LoseBody();

    Collider& Owner() const { return _owner; }
    BodyState* Body() const { return _body; }
    /// Names one stay in the world, counted from 1 in the order of arrival; 0 while the shape is out of it.
    uint32_t Number() const { return _number; }
    int Layer() const { return _layer; }
    LayerMask LayersMet() const { return _layersMet; }
    bool Meets(const Shape& other) const { return _layersMet.Contains(other._layer); }

    bool IsInWorld() const { return _actor != nullptr; }
    // These are for a shape that is in the world.
    const Solid& GetSolid() const { return *_solid; }
    int IndexInActor() const { return _indexInActor; }
    const Pose& PoseInBody() const { return _pose; }
    const btTransform& OffsetInActor() const { return _offset; }
    btTransform Placement() const
    {
        return _alone ? _actor->Object->getWorldTransform() : _actor->Object->getWorldTransform() * _offset;
    }

private:
    void Queue(LayerMask touched);

    struct OwnActor
    {
        btCollisionObject Object;
        Simulation::Actor Actor;
    };

    void Rebuild();
    void BuildSolid();
    void EnterAlone();
    void Follow();
    void Leave();
    Pose ReadPose() const;

    Collider& _owner;
    BodyState* _body = nullptr;
    uint32_t _number = 0;
    int _layer = 0;
    LayerMask _layersMet;
    bool _isQueued = false;
    bool _isChanged = false;

    ShapeForm _form;
    Vector3 _scale;
    uint64_t _meshVersion = 0;
    std::optional<std::list<Shape*>::iterator> _placeAmongMeshUsers;
    std::unique_ptr<Solid> _solid;

    /// In the world if the shape is alone, else in its body.
    Pose _pose;
    std::unique_ptr<OwnActor> _alone;
    const Actor* _actor = nullptr;
    int _indexInActor = 0;
    btTransform _offset;
};
}
