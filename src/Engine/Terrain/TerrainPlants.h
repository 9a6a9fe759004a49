#pragma once

#include "Engine/Base/VectorInt.h"
#include "Engine/Terrain/Terrain.h"

namespace Engine
{
/// Private to this folder: a terrain's trees and grass, in groups that are culled as one.
class TerrainPlants
{
public:
    explicit TerrainPlants(const Terrain& terrain);

    void AddTo(DrawList& list);

private:
    struct Plant
    {
        Matrix4 Placement;
        Color Tint;
    };

    /// Plants of one kind that stand near each other.
    struct Group
    {
        void Add(const Plant& plant, const Mesh& mesh);

        Bounds Box;
        std::vector<Plant> Plants;
    };
    using Groups = std::unordered_map<Vector2Int, Group>;

    void AddGrass(DrawList& list, int layer);
    Group Sow(int layer, Vector2Int tile) const;
    void Add(DrawList& list, const Group& group, const TerrainPlant& kind, bool castsShadows) const;

    const Terrain& _terrain;
    const TerrainData& _data;
    /// For each kind of tree, all of it; for each layer of grass, what was near a camera lately.
    std::vector<Groups> _trees;
    std::vector<Groups> _grass;
};
}
