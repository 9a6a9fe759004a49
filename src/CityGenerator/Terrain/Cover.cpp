/*
 * Rasterises triangles onto the height samples of a terrain and keeps the greatest height at each.
 * The constructor first finds the block of samples around all triangles, then tests each triangle
 * against the samples near it. Queries take sample indices of the whole terrain and subtract the
 * block's first sample; they also follow the chain of linked covers, whereas ForEach visits one
 * cover alone.
 */
#include "CityGenerator/Terrain/Cover.h"

#include "CityGenerator/Blocks/GroundShapes.h"
#include "CityGenerator/Geometry/ZeltTriangulator.h"
#include "Engine/Scene/Transform.h"
#include "Engine/Terrain/Terrain.h"

namespace Game::CityGenerator
{
namespace
{
// Lower than any real height, so it both marks an empty sample and loses every comparison for the
// highest.
constexpr float Uncovered = -Math::Infinity;

/// The ends are one beyond the last sample.
struct SampleRange
{
    int X, Z, EndX, EndZ;
};

// Works in X and Z only. With 513 samples a share of 0.5 is sample 256 and the end is 258, so the
// sample just past the points is included. Shares are clamped, which keeps the range inside the
// grid even for points off the terrain.
SampleRange SamplesAround(const TerrainGrid& grid, PointSpan points)
{
    Vector3 min = Vector3::One, max;
    for (const Vector3 point : points)
    {
        min = Min(min, grid.ToNormalized(point));
        max = Max(max, grid.ToNormalized(point));
    }
    const auto sample = [&](float share) { return Math::FloorToInt(Math::Clamp01(share) * (grid.Resolution - 1)); };
    const auto end = [&](float share) { return std::min(sample(share) + 2, grid.Resolution); };
    return {sample(min.X), sample(min.Z), end(max.X), end(max.Z)};
}
}

// Only the position is taken, so the grid lies along the world's axes.
TerrainGrid TerrainGrid::Of(const Terrain& terrain)
{
    return {terrain.GetTransform().Position(), terrain.Data->Size(), terrain.Data->HeightmapResolution()};
}

Vector3 TerrainGrid::ToNormalized(Vector3 world) const
{
    return {(world.X - Origin.X) / Size.X, (world.Y - Origin.Y) / Size.Y, (world.Z - Origin.Z) / Size.Z};
}

Cover::Cover(const TerrainGrid& grid, PointSpan triangles, const Cover* with) : _with(with)
{
    // The block stays empty, and At then answers from the linked covers alone.
    if (triangles.empty())
        return;
    const SampleRange all = SamplesAround(grid, triangles);
    _x = all.X;
    _z = all.Z;
    _heights = {all.EndX - all.X, all.EndZ - all.Z, Uncovered};
    for (size_t i = 0; i + 2 < triangles.size(); i += 3)
    {
        const SampleRange range = SamplesAround(grid, triangles.subspan(i, 3));
        const Vector3 a = triangles[i], b = triangles[i + 1], c = triangles[i + 2];
        for (int z = range.Z; z < range.EndZ; ++z)
            for (int x = range.X; x < range.EndX; ++x)
                if (const std::optional<float> height = HeightOnTriangle(a, b, c, grid.PlaceOf(x, z)))
                    _heights.At(x - _x, z - _z) = std::max(_heights.At(x - _x, z - _z), *height);
    }
}

// Each cover has its own block, so the indices are shifted anew for each. Indices outside a block
// count as uncovered, which lets LowestAround ask beyond the terrain's edge.
std::optional<float> Cover::At(int x, int z) const
{
    float highest = Uncovered;
    for (const Cover* cover = this; cover; cover = cover->_with)
    {
        const int column = x - cover->_x, row = z - cover->_z;
        if (column >= 0 && column < cover->_heights.Width && row >= 0 && row < cover->_heights.Height)
            highest = std::max(highest, cover->_heights.At(column, row));
    }
    return highest == Uncovered ? std::nullopt : std::optional(highest);
}

// Uncovered neighbours are skipped; the result is empty only if all nine are uncovered.
std::optional<float> Cover::LowestAround(int x, int z) const
{
    std::optional<float> lowest;
    for (int row = z - 1; row <= z + 1; ++row)
        for (int column = x - 1; column <= x + 1; ++column)
            if (const std::optional<float> height = At(column, row))
                lowest = std::min(*height, lowest.value_or(*height));
    return lowest;
}

void Cover::ForEach(const std::function<void(int x, int z, float height)>& visit) const
{
    for (int z = 0; z < _heights.Height; ++z)
        for (int x = 0; x < _heights.Width; ++x)
            if (const float height = _heights.At(x, z); height != Uncovered)
                visit(_x + x, _z + z, height);
}

// The polygon is divided as seen from above, but the indices pick the original points, so the
// corners keep their heights.
Points TrianglesInside(PointSpan polygon)
{
    std::vector<Vector2> flat;
    for (const Vector3 point : polygon)
        flat.push_back(point.XZ());
    Points corners;
    for (const uint32_t index : ZeltTriangulator(flat).Triangulate())
        corners.push_back(polygon[index]);
    return corners;
}
}
