#pragma once

#include "CityGenerator/Terrain/Cover.h"

// For looking at height maps and moving parts of them. A block that reaches beyond its map throws `std::out_of_range`.
namespace Game::CityGenerator::HeightMapTools
{
/// Four 32-bit numbers for each pixel, the lowest row first.
using FloatPicture = TerrainBlock<Color>;

/// The first sample of a block of that length, moved so that all of the block is on the map.
int CorrectHeightsOffset(int offset, int length, int resolution);

template <class T>
void RequireBlock(const TerrainBlock<T>& map, int x, int z, int width, int height)
{
    if (x < 0 || z < 0 || width < 0 || height < 0 || x + width > map.Width || z + height > map.Height)
        throw std::out_of_range("A block reaches beyond its map");
}

template <class T>
TerrainBlock<T> GetBlock(const TerrainBlock<T>& map, int x, int z, int width, int height)
{
    RequireBlock(map, x, z, width, height);
    TerrainBlock<T> block(width, height);
    for (int row = 0; row < height && width > 0; ++row)
        std::copy_n(&map.At(x, z + row), width, &block.At(0, row));
    return block;
}

template <class T>
void SetBlock(TerrainBlock<T>& map, int x, int z, const TerrainBlock<T>& block)
{
    RequireBlock(map, x, z, block.Width, block.Height);
    for (int row = 0; row < block.Height && block.Width > 0; ++row)
        std::copy_n(&block.At(0, row), block.Width, &map.At(x, z + row));
}

/// Throws `std::invalid_argument` unless there is a colour for each pixel.
FloatPicture TextureFromColourMap(std::vector<Color> colours, int width, int height);
/// Packs pictures edge to edge, in rows, into a square one.
FloatPicture CombineTextures(std::span<const FloatPicture> pictures, int resolution);
/// An OpenEXR file without compression.
std::string EncodeExr(const FloatPicture& picture);
/// Writes a picture as an OpenEXR file, whatever the path ends with: a PNG could not hold the numbers. Throws
/// `std::system_error`.
void SaveTextureAsPNG(const FloatPicture& picture, const std::string& fullPath);
/// A part of a picture, as `GetBlock` gives it, with a line in the log.
FloatPicture GetColorsFromArray(const FloatPicture& picture, int x, int z, int width, int height);

// These would need all the land in one height map. They say so in the log and do nothing else.

std::optional<FloatPicture> TextureFromHeightMap(const TerrainBlock<float>& heights);
void ApplyHeightmap(const FloatPicture& heights);

struct WholeMapBlend
{
    int Radius = 0;
    float ZBuffer = 0;
    float EdgeOffset = 0;
    float SmoothBorder = 0;
};
void BlendMesh(const MeshData& mesh, Vector3 center, const WholeMapBlend& blend, bool useCentroid);
void BlendPoly(std::span<const Vector3> poly, const WholeMapBlend& blend);
void BlendRoad(const MeshData& mesh, float roadWidth, const WholeMapBlend& blend);

/// Only logs that it starts; `BlendTerrains` does all its work on the calling thread.
void ThreadedBlending(const TerrainGrid& grid, const TerrainBlock<float>& storedHeights,
                      std::span<const MeshData> roadMeshes);
}
