/*
 * Builds a wall as two faces over the same points, the second with the points reversed so that its
 * triangles face the other way. Both public functions differ only in how far each face reaches
 * down.
 */
#include "Client/Zones/BorderGenerator.h"

namespace Game::BorderGenerator
{
namespace
{
void AddFace(MeshData& mesh, std::span<const Vector3> points, float height, float downHeight, bool isClosed)
{
    // Indices start after the vertices already in the mesh. With 3 points the first face fills
    // vertices 0 to 5, so the second starts at 6.
    const auto first = static_cast<uint32_t>(mesh.Positions.size());
    const auto count = static_cast<uint32_t>(points.size());
    for (uint32_t i = 0; i < count; ++i)
    {
        const auto u = static_cast<float>(i);
        mesh.Positions.insert(mesh.Positions.end(),
                              {points[i] - Vector3::Up * downHeight, points[i] + Vector3::Up * height});
        mesh.Uvs.insert(mesh.Uvs.end(), {{u, 0}, {u, 1}});
        // An open line ends with vertices but no quad: 3 points give 2 quads. A closed one wraps
        // to the first foot and gives 3.
        if (i + 1 == count && !isClosed)
            break;
        const uint32_t foot = first + 2 * i;
        const uint32_t nextFoot = first + 2 * ((i + 1) % count);
        mesh.Indices.insert(mesh.Indices.end(), {foot, foot + 1, nextFoot, nextFoot, foot + 1, nextFoot + 1});
    }
}

MeshData Wall(std::span<const Vector3> points, float height, float firstDown, float secondDown, bool isClosed)
{
    MeshData mesh;
    if (points.size() < 2)
        return mesh;
    AddFace(mesh, points, height, firstDown, isClosed);
    AddFace(mesh, std::vector(points.rbegin(), points.rend()), height, secondDown, isClosed);
    return mesh;
}
}

MeshData Generate(std::span<const Vector3> points, float height, float downHeight, bool isClosed)
{
    return Wall(points, height, 0, downHeight, isClosed);
}

MeshData GenerateCampaignRestrictedArea(std::span<const Vector3> points, float height, bool isClosed)
{
    return Wall(points, height, DownHeight, DownHeight, isClosed);
}
}
