/*
 * Runs polygons with and without holes through two triangulators and compares the area that faces
 * up with the area expected. That one number shows gaps, overlaps and triangles turned over,
 * whatever way the polygon was cut. The last test is apart from this and checks how a voxel takes
 * the place of its neighbour in the next grid.
 */
#include "../AwkwardOutlines.h"
#include "CityGenerator/Geometry/GeometryError.h"
#include "CityGenerator/Geometry/Triangulation.h"
#include "CityGenerator/Geometry/ZeltTriangulator.h"
#include "CityGenerator/Geometry/ZeltVoxel.h"

#include <gmock/gmock.h>

using namespace Engine;
using namespace Game::CityGenerator;
using namespace Testing;

namespace
{
/// Triangles that face down count against it.
float AreaFacingUp(const Triangulated& mesh)
{
    float area = 0;
    for (size_t i = 0; i < mesh.Indices.size(); i += 3)
        area -= AreaInside(std::array{mesh.Vertices[mesh.Indices[i]], mesh.Vertices[mesh.Indices[i + 1]],
                                      mesh.Vertices[mesh.Indices[i + 2]]});
    return area;
}

Triangulated ClipEars(const std::vector<Vector3>& outline)
{
    std::vector<Vector2> flat;
    for (const Vector3 point : outline)
        flat.push_back(point.XZ());
    // The indices count the flat points, which are in the order of the outline, so they fit the
    // original points with their heights.
    return {outline, ZeltTriangulator(flat).Triangulate()};
}

TEST(Triangulation, CoversAwkwardOutlinesWhicheverWayTheyRun)
{
    // The outline is a copy because it is reversed after each pass. Both directions have to give
    // triangles that face up.
    for (AwkwardOutline outline : AwkwardOutlines())
        for (int way = 0; way < 2; ++way, std::ranges::reverse(outline.Points))
        {
            SCOPED_TRACE(outline.Name);
            EXPECT_NEAR(AreaFacingUp(Triangulation::TriangulatePolygon(outline.Points)), outline.Area, 0.1f);
            if (!outline.Name.starts_with("a point twice")) // ears are clipped off simple polygons only
            {
                EXPECT_NEAR(AreaFacingUp(ClipEars(outline.Points)), outline.Area, 0.1f);
            }
        }
}

TEST(Triangulation, LeavesHolesOpenAndKeepsHeights)
{
    // Each number is what is left of 100. The triangle takes 6 * 6 / 2 = 18, the bar only the 5 by
    // 2 that lie inside, and the crossed ring two triangles of 9. Two points enclose nothing.
    const std::pair<std::vector<Vector2>, float> holes[] = {
        {{{2, 2}, {8, 2}, {8, 8}, {2, 8}}, 64},
        {{{0, 5}, {6, 2}, {6, 8}}, 82},           // touches the outline
        {{{-5, 4}, {5, 4}, {5, 6}, {-5, 6}}, 90}, // reaches out of it
        {{{2, 2}, {8, 8}, {8, 2}, {2, 8}}, 82},   // crosses itself
        {{{2, 2}, {8, 8}}, 100},
    };
    std::vector<Vector3> square = OnGround({{0, 0}, {10, 0}, {10, 10}, {0, 10}});
    for (Vector3& corner : square)
        corner.Y = 7 + corner.X;
    for (const auto& [points, area] : holes)
    {
        std::vector<Vector3> hole = OnGround(points);
        for (Vector3& corner : hole)
            corner.Y = 9;
        const Triangulated mesh = Triangulation::TriangulatePolygon(square, std::array{hole});
        EXPECT_NEAR(AreaFacingUp(mesh), area, 0.01f);
        EXPECT_THAT(mesh.Vertices, testing::IsSupersetOf(square));
        // The outline is at 7 to 17 and the holes at 9, so a vertex made where they cross must not
        // fall back to height 0.
        EXPECT_THAT(mesh.Vertices, testing::Each(testing::Field(&Vector3::Y, testing::Ge(7))));
    }
}

TEST(Triangulation, GivesNothingForALineAndRefusesWhatIsNoNumber)
{
    std::vector<Vector3> line = OnGround({{0, 0}, {1, 1}, {2, 2}});
    EXPECT_TRUE(Triangulation::TriangulatePolygon(line).Indices.empty());
    EXPECT_TRUE(ClipEars(line).Indices.empty());
    line[1].X = Math::Infinity;
    EXPECT_THROW(Triangulation::TriangulatePolygon(line), GeometryError);
}

TEST(ZeltVoxel, StandsInForItsNeighbourAcrossTheGrid)
{
    ZeltVoxel neighbour(2, 3, 0.5f), dummy;
    neighbour.XEdge = 1;
    dummy.BecomeXDummyOf(neighbour, 4);
    // The centre of cell 2, 3 is at 2.5 and 3.5 times 0.5. Only x moves on by the grid's width of
    // 4, for the position and for XEdge alike.
    EXPECT_EQ(dummy.Position, (Vector3{5.25f, 1.75f, 0}));
    EXPECT_EQ(dummy.XEdge, 5);
    EXPECT_EQ(dummy.YEdge, ZeltVoxel::NoCrossing);
}
}
