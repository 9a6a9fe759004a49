/*
 * Checks the meshes of the line and polygon widgets by the area that they cover, so the way in
 * which they are cut into triangles stays free to change.
 */
#include "Client/UI/Widgets/UILine.h"
#include "Client/UI/Widgets/UIPolygon.h"
#include "Support/EngineTest.h"

using namespace Game;

namespace
{
using MapGraphics = Testing::EngineTest;

/// The area that the graphic covers opaquely, with edges too sharp to count.
template <class Shape>
float AreaOf(Shape& shape)
{
    CanvasMesh mesh;
    shape.BuildMesh(mesh, {.PixelsPerUnit = 1e4f});
    float area = 0;
    for (size_t i = 0; i < mesh.Indices.size(); i += 3)
    {
        const auto corner = [&](size_t k) { return mesh.Vertices.at(mesh.Indices[i + k]).Position; };
        // Half the cross product of two sides. The absolute value lets triangles of either winding
        // count, and overlapping ones count twice.
        area += std::abs(Dot(Perpendicular(corner(1) - corner(0)), corner(2) - corner(0))) / 2;
    }
    return area;
}

TEST_F(MapGraphics, ALineCoversWhatIsLeftOfItsPathAndNothingOfTheOneBefore)
{
    auto& line = SceneObject::Create("Line").AddComponent<UILine>();
    // Seen from above the legs are 10, 0, 10 and 20 m long, as height does not count. From index 3
    // only the last 20 m remain.
    const std::vector<Vector3> bend{{0, 0, 0}, {0, 5, 10}, {0, 0, 10}, {10, 0, 10}, {30, 0, 10}};
    const std::tuple<std::span<const Vector3>, int, float> cases[] = {
        {bend, 0, 40}, {bend, 3, 20}, {std::span(bend).first(2), 0, 10}, {bend, 4, 0}, {bend, 9, 0}, {{}, 0, 0}};
    for (const auto& [path, index, metres] : cases)
    {
        line.SetLinePosition(path, index);
        EXPECT_NEAR(AreaOf(line), 2 * metres, 0.05f) << path.size() << " points from " << index;
    }
}

TEST_F(MapGraphics, AnAreaIsAFanOrTheTrianglesThatItIsGiven)
{
    auto& area = SceneObject::Create("Area").AddComponent<UIPolygon>();
    const std::vector<Vector2> square{{-1, -1}, {-1, 3}, {3, 3}, {3, -1}};
    area.SetPositions(square);
    EXPECT_FLOAT_EQ(AreaOf(area), 16);
    // The second triangle names corner 4, which a square lacks, so only the first one's area of 8
    // is left.
    area.SetPositions(square, std::vector<UIPolygon::Triangle>{{0, 1, 2}, {0, 2, 4}});
    EXPECT_FLOAT_EQ(AreaOf(area), 8);
    area.SetPositions({});
    EXPECT_FLOAT_EQ(AreaOf(area), 0);
}
}
