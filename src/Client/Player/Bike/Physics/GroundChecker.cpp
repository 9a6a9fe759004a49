/*
 * Finds the material under a body by a short ray and looks up its kind in a shared asset.
 * `GetGroundType` casts the ray along the body's own down and passes the hit to `KindOf`, which
 * can also be given a hit from elsewhere. Both ways share one cached collider and visual.
 */
#include "Client/Player/Bike/Physics/GroundChecker.h"

#include "Engine/Physics/Collider.h"
#include "Engine/Physics/Physics.h"
#include "Engine/Physics/RigidBody.h"
#include "Engine/Rendering/Material.h"
#include "Engine/Rendering/Visuals/MeshVisual.h"
#include "Engine/Scene/Catalogue.h"
#include "Engine/Scene/SceneObject.h"
#include "Engine/Terrain/Terrain.h"

namespace Game
{
DESCRIBE_TYPE(GroundPhysicMaterials, Asset, FIELD(Materials));
DESCRIBE_TYPE(PhysicMaterialSetter, Component, FIELD(PhysicMaterialType));

namespace
{
/// Metres.
constexpr float ProbeLength = 0.3f;

/// The shared one, since the table does not know a visual's own copy.
Ref<Material> MaterialOfTriangle(const MeshVisual& visual, int triangle)
{
    // Starts count indices, three to a triangle. With starts 300 and 900, triangle 150 lies past
    // 100 but before 300, so the section is 1 and takes `FurtherMaterials[0]`; section 0 is the
    // visual's main material.
    const auto isAtOrBefore = [triangle](uint32_t start) { return static_cast<int>(start / 3) <= triangle; };
    const size_t section = std::ranges::count_if(visual.Mesh->Data().SectionStarts, isAtOrBefore);
    if (section == 0)
        return visual.Material;
    return section <= visual.FurtherMaterials.size() ? visual.FurtherMaterials[section - 1] : nullptr;
}
}

Ref<GroundPhysicMaterials> GroundPhysicMaterials::GetInstance()
{
    return Catalogue::Get<GroundPhysicMaterials>("settings/GroundPhysicMaterials");
}

GroundChecker::GroundChecker(Ref<RigidBody> body)
    : _body(body), _groundMaterialsDatabase(GroundPhysicMaterials::GetInstance())
{
}

GroundPhysicMaterial GroundChecker::GetGroundType()
{
    if (!_body)
        return GroundPhysicMaterial::None;
    const Transform& transform = _body->GetTransform();
    const Ray probe{transform.Position() + transform.Up() * ProbeLength, -transform.Up()};
    const std::optional<CastHit> hit = Physics::CastRay(probe, ProbeLength, {.Ignored = _body.Get()});
    return hit ? KindOf(*hit) : GroundPhysicMaterial::None;
}

GroundPhysicMaterial GroundChecker::KindOf(const CastHit& ground)
{
    // The visual is searched for only when the collider changes; a terrain is searched for on each
    // call that has no visual.
    if (ground.Collider != _groundCollider)
    {
        _groundCollider = ground.Collider;
        _groundVisual = _groundCollider->GetSceneObject().Find<MeshVisual>();
    }
    const Terrain* terrain = _groundVisual ? nullptr : _groundCollider->GetSceneObject().Find<Terrain>();
    if (!terrain && (!_groundVisual || !_groundVisual->Mesh))
        return GroundPhysicMaterial::None;
    // The shore comes before the material, so terrain below it is sand whatever its material says.
    if (terrain && terrain->ShoreHeight && ground.Point.Y < *terrain->ShoreHeight)
        return GroundPhysicMaterial::Sand;

    const GroundPhysicMaterial* kind = _groundMaterialsDatabase->Materials.Find(
        terrain ? terrain->Material : MaterialOfTriangle(*_groundVisual, ground.TriangleIndex));
    return kind ? *kind : GroundPhysicMaterial::Road;
}
}
