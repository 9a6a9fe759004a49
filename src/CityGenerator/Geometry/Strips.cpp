/*
 * Builds road, wall and quad meshes with their texture coordinates. Roads and walls are first
 * reduced to two lines of equal length, which CreateStrip joins by quads. UvsOf then walks the
 * same pairs of corners, so the positions must be complete and in pair order before it runs.
 * AddQuad makes a small mesh of its own and merges it through Append.
 */
#include "CityGenerator/Geometry/Strips.h"

#include "CityGenerator/Geometry/GroundRays.h"
#include "Engine/Base/Format.h"

#include <cassert>

namespace Game::CityGenerator
{
namespace
{
// Metres that one copy of a road's texture covers.
constexpr float TextureLength = 60;
constexpr float TextureWidth = 10;

// Adds up in v the way between the middles of the pairs, so that the texture runs on from quad to
// quad where the strip bends or changes its width.
std::vector<Vector2> UvsOf(PointSpan pairs, StripTexture texture)
{
    std::vector<Vector2> uvs;
    const auto middleOf = [pairs](size_t pair) { return (pairs[pair] + pairs[pair + 1]) / 2; };
    float v = 0;
    for (size_t i = 0; i + 1 < pairs.size(); i += 2)
    {
        const float width = Distance(pairs[i], pairs[i + 1]);
        const float length = i == 0 ? 0 : Distance(middleOf(i - 2), middleOf(i));
        // Metres rounds each length by itself, so v is whole at each pair: two quads of 2.4 m give
        // 2 and 4, not 5.
        v += texture == StripTexture::Metres ? Math::Round(length) : length / TextureLength;
        switch (texture)
        {
        case StripTexture::Road: uvs.insert(uvs.end(), {{0, v}, {1, v}}); break;
        // The second line stays at 1 and the first moves with the width: a pair 4 m apart gets 0.6
        // and 1.
        case StripTexture::Tapered: uvs.insert(uvs.end(), {{1 - width / TextureWidth, v}, {1, v}}); break;
        case StripTexture::Metres: uvs.insert(uvs.end(), {{0, v}, {width, v}}); break;
        case StripTexture::Level: uvs.insert(uvs.end(), {pairs[i].XZ(), pairs[i + 1].XZ()}); break;
        case StripTexture::Upright: uvs.insert(uvs.end(), {pairs[i].XY(), pairs[i + 1].XY()}); break;
        }
    }
    // The loop skips an odd last vertex; this gives it a coordinate too, so that the counts agree.
    uvs.resize(pairs.size());
    return uvs;
}
}

std::vector<Vector2> UvCalculator::CalculateUVs(PointSpan vertices)
{
    return UvsOf(vertices, StripTexture::Tapered);
}

namespace ZeltUtils
{
MeshData CreateStrip(PointSpan first, PointSpan second, StripTexture texture, Winding winding)
{
    assert(first.size() == second.size());
    MeshData strip;
    for (size_t i = 0; i < first.size(); ++i)
        strip.Positions.insert(strip.Positions.end(), {first[i], second[i]});
    for (uint32_t j = 0; j + 3 < strip.Positions.size(); j += 2)
        strip.Indices.insert(strip.Indices.end(), {j, j + 2, j + 3, j + 3, j + 1, j});
    // Reading the list backwards turns each triangle over: 0, 2, 3, 3, 1, 0 becomes 0, 1, 3, 3, 2,
    // 0.
    if (winding == Winding::Reversed)
        std::ranges::reverse(strip.Indices);
    strip.Uvs = UvsOf(strip.Positions, texture);
    strip.RecalculateNormals();
    return strip;
}

MeshData CreateRoad(PointSpan points, float width, const EndDirections& ends, bool isHorizontal)
{
    if (points.size() < 2)
        throw std::invalid_argument(Format("A strip needs at least 2 points, got {0}", points.size()));
    return CreateStrip(OffsetPath(points, -width / 2, ends), OffsetPath(points, width / 2, ends),
                       isHorizontal ? StripTexture::Level : StripTexture::Road);
}

MeshData CreateOptimizedRoad(PointSpan points, float width, const EndDirections& ends, bool isHorizontal)
{
    // Points drop before the thinning, so that runs are judged by the ground's heights. A point
    // with no ground below keeps its own.
    Points dropped(points.begin(), points.end());
    for (Vector3& point : dropped)
        if (const std::optional<float> ground = HeightBelow(point, GroundLayers()))
            point.Y = *ground + GroundClearance;
    return CreateRoad(GetOptimizedPoints(dropped), width, ends, isHorizontal);
}

MeshData ExtrudeWall(PointSpan line, float depth, bool reversePolyFace, bool isCycle)
{
    if (line.empty() || Math::Approximately(depth, 0))
        return {};
    Points foot(line.begin(), line.end());
    if (isCycle)
        foot.push_back(line[0]);
    // With the foot as the first line a plain strip faces left, so a wall that faces right needs
    // the reversed winding.
    return CreateStrip(foot, Moved(foot, Vector3::Up * depth), StripTexture::Upright,
                       reversePolyFace ? Winding::Plain : Winding::Reversed);
}

void AddQuad(MeshData& mesh, Vector3 p0, Vector3 p1, Vector3 p2, Vector3 p3, bool reverseTriangles)
{
    const float width = Distance(p0, p3);
    const float length = Distance(p0, p1);
    const uint32_t a = reverseTriangles ? 2 : 0;
    const uint32_t b = 2 - a;
    MeshData quad{.Positions = {p0, p1, p2, p3},
                  .Uvs = {{0, 0}, {0, length}, {width, length}, {width, 0}},
                  .Indices = {a, 1, b, b, 3, a}};
    quad.RecalculateNormals();
    Append(mesh, quad);
}

void Append(MeshData& mesh, const MeshData& part, Vector3 position, Quaternion rotation)
{
    // Taken before corners are added: behind 4 old corners, the part's index 1 becomes 5. The part
    // must not be the mesh itself, as the loops would grow the lists they read.
    const auto first = static_cast<uint32_t>(mesh.Positions.size());
    const bool isTurned = rotation != Quaternion::Identity;
    for (const uint32_t index : part.Indices)
        mesh.Indices.push_back(first + index);
    for (const Vector3 point : part.Positions)
        mesh.Positions.push_back(position + (isTurned ? rotation * point : point));
    for (const Vector3 normal : part.Normals)
        mesh.Normals.push_back(isTurned ? rotation * normal : normal);
    mesh.Uvs.insert(mesh.Uvs.end(), part.Uvs.begin(), part.Uvs.end());
    // Pads a part that lacks normals or coordinates, so that the next part's entries still line up
    // with its positions.
    mesh.Normals.resize(mesh.Positions.size(), Vector3::Up);
    mesh.Uvs.resize(mesh.Positions.size());
}
}
}
