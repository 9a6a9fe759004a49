/*
 * Turns triangles into Detour tiles with Recast, one square of a grid at a time. `BuildTiles`
 * checks the input, lays the grid from the lowest corner of the bounds and hands each triangle to
 * every square whose widened area its bounds touch. `TileBuilder` then takes a square through
 * voxels, walkable ground, regions, outlines, polygons and heights to packed bytes. Main triangles
 * must precede byways throughout, because only a count divides the two.
 */
#include "Engine/Navigation/TileBuilder.h"

#include "Engine/Base/Bounds.h"

#include <map>
#include <numeric>
#include <recastnavigation/DetourNavMeshBuilder.h>
#include <recastnavigation/Recast.h>

namespace Engine
{
namespace
{
// With the default cell of 0.25 metres, a tile is 64 metres wide.
constexpr int CellsPerTile = 256;
constexpr int CornersPerPolygon = 6;
constexpr int MostTilesAcross = 1024;
/// Smaller islands, such as the roof of a bin, are dropped; smaller patches join their neighbours. In cells.
constexpr int SmallestIsland = 8 * 8;
constexpr int SmallestPatch = 20 * 20;
/// How far an outline may cut corners, and how closely heights are followed. In cells.
constexpr float OutlineError = 1.3f;
constexpr float HeightSampleDistance = 8;
// Detour's default filter passes over a polygon whose flags are all zero, so each needs at least
// one bit.
constexpr unsigned short WalkableFlag = 1;

// The library's objects must go back through its own free functions, which this also ensures when
// a later step throws.
template <class T>
using Owned = std::unique_ptr<T, void (*)(T*)>;

void Require(bool hasWorked, const char* step)
{
    if (!hasWorked)
        throw std::runtime_error(std::string("The navigation mesh could not be built; this step failed: ") + step);
}

struct TileTriangles
{
    std::vector<Vector3> Corners;
    /// How many triangles come before the byways.
    size_t MainCount = 0;
};

class TileBuilder
{
public:
    // Height and radius are rounded up, so that the agent is not given less room than it needs.
    // The defaults give a height of 20 cells, a climb of 4, a radius of 2 and a border of 5. The
    // border must exceed the radius, because erosion also eats inwards from the edge of the grid.
    TileBuilder(const NavigationSettings& settings, const Bounds& bounds)
        : _settings(settings), _bounds(bounds), _height(Math::CeilToInt(settings.AgentHeight / settings.CellHeight)),
          _climb(Math::RoundToInt(settings.StepHeight / settings.CellHeight)),
          _radius(Math::CeilToInt(settings.AgentRadius / settings.CellSize)), _border(_radius + 3)
    {
    }

    float TileSize() const { return CellsPerTile * _settings.CellSize; }
    /// A tile also looks this far into its neighbours, so that their edges agree.
    float Border() const { return static_cast<float>(_border) * _settings.CellSize; }

    /// Empty if nothing in the tile can be walked on.
    std::string Build(int x, int z, const TileTriangles& triangles)
    {
        // The voxels are a temporary, freed as soon as the ground is found, before the later steps
        // take memory of their own.
        const Owned<rcCompactHeightfield> ground = FindGround(*Rasterize(x, z, triangles));
        const Owned<rcContourSet> outlines(rcAllocContourSet(), rcFreeContourSet);
        // The 0 sets no limit to the length of an outline's edges.
        Require(rcBuildContours(&_context, *ground, OutlineError, 0, *outlines), "outlines");
        if (outlines->nconts == 0)
            return {};

        const Owned<rcPolyMesh> polygons(rcAllocPolyMesh(), rcFreePolyMesh);
        Require(rcBuildPolyMesh(&_context, *outlines, CornersPerPolygon, *polygons), "polygons");
        if (polygons->npolys == 0)
            return {};
        std::fill_n(polygons->flags, polygons->npolys, WalkableFlag);

        const Owned<rcPolyMeshDetail> heights(rcAllocPolyMeshDetail(), rcFreePolyMeshDetail);
        // Recast wants both numbers in metres: by default a sample every 2 metres, and an error in
        // height of at most one cell, 0.1 metres.
        Require(rcBuildPolyMeshDetail(&_context, *polygons, *ground, HeightSampleDistance * _settings.CellSize,
                                      _settings.CellHeight, *heights),
                "heights");
        return Pack(x, z, *polygons, *heights);
    }

private:
    Owned<rcHeightfield> Rasterize(int x, int z, const TileTriangles& triangles)
    {
        const std::vector<Vector3>& corners = triangles.Corners;
        // With the default settings, the tile at x = 2 begins 128 metres from the lowest corner.
        // Its grid runs from 126.75 to 193.25, which is 66.5 metres or the 266 cells computed
        // below.
        const Vector3 corner = _bounds.Min() + Vector3{static_cast<float>(x), 0, static_cast<float>(z)} * TileSize();
        const Vector3 min = corner - Vector3{Border(), 0, Border()};
        const Vector3 max =
            corner + Vector3{TileSize() + Border(), _bounds.Size.Y + _settings.AgentHeight, TileSize() + Border()};
        const int cells = CellsPerTile + 2 * _border;
        Owned<rcHeightfield> solid(rcAllocHeightfield(), rcFreeHeightField);
        Require(rcCreateHeightfield(&_context, *solid, cells, cells, &min.X, &max.X, _settings.CellSize,
                                    _settings.CellHeight),
                "grid");

        const int count = static_cast<int>(corners.size() / 3);
        std::vector<int> indices(corners.size());
        std::iota(indices.begin(), indices.end(), 0);
        // Recast marks only the triangles that are flat enough and leaves the others as they are,
        // so all must start as unwalkable.
        std::vector<unsigned char> areas(count, RC_NULL_AREA);
        rcMarkWalkableTriangles(&_context, _settings.SlopeLimit, &corners[0].X, count * 3, indices.data(), count,
                                areas.data());
        // Only walkable areas are replaced, so a byway that is too steep stays unwalkable. With
        // 100 main triangles out of 120, this looks at numbers 100 to 119.
        std::ranges::replace(std::span(areas).subspan(triangles.MainCount), RC_WALKABLE_AREA, TileSet::BywayArea);
        // Where surfaces share a cell and their tops are within a climb of each other, Recast
        // keeps the higher area number. Main ground therefore wins over a byway, and a byway over
        // unwalkable ground.
        Require(rcRasterizeTriangles(&_context, &corners[0].X, areas.data(), count, *solid, _climb), "cells");

        // The order matters: this filter makes low obstacles such as kerbs walkable, and would
        // undo the work of the ledge filter if it ran after it.
        rcFilterLowHangingWalkableObstacles(&_context, _climb, *solid);
        rcFilterLedgeSpans(&_context, _height, _climb, *solid);
        rcFilterWalkableLowHeightSpans(&_context, _height, *solid);
        return solid;
    }

    Owned<rcCompactHeightfield> FindGround(rcHeightfield& solid)
    {
        Owned<rcCompactHeightfield> ground(rcAllocCompactHeightfield(), rcFreeCompactHeightfield);
        // Each step needs the result of the one before. Erosion keeps the agent's centre its
        // radius away from walls, the distance field measures what is left, and the regions grow
        // from that. The border passed to the last step keeps cells outside the tile's own square
        // out of its regions.
        Require(rcBuildCompactHeightfield(&_context, _height, _climb, solid, *ground) &&
                    rcErodeWalkableArea(&_context, _radius, *ground) && rcBuildDistanceField(&_context, *ground) &&
                    rcBuildRegions(&_context, *ground, _border, SmallestIsland, SmallestPatch),
                "regions");
        return ground;
    }

    std::string Pack(int x, int z, const rcPolyMesh& polygons, const rcPolyMeshDetail& heights) const
    {
        // Detour numbers its flat grid by X and Y, so the Z of the square goes into `tileY`.
        dtNavMeshCreateParams tile{.verts = polygons.verts,
                                   .vertCount = polygons.nverts,
                                   .polys = polygons.polys,
                                   .polyFlags = polygons.flags,
                                   .polyAreas = polygons.areas,
                                   .polyCount = polygons.npolys,
                                   .nvp = polygons.nvp,
                                   .detailMeshes = heights.meshes,
                                   .detailVerts = heights.verts,
                                   .detailVertsCount = heights.nverts,
                                   .detailTris = heights.tris,
                                   .detailTriCount = heights.ntris,
                                   .tileX = x,
                                   .tileY = z,
                                   .walkableHeight = _settings.AgentHeight,
                                   .walkableRadius = _settings.AgentRadius,
                                   .walkableClimb = _settings.StepHeight,
                                   .cs = _settings.CellSize,
                                   .ch = _settings.CellHeight,
                                   .buildBvTree = true};
        // Recast has already taken the border off these bounds, so they are those of the tile's
        // own square and meet the neighbour's.
        rcVcopy(tile.bmin, polygons.bmin);
        rcVcopy(tile.bmax, polygons.bmax);

        unsigned char* data = nullptr;
        int size = 0;
        Require(dtCreateNavMeshData(&tile, &data, &size), "packing");
        // Takes charge of the buffer before the copy into a string, which may throw.
        const Owned<void> owned(data, dtFree);
        return {reinterpret_cast<const char*>(data), static_cast<size_t>(size)};
    }

    // Held by reference, so the settings must outlive the builder.
    const NavigationSettings& _settings;
    Bounds _bounds;
    // In cells.
    int _height;
    int _climb;
    // Must stay declared before `_border`, which is computed from it.
    int _radius;
    int _border;
    // False turns off Recast's log and timers.
    rcContext _context{false};
};

Bounds BoundsOf(std::span<const Vector3> corners)
{
    // There must be at least one corner.
    Vector3 min = corners[0];
    Vector3 max = corners[0];
    for (const Vector3 corner : corners)
    {
        min = Min(min, corner);
        max = Max(max, corner);
    }
    return Bounds::FromMinMax(min, max);
}

void Validate(std::span<const Vector3> corners, const NavigationSettings& settings)
{
    // Asked as the negation of what is wanted, so that NaN, which fails every comparison, is
    // refused too. With default cells, the radius must be below 16 metres.
    if (!(settings.CellSize > 0 && settings.CellHeight > 0 && settings.AgentHeight > 0 && settings.AgentRadius >= 0 &&
          settings.AgentRadius < settings.CellSize * CellsPerTile / 4))
        throw std::invalid_argument("Expected positive sizes, and an agent of a few cells, for a navigation mesh");
    if (corners.size() % 3 != 0 || !std::ranges::all_of(corners, &Vector3::IsFinite))
        throw std::invalid_argument("Expected three finite corners for each triangle of a navigation mesh");
}
}

TileSet BuildTiles(std::span<const Vector3> corners, size_t firstOfByways, const NavigationSettings& settings)
{
    Validate(corners, settings);
    if (corners.empty())
        return {};
    Bounds bounds = BoundsOf(corners);
    // Level ground at the very bottom would be lost to rounding.
    bounds.Encapsulate(bounds.Min() + Vector3::Down * settings.CellHeight);
    TileBuilder builder(settings, bounds);
    // Recast stores heights as a limited number of cells, and the agent's headroom at the top
    // counts as well. Default cells allow 65,536 metres across and about 819 in height.
    if (std::max(bounds.Size.X, bounds.Size.Z) > builder.TileSize() * MostTilesAcross ||
        bounds.Size.Y + settings.AgentHeight > settings.CellHeight * RC_SPAN_MAX_HEIGHT)
        throw std::invalid_argument("Expected larger cells for a navigation mesh of this extent");

    // The border can push an offset below zero, as from 0 to -1.25, which would name a tile -1
    // outside the grid.
    const auto tileAt = [&](float offset) { return std::max(0, Math::FloorToInt(offset / builder.TileSize())); };
    std::map<std::pair<int, int>, TileTriangles> trianglesByTile;
    for (size_t first = 0; first < corners.size(); first += 3)
    {
        const std::span<const Vector3> triangle = corners.subspan(first, 3);
        // Widened by the border, because a tile also rasterizes that strip of its neighbours. By
        // default, a triangle from 65 to 70 metres along X becomes 63.75 to 71.25, and so goes to
        // tile 0 as well as to tile 1.
        const Vector3 min = BoundsOf(triangle).Min() - bounds.Min() - Vector3::One * builder.Border();
        const Vector3 max = BoundsOf(triangle).Max() - bounds.Min() + Vector3::One * builder.Border();
        for (int x = tileAt(min.X); x <= tileAt(max.X); ++x)
            for (int z = tileAt(min.Z); z <= tileAt(max.Z); ++z)
            {
                TileTriangles& tile = trianglesByTile[{x, z}];
                std::ranges::copy(triangle, std::back_inserter(tile.Corners));
                // Adds one for a main triangle. As those come first in `corners`, the count also
                // divides the tile's own list.
                tile.MainCount += first < firstOfByways;
            }
    }

    TileSet set{bounds.Min(), builder.TileSize()};
    // The map goes by x and then by z, so the order of the tiles does not depend on that of the
    // triangles. A square that triangles reach only through its border comes out empty and is left
    // out.
    for (const auto& [place, triangles] : trianglesByTile)
        if (std::string tile = builder.Build(place.first, place.second, triangles); !tile.empty())
            set.Tiles.push_back(std::move(tile));
    return set;
}
}
