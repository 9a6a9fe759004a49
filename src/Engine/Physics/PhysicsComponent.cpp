/*
 * Hands out one stream per stage for contacts and triggers, from listeners made at the first
 * request.
 */
#include "Engine/Physics/PhysicsComponent.h"

#include "Engine/Physics/Simulation/TouchReporter.h"

namespace Engine
{
// Defined here because the header only declares `Listeners`, and `unique_ptr` needs the complete
// type to delete it.
PhysicsComponent::PhysicsComponent() = default;
PhysicsComponent::~PhysicsComponent() = default;

Observable<Contact> PhysicsComponent::ContactStream(Stage stage)
{
    return GetListeners().Contacts[static_cast<size_t>(stage)];
}

Observable<Ref<Collider>> PhysicsComponent::TriggerStream(Stage stage)
{
    return GetListeners().Triggers[static_cast<size_t>(stage)];
}

PhysicsComponent::Listeners& PhysicsComponent::GetListeners()
{
    if (!_listeners)
        _listeners = std::make_unique<Listeners>();
    return *_listeners;
}
}
