#pragma once

#include "Engine/Geometry/Mesh.h"
#include "Engine/Physics/Collider.h"
#include "Engine/Rendering/Visuals/Visual.h"
#include "Engine/Terrain/TerrainData.h"

namespace Engine
{
class TerrainPatches;
class TerrainPlants;

/// The look of a kind of tree or of a layer of grass. Plants are seen, never touched.
struct TerrainPlant
{
    RECORD(TerrainPlant)

    Ref<Engine::Mesh> Mesh;
    /// None is the default material.
    Ref<Engine::Material> Material;
    /// Metres beyond which it is left out.
    float MaxDistance = 300;
    /// If set, it is shown from `FarDistance` on.
    Ref<Engine::Mesh> FarMesh;
    float FarDistance = 80;
};

/// Shows ground from its object's position towards +x and +z; the object must be neither turned nor scaled. Far and
/// level ground is drawn coarser, and never higher than it is, so that it does not come through a road.
/// The ground itself casts no shadow.
class Terrain final : public Visual
{
    OBJECT_TYPE(Terrain)

    explicit Terrain(Ref<TerrainData> data = nullptr);
    ~Terrain() override;

    /// The ground's height in the world; beyond the rim, that at the rim.
    float HeightAt(Vector3 world) const;
    /// Whether the point is above or below the terrain.
    bool Covers(Vector3 world) const;

    Ref<TerrainData> Data;
    /// By `TreeInstance::PrototypeIndex`. Like the colours they are read when the data has changed.
    std::vector<TerrainPlant> TreePrototypes;
    std::vector<TerrainPlant> DetailPrototypes; ///< By layer; read at the same time.

    Color GroundColor = Color::FromBytes(112, 156, 84);
    /// The colour of slopes steeper than `RockSlope` degrees.
    Color RockColor = Color::FromBytes(140, 134, 122);
    float RockSlope = 38;
    /// The colour of what lies below `ShoreHeight` in the world.
    Color ShoreColor = Color::FromBytes(216, 200, 156);
    std::optional<float> ShoreHeight;

private:
    void AddTo(DrawList& list) override;

    // Made for the first picture after a change.
    std::unique_ptr<TerrainPatches> _patches;
    std::unique_ptr<TerrainPlants> _plants;
    Ref<TerrainData> _shownData;
    uint64_t _shownVersion = 0;
};

/// The ground of a terrain, always static. Rays and wheels meet it only from above.
class TerrainCollider final : public Collider
{
    OBJECT_TYPE(TerrainCollider)

    explicit TerrainCollider(Ref<TerrainData> data = nullptr) : _data(data) {}

    Ref<TerrainData> GetData() const { return _data; }
    void SetData(Ref<TerrainData> data);

private:
    Simulation::ShapeForm FormAt(Vector3 scale) const override;

    Ref<TerrainData> _data;
};
}
