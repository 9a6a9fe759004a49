/*
 * Reduces scene objects to rectangles on the ground and tests them against a given one. There are
 * two measures: what an object shows, as one rectangle turned with it, and its colliders, as one
 * rectangle each along the world's axes. `BoundsIntersect` uses the first and
 * `ColliderBoundsIntersect` the second, and both stop at the first overlap.
 */
#include "CityGenerator/Geometry/Footprints.h"

#include "Engine/Base/LogSink.h"
#include "Engine/Physics/Collider.h"
#include "Engine/Rendering/Visuals/MeshVisual.h"
#include "Engine/Scene/SceneObject.h"

namespace Game::CityGenerator::ZeltUtils
{
Footprint FootprintOf(const Bounds& bounds)
{
    const Vector3 min = bounds.Min();
    const Vector3 max = bounds.Max();
    return {{{max.X, min.Y, max.Z}, {min.X, min.Y, max.Z}, min, {max.X, min.Y, min.Z}}};
}

std::optional<Bounds> VisibleBox(const SceneObject& object)
{
    // The box keeps the object's scale, so only its pose is taken off.
    const Transform& transform = object.GetTransform();
    const Matrix4 toOwnAxes = Matrix4::FromPose(transform.Position(), transform.Rotation()).Inverse();
    std::optional<Bounds> all;
    for (const Ref<MeshVisual>& visual : object.FindAllBelow<MeshVisual>())
    {
        if (!visual->Mesh)
            continue;
        const Bounds box = visual->Mesh->GetBounds().Transformed(toOwnAxes * visual->GetTransform().LocalToWorld());
        // The first box starts the union, so nothing but the shown meshes can widen it.
        all = all.value_or(box);
        all->Encapsulate(box);
    }
    return all;
}

std::optional<Footprint> VisibleFootprint(const SceneObject& building)
{
    const std::optional<Bounds> box = VisibleBox(building);
    if (!box)
        return std::nullopt;
    Footprint corners = FootprintOf(*box);
    // Puts back the pose that `VisibleBox` took off, turning before moving: a corner at (1, 0, 0)
    // of a building at (10, 0, 0), turned by 180 degrees about the upright axis, lands at (9, 0,
    // 0).
    for (Vector3& corner : corners)
        corner = building.GetTransform().Position() + building.GetTransform().Rotation() * corner;
    return corners;
}

bool BoundsIntersect(const Footprint& bounds, std::span<const Ref<SceneObject>> buildings)
{
    return std::ranges::any_of(buildings, [&](const Ref<SceneObject>& building) {
        // A null entry, or a building that shows nothing, counts as no overlap.
        const std::optional<Footprint> footprint = building ? VisibleFootprint(*building) : std::nullopt;
        return footprint && SATRectangleRectangle(bounds, *footprint);
    });
}

Footprint BoundFootPrintCollider(const Collider& collider)
{
    // A turned collider covers more here than its own shape: a square of side 1 turned by 45
    // degrees gives one of side 1.41.
    return FootprintOf(collider.WorldBounds());
}

std::vector<Footprint> GetBoundsColliders(const SceneObject& building)
{
    std::vector<Footprint> footprints;
    for (const Ref<Collider>& collider : building.FindAllBelow<Collider>())
        footprints.push_back(BoundFootPrintCollider(*collider));
    return footprints;
}

bool ColliderBoundsIntersect(const Footprint& bounds, std::span<const Ref<SceneObject>> buildings)
{
    const auto overlaps = [&](const Footprint& footprint) { return SATRectangleRectangle(bounds, footprint); };
    return std::ranges::any_of(buildings, [&](const Ref<SceneObject>& building) {
        // Each collider is tested by itself, so the space between two colliders of one building
        // stays free.
        return building && std::ranges::any_of(GetBoundsColliders(*building), overlaps);
    });
}

float GetObjectColliderWidth(const SceneObject& object)
{
    const Collider* collider = object.Find<Collider>();
    if (!collider)
        LogSink::Warning("Not collider on object " + object.Name());
    return collider ? collider->WorldBounds().Size.X : 0;
}
}
