#include "Engine/Physics/Simulation/TunnelGuard.h"

#include "Engine/Physics/Simulation/BodyState.h"
#include "Engine/Physics/Simulation/Search.h"
#include "Engine/Physics/Simulation/Shape.h"

namespace Engine::Simulation
{
namespace
{
/// A part is let in this far: enough to make a contact, and to pass the seams of a floor that it slides on.
constexpr float DeepestEntry = 0.015f;
/// This share of a part's smallest half size never passes a surface. A shorter move is left to the contacts.
constexpr float HeartShare = 0.5f;
constexpr int MostSlides = 3;

/// `start` is the placement of the body.
std::optional<ShapeHit> FirstObstacle(BodyState& body, const btTransform& start, const btVector3& direction,
                                      float distance, float wholeDistance)
{
    std::optional<ShapeHit> first;
    for (const Shape* part : body.GetActor().Shapes)
    {
        const btVector3& halfSize = part->GetSolid().HalfSize();
        const float heartRadius = halfSize[halfSize.minAxis()] * HeartShare;
        if (wholeDistance < heartRadius)
            continue;
        const btConvexShape& convex = *part->GetSolid().Convex();
        const Search search{.Layers = part->LayersMet(),
                            .SeesDynamic = body.Owner().Detection() == CollisionDetection::ContinuousDynamic,
                            .IgnoredBody = &body,
                            .SeesJointed = false};
        const Sweep sweep{.Mover = convex,
                          .Start = start * part->OffsetInActor(),
                          .Direction = direction,
                          .Clearance = -std::min(DeepestEntry, convex.getMargin() * 0.75f),
                          .IsHeldByStart = true,
                          .Heart = part->GetSolid().Middle(),
                          .HeartRadius = heartRadius};
        if (const std::optional<ShapeHit> hit = search.Cast(sweep, first ? first->Distance : distance))
            first = hit;
    }
    return first;
}
}

void GuardAgainstTunnelling(BodyState& body)
{
    if (body.Owner().Detection() == CollisionDetection::Discrete)
        return;

    btTransform placement = body.PlacementBeforeStep();
    btVector3 motion = body.Rigid().getCenterOfMassPosition() - placement.getOrigin();
    const float wholeDistance = motion.length();
    for (int slide = 0; slide < MostSlides && !motion.fuzzyZero(); ++slide)
    {
        const float distance = motion.length();
        const std::optional<ShapeHit> hit = FirstObstacle(body, placement, motion / distance, distance, wholeDistance);
        if (!hit && slide == 0)
            return;
        const btVector3 free = hit ? motion * (hit->Distance / distance) : motion;
        placement.getOrigin() += free;
        motion -= free;
        if (hit)
            motion -= hit->Normal * motion.dot(hit->Normal);
    }
    body.Rigid().getWorldTransform().setOrigin(placement.getOrigin());
}
}
