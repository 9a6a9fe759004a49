/*
 * Answers ray, shape and overlap queries against the physics world. The casts pack their arguments
 * into a `Question`, which `Nearest` asks for one hit and `All` for a list; the overlap functions
 * give a form and a pose to `Overlap`. Both ways get their `Search` from `SearchFor`, which brings
 * the world up to date for the filter's layers. Bullet's values are turned into the engine's
 * before a cast returns.
 */
#include "Engine/Physics/Physics.h"

#include "Engine/Physics/Simulation/PhysicsWorld.h"
#include "Engine/Physics/Simulation/Search.h"
#include "Engine/Physics/Simulation/Shape.h"

namespace Engine
{
using namespace Simulation;

namespace
{
Search SearchFor(const CastFilter& filter)
{
    // Has to come before the search, or changes still waiting on these layers would be missed.
    PhysicsWorld::Get().CatchUpOn(filter.Layers);
    return {.Layers = filter.Layers,
            .SeesTriggers = filter.HitsTriggers,
            .IgnoredBody = filter.Ignored ? &BodyState::Of(*filter.Ignored) : nullptr};
}

/// A ray, or a shape whose centre goes along it.
struct Question
{
    std::optional<ShapeHit> Ask(std::vector<ShapeHit>* all) const
    {
        // The comparisons are negated so that NaN is refused too: `NaN >= 0` is false, so its
        // negation returns no hit, while a test for `NaN < 0` would let it pass. An infinite
        // distance is accepted.
        if (!Way.Origin.IsFinite() || !(Way.Direction.LengthSquared() > 0) || !(MaxDistance >= 0))
            return std::nullopt;
        if (!Form)
            return SearchFor(Filter).CastRay(ToBullet(Way.Origin), ToBullet(Way.Direction), MaxDistance, all);
        const Solid mover(*Form);
        const Sweep sweep{*mover.Convex(), Pose{Way.Origin, Rotation}.ToPlacement(), ToBullet(Way.Direction)};
        return SearchFor(Filter).Cast(sweep, MaxDistance, all);
    }

    // References to the caller's arguments, so a question must not outlive the call that made it.
    const Ray& Way;
    float MaxDistance;
    const CastFilter& Filter;
    std::optional<ShapeForm> Form;
    Quaternion Rotation;
};

CastHit ToCastHit(const ShapeHit& hit)
{
    return {FromBullet(hit.Point), FromBullet(hit.Normal), hit.Distance, &hit.Target->Owner(), hit.TriangleIndex};
}

std::optional<CastHit> Nearest(const Question& question)
{
    const std::optional<ShapeHit> hit = question.Ask(nullptr);
    return hit ? std::optional(ToCastHit(*hit)) : std::nullopt;
}

std::vector<CastHit> All(const Question& question)
{
    std::vector<ShapeHit> found;
    // The single result is not needed here. A refused question leaves the list empty.
    question.Ask(&found);
    // Orders the hits nearest first; hits at equal distances keep the order in which they were
    // found.
    std::ranges::stable_sort(found, {}, &ShapeHit::Distance);
    std::vector<CastHit> hits(found.size());
    std::ranges::transform(found, hits.begin(), ToCastHit);
    return hits;
}

std::vector<Ref<Collider>> Overlap(const ShapeForm& form, const Pose& pose, const CastFilter& filter)
{
    const Solid solid(form);
    const btTransform placement = pose.ToPlacement();
    std::vector<Ref<Collider>> colliders;
    // The extent only narrows the candidates down; `Overlaps` then tests the form itself against
    // each shape.
    SearchFor(filter).VisitNear(Extent::Of(solid.Geometry(), placement), [&](const Shape& shape) {
        if (Probing::Overlaps(*solid.Convex(), placement, shape))
            colliders.emplace_back(&shape.Owner());
    });
    return colliders;
}

// A round form with equal half sizes is a sphere: radius 2 gives (2, 2, 2).
ShapeForm Sphere(float radius)
{
    return {.Kind = ShapeForm::Kinds::Round, .HalfSize = Vector3::One * radius};
}

ShapeForm Box(Vector3 halfSize)
{
    return {.Kind = ShapeForm::Kinds::Box, .HalfSize = halfSize};
}
}

Vector3 Physics::Gravity()
{
    return PhysicsWorld::Get().Gravity();
}

LayerMask Physics::LayersMetBy(int layer)
{
    return PhysicsWorld::Get().LayersMetBy(layer);
}

std::optional<CastHit> Physics::CastRay(const Ray& ray, float maxDistance, const CastFilter& filter)
{
    // Without a form, `Ask` casts a plain ray.
    return Nearest({ray, maxDistance, filter});
}

std::vector<CastHit> Physics::CastRayAll(const Ray& ray, float maxDistance, const CastFilter& filter)
{
    return All({ray, maxDistance, filter});
}

std::optional<CastHit> Physics::CastSphere(const Ray& ray, float radius, float maxDistance, const CastFilter& filter)
{
    return Nearest({ray, maxDistance, filter, Sphere(radius)});
}

std::optional<CastHit> Physics::CastBox(const Ray& ray, Vector3 halfSize, Quaternion rotation, float maxDistance,
                                        const CastFilter& filter)
{
    return Nearest({ray, maxDistance, filter, Box(halfSize), rotation});
}

std::vector<Ref<Collider>> Physics::OverlapSphere(Vector3 center, float radius, const CastFilter& filter)
{
    // The rotation keeps its default, as turning a sphere changes nothing.
    return Overlap(Sphere(radius), {center}, filter);
}

std::vector<Ref<Collider>> Physics::OverlapBox(Vector3 center, Vector3 halfSize, Quaternion rotation,
                                               const CastFilter& filter)
{
    return Overlap(Box(halfSize), {center, rotation}, filter);
}
}
