#pragma once

#include "CityGenerator/Geometry/Curves.h"
#include "Engine/Geometry/Mesh.h"

// All meshes of the generator are in the world's coordinates, with normals and texture coordinates.
namespace Game::CityGenerator
{
/// How a texture lies on a strip.
enum class StripTexture
{
    Road,    ///< once across, and once in 60 m along
    Tapered, ///< once in 10 m across, counted back from the second line, and once in 60 m along
    Metres,  ///< once in a metre both ways, and whole along each quad
    Level,   ///< by x and z
    Upright, ///< by x and y
};

/// A strip faces whoever sees it run away from him with its first line on his left, unless it is reversed.
enum class Winding
{
    Plain,
    Reversed,
};

namespace UvCalculator
{
/// `StripTexture::Tapered` for vertices that come in pairs.
std::vector<Vector2> CalculateUVs(PointSpan vertices);
}

namespace ZeltUtils
{
/// Quads between two lines of equally many points. Vertices come in pairs: first line, second line.
MeshData CreateStrip(PointSpan first, PointSpan second, StripTexture texture, Winding winding = Winding::Plain);

/// A flat road centred on the points. Throws `std::invalid_argument` for fewer than two.
MeshData CreateRoad(PointSpan points, float width, const EndDirections& ends = {}, bool isHorizontal = false);
/// Makes a road like `CreateRoad`, after each point that is above the ground was dropped onto it, and straight runs
/// were thinned.
MeshData CreateOptimizedRoad(PointSpan points, float width, const EndDirections& ends = {}, bool isHorizontal = false);

/// Stands on the line and faces to its right, or to its left if reversed. A negative depth hangs from the line.
MeshData ExtrudeWall(PointSpan line, float depth, bool reversePolyFace, bool isCycle);

/// The corners go clockwise as seen from the front, unless reversed. The texture counts metres from `p0`.
void AddQuad(MeshData& mesh, Vector3 p0, Vector3 p1, Vector3 p2, Vector3 p3, bool reverseTriangles = false);
/// Adds positions, normals, texture coordinates and triangles, turned and then moved.
void Append(MeshData& mesh, const MeshData& part, Vector3 position = {}, Quaternion rotation = {});
}
}
