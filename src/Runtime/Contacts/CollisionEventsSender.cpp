/*
 * Routes the contact reports of one rigid body to listeners listed in the scene. Each kind of
 * report has its own table from collider to listener, built from its list at the first report and
 * kept from then on, so later changes to the list have no effect. Enter and stay reports go to the
 * one listener whose collider took part; an exit report names no collider and so goes to every
 * living listener in its table.
 */
#include "Runtime/Contacts/CollisionEventsSender.h"

#include "Engine/Base/Format.h"
#include "Engine/Physics/RigidBody.h"

namespace Game
{
DESCRIBE_TYPE(CollisionEventsSender, Component, FIELD(_collisionEnterListeners), FIELD(_collisionStayListeners),
              FIELD(_collisionExitListeners));

namespace
{
/// Null if the contact concerns no listener that still lives.
template <class Listener>
Listener* ListenerFor(const Contact& contact, const OrderedMap<Ref<Collider>, Ref<Listener>>& table)
{
    const Ref<Listener>* listener = table.Find(contact.OwnCollider);
    // Listeners are promised at least one point, so a contact without points is dropped here.
    return listener && contact.OwnCollider && !contact.Points().empty() ? listener->Get() : nullptr;
}
}

void CollisionEventsSender::OnCreated()
{
    RigidBody* const body = GetSceneObject().Find<RigidBody>();
    if (!body)
        throw std::logic_error("Expected a rigid body beside the CollisionEventsSender of " + GetSceneObject().Path());
    // The callbacks hold a bare pointer to this component, so the subscriptions must not outlive
    // it; OnDestroyed ends them.
    body->OnContactBegun().Subscribe([this](const Contact& contact) { SendEnter(contact); }).AddTo(_subscriptions);
    body->OnContactContinuing().Subscribe([this](const Contact& contact) { SendStay(contact); }).AddTo(_subscriptions);
    body->OnContactEnded().Subscribe([this] { SendExit(); }).AddTo(_subscriptions);
}

template <class Listener>
auto CollisionEventsSender::GetOrCreateListeners(const Objects& objects, std::optional<Table<Listener>>& table) const
    -> const Table<Listener>&
{
    if (table)
        return *table;
    // The table exists before it is filled, so after a throw the entries added so far stay in use
    // and the next report does not read the list again.
    table.emplace();
    for (const Ref<SceneObject>& object : objects)
    {
        Listener* const listener = object ? object->Find<Listener>() : nullptr;
        // Each earlier entry has added one row, so the count is the index of the faulty entry:
        // after two good ones the message names entry 2.
        if (!listener || !listener->Collider() || !table->Add(listener->Collider(), listener))
            throw std::logic_error(Format("Expected a contact listener with a collider of its own in entry {0} of {1}",
                                          table->Count(), GetSceneObject().Path()));
    }
    return *table;
}

void CollisionEventsSender::SendEnter(const Contact& contact)
{
    if (auto* listener = ListenerFor(contact, GetOrCreateListeners(_collisionEnterListeners, _colliderToEnterListener)))
        listener->OnContactEnterEvent(contact, contact.Points());
}

void CollisionEventsSender::SendStay(const Contact& contact)
{
    if (auto* listener = ListenerFor(contact, GetOrCreateListeners(_collisionStayListeners, _colliderToStayListener)))
        listener->OnContactStayEvent(contact, contact.Points());
}

void CollisionEventsSender::SendExit()
{
    for (const auto& [collider, listener] : GetOrCreateListeners(_collisionExitListeners, _colliderToExitListener))
    {
        if (listener)
            listener->OnContactExitEvent();
    }
}
}
