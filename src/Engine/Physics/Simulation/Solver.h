#pragma once

#include "Engine/Physics/Simulation/Bullet.h"

namespace Engine::Simulation
{
/// The library's world with its helpers, tuned for this engine. It has no gravity of its own and updates no boxes:
/// whoever moves an object does that.
class Solver
{
public:
    Solver();

    /// Finds contacts, solves them and the joints, and moves the dynamic bodies.
    void Step(float seconds) { _dynamics.Step(seconds); }

    btDiscreteDynamicsWorld& Dynamics() { return _dynamics; }
    btCollisionDispatcher& Dispatcher() { return _dispatcher; }
    btBroadphaseInterface& Broadphase() { return _broadphase; }

private:
    struct PairFilter final : btOverlapFilterCallback
    {
        bool needBroadphaseCollision(btBroadphaseProxy* first, btBroadphaseProxy* second) const override;
    };

    struct SteppedWorld final : btDiscreteDynamicsWorld
    {
        using btDiscreteDynamicsWorld::btDiscreteDynamicsWorld;

        void Step(float seconds) { internalSingleStepSimulation(seconds); }
        void updateAabbs() override {}
        void createPredictiveContacts(btScalar) override {}
    };

    PairFilter _filter;
    btDefaultCollisionConfiguration _configuration;
    btCollisionDispatcher _dispatcher{&_configuration};
    btDbvtBroadphase _broadphase;
    btSequentialImpulseConstraintSolver _constraints;
    SteppedWorld _dynamics{&_dispatcher, &_broadphase, &_constraints, &_configuration};
};
}
