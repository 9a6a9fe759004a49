/*
 * Lays short paths and checks what the road generators make of them: lanes, parking bays, raised
 * runs, spawned copies, cables, rails and paths that follow the ground. `North` supplies a path,
 * `Dress` runs a spawner over it and `BoxOf` measures the resulting mesh, so many expected numbers
 * follow from the widths and lengths passed in. Sampling needs ground in the scene, so two tests
 * look once without it and call `AddGround` afterwards.
 */
#include "../Meshes.h"
#include "CityGenerator/Roads/DetailedRoad.h"
#include "CityGenerator/Roads/GroundSampling.h"
#include "CityGenerator/Roads/RoadSupport.h"
#include "CityGenerator/Roads/ZeltSpawner.h"
#include "Engine/Rendering/Visuals/MeshVisual.h"
#include "Support/EngineTest.h"
#include "Support/Matchers.h"

using namespace Game;
using namespace Game::CityGenerator;
using namespace Game::CityGenerator::ZeltUtils;
using namespace Testing;
using testing::ElementsAre;
using testing::HasSubstr;

namespace
{
using Dressing = EngineTest;

/// Northwards from the origin, a point every 5 m.
Points North(std::vector<float> heights)
{
    Points path;
    // The size is read before the push, so the first point gets z 0, the second z 5 and the ninth
    // z 40.
    for (const float height : heights)
        path.push_back({0, height, 5 * static_cast<float>(path.size())});
    return path;
}

// A null object gives an empty box, so a child that was not found fails the expectation instead of
// crashing the run.
Bounds BoxOf(const SceneObject* object)
{
    return object ? object->Find<MeshVisual>()->WorldBounds() : Bounds{};
}

SceneObject& Dress(SpawnerSettings settings, Points path)
{
    ZeltSpawner& spawner = ZeltSpawner::Create(nullptr, std::move(settings));
    spawner.SetPath({.Spline = std::move(path)}, true);
    spawner.Generate();
    return spawner.GetSceneObject();
}

TEST_F(Dressing, ARoadIsMadeOfLanesDividerAndShoulders)
{
    RoadSection section{.LaneWidth = 3, .CenterSpacing = 0.5f, .LeftShoulderWidth = 1, .RightShoulderWidth = 1.5f};
    const Points center = North({0, 0, 0});
    SceneObject& road = CreateObject("Road", nullptr);
    // Two lanes of 3, the spacing of 0.5 and shoulders of 1 and 1.5 make 9. The road's own surface
    // leaves out the divider: 8.5 * 10 m = 85.
    EXPECT_EQ(GenerateDetailedRoad(road, section, {.Center = center}), 9);
    EXPECT_EQ(AreaFacing(*SurfaceOf(road)), 85);
    // x 0 is the middle of the divider, not of the full width: 0.25 + 3 + 1.5 = 4.75 on the right.
    // The right lane's middle is at 0.25 + 1.5 = 1.75.
    EXPECT_EQ(BoxOf(&road).Max().X, 4.75f);
    EXPECT_EQ(BoxOf(road.FindChild("DividerLane")).Size.X, 0.5f);
    EXPECT_THAT(BoxOf(road.FindChild("ZeltSpawnerSpline/Markings")).Center, IsNear(Vector3{1.75f, 0.08f, 5}));

    section.Lanes = LaneType::OneLane;
    section.ShoulderMaterial = LoadMaterial("Concrete");
    SceneObject& lane = CreateObject("Lane", nullptr);
    // A single lane has no spacing: 3 + 1 + 1.5 = 5.5. Shoulders with their own material go into a
    // separate mesh of 2.5 * 10 = 25, which leaves 30 for the lane.
    EXPECT_EQ(GenerateDetailedRoad(lane, section, {.Center = center, .LeftOffRamp = true}), 5.5f);
    EXPECT_EQ(AreaFacing(*SurfaceOf(lane)), 30);
    EXPECT_EQ(lane.FindAllBelow<ZeltSpawner>().size(), 1u);
    EXPECT_NEAR(AreaFacing(*SurfaceOf(*lane.FindChild("MergerLane"))), 10.25f, 1e-3f);
    EXPECT_NEAR(AreaFacing(*SurfaceOf(*lane.FindChild("Shoulders"))), 25, 0.5f);
}

TEST_F(Dressing, AParkingBayLeadsTheEdgeRoundItUnlessItDoesNotFit)
{
    const Points straight{{0, 0, 0}, {5, 0, 0}, {10, 0, 0}, {15, 0, 0}};
    Points edge = straight;
    // A depth of 0 and a bay of 16 m on a 15 m edge are both refused with an error, and the edge
    // must come back unchanged.
    EXPECT_FALSE(ParkingGenerator::CreateParking({ParkingType::RightSided, 0, 8}, edge));
    EXPECT_FALSE(ParkingGenerator::CreateParking({ParkingType::RightSided, 2, 16}, edge));
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("found 8 and 0"), HasSubstr("longer than the road's edge")));
    EXPECT_EQ(edge, straight);

    const MeshData bay = ParkingGenerator::CreateParking({ParkingType::RightSided, 2, 8}, edge).value();
    // The bay is 8 m long but reaches to the next point of the edge, at x 10, so its area is 10 *
    // 2 = 20.
    EXPECT_EQ(edge, (Points{{0, 0, 0}, {0, 0, -2}, {5, 0, -2}, {10, 0, -2}, {10, 0, 0}, {15, 0, 0}}));
    EXPECT_EQ(bay.Positions, (Points{{0, 0, 0}, {0, 0, -2}, {10, 0, 0}, {10, 0, -2}}));
    EXPECT_THAT(bay.Uvs[2], IsNear(Vector2{0.8f, 0.1667f}));
    // The first bay has rewritten the edge, so the left-sided one needs the straight edge again.
    edge = straight;
    EXPECT_EQ(AreaFacing(ParkingGenerator::CreateParking({ParkingType::LeftSided, 2, 8}, edge).value()), 20);
}

TEST_F(Dressing, RaisedRunsReachBackOntoTheGroundAndStandOnColumnsThatSpareRoads)
{
    const Points path = North({0, 0, 0, 1, 1, 1, 0, 0, 0});
    EXPECT_TRUE(FindRaisedPoints(path).empty());
    AddGround();
    // The points at height 1 have index 3 to 5. The run also takes one ground point before them
    // and two after, index 2 to 7.
    EXPECT_THAT(FindRaisedPoints(path), ElementsAre(Points(path.begin() + 2, path.begin() + 8)));

    AddSurface(nullptr, "Below", CreateRoad(Points{{-9, 0, 16}, {9, 0, 16}}, 6), {.Layer = "Road", .IsSolid = true});
    const SceneObject& base = GenerateRoadSupport(nullptr, North(std::vector<float>(11, 20)), 10, {});
    EXPECT_NEAR(BoxOf(&base).Max().Y, 22.9f, 1e-3f);
    // Two children remain, and the second starts near z 30, clear of the road that crosses at z
    // 16.
    ASSERT_EQ(base.Children().size(), 2u);
    EXPECT_THAT(BoxOf(base.Children()[1]).Min(), IsNear(Vector3{-5, -3.1f, 30}, 0.2f));
}

TEST_F(Dressing, CopiesStandAlongTheChosenStretchAndAreReplaced)
{
    const Points path = North(std::vector<float>(9, 0));
    // Of nine points those with index 1 to 5 remain, z 5 to 25.
    EXPECT_EQ(ZeltSpawner::NormalizeSpline(path, 0.25f, 0.75f), Points(path.begin() + 1, path.begin() + 6));

    const SceneObject& row = Dress({.SpawnType = SpawnerType::Template,
                                    .PathOffset = 2,
                                    .ReverseDirection = true,
                                    .Template = LoadTemplate("PowerPole"),
                                    .Spacing = 15},
                                   path);
    // Reversed, the row starts at the path's far end, z 40, and looks back, yet the offset of 2
    // still points to +x.
    ASSERT_EQ(row.Children().size(), 4u);
    EXPECT_THAT(row.Children()[0]->GetTransform().Position(), IsNear(Vector3{2, 0, 40}));
    EXPECT_THAT(row.Children()[0]->GetTransform().Forward(), IsNear(Vector3::Back));
}

TEST_F(Dressing, CablesSagAndRailsFaceTheChosenSide)
{
    const SceneObject& line = Dress({.SpawnType = SpawnerType::PowerLines, .Spacing = 30}, {{9, 0, 0}, {9, 0, 30}});
    // The cables' lowest point hangs 0.75 m below 8.62, and the box starts 1 m left of the path at
    // x 9.
    EXPECT_THAT(BoxOf(line.FindChild("PowerPole/PowerLines")).Min(), IsNear(Vector3{8, 8.62f - 0.75f, 0}, 0.1f));

    for (const bool isLeftFacing : {false, true})
    {
        const SceneObject& rail =
            Dress({.SpawnType = SpawnerType::MeshExtrusion, .LeftFacing = isLeftFacing}, North({0, 0, 0}));
        EXPECT_NEAR(BoxOf(rail.FindChild("RailGuard/Rail")).Center.X, isLeftFacing ? 0.17f : -0.17f, 0.03f);
    }
}

TEST_F(Dressing, PathsFollowTheGround)
{
    EXPECT_FALSE(GroundSampler().Sample({}, {0, 0, 50}));
    AddGround();
    const auto heightsAfter = [](std::vector<float> heights, bool correctBelowGroundOnly) {
        Points path = North(heights);
        ContourPathToTerrain(path, correctBelowGroundOnly);
        std::ranges::transform(path, heights.begin(), [](Vector3 point) { return RoundToTenths(point.Y); });
        return heights;
    };
    EXPECT_THAT(heightsAfter({1, 2, -1, 1}, false), ElementsAre(-0.1f, -0.1f, -0.1f, -0.1f));
    // With the flag set the points at 1 are still pulled down to the ground, while the one at 2
    // stays.
    EXPECT_THAT(heightsAfter({1, 2, -1, 1}, true), ElementsAre(-0.1f, 2, -0.1f, -0.1f));
    EXPECT_THAT(heightsAfter({1, 2, -9, 1}, true), ElementsAre(0, 2, 0, 0)) << "deep in a hill";

    EXPECT_EQ(GroundSampler().PlotPath({}, {0, 0, 4}).size(), 2u);
    const Points plotted = GroundSampler().PlotPath({}, {0, 0, 50});
    EXPECT_EQ(plotted.size(), 15u);
    EXPECT_NEAR(FindTotalDistOfPoints(plotted), 50, 0.2f);
}

TEST_F(Dressing, AStepAlongASlopeKeepsItsHeightOrMakesForHeightZero)
{
    AddGround(10.5f, 1);
    const auto riseOf = [](HeightSample type) {
        // Subtracting the start height leaves the rise of a single step. `value` throws if no
        // ground was found.
        return GroundSampler{type}.Sample({0, 10.5f, 0}, {-100, 10.5f, 0}).value().Y - 10.5f;
    };
    EXPECT_NEAR(riseOf(HeightSample::MinElevationDiff), 0.15f, 0.1f);
    EXPECT_LT(riseOf(HeightSample::MinElevation), -1.5f);
}
}
