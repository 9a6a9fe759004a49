/*
 * Checks that simplifying a mesh removes vertices without moving its outline, its bounds or the
 * borders between its colors. Each test builds a dense mesh, simplifies it within a tolerance and
 * compares counts and areas with the input.
 */
#include "CityGenerator/Geometry/Simplification.h"

#include "../Meshes.h"
#include "CityGenerator/Geometry/Curves.h"
#include "CityGenerator/Geometry/Extrusions.h"
#include "CityGenerator/Geometry/Profiles.h"
#include "Engine/Geometry/MeshBuilder.h"
#include "Support/EngineTest.h"

using namespace Engine;
using namespace Game::CityGenerator;
using namespace Game::CityGenerator::ZeltUtils;
using namespace Testing;

namespace
{
using Simplification = EngineTest;

TEST_F(Simplification, JoinsTheLanesOfARoadAndKeepsItsEdges)
{
    const Points hill{{0, 0, 0}, {0, 1, 20}, {0, 3, 40}, {0, 3, 60}};
    MeshData road;
    for (const float lane : {-4.5f, -1.5f, 1.5f, 4.5f})
        Append(road, CreateRoad(OffsetPath(hill, lane), 3));
    // Five lane lines end at both ends, which makes 10 points, and the two outer edges keep the
    // bends at z = 20 and 40, which makes 4. The inner lines lose theirs.
    const Mesh simple(Simplified(road, 0.006f));
    EXPECT_EQ(road.Indices.size(), 3 * 24u);
    // Those that end the lanes stay too.
    EXPECT_EQ(simple.Positions().size(), 4 + 10u);
    EXPECT_NEAR(AreaFacing(simple.Data(), Vector3::Up), 12 * 60, 0.01f);
}

TEST_F(Simplification, LeavesARailItsShape)
{
    const Points bend = CreateBezier(Points{{0, 0, 0}, {0, 2, 60}, {60, 2, 60}}, 3);
    const Mesh rail(ExtrudeRail(GenerateGuardRailShape(), bend));
    const Mesh simple(Simplified(rail.Data(), 0.03f));
    EXPECT_LT(2 * simple.TriangleCount(), rail.TriangleCount());
    EXPECT_LT(Distance(simple.GetBounds().Min(), rail.GetBounds().Min()), 0.03f);
    EXPECT_LT(Distance(simple.GetBounds().Max(), rail.GetBounds().Max()), 0.03f);
}

TEST_F(Simplification, KeepsColorsApart)
{
    MeshBuilder checks;
    for (int i = 0; i < 16; ++i)
        checks.At(Vector3{i % 4 + 0.5f, i / 4 + 0.5f, 0})
            .Colored(i % 4 < 2 ? Color::Red : Color::Blue)
            .AddPanel({1, 1});
    MeshData simple = Simplified(checks.Take(), 0.01f);
    // Each half of 2 by 4 panels keeps the 12 grid points on its rim and loses the 3 inside, which
    // leaves 10 of 16 triangles.
    EXPECT_EQ(simple.Indices.size(), 3 * 20u);
    // Dropping single indices leaves whole triangles only because no triangle mixes the colors.
    std::erase_if(simple.Indices, [&](uint32_t i) { return simple.Colors[i] == Color::Blue; });
    EXPECT_NEAR(AreaFacing(simple, Vector3::Back), 8, 0.001f);
}
}
