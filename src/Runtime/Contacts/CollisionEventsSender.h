#pragma once

#include "Engine/Base/OrderedMap.h"
#include "Engine/Scene/SceneObject.h"
#include "Runtime/Contacts/CollisionListeners.h"

namespace Game
{
/// Sits on the object of a rigid body and passes each contact to the listener that stands for the collider involved.
/// A list of listeners is read at the first report of its kind. An entry without a listener or a collider, or with a
/// collider that has a listener already, is an error there, and it and the entries after it hear nothing.
class CollisionEventsSender : public Component
{
    OBJECT_TYPE(CollisionEventsSender)

protected:
    void OnCreated() override;
    void OnDestroyed() override { _subscriptions.Dispose(); }

private:
    using Objects = std::vector<Ref<SceneObject>>;
    template <class Listener>
    using Table = OrderedMap<Ref<Collider>, Ref<Listener>>;

    template <class Listener>
    const Table<Listener>& GetOrCreateListeners(const Objects& objects, std::optional<Table<Listener>>& table) const;

    void SendEnter(const Contact& contact);
    void SendStay(const Contact& contact);
    void SendExit();

    Objects _collisionEnterListeners;
    Objects _collisionStayListeners;
    Objects _collisionExitListeners;
    std::optional<Table<ICollisionEnterListener>> _colliderToEnterListener;
    std::optional<Table<ICollisionStayListener>> _colliderToStayListener;
    std::optional<Table<ICollisionExitListener>> _colliderToExitListener;
    DisposableGroup _subscriptions;
};
}
