/*
 * Wraps Detour's tiled mesh in an asset that can be built, saved, loaded and searched. Triangles
 * or the bytes of a file become a `TileSet`, from which `Tiles` sets up the library's mesh, query
 * and filter. A path search snaps both ends to polygons, finds a corridor of polygons between them
 * and then pulls a string through it to get the corners. Searches on one mesh share its query and
 * its corridor buffer, so two of them must not run at once.
 */
#include "Engine/Navigation/NavigationMesh.h"

#include "Engine/Base/Bytes.h"
#include "Engine/Navigation/TileBuilder.h"
#include "Engine/Scene/AssetWriter.h"
#include "Engine/Scene/Catalogue.h"

#include <cstring>
#include <recastnavigation/DetourNavMesh.h>
#include <recastnavigation/DetourNavMeshQuery.h>

namespace Engine
{
DESCRIBE(NavigationSettings, FIELD(AgentRadius), FIELD(AgentHeight), FIELD(StepHeight), FIELD(SlopeLimit),
         FIELD(CellSize), FIELD(CellHeight));
DESCRIBE_TYPE(NavigationMesh, Asset);

namespace
{
/// Polygons that one search may look at, and that one path may cross.
constexpr int MostSearchNodes = 65535;
constexpr int LongestCorridor = 8192;
/// How far the end of a path may be from the mesh, in metres.
constexpr float EndTolerance = 1;
/// A metre of a byway counts as so many.
constexpr float BywayCost = 1.2f;

// A file is this mark, a hash of the rest, the grid's origin and size, and each tile after its length. The library
// trusts the offsets inside a tile; the hash keeps a damaged file from reaching it.
constexpr std::string_view FileMark = "NAV1";

const Catalogue::FileFormat format(".nav", [](std::string bytes) { return NavigationMesh::FromBytes(bytes); });
const AssetWriter::FileFormat writer(".nav", [](const Asset& asset) {
    const auto* mesh = dynamic_cast<const NavigationMesh*>(&asset);
    return mesh ? std::optional(mesh->ToBytes()) : std::nullopt;
});

dtMeshHeader HeaderOf(std::string_view tile)
{
    dtMeshHeader header;
    if (tile.size() < sizeof header)
        throw std::invalid_argument("Expected more bytes in a navigation mesh");
    // Copied out, because the bytes of a string come with no promise of the header's alignment.
    std::memcpy(&header, tile.data(), sizeof header);
    return header;
}
}

class NavigationMesh::Tiles
{
public:
    struct Place
    {
        dtPolyRef Polygon = 0;
        Vector3 Point;
    };

    explicit Tiles(TileSet set) : _set(std::move(set)), _corridor(LongestCorridor)
    {
        dtNavMeshParams grid{.orig = {_set.Origin.X, _set.Origin.Y, _set.Origin.Z},
                             .tileWidth = _set.TileSize,
                             .tileHeight = _set.TileSize,
                             .maxTiles = static_cast<int>(_set.Tiles.size())};
        // One limit holds for all tiles, so the fullest sets it: tiles of 40, 300 and 120 polygons
        // give 300.
        for (std::string_view tile : _set.Tiles)
            grid.maxPolys = std::max(grid.maxPolys, HeaderOf(tile).polyCount);
        if (dtStatusFailed(_mesh.init(&grid)) || dtStatusFailed(_query.init(&_mesh, MostSearchNodes)))
            throw std::invalid_argument("Expected fewer tiles and polygons in a navigation mesh");

        // Other ground costs 1 a metre. Crossing 100 metres of byway thus counts as 120, and a
        // road shorter than that is preferred.
        _filter.setAreaCost(TileSet::BywayArea, BywayCost);

        // The library links the tiles in place.
        for (std::string& tile : _set.Tiles)
            if (dtStatusFailed(_mesh.addTile(reinterpret_cast<unsigned char*>(tile.data()),
                                             static_cast<int>(tile.size()), 0, 0, nullptr)))
                throw std::invalid_argument("Expected tiles of this program's version in a navigation mesh");
    }

    const TileSet& Set() const { return _set; }

    std::optional<Place> Nearest(Vector3 point, float radius) const
    {
        // The library walks every square of the grid inside the radius, whether it has a tile or not.
        constexpr float WidestSearch = 1e4f;
        const Vector3 reach = Vector3::One * std::min(radius, WidestSearch);
        Place place;
        // NaN and infinite coordinates have no square on the grid, so they must not reach the
        // library. An infinite radius may pass, since it was cut to 10,000 metres above.
        if (!point.IsFinite() || std::isnan(radius))
            return std::nullopt;
        _query.findNearestPoly(&point.X, &reach.X, &_filter, &place.Polygon, &place.Point.X);
        // The library searches a box, whose corners lie beyond the radius. With a radius of 1, a
        // point 0.9 away along both X and Z is 1.27 off and is refused here.
        return place.Polygon != 0 && Distance(point, place.Point) <= radius ? std::optional(place) : std::nullopt;
    }

    PathResult FindPath(const Place& from, Place to, std::span<Vector3> corners)
    {
        int length = 0;
        _query.findPath(from.Polygon, to.Polygon, &from.Point.X, &to.Point.X, &_filter, _corridor.data(), &length,
                        LongestCorridor);
        if (length == 0)
            return {};
        const dtPolyRef last = _corridor[length - 1];
        // The corridor ends in another polygon if the goal cannot be reached or the search hit a
        // limit. The goal then moves to the nearest point of that polygon. `goal` is a copy,
        // because the result is written over `to.Point`.
        if (const Vector3 goal = to.Point; last != to.Polygon)
            _query.closestPointOnPoly(last, &goal.X, &to.Point.X, nullptr);

        int count = 0;
        _query.findStraightPath(&from.Point.X, &to.Point.X, _corridor.data(), length, &corners[0].X, nullptr, nullptr,
                                &count, static_cast<int>(corners.size()));
        if (count == 0)
            return {};
        // An array that filled up shows as a last corner short of the goal: with room for 4 of 7
        // corners, the result is `Partial` with a count of 4.
        const bool arrives = last == to.Polygon && Distance(corners[count - 1].XZ(), to.Point.XZ()) < ArrivalTolerance;
        return {arrives ? PathStatus::Complete : PathStatus::Partial, count};
    }

private:
    static constexpr float ArrivalTolerance = 0.01f;

    // The mesh points into these strings, as `addTile` gets no flag to take them over. They must
    // not be changed or freed while the mesh lives; being declared first, they are destroyed last.
    TileSet _set;
    dtNavMesh _mesh;
    dtNavMeshQuery _query;
    dtQueryFilter _filter;
    std::vector<dtPolyRef> _corridor;
};

NavigationMesh::NavigationMesh() = default;
// Defined where `Tiles` is complete, which the `unique_ptr` needs in order to delete it.
NavigationMesh::~NavigationMesh() = default;

NavigationMesh::NavigationMesh(TileSet set)
    : _tiles(set.Tiles.empty() ? nullptr : std::make_unique<Tiles>(std::move(set)))
{
}

std::unique_ptr<NavigationMesh> NavigationMesh::Build(std::span<const Vector3> corners,
                                                      const NavigationSettings& settings,
                                                      std::span<const Vector3> byways)
{
    // Byways go last, so that position alone marks them: after 300 main corners, each triangle
    // from corner 300 on is a byway.
    std::vector<Vector3> all(corners.begin(), corners.end());
    all.insert(all.end(), byways.begin(), byways.end());
    return std::make_unique<NavigationMesh>(BuildTiles(all, corners.size(), settings));
}

std::unique_ptr<NavigationMesh> NavigationMesh::FromBytes(std::string_view bytes)
{
    ByteReader file(bytes, FileMark, "navigation mesh");
    // Braces evaluate from left to right, so the origin is read before the size, in the order in
    // which `ToBytes` adds them. The number of tiles is not stored; they are read until the file
    // ends.
    TileSet set{file.Take<Vector3>(), file.Take<float>()};
    while (!file.IsAtEnd())
        file.TakeList(set.Tiles.emplace_back());
    return std::make_unique<NavigationMesh>(std::move(set));
}

std::string NavigationMesh::ToBytes() const
{
    // An empty mesh is written as an origin and a size without tiles, which `FromBytes` turns into
    // an empty mesh again.
    const TileSet none;
    const TileSet& set = _tiles ? _tiles->Set() : none;
    ByteWriter file;
    file.Add(set.Origin);
    file.Add(set.TileSize);
    for (const std::string& tile : set.Tiles)
        file.AddList(tile);
    return file.ToFile(FileMark);
}

std::optional<Vector3> NavigationMesh::NearestPoint(Vector3 point, float radius) const
{
    const std::optional<Tiles::Place> place = _tiles ? _tiles->Nearest(point, radius) : std::nullopt;
    return place ? std::optional(place->Point) : std::nullopt;
}

PathResult NavigationMesh::FindPath(Vector3 from, Vector3 to, std::span<Vector3> corners) const
{
    // `Tiles::FindPath` takes the address of the first corner, so an array without room must be
    // turned away here.
    if (!_tiles || corners.empty())
        return {};
    const std::optional<Tiles::Place> start = _tiles->Nearest(from, EndTolerance);
    const std::optional<Tiles::Place> goal = _tiles->Nearest(to, EndTolerance);
    return start && goal ? _tiles->FindPath(*start, *goal, corners) : PathResult{};
}
}
