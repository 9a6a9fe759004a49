#pragma once

// Exact tests against one shape. The world's broad phase chooses the shapes.

#include "Engine/Physics/Simulation/Bullet.h"

#include <optional>

namespace Engine::Simulation
{
class Shape;

struct ShapeHit
{
    /// On the shape that was hit, and out of it.
    btVector3 Point;
    btVector3 Normal;
    float Distance = 0;
    const Shape* Target = nullptr;
    int TriangleIndex = -1;
};

/// A convex shape on a straight way.
struct Sweep
{
    const btConvexShape& Mover;
    btTransform Start;
    /// A vector of length 1.
    btVector3 Direction;
    /// The gap at which it stops. Below 0 it sinks in that far, which must be less than the mover's margin.
    float Clearance = 0;
    /// Whether a shape that is already that near stops it from coming nearer. Otherwise that shape is passed.
    bool IsHeldByStart = false;
};

namespace Probing
{
/// The distances at which a ray enters and leaves a box, within 0..`maxDistance`.
std::optional<std::pair<float, float>> Clip(const btVector3& origin, const btVector3& direction, float maxDistance,
                                            const Extent& extent);

/// The nearest hit on one shape. `maxDistance` must be finite.
std::optional<ShapeHit> CastRay(const btVector3& origin, const btVector3& direction, float maxDistance,
                                const Shape& target);
std::optional<ShapeHit> Cast(const Sweep& sweep, float maxDistance, const Shape& target);

bool Overlaps(const btConvexShape& convex, const btTransform& placement, const Shape& target);
/// The move that takes `convex` out of a shallow overlap with `target`; zero if there is none.
btVector3 WayOut(const btConvexShape& convex, const btTransform& placement, const Shape& target);
}
}
