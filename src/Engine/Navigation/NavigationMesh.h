#pragma once

#include "Engine/Base/Vector3.h"
#include "Engine/Scene/Asset.h"

#include <optional>
#include <span>

namespace Engine
{
struct TileSet;

enum class PathStatus
{
    Complete,
    Partial, ///< ends as near to the goal as one can get, or where the caller's array was full
    Invalid, ///< an end is not on the mesh
};

struct PathResult
{
    PathStatus Status = PathStatus::Invalid;
    /// How many corners were written, both ends included.
    int CornerCount = 0;
};

/// Who the ways are for, and how finely they are found. Lengths are in metres.
struct NavigationSettings
{
    RECORD(NavigationSettings)

    /// The distance kept from walls and edges.
    float AgentRadius = 0.5f;
    float AgentHeight = 2;
    float StepHeight = 0.4f;
    /// Degrees.
    float SlopeLimit = 45;
    /// Building takes four times as long at half the size.
    float CellSize = 0.25f;
    float CellHeight = 0.1f;
};

/// The ground that can be travelled, as polygons. A file of it has the extension ".nav".
class NavigationMesh final : public Asset
{
    OBJECT_TYPE(NavigationMesh)

    /// An empty one.
    NavigationMesh();
    explicit NavigationMesh(TileSet set);
    ~NavigationMesh() override;

    /// `corners` holds three for each triangle. Throws `std::invalid_argument` for senseless settings or numbers.
    /// `byways` are more triangles, of ground such as squares, which a path crosses unless a road is about as short.
    static std::unique_ptr<NavigationMesh> Build(std::span<const Vector3> corners, const NavigationSettings& settings,
                                                 std::span<const Vector3> byways = {});
    /// Throws `std::invalid_argument` if the bytes are not what `ToBytes` wrote.
    static std::unique_ptr<NavigationMesh> FromBytes(std::string_view bytes);
    std::string ToBytes() const;

    std::optional<Vector3> NearestPoint(Vector3 point, float radius) const;
    /// The shortest way between two points on the mesh, such as `NearestPoint` gives. Allocates nothing.
    PathResult FindPath(Vector3 from, Vector3 to, std::span<Vector3> corners) const;

private:
    class Tiles;

    /// Null while the mesh is empty.
    std::unique_ptr<Tiles> _tiles;
};
}
