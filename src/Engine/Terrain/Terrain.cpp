#include "Engine/Terrain/Terrain.h"

#include "Engine/Physics/Simulation/ShapeForm.h"
#include "Engine/Rendering/Material.h"
#include "Engine/Scene/Transform.h"
#include "Engine/Terrain/TerrainPatches.h"
#include "Engine/Terrain/TerrainPlants.h"

namespace Engine
{
DESCRIBE(TerrainPlant, FIELD(Mesh), FIELD(Material), FIELD(MaxDistance), FIELD(FarMesh), FIELD(FarDistance));
DESCRIBE_TYPE(Terrain, Visual, FIELD(Data), FIELD(TreePrototypes), FIELD(DetailPrototypes), FIELD(GroundColor),
              FIELD(RockColor), FIELD(RockSlope), FIELD(ShoreColor), FIELD(ShoreHeight));
DESCRIBE_TYPE(TerrainCollider, Collider, FIELD(_data));

Terrain::Terrain(Ref<TerrainData> data) : Data(data) {}
Terrain::~Terrain() = default;

float Terrain::HeightAt(Vector3 world) const
{
    const Vector3 corner = GetTransform().Position();
    return corner.Y + Data->Field().HeightAt(world.X - corner.X, world.Z - corner.Z);
}

bool Terrain::Covers(Vector3 world) const
{
    const Vector3 local = world - GetTransform().Position();
    return local.X >= 0 && local.Z >= 0 && local.X <= Data->Size().X && local.Z <= Data->Size().Z;
}

void Terrain::AddTo(DrawList& list)
{
    if (!Data)
        return;
    if (_shownData != Data || _shownVersion != Data->Version())
    {
        _shownData = Data;
        _shownVersion = Data->Version();
        _patches = std::make_unique<TerrainPatches>(*this);
        _plants = std::make_unique<TerrainPlants>(*this);
    }
    _patches->AddTo(list);
    _plants->AddTo(list);
}

void TerrainCollider::SetData(Ref<TerrainData> data)
{
    _data = data;
    Reshape();
}

Simulation::ShapeForm TerrainCollider::FormAt(Vector3) const
{
    return {.Kind = Simulation::ShapeForm::Kinds::Heights, .Heights = _data ? _data->Heights() : nullptr};
}
}
