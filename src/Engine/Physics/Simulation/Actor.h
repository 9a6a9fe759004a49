#pragma once

#include "Engine/Physics/Simulation/Bullet.h"
#include "Engine/Scene/Layers.h"

#include <vector>

namespace Engine::Simulation
{
class BodyState;
class Shape;

/// One entry of the broad phase: the solid colliders of a body together, or one static collider or trigger alone.
struct Actor
{
    static const Actor& Of(const btCollisionObject& object) { return *static_cast<Actor*>(object.getUserPointer()); }
    static const Actor& Of(const btBroadphaseProxy& proxy)
    {
        return Of(*static_cast<btCollisionObject*>(proxy.m_clientObject));
    }

    Extent GetExtent() const
    {
        const btBroadphaseProxy& proxy = *Object->getBroadphaseHandle();
        return {proxy.m_aabbMin, proxy.m_aabbMax};
    }

    btCollisionObject* Object = nullptr;
    std::vector<Shape*> Shapes;
    /// The body that carries it, also if it is a trigger.
    BodyState* Body = nullptr;
    /// The layers of all its shapes together.
    LayerMask Layers;
    LayerMask LayersMet;
    bool IsTrigger = false;
    bool IsDynamic = false;
    /// Triggers are told of these only, and only these triggers are told of the rest.
    bool IsMover = false;
};
}
