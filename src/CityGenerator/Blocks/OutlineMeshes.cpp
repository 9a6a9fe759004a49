/*
 * Builds the meshes of walls, borders, ramps and floors from closed outlines, and adds them to a
 * cell as surfaces. The solid shapes start from a triangulated lid, from whose edges the walls
 * hang down, so callers first raise an outline to the height of the top. Shapes with a thickness
 * get their second line by moving each corner along its bisector.
 */
#include "CityGenerator/Blocks/OutlineMeshes.h"

#include "CityGenerator/Geometry/Surfaces.h"
#include "CityGenerator/Geometry/Triangulation.h"
#include "Client/Zones/ZeltGeometryUtils.h"
#include "Runtime/Log.h"

namespace Game::CityGenerator
{
using namespace ZeltUtils;

namespace
{
// Metres from the line to the lid.
constexpr float ImpassableHeight = 15;

/// Each corner is moved along its bisector.
Points MovedInwards(PointSpan line, float inwards, float up)
{
    // Signed, to match the corner indices; adding `count` before the remainder keeps the one
    // before corner 0 from going negative. A negative `inwards` moves the corners out, and the
    // result keeps the number and order of the corners.
    const int count = static_cast<int>(line.size());
    Points moved;
    for (int i = 0; i < count; ++i)
        moved.push_back(line[i] + Vector3::Up * up +
                        ZeltGeometryUtils::DirectionInsidePoint(line, (i + count - 1) % count, i, (i + 1) % count) *
                            inwards);
    return moved;
}
}

MeshData MeshGenerator::CreateLid(PointSpan outLine, std::span<const Points> holes)
{
    auto [vertices, indices] = Triangulation::TriangulatePolygon(outLine, holes);
    MeshData lid{.Positions = std::move(vertices), .Indices = std::move(indices)};
    // Taken from the ground position, so that a texture repeats by the metre and runs on across
    // lids that meet.
    for (const Vector3 vertex : lid.Positions)
        lid.Uvs.push_back(vertex.XZ());
    lid.RecalculateNormals();
    return lid;
}

MeshData MeshGenerator::CreateVolumetricMesh(PointSpan outLine, PointSpan inLine, float height)
{
    // The inner line is a hole in the lid, so the top covers only the band between the two lines.
    MeshData ring = CreateLid(outLine, std::array{Points(inLine.begin(), inLine.end())});
    Append(ring, ZeltUtils::ExtrudeWall(outLine, -height, true, true));
    Append(ring, ZeltUtils::ExtrudeWall(inLine, -height, false, true));
    return ring;
}

MeshData MeshGenerator::CreateFlatMesh(PointSpan outLine, float height)
{
    MeshData shape = CreateLid(outLine);
    Append(shape, ZeltUtils::ExtrudeWall(outLine, -height, true, true));
    return shape;
}

MeshData WallsGenerator::ExtrudeWall(PointSpan outsideLine, float height, float width)
{
    if (outsideLine.size() < 2)
        return {};
    // The walls hang from the top, so the line is raised first: at height 2 with a wall of 15, the
    // top is at 17 and the foot back at 2.
    const Points top = Moved(outsideLine, Vector3::Up * height);
    return width == 0 ? MeshGenerator::CreateFlatMesh(top, height)
                      : MeshGenerator::CreateVolumetricMesh(top, MovedInwards(top, width, 0), height);
}

SceneObject& WallsGenerator::CreateImpassableWallByPoints(PointSpan pointsWall, SceneObject& cell)
{
    return AddSurface(&cell, "ImpassableWall", ExtrudeWall(pointsWall, ImpassableHeight, 0),
                      {.Layer = "Boundary", .IsSolid = true, .IsVisible = false});
}

MeshData BorderGenerator::ExtrudeBorder(PointSpan outsideLine, const BorderSettings& settings)
{
    // Bound by position, so the names must follow the order of the fields in `BorderSettings`.
    // With a width of 0.3 and 0.1 outwards, the outer line moves 0.1 out and the inner one 0.2 in.
    const auto [height, width, outwards, up] = settings;
    return MeshGenerator::CreateVolumetricMesh(MovedInwards(outsideLine, -outwards, up),
                                               MovedInwards(outsideLine, width - outwards, up), height);
}

Ref<SceneObject> BorderGenerator::CreateBorder(PointSpan outsideLine, const BorderSettings& settings, SceneObject& cell)
{
    // Checked before any mesh is built; callers must expect an empty reference.
    if (settings.BorderHeight <= 0 || settings.BorderWidth <= 0)
    {
        Log::Error("Invalid size border.", &cell);
        return nullptr;
    }
    return &AddSurface(&cell, "Border", ExtrudeBorder(outsideLine, settings),
                       {.Material = LoadMaterial("Border"), .Layer = "Road", .IsSolid = true, .CastsShadows = false});
}

SceneObject& BorderGenerator::CreateCurbRamp(PointSpan outsideLine, float width, float height, SceneObject& cell)
{
    // The foot is worked out from the open ring, because a repeated point would give its corner an
    // edge without length. Only then is the first point added to both lines, to close the strip.
    // The line must not be empty.
    Points top(outsideLine.begin(), outsideLine.end()), foot = MovedInwards(outsideLine, -width, -height);
    top.push_back(top[0]);
    foot.push_back(foot[0]);
    return AddSurface(&cell, "CurbRamp", CreateStrip(top, foot, StripTexture::Level),
                      {.Layer = "Road", .IsSolid = true, .IsVisible = false});
}

SceneObject& FootingCellGenerator::CreateFootingCell(SceneObject& cell, MeshData floor, bool isPaved)
{
    // Material and layer are chosen by the same flag and have to change together.
    return AddSurface(&cell, "FootingCell", std::move(floor),
                      {.Material = LoadMaterial(isPaved ? "Paving" : "Grass"),
                       .Layer = isPaved ? "Road" : "Terrain",
                       .IsSolid = true,
                       .CastsShadows = false});
}
}
