#pragma once

#include "Engine/Physics/PhysicsComponent.h"
#include "Engine/Physics/Simulation/Bullet.h"
#include "Engine/Reactive/ReactiveCommand.h"

namespace Engine
{
struct PhysicsComponent::Listeners
{
    /// One for each stage.
    std::array<ReactiveCommand<Contact>, 3> Contacts;
    std::array<ReactiveCommand<Ref<Collider>>, 3> Triggers;
};
}

namespace Engine::Simulation
{
class Shape;

/// Compares who touches whom with the step before, and tells the colliders and their bodies.
class TouchReporter
{
public:
    /// Right after the solver, while its contact points are valid.
    void CollectContacts(btDispatcher& dispatcher);
    /// When all shapes are at their new places.
    void CollectTriggers(btOverlappingPairCache& pairs);
    /// Runs the game's code, which may change anything in the world.
    void Deliver();

private:
    using Stage = PhysicsComponent::Stage;

    struct Touch
    {
        /// The numbers of the two shapes, the lower one first: it orders the reports alike in every run.
        uint64_t Key = 0;
        Ref<Collider> First;
        Ref<Collider> Second;
        bool IsTrigger = false;
        bool IsAsleep = false;
        /// The index in `_contacts`; -1 if nobody listened.
        int ContactIndex = -1;
    };

    static bool HasListeners(const Shape& shape);
    Touch& AddTouch(const Shape& a, const Shape& b);
    void AddContact(const btPersistentManifold& manifold);
    void Report(const Touch& touch, Stage stage) const;
    template <class Tell>
    static void TellSide(const Ref<Collider>& collider, const Ref<RigidBody>& body, Tell tell);

    std::vector<Touch> _touches;
    std::vector<Touch> _previous;
    /// As the first collider of each touch sees it.
    std::vector<Contact> _contacts;
};
}
