#pragma once

#include "Engine/Physics/Contact.h"
#include "Runtime/Game.h"

namespace Game
{
/// A component that stands for one collider of a body; see `CollisionEventsSender`.
class IColliderProvider
{
public:
    virtual Ref<Engine::Collider> Collider() const = 0;

protected:
    ~IColliderProvider() = default;
};

// `contactPoints` are those on the listener's collider: never none, and valid during the call.

class ICollisionEnterListener : public virtual IColliderProvider
{
public:
    virtual void OnContactEnterEvent(const Contact& collision, std::span<const ContactPoint> contactPoints) = 0;
};

class ICollisionStayListener : public virtual IColliderProvider
{
public:
    virtual void OnContactStayEvent(const Contact& collision, std::span<const ContactPoint> contactPoints) = 0;
};

class ICollisionExitListener : public virtual IColliderProvider
{
public:
    /// Any contact of the body has ended, on whichever of its colliders.
    virtual void OnContactExitEvent() = 0;
};
}
