#pragma once

#include "Client/Player/Bike/Physics/GroundPhysicMaterial.h"
#include "Engine/Scene/Asset.h"
#include "Engine/Scene/Component.h"
#include "Runtime/SerializableDictionary.h"

namespace Engine
{
class Collider;
struct CastHit;
class Material;
class MeshVisual;
class RigidBody;
}

namespace Game
{
/// Which kind of ground a material shows. Those that are not listed are road.
class GroundPhysicMaterials final : public Asset
{
    OBJECT_TYPE(GroundPhysicMaterials)

    static Ref<GroundPhysicMaterials> GetInstance();

    SerializableDictionary<Ref<Material>, GroundPhysicMaterial> Materials;
};

/// Marks an object with a kind of ground for the tools that build the city. Bikes go by the material instead.
class PhysicMaterialSetter final : public Component
{
    OBJECT_TYPE(PhysicMaterialSetter)

    GroundPhysicMaterial PhysicMaterialType = GroundPhysicMaterial::None;
};

/// Tells the kind of ground by the material of the triangle under a body. It looks no further down than the body's
/// origin, so that of a standing bike must lie a little inside the ground.
class GroundChecker
{
public:
    explicit GroundChecker(Ref<RigidBody> body);

    GroundPhysicMaterial GetGroundType();
    /// The kind of ground that a ray has found.
    GroundPhysicMaterial KindOf(const CastHit& ground);

private:
    Ref<RigidBody> _body;
    Ref<GroundPhysicMaterials> _groundMaterialsDatabase;
    Ref<Collider> _groundCollider;
    Ref<MeshVisual> _groundVisual;
};
}
