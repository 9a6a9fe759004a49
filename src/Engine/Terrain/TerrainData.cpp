#include "Engine/Terrain/TerrainData.h"

#include "Engine/Base/Bytes.h"
#include "Engine/Base/Format.h"
#include "Engine/Scene/AssetWriter.h"
#include "Engine/Scene/Catalogue.h"

namespace Engine
{
namespace
{
constexpr std::string_view FileMark = "TER2";

const Catalogue::FileFormat reader(".terrain", [](std::string bytes) { return TerrainData::FromBytes(bytes); });
const AssetWriter::FileFormat writer(".terrain", [](const Asset& asset) {
    const auto* terrain = dynamic_cast<const TerrainData*>(&asset);
    return terrain ? std::optional(terrain->ToBytes()) : std::nullopt;
});

/// Calls `visit(index in the map, index in the block)` for each value of a block in a square map.
template <class Visit>
void VisitBlock(int x, int z, int width, int height, int resolution, Visit visit)
{
    if (std::min({x, z, width, height}) < 0 || width > resolution - x || height > resolution - z)
        throw std::out_of_range(Format("Expected a block inside a map of {0} a side, got {1} by {2} at {3}, {4}",
                                       resolution, width, height, x, z));
    for (size_t row = 0; row < static_cast<size_t>(height); ++row)
        for (size_t column = 0; column < static_cast<size_t>(width); ++column)
            visit((z + row) * resolution + x + column, row * width + column);
}
}

TerrainData::TerrainData(int heightmapResolution, Vector3 size, int detailResolution, int detailLayerCount)
    : _heights(std::make_shared<HeightField>(heightmapResolution, size)), _hidden(_heights->Samples().size()),
      _detailResolution(detailResolution)
{
    if (detailResolution < 0 || detailResolution > HeightField::MaxResolution || detailLayerCount < 0)
        throw std::invalid_argument(
            Format("Expected sound maps of grass, got {0} of {1} a side", detailLayerCount, detailResolution));
    _detailLayers.assign(detailLayerCount, std::vector<uint8_t>(detailResolution * detailResolution));
}

std::unique_ptr<TerrainData> TerrainData::FromBytes(std::string_view bytes)
{
    ByteReader file(bytes, FileMark, "terrain");
    const auto resolution = file.Take<int32_t>();
    const auto size = file.Take<Vector3>();
    const auto detailResolution = file.Take<int32_t>();
    auto terrain = std::make_unique<TerrainData>(resolution, size, detailResolution);

    std::vector<uint16_t> samples;
    file.TakeList(samples);
    file.TakeList(terrain->_hidden);
    file.TakeList(terrain->_trees);
    while (!file.IsAtEnd())
        file.TakeList(terrain->_detailLayers.emplace_back());
    const auto isWhole = [&](const auto& layer) { return std::ssize(layer) == detailResolution * detailResolution; };
    const size_t sampleCount = terrain->_heights->Samples().size();
    if (samples.size() != sampleCount || terrain->_hidden.size() != sampleCount ||
        !std::ranges::all_of(terrain->_detailLayers, isWhole))
        throw std::invalid_argument("Expected the maps of a terrain to be as large as it says");
    std::ranges::copy(samples, terrain->_heights->Samples().begin());
    return terrain;
}

std::string TerrainData::ToBytes() const
{
    ByteWriter file;
    file.Add<int32_t>(HeightmapResolution());
    file.Add(Size());
    file.Add<int32_t>(_detailResolution);
    file.AddList(_heights->Samples());
    file.AddList(_hidden);
    file.AddList(_trees);
    for (const std::vector<uint8_t>& layer : _detailLayers)
        file.AddList(layer);
    return file.ToFile(FileMark);
}

Bounds TerrainData::GetBounds() const
{
    const auto [lowest, highest] = std::ranges::minmax(_heights->Samples());
    const float metres = Size().Y / HeightField::Top;
    return Bounds::FromMinMax({0, lowest * metres, 0}, Size().WithY(highest * metres));
}

TerrainBlock<float> TerrainData::GetHeights(int x, int z, int width, int height) const
{
    TerrainBlock<float> block(std::max(width, 0), std::max(height, 0));
    const uint16_t* samples = _heights->Samples().data();
    VisitBlock(x, z, width, height, HeightmapResolution(),
               [&](size_t inMap, size_t inBlock) { block.Values[inBlock] = samples[inMap] / HeightField::Top; });
    return block;
}

void TerrainData::SetHeights(int x, int z, const TerrainBlock<float>& heights)
{
    uint16_t* samples = _heights->Samples().data();
    VisitBlock(x, z, heights.Width, heights.Height, HeightmapResolution(), [&](size_t inMap, size_t inBlock) {
        samples[inMap] = Math::RoundToInt(Math::Clamp01(heights.Values[inBlock]) * HeightField::Top);
    });
    ++_version;
}

void TerrainData::SetHidden(int x, int z, const TerrainBlock<uint8_t>& hidden)
{
    VisitBlock(x, z, hidden.Width, hidden.Height, HeightmapResolution(),
               [&](size_t inMap, size_t inBlock) { _hidden[inMap] = hidden.Values[inBlock]; });
    ++_version;
}

void TerrainData::SetTrees(std::vector<TreeInstance> trees, bool snapToHeightmap)
{
    _trees = std::move(trees);
    if (snapToHeightmap)
        for (TreeInstance& tree : _trees)
            tree.Position.Y = _heights->HeightAt(tree.Position.X * Size().X, tree.Position.Z * Size().Z) / Size().Y;
    ++_version;
}

TerrainBlock<uint8_t> TerrainData::GetDetailLayer(int x, int z, int width, int height, int layer) const
{
    TerrainBlock<uint8_t> block(std::max(width, 0), std::max(height, 0));
    const std::vector<uint8_t>& map = _detailLayers.at(layer);
    VisitBlock(x, z, width, height, _detailResolution,
               [&](size_t inMap, size_t inBlock) { block.Values[inBlock] = map[inMap]; });
    return block;
}

void TerrainData::SetDetailLayer(int x, int z, int layer, const TerrainBlock<uint8_t>& densities)
{
    std::vector<uint8_t>& map = _detailLayers.at(layer);
    VisitBlock(x, z, densities.Width, densities.Height, _detailResolution,
               [&](size_t inMap, size_t inBlock) { map[inMap] = densities.Values[inBlock]; });
    ++_version;
}
}
