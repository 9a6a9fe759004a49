#pragma once

#include "Engine/Physics/Collider.h"
#include "Engine/Physics/Simulation/BodyState.h"
#include "Engine/Physics/Simulation/Solid.h"
#include "Engine/Physics/Simulation/Solver.h"
#include "Engine/Physics/Simulation/Suspension.h"
#include "Engine/Physics/Simulation/TouchReporter.h"

#include <list>

namespace Engine::Simulation
{
class JointLink;

/// All running bodies, colliders, wheels and joints, and the order of a step. It is made when the first of them needs
/// it, and ends with `Loop::Reset`.
class PhysicsWorld
{
public:
    PhysicsWorld();

    static PhysicsWorld& Get();
    /// The world with all noted changes carried out.
    static PhysicsWorld& UpToDate();
    /// Carries the noted changes out if they touch one of these layers. Each car looks for the road as soon as it has
    /// moved, which would otherwise file the cars one by one.
    void CatchUpOn(LayerMask layers);

    Vector3 Gravity() const { return _gravity; }
    LayerMask LayersMetBy(int layer) const { return _layerMatrix[layer]; }

    void Queue(Collider& collider) { _changedColliders.emplace_back(&collider); }
    void Queue(RigidBody& body) { _changedBodies.emplace_back(&body); }
    /// Notes that a queued change touches these layers.
    void NoteChangeOn(LayerMask layers) { _changedLayers = _changedLayers | layers; }
    /// While true, transforms are changed by the world, not by the game.
    bool IsShowingBodies() const { return _isShowingBodies; }

    void Add(BodyState& body);
    void Remove(BodyState& body);
    /// Static colliders and triggers are in the broad phase only, so a step never walks over them.
    void AddFixed(btCollisionObject& object);
    void RemoveFixed(btCollisionObject& object);
    void Add(WheelCollider& wheel);
    void Remove(WheelCollider& wheel);
    void Add(JointLink& joint);
    void Remove(JointLink& joint);
    /// A wheel may belong to another body now.
    void NoteWheelsChanged() { _areWheelsChanged = true; }

    /// Call it after the object has moved.
    void UpdateExtent(btCollisionObject& object);
    /// Call it when a solid comes, goes or jumps: what slept on it must look again.
    void WakeAround(const Actor& actor);
    void VisitActors(const Extent& extent, const std::function<void(const Actor&)>& visit);
    btBroadphaseInterface& Broadphase() { return _solver.Broadphase(); }

    uint32_t NextShapeNumber() { return ++_lastShapeNumber; }
    TriangleTreeCache& Trees() { return _trees; }
    std::list<Shape*>& MeshUsers() { return _meshUsers; }

    // The phases of the loop.
    void Step();
    /// `fraction` is how far through their last step the interpolating bodies are shown.
    void ShowBodies(float fraction);
    /// Before the game moves what it moves once a frame.
    void ShowFrame();

private:
    void CatchUp();
    void AssignWheels();
    void RecoverLostBodies();

    Vector3 _gravity;
    std::array<LayerMask, Layers::Count> _layerMatrix;
    Solver _solver;
    TouchReporter _touches;
    TriangleTreeCache _trees;

    /// A body comes before those below it, because writing its transform moves theirs.
    std::vector<BodyState*> _bodies;
    std::vector<WheelCollider*> _wheels;
    std::vector<Suspension> _suspensions;
    std::vector<JointLink*> _joints;
    std::list<Shape*> _meshUsers;

    std::vector<Ref<Collider>> _changedColliders;
    std::vector<Ref<RigidBody>> _changedBodies;
    LayerMask _changedLayers;
    uint64_t _seenMeshChanges = 0;
    /// Game time of the last frame, and of the one whose moves the last step saw.
    double _frameTime;
    double _seenFrameTime;
    uint32_t _lastShapeNumber = 0;
    bool _areWheelsChanged = false;
    bool _areJointsChanged = false;
    bool _isShowingBodies = false;
};
}
