#pragma once

#include "CityGenerator/Geometry/Primitives.h"
#include "Engine/Terrain/TerrainData.h"

#include <functional>

namespace Engine
{
struct MeshData;
class Terrain;
}

namespace Game::CityGenerator
{
/// Where the height samples of a terrain are in the world.
struct TerrainGrid
{
    static TerrainGrid Of(const Terrain& terrain);

    /// The place of a sample, at height 0.
    Vector3 PlaceOf(int x, int z) const
    {
        return {Origin.X + Size.X / (Resolution - 1) * x, 0, Origin.Z + Size.Z / (Resolution - 1) * z};
    }
    /// Converts a place of the world to 0..1 of the terrain along each axis; `ToWorld` leads back.
    Vector3 ToNormalized(Vector3 world) const;
    Vector3 ToWorld(Vector3 normalized) const { return Origin + Scale(normalized, Size); }

    Vector3 Origin;
    Vector3 Size;
    /// Samples along each side.
    int Resolution = 0;
};

/// What lies over the samples of a terrain: for each, what a ray from the sky would meet of some triangles.
class Cover
{
public:
    /// Three corners for each triangle. The cover `with` counts too, and must outlive this one.
    Cover(const TerrainGrid& grid, PointSpan triangles, const Cover* with = nullptr);

    /// The height of the highest triangle, in the world.
    std::optional<float> At(int x, int z) const;
    /// The lowest of those heights at a sample and the eight around it.
    std::optional<float> LowestAround(int x, int z) const;
    /// Visits every sample under its own triangles, with their height.
    void ForEach(const std::function<void(int x, int z, float height)>& visit) const;

private:
    const Cover* _with;
    /// Only the samples around the triangles are kept: these are the first.
    int _x = 0;
    int _z = 0;
    TerrainBlock<float> _heights;
};

/// Three corners for each triangle that fills a simple polygon.
Points TrianglesInside(PointSpan polygon);
}
