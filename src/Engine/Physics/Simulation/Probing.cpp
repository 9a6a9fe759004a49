/*
 * Answers ray, sweep and overlap questions about one shape by splitting it into convex pieces: a
 * convex shape is one piece, while a mesh or height field gives the triangles near the way. Sweeps
 * and overlaps measure the gap to a piece with Bullet's GJK solver, and a sweep repeats that as it
 * moves forward. Rays at boxes and triangles are solved directly in the target's own space, and
 * rays at other convex shapes become sweeps of a point. Where several pieces can be hit, a hit
 * shortens the distance left, so a later piece replaces it only if it is no farther.
 */
#include "Engine/Physics/Simulation/Probing.h"

#include "Engine/Physics/Simulation/HeightShape.h"
#include "Engine/Physics/Simulation/Shape.h"
#include "Engine/Physics/Simulation/TriangleContacts.h"

#include <BulletCollision/CollisionShapes/btTriangleShape.h>
#include <BulletCollision/NarrowPhaseCollision/btGjkEpa2.h>

namespace Engine::Simulation
{
namespace
{
/// A ray that passes this near to a triangle hits it, so none slips through a seam.
constexpr float SeamTolerance = 2e-4f;
/// A sweep has arrived at this distance.
constexpr float SweepTolerance = 1e-4f;
/// The cosine below which a sweep runs along a surface, not into it.
constexpr float SmallestApproach = 1e-3f;
constexpr int MostSweepRounds = 24;
/// Up to this length, the box around a whole sweep finds triangles faster than a walk along it.
constexpr float ShortSweep = 4;

template <class Visit>
class TriangleVisitor final : public btTriangleCallback
{
public:
    explicit TriangleVisitor(Visit visit) : _visit(visit) {}
    void processTriangle(btVector3* corners, int, int index) override { _visit(corners, index); }

private:
    Visit _visit;
};

btBvhTriangleMeshShape& TrianglesOf(const Shape& shape)
{
    return static_cast<btBvhTriangleMeshShape&>(shape.GetSolid().Geometry());
}

/// Null for any other kind.
const HeightShape* HeightsOf(const Shape& shape)
{
    const btCollisionShape& geometry = shape.GetSolid().Geometry();
    return geometry.getShapeType() == HeightShapeType ? static_cast<const HeightShape*>(&geometry) : nullptr;
}

/// Calls `visit(piece, placement, triangleIndex)` for the convex pieces of `target` that `mover` may meet on its way.
template <class Visit>
void VisitPieces(const Shape& target, const btConvexShape& mover, const btTransform& start, const btVector3& motion,
                 float reach, Visit visit)
{
    const btTransform placement = target.Placement();
    if (const btConvexShape* convex = target.GetSolid().Convex())
    {
        visit(*convex, placement, -1);
        return;
    }

    // The search runs in the target's own space, where its triangles lie. `reach` widens the box
    // because a sweep with a clearance stops before it touches.
    const Extent extent = Extent::Of(mover, placement.inverseTimes(start)).Grown(reach);
    // A vector times a matrix applies the transpose, which for a rotation is the inverse: world to
    // local.
    const btVector3 localMotion = motion * placement.getBasis();
    const Extent swept = extent.Swept(localMotion);
    TriangleVisitor visitor([&](const btVector3* corners, int index) {
        if (!TestTriangleAgainstAabb2(corners, swept.Min, swept.Max))
            return;
        btTriangleShape triangle(corners[0], corners[1], corners[2]);
        // Bullet gives a triangle a margin by default, which would make the surface seem thicker
        // than it is.
        triangle.setMargin(0);
        visit(triangle, placement, index);
    });
    const btVector3 middle = (extent.Min + extent.Max) / 2;
    if (const HeightShape* heights = HeightsOf(target))
        heights->VisitAlong(visitor, extent, localMotion);
    else if (motion.length2() < ShortSweep * ShortSweep)
        TrianglesOf(target).processAllTriangles(&visitor, swept.Min, swept.Max);
    else
        TrianglesOf(target).performConvexcast(&visitor, middle, middle + localMotion, extent.Min - middle,
                                              extent.Max - middle);
}

/// From `other` to `convex`; the distance is below 0 for a shallow overlap. None if even their cores overlap.
std::optional<ShapeHit> GapBetween(const btConvexShape& convex, const btTransform& placement,
                                   const btConvexShape& other, const btTransform& otherPlacement)
{
    // Bullet measures between the cores, without margins. It gives the points in world space, but
    // the normal and the guess are in the space of `convex`. Cores 0.05 apart with margins of 0.04
    // each give a distance of -0.03.
    btGjkEpaSolver2::sResults cores;
    const btVector3 guess = (placement.getOrigin() - otherPlacement.getOrigin()) * placement.getBasis();
    if (!btGjkEpaSolver2::Distance(&convex, placement, &other, otherPlacement, guess, cores))
        return std::nullopt;
    const btVector3 normal = placement.getBasis() * cores.normal;
    return ShapeHit{.Point = cores.witnesses[1] + normal * other.getMargin(),
                    .Normal = normal,
                    .Distance = cores.distance - convex.getMargin() - other.getMargin()};
}

/// Each round goes up to the plane that parts the two, which cannot be too far.
std::optional<ShapeHit> Advance(const Sweep& sweep, float maxDistance, const btConvexShape& piece,
                                const btTransform& piecePlacement)
{
    std::optional<ShapeHit> hit;
    btTransform placement = sweep.Start;
    float travelled = 0;
    for (int round = 0; round < MostSweepRounds; ++round)
    {
        const std::optional<ShapeHit> gap = GapBetween(sweep.Mover, placement, piece, piecePlacement);
        // Overlapping cores give no gap. In the first round that leaves no hit, so a mover that
        // starts deep inside passes; in a later round the last hit stands.
        if (!gap)
            break;
        const float room = gap->Distance - sweep.Clearance;
        const float approach = -gap->Normal.dot(sweep.Direction);
        // A sweep that runs along the parting plane or away from it misses. So does one that
        // starts nearer than its clearance, unless `IsHeldByStart` is set, which makes it a hit at
        // distance 0.
        if (approach < SmallestApproach || (round == 0 && room < -SweepTolerance && !sweep.IsHeldByStart))
            return std::nullopt;

        // The gap closes by `approach` per metre travelled: with 0.3 of room and an approach of
        // 0.5, the mover goes 0.6. A negative room counts as 0, so it never backs up.
        travelled += std::max(room, 0.0f) / approach;
        if (travelled > maxDistance)
            return std::nullopt;
        hit = gap;
        hit->Distance = travelled;
        if (room < SweepTolerance)
            break;
        placement.setOrigin(sweep.Start.getOrigin() + sweep.Direction * travelled);
    }
    return hit;
}

// Works in the box's own space, centred on 0. With a half size of 1, a ray from x = -5 along +x
// enters at 4, leaves at 6.0002 and gets the normal -1 on x. The far faces are moved out by the
// tolerance, so a ray that just grazes an edge still hits.
std::optional<ShapeHit> CastAtBox(const btVector3& origin, const btVector3& direction, float maxDistance,
                                  const btVector3& halfSize)
{
    // Ends up below 0 when the ray starts inside, which counts as a miss.
    float enter = -Math::Infinity;
    float leave = maxDistance;
    int face = 0;
    for (int axis = 0; axis < 3; ++axis)
    {
        if (direction[axis] == 0)
        {
            if (std::abs(origin[axis]) > halfSize[axis] + SeamTolerance)
                return std::nullopt;
            continue;
        }
        const float side = std::copysign(halfSize[axis], direction[axis]);
        if (const float near = (-side - origin[axis]) / direction[axis]; near > enter)
        {
            enter = near;
            face = axis;
        }
        leave = std::min(leave, (side + std::copysign(SeamTolerance, side) - origin[axis]) / direction[axis]);
    }
    if (enter < 0 || enter > leave)
        return std::nullopt;
    btVector3 normal(0, 0, 0);
    normal[face] = -Math::Sign(direction[face]);
    return ShapeHit{.Normal = normal, .Distance = enter};
}

std::optional<ShapeHit> CastAtTriangles(const btVector3& origin, const btVector3& direction, float maxDistance,
                                        const Shape& target)
{
    std::optional<ShapeHit> hit;
    TriangleVisitor visitor([&](const btVector3* corners, int index) {
        const btVector3 normal = (corners[1] - corners[0]).cross(corners[2] - corners[0]);
        const float approach = normal.dot(direction);
        // Triangles are one-sided: a ray from behind or along the plane passes. A triangle without
        // area has a zero normal and is passed too.
        if (approach >= 0)
            return;
        // The normal has not been normalised here; its length is in both terms and cancels out.
        const float distance = normal.dot(corners[0] - origin) / approach;
        if (distance < 0 || distance > maxDistance ||
            !IsOverTriangle(origin + direction * distance, corners, normal, SeamTolerance))
            return;
        maxDistance = distance;
        hit = {.Normal = normal.normalized(), .Distance = distance, .TriangleIndex = index};
    });
    // Slightly longer than asked, so that the walk also brings triangles right at the end; the
    // visitor still holds to `maxDistance`.
    const btVector3 way = direction * (maxDistance + SeamTolerance);
    if (const HeightShape* heights = HeightsOf(target))
        heights->VisitAlong(visitor, {origin, origin}, way);
    else
        TrianglesOf(target).performRaycast(&visitor, origin, origin + way);
    return hit;
}
}

// An origin inside the box gives an enter of 0. From x = 2 along +x, with a box at 5..8 and a
// limit of 10, the result is 3..6; with a limit of 2 there is none.
std::optional<std::pair<float, float>> Probing::Clip(const btVector3& origin, const btVector3& direction,
                                                     float maxDistance, const Extent& extent)
{
    float enter = 0;
    float leave = maxDistance;
    for (int axis = 0; axis < 3; ++axis)
    {
        if (direction[axis] == 0)
        {
            if (origin[axis] < extent.Min[axis] || origin[axis] > extent.Max[axis])
                return std::nullopt;
            continue;
        }
        const float toMin = (extent.Min[axis] - origin[axis]) / direction[axis];
        const float toMax = (extent.Max[axis] - origin[axis]) / direction[axis];
        enter = std::max(enter, std::min(toMin, toMax));
        leave = std::min(leave, std::max(toMin, toMax));
    }
    return enter <= leave ? std::optional(std::pair(enter, leave)) : std::nullopt;
}

std::optional<ShapeHit> Probing::CastRay(const btVector3& origin, const btVector3& direction, float maxDistance,
                                         const Shape& target)
{
    const int kind = target.GetSolid().Geometry().getShapeType();
    if (kind != BOX_SHAPE_PROXYTYPE && target.GetSolid().Convex())
    {
        // A sphere of radius 0 has no margin either, so the sweep ends on the surface itself.
        const btSphereShape point(0);
        return Cast({point, btTransform(btMatrix3x3::getIdentity(), origin), direction}, maxDistance, target);
    }

    const btTransform placement = target.Placement();
    const btVector3 localOrigin = placement.invXform(origin);
    const btVector3 localDirection = direction * placement.getBasis();
    std::optional<ShapeHit> hit =
        kind == BOX_SHAPE_PROXYTYPE ? CastAtBox(localOrigin, localDirection, maxDistance, target.GetSolid().HalfSize())
                                    : CastAtTriangles(localOrigin, localDirection, maxDistance, target);
    if (hit)
    {
        hit->Point = origin + direction * hit->Distance;
        hit->Normal = placement.getBasis() * hit->Normal;
        hit->Target = &target;
    }
    return hit;
}

std::optional<ShapeHit> Probing::Cast(const Sweep& sweep, float maxDistance, const Shape& target)
{
    std::optional<ShapeHit> nearest;
    VisitPieces(target, sweep.Mover, sweep.Start, sweep.Direction * maxDistance, std::max(sweep.Clearance, 0.0f),
                [&](const btConvexShape& piece, const btTransform& placement, int triangle) {
                    const std::optional<ShapeHit> hit = Advance(sweep, maxDistance, piece, placement);
                    if (!hit)
                        return;
                    nearest = hit;
                    nearest->Target = &target;
                    nearest->TriangleIndex = triangle;
                    maxDistance = hit->Distance;
                });
    return nearest;
}

bool Probing::Overlaps(const btConvexShape& convex, const btTransform& placement, const Shape& target)
{
    bool overlaps = false;
    VisitPieces(target, convex, placement, {0, 0, 0}, 0,
                [&](const btConvexShape& piece, const btTransform& piecePlacement, int) {
                    if (overlaps)
                        return;
                    const std::optional<ShapeHit> gap = GapBetween(convex, placement, piece, piecePlacement);
                    // No gap means that even the cores overlap. Merely touching counts too.
                    overlaps = !gap || gap->Distance <= 0;
                });
    return overlaps;
}

btVector3 Probing::WayOut(const btConvexShape& convex, const btTransform& placement, const Shape& target)
{
    btTransform moved = placement;
    VisitPieces(target, convex, placement, {0, 0, 0}, 0,
                [&](const btConvexShape& piece, const btTransform& piecePlacement, int) {
                    // Each piece is measured from where the earlier ones left the mover, so shared
                    // depth is not counted twice: 0.02 deep in two triangles of one flat floor, it
                    // rises 0.02 for the first and nothing for the second. Overlapping cores give
                    // no direction and add no move.
                    const std::optional<ShapeHit> gap = GapBetween(convex, moved, piece, piecePlacement);
                    if (gap && gap->Distance < 0)
                        moved.getOrigin() -= gap->Normal * gap->Distance;
                });
    return moved.getOrigin() - placement.getOrigin();
}
}
