#pragma once

#include "Engine/Physics/Simulation/Probing.h"
#include "Engine/Scene/Layers.h"

#include <functional>
#include <vector>

namespace Engine::Simulation
{
class BodyState;
struct Actor;

/// A question to the shapes of the world that pass a filter. It does not bring the world up to date first.
struct Search
{
    /// With `all` given, it gets the hit on every shape, in no order.
    std::optional<ShapeHit> CastRay(const btVector3& origin, const btVector3& direction, float maxDistance,
                                    std::vector<ShapeHit>* all = nullptr) const;
    std::optional<ShapeHit> Cast(const Sweep& sweep, float maxDistance, std::vector<ShapeHit>* all = nullptr) const;
    /// Visits the shapes that may be in the box.
    void VisitNear(const Extent& extent, const std::function<void(const Shape&)>& visit) const;

    bool Admits(const Actor& actor) const;
    bool Admits(const Shape& shape) const;

    LayerMask Layers = LayerMask::All();
    bool SeesTriggers = false;
    bool SeesDynamic = true;
    const BodyState* IgnoredBody = nullptr;
    /// Whether it sees the bodies that share a joint with the ignored one.
    bool SeesJointed = true;
    const Shape* IgnoredShape = nullptr;
};
}
