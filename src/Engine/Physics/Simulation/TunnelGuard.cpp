#include "Engine/Physics/Simulation/TunnelGuard.h"

#include "Engine/Base/Time.h"
#include "Engine/Physics/Simulation/BodyState.h"
#include "Engine/Physics/Simulation/Search.h"
#include "Engine/Physics/Simulation/Shape.h"

namespace Engine::Simulation
{
namespace
{
/// A part is let in this far: enough to make a contact, and to pass the seams of a floor that it slides on.
constexpr float DeepestEntry = 0.015f;
/// This share of a part's smallest half size never passes a surface. A shorter move is left to the contacts,
/// except in a limb: the weight of the others can drag it through them.
constexpr float HeartShare = 0.5f;
constexpr int MostSlides = 3;

float HeartRadiusOf(const Shape& part)
{
    const btVector3& halfSize = part.GetSolid().HalfSize();
    return halfSize[halfSize.minAxis()] * HeartShare;
}

/// Metres by which the obstacle moves off in a step. A body that was stopped at its surface would not touch it in the
/// next one, and be dragged along without a contact.
float RetreatOf(const ShapeHit& hit)
{
    const BodyState* obstacle = hit.Target->Body();
    return obstacle ? std::max(-hit.Normal.dot(obstacle->VelocityAt(hit.Point)), 0.0f) * Time::PhysicsStep : 0;
}

/// The whole part cannot be swept against what it is deep in already, so a ray also guards its middle.
std::optional<ShapeHit> ObstacleOf(const Shape& part, const Search& search, const btTransform& start,
                                   const btVector3& direction, float distance)
{
    const btConvexShape& convex = *part.GetSolid().Convex();
    const Sweep sweep{.Mover = convex,
                      .Start = start,
                      .Direction = direction,
                      .Clearance = -std::min(DeepestEntry, convex.getMargin() * 0.75f),
                      .IsHeldByStart = true};
    const std::optional<ShapeHit> wholeHit = search.Cast(sweep, distance);

    const float heartRadius = HeartRadiusOf(part);
    const float free = wholeHit ? wholeHit->Distance : distance;
    std::optional<ShapeHit> heartHit = search.CastRay(start * part.GetSolid().Middle(), direction, free + heartRadius);
    if (!heartHit)
        return wholeHit;
    heartHit->Distance = Math::Clamp(heartHit->Distance + heartRadius / heartHit->Normal.dot(direction), 0, free);
    return heartHit;
}

/// `start` is the placement of the body.
std::optional<ShapeHit> FirstObstacle(BodyState& body, const btTransform& start, const btVector3& direction,
                                      float distance, float wholeDistance)
{
    std::optional<ShapeHit> first;
    for (const Shape* part : body.GetActor().Shapes)
    {
        if (wholeDistance < HeartRadiusOf(*part) && !body.IsJointed())
            continue;
        const Search search{.Layers = part->LayersMet(),
                            .SeesDynamic = body.Owner().Detection() == CollisionDetection::ContinuousForAll,
                            .IgnoredBody = &body,
                            .SeesJointed = false};
        const float limit = first ? first->Distance : distance;
        if (const auto hit = ObstacleOf(*part, search, start * part->OffsetInActor(), direction, limit))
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
        const btVector3 free = hit ? motion * (std::min(hit->Distance + RetreatOf(*hit), distance) / distance) : motion;
        placement.getOrigin() += free;
        motion -= free;
        if (hit)
            motion -= hit->Normal * motion.dot(hit->Normal);
    }
    body.Rigid().getWorldTransform().setOrigin(placement.getOrigin());
}
}
