#pragma once

#include "Engine/Physics/Contact.h"
#include "Engine/Reactive/Observable.h"
#include "Engine/Scene/Component.h"

namespace Engine::Simulation
{
class TouchReporter;
}

namespace Engine
{
/// What bodies and colliders share: they report what they touch. A collider reports for itself, a body for all of its
/// colliders. Reports come after the bodies have moved in a step, one for each pair of colliders, and to both sides.
/// Switching a collider off or destroying it reports no end; switching it on again reports a new beginning.
class PhysicsComponent : public Component
{
public:
    PhysicsComponent();
    ~PhysicsComponent() override;

    // Between solid colliders of which at least one is on a dynamic body.
    Observable<Contact> OnContactBegun() { return ContactStream(Stage::Begun); }
    /// Fires in every later step of a contact, unless the bodies sleep.
    Observable<Contact> OnContactContinuing() { return ContactStream(Stage::Continuing); }
    Observable<Contact> OnContactEnded() { return ContactStream(Stage::Ended); }

    // Between a trigger and any collider, also another trigger, if at least one of the two is on a body or is a
    // character controller. The value is the other collider.
    Observable<Ref<Collider>> OnTriggerEntered() { return TriggerStream(Stage::Begun); }
    /// Fires in every later step of an overlap.
    Observable<Ref<Collider>> OnTriggerStaying() { return TriggerStream(Stage::Continuing); }
    Observable<Ref<Collider>> OnTriggerLeft() { return TriggerStream(Stage::Ended); }

private:
    friend class Simulation::TouchReporter;

    enum class Stage : uint8_t
    {
        Begun,
        Continuing,
        Ended,
    };
    struct Listeners;

    Observable<Contact> ContactStream(Stage stage);
    Observable<Ref<Collider>> TriggerStream(Stage stage);
    Listeners& GetListeners();

    /// Made when first asked for: most colliders are never listened to.
    std::unique_ptr<Listeners> _listeners;
};
}
