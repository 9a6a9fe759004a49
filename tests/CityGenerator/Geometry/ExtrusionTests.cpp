/*
 * Checks the meshes that footprints, profiles and paths are extruded into by measuring them.
 * Volumes, areas facing one way, bounds and counts are worked out by hand and compared with the
 * result, so most checks do not depend on the order of vertices.
 */
#include "CityGenerator/Geometry/Extrusions.h"

#include "../Meshes.h"
#include "CityGenerator/Geometry/Footprints.h"
#include "CityGenerator/Geometry/Profiles.h"
#include "Engine/Physics/Collider.h"
#include "Support/EngineTest.h"
#include "Support/Matchers.h"

using namespace Game;
using namespace Game::CityGenerator;
using namespace Game::CityGenerator::ZeltUtils;
using namespace Testing;

namespace
{
using Extrusions = EngineTest;

// It is 10 long, from steps of 6 and 8, so each volume is ten times the area of the profile.
const Points Line{{1, 1, 1}, {7, 1, 9}};

TEST_F(Extrusions, SweepsAreClosedAndFaceOutwards)
{
    EXPECT_NEAR(VolumeOf(ExtrudeRail(Points{{-1, -1}, {1, -1}, {1, 1}, {-1, 1}}, Line)), 40, 1e-3f);
    EXPECT_NEAR(VolumeOf(ExtrudeRail(GenerateCableShape(4, 1), Line)), 20, 1e-3f);
    EXPECT_NEAR(VolumeOf(ExtrudeRail(GenerateTrainRailShape(), Line)), 0.06f, 1e-3f);
    EXPECT_EQ(GenerateTrainRailShape().size(), 16u);
    EXPECT_EQ(GenerateGuardRailShape().size(), 48u);
}

TEST_F(Extrusions, AFootprintRisesWithALidIfItTurnsLeft)
{
    const Points square{{0, 0, 0}, {1, 0, 0}, {1, 0, 1}, {0, 0, 1}};
    EXPECT_NEAR(VolumeOf(ExtrudePrint(square, 2)), 2, 1e-4f);
    // Run the other way, the outline goes downwards and gets no lid: four sides of two triangles
    // make 8.
    const Mesh hanging(ExtrudePrint(Reversed(square), 2));
    EXPECT_EQ(hanging.TriangleCount(), 8);
    EXPECT_EQ(hanging.GetBounds().Min().Y, -2);
}

TEST_F(Extrusions, WallsAndSidewalksFaceTheRightWay)
{
    const Points north{{0, 0, 0}, {0, 0, 10}};
    EXPECT_EQ(AreaFacing(ExtrudeWall(north, 2, false, false), Vector3::Right), 20);
    EXPECT_EQ(AreaFacing(ExtrudeWall(north, 2, true, false), Vector3::Left), 20);
    // Four points on a circle enclose twice its radius squared: 32 - 8 = 24.
    EXPECT_NEAR(AreaFacing(ExtrudeSideWalk(PlotCircle({}, 4, 4), PlotCircle({}, 2, 4), 1)), 24, 1e-3f);

    for (const bool isLeft : {false, true})
    {
        auto [body, curb] = ExtrudeDetailedSideWalk(north, isLeft, {});
        EXPECT_THAT(Mesh(curb).GetBounds().Center, IsNear(Vector3{isLeft ? -2.5f : 2.5f, 0.1309f, 5}));
        Append(body, curb);
        // The curb is joined on first because the sum covers both parts, less a triangle with legs
        // of 0.0809.
        EXPECT_NEAR(VolumeOf(body), 10 * (5.4f * 0.1618f + 0.4f * 0.1f - 0.0809f * 0.0809f / 2), 1e-3f);
    }
}

TEST_F(Extrusions, AnOptimizedRoadDropsOntoTheGroundAndIsOneQuadWhereStraight)
{
    AddGround(1);
    const MeshData road = CreateOptimizedRoad(Points{{0, 3, 0}, {0, 9, 30}, {0, 2, 120}}, 4);
    ASSERT_EQ(road.Positions.size(), 4u);
    EXPECT_THAT(road.Positions[3], IsNear(Vector3{2, 1.1f, 120}));
    EXPECT_THAT(road.Uvs[3], IsNear(Vector2{1, 2}));
}

TEST_F(Extrusions, TheFootprintOfABuildingIsScaledOnce)
{
    SceneObject& house = AddSurface(nullptr, "House", CreateRoad(Points{{0, 0, -1}, {0, 0, 1}}, 4), {});
    house.AddComponent<BoxCollider>(Vector3{4, 1, 2});
    house.GetTransform().SetLocalScale({2, 2, 2});
    house.GetTransform().SetPose({10, 0, 0}, Quaternion::FromEuler(0, 90, 0));
    const std::array<Ref<SceneObject>, 2> houses{nullptr, &house};
    for (const float z : {3.9f, 4.1f})
    {
        // The house is 4 by 2, doubled to 8 by 4, and the quarter turn lays its long side along z,
        // from -4 to 4. The near side of the probe is at z, so 3.9 overlaps and 4.1 does not.
        // Scaled twice, the house would reach 8 and both would overlap.
        const Footprint probe = FootprintOf({{10, 0, z + 1}, {2, 2, 2}});
        EXPECT_EQ(BoundsIntersect(probe, houses), z < 4);
        EXPECT_EQ(ColliderBoundsIntersect(probe, houses), z < 4);
    }
}
}
