/*
 * Places a terrain's trees and grass and hands those in reach to the draw list. Trees are sorted
 * into groves once, at construction, while grass is sown tile by tile as the eye comes near and
 * forgotten when it has moved away. Both end up as groups with a common box, which are first
 * culled as a whole and then plant by plant. The terrain and its data are held by reference and
 * must outlive the object.
 */
#include "Engine/Terrain/TerrainPlants.h"

#include "Engine/Base/Random.h"
#include "Engine/Rendering/DrawList.h"
#include "Engine/Rendering/Material.h"
#include "Engine/Scene/Transform.h"

namespace Engine
{
namespace
{
/// The side of a group: in metres for trees, in cells of its map for grass.
constexpr float GroveSize = 128;
constexpr int TileCells = 8;
constexpr float SmallestTuft = 0.7f;
constexpr float LargestTuft = 1.3f;
}

void TerrainPlants::Group::Add(const Plant& plant, const Mesh& mesh)
{
    const Bounds box = mesh.GetBounds().Transformed(plant.Placement);
    // The first plant replaces the default box, which would otherwise stay part of the group's
    // box.
    if (Plants.empty())
        Box = box;
    Box.Encapsulate(box);
    Plants.push_back(plant);
}

TerrainPlants::TerrainPlants(const Terrain& terrain)
    : _terrain(terrain), _data(*terrain.Data), _trees(terrain.TreePrototypes.size()), _grass(_data.DetailLayerCount())
{
    for (const TreeInstance& tree : _data.Trees())
    {
        // A negative index turns into a huge one, so a single comparison catches both ends. Kinds
        // without a mesh are left out because a group needs the mesh's bounds.
        const auto kind = static_cast<size_t>(tree.PrototypeIndex);
        if (kind >= _trees.size() || !terrain.TreePrototypes[kind].Mesh)
            continue;
        const Vector3 position = terrain.GetTransform().Position() + Scale(tree.Position, _data.Size());
        const Matrix4 placement = Matrix4::FromPose(position, Quaternion::FromEuler(0, tree.Rotation, 0),
                                                    {tree.WidthScale, tree.HeightScale, tree.WidthScale});
        // Rounds down rather than towards zero: -1 m falls into grove -1 and 1 m into grove 0,
        // where truncation would put both into 0.
        const Vector2Int grove{Math::FloorToInt(position.X / GroveSize), Math::FloorToInt(position.Z / GroveSize)};
        _trees[kind][grove].Add({placement, tree.Color}, *terrain.TreePrototypes[kind].Mesh);
    }
}

void TerrainPlants::AddTo(DrawList& list)
{
    // The terrain's list is read anew each time and may have become shorter or longer than the one
    // the groves were made from.
    for (size_t kind = 0; kind < std::min(_trees.size(), _terrain.TreePrototypes.size()); ++kind)
        for (const auto& [place, grove] : _trees[kind])
            Add(list, grove, _terrain.TreePrototypes[kind], true);
    for (size_t layer = 0; layer < std::min(_grass.size(), _terrain.DetailPrototypes.size()); ++layer)
        if (_terrain.DetailPrototypes[layer].Mesh && _data.DetailResolution() > 0)
            AddGrass(list, layer);
}

void TerrainPlants::AddGrass(DrawList& list, int layer)
{
    const TerrainPlant& kind = _terrain.DetailPrototypes[layer];
    const Vector3 eye = list.Eye() - _terrain.GetTransform().Position();
    const auto tileAt = [&](float offset) {
        const auto along = [&](int axis) {
            // On 200 m with 100 cells, an eye at 50 m that sees 30 m far gets cells 10 to 40,
            // hence tiles 1 to 5. An eye outside the terrain is clamped to the tiles at the rim.
            const int cell = Math::FloorToInt((eye[axis] + offset) / _data.Size()[axis] * _data.DetailResolution());
            return Math::Clamp(cell, 0, _data.DetailResolution() - 1) / TileCells;
        };
        return Vector2Int{along(0), along(2)};
    };
    const Vector2Int min = tileAt(-kind.MaxDistance), max = tileAt(kind.MaxDistance);

    Groups& tiles = _grass[layer];
    // Tiles one step outside the range are kept, so that an eye moving to and fro across a border
    // does not have them sown again each time.
    std::erase_if(tiles, [&](const auto& entry) {
        const Vector2Int tile = entry.first;
        return tile.X < min.X - 1 || tile.X > max.X + 1 || tile.Y < min.Y - 1 || tile.Y > max.Y + 1;
    });
    for (int z = min.Y; z <= max.Y; ++z)
        for (int x = min.X; x <= max.X; ++x)
        {
            // A tile without tufts stays as an empty group, which marks it as sown.
            const auto [tile, isNew] = tiles.try_emplace({x, z});
            if (isNew)
                tile->second = Sow(layer, {x, z});
            Add(list, tile->second, kind, false);
        }
}

// Seeded by the place, so that a tile looks the same whenever it is sown.
TerrainPlants::Group TerrainPlants::Sow(int layer, Vector2Int tile) const
{
    const int resolution = _data.DetailResolution();
    const int x0 = tile.X * TileCells, z0 = tile.Y * TileCells;
    // Tiles at the far rim may be cut short: of 100 cells, tile 12 begins at 96 and has 4. Asking
    // for 8 would throw.
    const TerrainBlock<uint8_t> densities =
        _data.GetDetailLayer(x0, z0, std::min(TileCells, resolution - x0), std::min(TileCells, resolution - z0), layer);
    // The layer is smaller than the factor, so the layers of one tile get different seeds.
    Random random(std::hash<Vector2Int>()(tile) * _grass.size() + layer);
    Group group;
    for (int z = 0; z < densities.Height; ++z)
        for (int x = 0; x < densities.Width; ++x)
            for (int tuft = 0; tuft < densities.At(x, z); ++tuft)
            {
                // The braces fix the order of the two draws. Another draw added to this loop would
                // move all later tufts of the tile.
                Vector3 place = Scale({x0 + x + random.Value(), 0, z0 + z + random.Value()}, _data.Size() / resolution);
                place.Y = _data.Field().HeightAt(place.X, place.Z);
                const Quaternion turn = Quaternion::FromEuler(0, 360 * random.Value(), 0);
                const Vector3 size = Vector3::One * random.Range(SmallestTuft, LargestTuft);
                group.Add({Matrix4::FromPose(_terrain.GetTransform().Position() + place, turn, size)},
                          *_terrain.DetailPrototypes[layer].Mesh);
            }
    return group;
}

void TerrainPlants::Add(DrawList& list, const Group& group, const TerrainPlant& kind, bool castsShadows) const
{
    if (group.Plants.empty() || !kind.Mesh || !list.MayShow(group.Box, kind.MaxDistance, castsShadows))
        return;
    const Material& material = kind.Material ? *kind.Material : Material::Default();
    for (const Plant& plant : group.Plants)
    {
        // A group may be in reach while some of its plants are not, so the distance is tested
        // again for each.
        const float distance = Distance(list.Eye(), plant.Placement.Position());
        if (distance <= kind.MaxDistance)
            list.Add(_terrain, {.Mesh = kind.FarMesh && distance > kind.FarDistance ? *kind.FarMesh : *kind.Mesh,
                                .Placement = plant.Placement,
                                .Tint = plant.Tint,
                                .Material = &material,
                                .CastsShadows = castsShadows});
    }
}
}
