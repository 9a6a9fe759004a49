/*
 * Runs the simulation: it gathers changes, steps the solver, writes the bodies back to their
 * transforms and reports touches. Changed colliders and bodies wait in lists until CatchUp, which
 * a step, a showing of the bodies or a query calls for. The hooks drive the rest from the phases
 * of the game loop. Bodies are kept sorted by depth, so that a parent is written before the bodies
 * below it.
 */
#include "Engine/Physics/Simulation/PhysicsWorld.h"

#include "Engine/Base/Time.h"
#include "Engine/Geometry/Mesh.h"
#include "Engine/Physics/PhysicsSettings.h"
#include "Engine/Physics/Simulation/JointLink.h"
#include "Engine/Physics/Simulation/Shape.h"
#include "Engine/Physics/Simulation/TunnelGuard.h"
#include "Engine/Physics/WheelCollider.h"
#include "Engine/Scene/Catalogue.h"

namespace Engine::Simulation
{
namespace
{
/// Owned; not freed at exit, where scene objects may outlive it.
constinit PhysicsWorld* current = nullptr;

const LoopHook prepareHook(Phase::PhysicsPrepare, [] {
    // Puts the true poses in place of the interpolated ones.
    if (current)
        current->ShowBodies(1);
});
const LoopHook solveHook(Phase::PhysicsSolve, [] {
    if (current)
        current->Step();
});
const LoopHook interpolationHook(Phase::Interpolation, [] {
    if (current)
        current->ShowFrame();
});
// The pointer is cleared before the destructor runs, and a later Get would make a new world.
const LoopHook endHook(Phase::EndSystems, [] { delete std::exchange(current, nullptr); });

Extent ExtentOf(const btCollisionObject& object)
{
    // Grown by the distance at which Bullet drops contacts, so that pairs are found before the
    // shapes touch.
    return Extent::Of(*object.getCollisionShape(), object.getWorldTransform()).Grown(gContactBreakingThreshold);
}
}

PhysicsWorld::PhysicsWorld() : _frameTime(Time::Now()), _seenFrameTime(_frameTime)
{
    const Ref<PhysicsSettings> settings = Catalogue::Get<PhysicsSettings>("settings/Physics");
    _gravity = settings->Gravity;
    for (int layer = 0; layer < Layers::Count; ++layer)
        _layerMatrix[layer] = settings->MetBy(layer);
}

PhysicsWorld& PhysicsWorld::Get()
{
    if (!current)
        current = new PhysicsWorld;
    return *current;
}

PhysicsWorld& PhysicsWorld::UpToDate()
{
    PhysicsWorld& world = Get();
    world.CatchUp();
    return world;
}

void PhysicsWorld::CatchUpOn(LayerMask layers)
{
    // Which layers a changed mesh touches is not known here, so it always leads to a full
    // catch-up.
    if ((_changedLayers & layers).Bits != 0 || _seenMeshChanges != Mesh::WatchedChanges())
        CatchUp();
}

void PhysicsWorld::Add(BodyState& body)
{
    _solver.Dynamics().addRigidBody(&body.Rigid());
    // Only now does the body have an entry in the broad phase whose box can be set.
    UpdateExtent(body.Rigid());
    _bodies.insert(std::ranges::upper_bound(_bodies, body.Depth(), {}, &BodyState::Depth), &body);
    _areWheelsChanged = _areJointsChanged = true;
}

void PhysicsWorld::Remove(BodyState& body)
{
    // The constraints refer to the body, so they must go first. When it is added again, the next
    // step connects them anew.
    for (JointLink* joint : _joints)
        if (joint->Holds(body))
            joint->Disconnect(_solver.Dynamics());
    _solver.Dynamics().removeRigidBody(&body.Rigid());
    std::erase(_bodies, &body);
    _areWheelsChanged = true;
}

void PhysicsWorld::AddFixed(btCollisionObject& object)
{
    const Extent extent = ExtentOf(object);
    // The object gets an entry in the broad phase only; the dynamics world is not told of it.
    object.setBroadphaseHandle(Broadphase().createProxy(
        extent.Min, extent.Max, object.getCollisionShape()->getShapeType(), &object, 0, 0, &_solver.Dispatcher()));
}

void PhysicsWorld::RemoveFixed(btCollisionObject& object)
{
    Broadphase().destroyProxy(object.getBroadphaseHandle(), &_solver.Dispatcher());
}

void PhysicsWorld::Add(WheelCollider& wheel)
{
    _wheels.push_back(&wheel);
    _areWheelsChanged = true;
}

void PhysicsWorld::Remove(WheelCollider& wheel)
{
    std::erase(_wheels, &wheel);
    Suspension::LiftOff(wheel);
    _areWheelsChanged = true;
}

void PhysicsWorld::Add(JointLink& joint)
{
    _joints.push_back(&joint);
    _areJointsChanged = true;
}

void PhysicsWorld::Remove(JointLink& joint)
{
    joint.Disconnect(_solver.Dynamics());
    std::erase(_joints, &joint);
}

void PhysicsWorld::UpdateExtent(btCollisionObject& object)
{
    const Extent extent = ExtentOf(object);
    Broadphase().setAabb(object.getBroadphaseHandle(), extent.Min, extent.Max, &_solver.Dispatcher());
}

void PhysicsWorld::WakeAround(const Actor& actor)
{
    if (actor.IsTrigger)
        return;
    // The search goes by boxes and finds the actor itself too, so a dynamic one wakes along with
    // its neighbours.
    VisitActors(actor.GetExtent(), [](const Actor& near) {
        if (near.IsDynamic)
            near.Body->Wake();
    });
}

void PhysicsWorld::VisitActors(const Extent& extent, const std::function<void(const Actor&)>& visit)
{
    struct Visitor final : btBroadphaseAabbCallback
    {
        explicit Visitor(const std::function<void(const Actor&)>& visit) : Visit(visit) {}
        bool process(const btBroadphaseProxy* proxy) override
        {
            Visit(Actor::Of(*proxy));
            return true;
        }

        const std::function<void(const Actor&)>& Visit;
    } visitor(visit);
    Broadphase().aabbTest(extent.Min, extent.Max, visitor);
}

void PhysicsWorld::CatchUp()
{
    if (const uint64_t changes = Mesh::WatchedChanges(); std::exchange(_seenMeshChanges, changes) != changes)
        for (Shape* shape : _meshUsers)
            shape->NoteIfMeshChanged();

    // Colliders first: a change of theirs has their body put together anew.
    for (const Ref<Collider>& collider : _changedColliders)
        if (Shape* shape = collider ? Shape::Of(*collider) : nullptr)
            shape->CatchUp();
    _changedColliders.clear();

    for (const Ref<RigidBody>& body : _changedBodies)
        if (body)
            BodyState::Of(*body).CatchUp();
    _changedBodies.clear();
    _changedLayers = {};
}

void PhysicsWorld::AssignWheels()
{
    _suspensions.clear();
    for (WheelCollider* wheel : _wheels)
    {
        BodyState* body = BodyState::Above(wheel->GetSceneObject());
        if (!body || body->Owner().IsKinematic() || !body->Owner().DetectsCollisions())
        {
            Suspension::LiftOff(*wheel);
            continue;
        }
        // The wheels of one body share one suspension, which is made when the first of them turns
        // up.
        const auto known = std::ranges::find(_suspensions, body, [](const Suspension& each) { return &each.Body(); });
        (known == _suspensions.end() ? _suspensions.emplace_back(*body) : *known).Add(*wheel);
    }
}

void PhysicsWorld::RecoverLostBodies()
{
    // From the back, because a body that recovers leaves the list.
    for (size_t i = _bodies.size(); i-- > 0;)
        if (_bodies[i]->IsLost())
            _bodies[i]->Recover();
}

void PhysicsWorld::Step()
{
    CatchUp();
    if (std::exchange(_areWheelsChanged, false))
        AssignWheels();
    if (std::exchange(_areJointsChanged, false))
        for (JointLink* joint : _joints)
            joint->Connect(_solver.Dynamics());

    // The frame time changes only in ShowFrame, so a second step in the same frame gets 0. After
    // two frames of 0.016 s, the first step gets 0.032.
    const auto newFrames = static_cast<float>(_frameTime - std::exchange(_seenFrameTime, _frameTime));
    for (BodyState* body : _bodies)
        body->BeginStep(_gravity, newFrames);
    for (Suspension& suspension : _suspensions)
        suspension.Push();
    _solver.Step(Time::PhysicsStep);
    // Collected before lost bodies are recovered, because leaving the world drops their contacts.
    _touches.CollectContacts(_solver.Dispatcher());

    for (BodyState* body : _bodies)
        if (body->IsDynamic() && body->IsAwake())
            GuardAgainstTunnelling(*body);
    for (Suspension& suspension : _suspensions)
        suspension.Settle();
    // Must come before EndStep, which would otherwise take the spoilt placement over into the
    // pose.
    RecoverLostBodies();
    for (BodyState* body : _bodies)
        body->EndStep();

    ShowBodies(1);
    // Writing the bodies may have moved colliders below them. Their boxes must be up to date
    // before the overlapping pairs are read for the triggers.
    CatchUp();
    _touches.CollectTriggers(*Broadphase().getOverlappingPairCache());
    // Comes last, when transforms and world agree, as those who are told may change both.
    _touches.Deliver();
}

void PhysicsWorld::ShowBodies(float fraction)
{
    // Takes in what the game wrote to the transforms before Show writes over it.
    CatchUp();
    // Tells NoteTransformChanged that moves come from the world itself until the loop ends.
    _isShowingBodies = true;
    for (BodyState* body : _bodies)
        if (body->IsDynamic())
            body->Show(fraction);
    _isShowingBodies = false;
}

void PhysicsWorld::ShowFrame()
{
    // Set once a frame, so that the next step can tell how much game time has passed since the
    // last one.
    _frameTime = Time::Now();
    ShowBodies(Time::PhysicsStepFraction());
}
}
