#pragma once

#include "Engine/Base/Bounds.h"
#include "Engine/Base/Color.h"
#include "Engine/Geometry/HeightField.h"
#include "Engine/Scene/Asset.h"

namespace Engine
{
/// A rectangle of samples or cells, row after row along z.
template <class T>
struct TerrainBlock
{
    TerrainBlock() = default;
    TerrainBlock(int width, int height, T value = {})
        : Width(width), Height(height), Values(static_cast<size_t>(width) * height, value)
    {
    }

    T& At(int x, int z) { return Values[static_cast<size_t>(z) * Width + x]; }
    const T& At(int x, int z) const { return Values[static_cast<size_t>(z) * Width + x]; }
    bool operator==(const TerrainBlock&) const = default;

    /// Along x.
    int Width = 0;
    int Height = 0; ///< Along z.
    std::vector<T> Values;
};

struct TreeInstance
{
    /// 0..1 of the terrain's size along each axis.
    Vector3 Position;
    /// Which of the terrain's kinds of tree it is.
    int PrototypeIndex = 0;
    /// Degrees about the vertical.
    float Rotation = 0;
    float WidthScale = 1;
    float HeightScale = 1;
    Engine::Color Color;

    bool operator==(const TreeInstance&) const = default;
};

/// The heights, trees and grass of a terrain. A file of it has the extension ".terrain". Every change shows in the next
/// picture and counts for the next query. A block that reaches beyond the rim throws `std::out_of_range`.
class TerrainData final : public Asset
{
public:
    /// Level and bare. The grass has `detailLayerCount` maps of `detailResolution` cells a side.
    TerrainData(int heightmapResolution, Vector3 size, int detailResolution = 0, int detailLayerCount = 0);
    /// Throws `std::invalid_argument` if the bytes are not what `ToBytes` wrote.
    static std::unique_ptr<TerrainData> FromBytes(std::string_view bytes);
    std::string ToBytes() const;

    int HeightmapResolution() const { return _heights->Resolution(); }
    Vector3 Size() const { return _heights->Size(); }
    /// The box around the ground as it is, from the terrain's corner.
    Bounds GetBounds() const;
    const std::shared_ptr<HeightField>& Heights() { return _heights; }
    const HeightField& Field() const { return *_heights; }

    /// 0..1 of the full height. What was read and is written back stays the same to the bit.
    TerrainBlock<float> GetHeights(int x, int z, int width, int height) const;
    /// Clamps, and rounds to 16 bits.
    void SetHeights(int x, int z, const TerrainBlock<float>& heights);

    /// Whether nobody sees the ground at a sample and around it, because something opaque always lies on it. The ground
    /// is still there, but only drawn roughly.
    bool IsHidden(int x, int z) const { return _hidden[static_cast<size_t>(z) * HeightmapResolution() + x]; }
    void SetHidden(int x, int z, const TerrainBlock<uint8_t>& hidden);

    const std::vector<TreeInstance>& Trees() const { return _trees; }
    void SetTrees(std::vector<TreeInstance> trees, bool snapToHeightmap = false);

    int DetailResolution() const { return _detailResolution; }
    int DetailLayerCount() const { return static_cast<int>(_detailLayers.size()); }
    /// How many tufts stand in each cell.
    TerrainBlock<uint8_t> GetDetailLayer(int x, int z, int width, int height, int layer) const;
    void SetDetailLayer(int x, int z, int layer, const TerrainBlock<uint8_t>& densities);

    /// Grows with every change.
    uint64_t Version() const { return _version; }

private:
    /// Colliders share it, so that they outlive the asset.
    std::shared_ptr<HeightField> _heights;
    /// As many as there are heights.
    std::vector<uint8_t> _hidden;
    std::vector<TreeInstance> _trees;
    int _detailResolution = 0;
    std::vector<std::vector<uint8_t>> _detailLayers;
    uint64_t _version = 1;
};
}
