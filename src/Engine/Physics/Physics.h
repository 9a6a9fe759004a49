#pragma once

#include "Engine/Base/Quaternion.h"
#include "Engine/Base/Ray.h"
#include "Engine/Base/Ref.h"
#include "Engine/Scene/Layers.h"

#include <optional>
#include <vector>

namespace Engine
{
class Collider;
class RigidBody;

struct CastHit
{
    /// On the surface that was hit.
    Vector3 Point;
    Vector3 Normal; ///< Points out of that surface.
    /// How far the ray or the shape got.
    float Distance = 0;
    Ref<Engine::Collider> Collider;
    /// On a mesh collider that is not convex, the triangle's place in the mesh; otherwise -1.
    int TriangleIndex = -1;
};

/// Which colliders a query sees.
struct CastFilter
{
    LayerMask Layers = LayerMask::All();
    bool HitsTriggers = false;
    /// The caller's own body, as a rule.
    const RigidBody* Ignored = nullptr;
};

/// Questions to the world of colliders, as it is at the moment of the call.
///
/// A cast does not hit a collider that it starts in, and one without a direction hits nothing. The distance may be
/// infinite. The plain form gives the nearest hit; the "All" form gives one for each collider, nearest first.
namespace Physics
{
Vector3 Gravity();
/// The layers that the matrix lets `layer` meet.
LayerMask LayersMetBy(int layer);

std::optional<CastHit> CastRay(const Ray& ray, float maxDistance = Math::Infinity, const CastFilter& filter = {});
std::vector<CastHit> CastRayAll(const Ray& ray, float maxDistance = Math::Infinity, const CastFilter& filter = {});

/// The shape's centre moves along the ray.
std::optional<CastHit> CastSphere(const Ray& ray, float radius, float maxDistance = Math::Infinity,
                                  const CastFilter& filter = {});
std::optional<CastHit> CastBox(const Ray& ray, Vector3 halfSize, Quaternion rotation,
                               float maxDistance = Math::Infinity, const CastFilter& filter = {});

/// The colliders that a shape touches where it is.
std::vector<Ref<Collider>> OverlapSphere(Vector3 center, float radius, const CastFilter& filter = {});
std::vector<Ref<Collider>> OverlapBox(Vector3 center, Vector3 halfSize, Quaternion rotation,
                                      const CastFilter& filter = {});
}
}
