#pragma once

#include "CityGenerator/Geometry/Primitives.h"
#include "Engine/Base/Bounds.h"

namespace Engine
{
class Collider;
class SceneObject;
}

/// The ground that scene objects cover. Objects that are none are passed over.
namespace Game::CityGenerator::ZeltUtils
{
/// The bottom of a box: (max x, max z), (min x, max z), (min x, min z), (max x, min z).
Footprint FootprintOf(const Bounds& bounds);
/// The box around all that an object shows, in its own axes; none if it shows nothing.
std::optional<Bounds> VisibleBox(const SceneObject& object);
/// The bottom of the box around all that an object shows, turned with the object; none if it shows nothing.
std::optional<Footprint> VisibleFootprint(const SceneObject& building);
bool BoundsIntersect(const Footprint& bounds, std::span<const Ref<SceneObject>> buildings);

/// The rectangle around a collider along the world's axes.
Footprint BoundFootPrintCollider(const Collider& collider);
std::vector<Footprint> GetBoundsColliders(const SceneObject& building);
bool ColliderBoundsIntersect(const Footprint& bounds, std::span<const Ref<SceneObject>> buildings);
/// The width along the world's x of the first collider on the object itself, which may be a template; 0 with a warning
/// if there is none.
float GetObjectColliderWidth(const SceneObject& object);
}
