/*
 * Checks what fills the space between and behind houses: lots and the contours behind them,
 * obstacles and fences in gaps, and the meshes of walls and borders. Most tests work on plain
 * rectangles, so that expected areas, positions and volumes can be worked out by hand. The contour
 * tests share a block of 100 by 60, for which LotOf derives road sides from corners on the rim.
 */
#include "../AwkwardOutlines.h"
#include "../Meshes.h"
#include "CityGenerator/Blocks/FencesGenerator.h"
#include "CityGenerator/Blocks/GroundShapes.h"
#include "CityGenerator/Blocks/LotSearch.h"
#include "CityGenerator/Blocks/ObstacleLines.h"
#include "CityGenerator/Blocks/ObstaclesGenerator.h"
#include "CityGenerator/Blocks/OutlineMeshes.h"
#include "Engine/Base/Random.h"
#include "Engine/Physics/Collider.h"
#include "Support/EngineTest.h"
#include "Support/Matchers.h"

using namespace Engine;
using namespace Game::CityGenerator;
using namespace Testing;
using testing::ElementsAre;

namespace
{
using BetweenHouses = EngineTest;

// Runs anticlockwise from the corner with the lowest X and Z, so AreaInside is positive and index
// 2 is the corner opposite the first.
Points Rectangle(float left, float bottom, float right, float top)
{
    return OnGround({{left, bottom}, {right, bottom}, {right, top}, {left, top}});
}

/// In a block of 100 by 60, whose rim is road.
ZeltLot LotOf(const Points& print)
{
    // Each corner on the rim becomes a road side of a single point. The print from (40, 0) to (60,
    // 20) gets two of them, the one from (30, 0) to (50, 60) four. The comparison is exact, so
    // prints have to use the very numbers of the rim.
    ZeltLot lot{print};
    for (const Vector3 corner : print)
        if (corner.X == 0 || corner.X == 100 || corner.Z == 0 || corner.Z == 60)
            lot.RoadSides.push_back({corner});
    return lot;
}

Ref<SceneObject> Solid(float width, Vector3 position = {}, float heading = 0)
{
    SceneObject& object = SceneObject::Create("Solid");
    object.GetTransform().SetPose(position, Quaternion::FromEuler(0, heading, 0));
    object.AddComponent<BoxCollider>(Vector3{width, 5, 8});
    return &object;
}

TEST_F(BetweenHouses, ALotLiesAtTheLowestOfItsRoadAndShrinksByTheInset)
{
    // Two flagged edges in a row lead from 0 to 20, and the road side expected below runs straight
    // through, without the point at 10.
    const LotRegion piece{{{0, 0, 0}, true}, {{10, 0, 0}, true}, {{20, 0, 0}, false}, {{20, 0, 20}}, {{0, 0, 20}}};
    for (const auto& [left, right, expected] : {std::array{1.0f, 3.0f, 1.0f}, {3, 1, 1}, {2, 2, 2}})
    {
        // The road in front of the piece rises or falls from left to right, while the back of the
        // outline lies at 9. The lot takes the lower front height, so heights of 1 and 3 give 1
        // whichever way the road slopes.
        const Points outline{{-9, left, -5}, {0, left, -5}, {20, right, -5}, {29, right, -5}, {29, 9, 40}, {-9, 9, 40}};
        const ZeltLot lot = *MakeLot(piece, outline, {.LotInset = 2});
        EXPECT_NEAR(lot.LotPrint[0].Y, expected, 0.01f);
        // An inset of 2 on all sides turns 20 by 20 into 16 by 16. An inset of 10 leaves no area,
        // and MakeLot then returns nothing.
        EXPECT_EQ(AreaInside(lot.LotPrint), 16 * 16);
        EXPECT_THAT(lot.RoadSides, ElementsAre(OnGround({{0, 0}, {20, 0}})));
        EXPECT_THAT(lot.Fwd, IsNear(Vector3::Back));
        EXPECT_FALSE(MakeLot(piece, outline, {.LotInset = 10}));
    }
}

TEST_F(BetweenHouses, AGreenLotFacesTheFirstPredefinedLotThatItTouches)
{
    // The first green lot touches both predefined lots, at Z 20 and at Z 40; the first in the list
    // decides, so it faces towards Z 20. The second touches neither and yields no lot.
    CellLots lots{.PredefinedLots = {LotOf(Rectangle(40, 0, 60, 20)), LotOf(Rectangle(40, 40, 60, 60))},
                  .GreenLots = {Rectangle(40, 20, 60, 40), Rectangle(70, 20, 80, 40)}};
    CreateIntersectLotsWithPredefinedBuildings(lots);
    ASSERT_EQ(lots.Lots.size(), 1u);
    EXPECT_THAT(lots.Lots[0].Fwd, IsNear(Vector3::Back));
    EXPECT_THAT(lots.Lots[0].RoadSides, ElementsAre(OnGround({{40, 20}, {60, 20}})));
}

TEST_F(BetweenHouses, ContoursGoBehindAPredefinedLotOrPartAtIt)
{
    const Points ring = InSteps(Rectangle(0, 0, 100, 60), 2, true);
    EXPECT_THAT(FindObstacleLines(ring, {}), ElementsAre(ring));
    // An empty ring still gives one contour, which is empty.
    EXPECT_THAT(FindObstacleLines({}, {}), ElementsAre(Points()));

    // Expected areas are what remains of 100 * 60 = 6000. A lot of 20 by 20 leaves 5600; one
    // across the block from X 30 to 50 leaves 30 * 60 = 1800 and 50 * 60 = 3000; a fully covered
    // block leaves one contour without area.
    const std::pair<Points, std::vector<float>> cases[] = {
        {Rectangle(40, 0, 60, 20), {5600}},       // with room behind it
        {Rectangle(0, 0, 20, 20), {5600}},        // over both ends of the ring
        {Rectangle(30, 0, 50, 60), {1800, 3000}}, // across the block
        {Rectangle(0, 0, 20, 60), {4800}},        // across, where the ring begins
        {Rectangle(0, 0, 100, 60), {0}},          // all of it
    };
    for (const auto& [print, expected] : cases)
    {
        std::vector<float> areas;
        for (const Points& contour : FindObstacleLines(ring, std::array{LotOf(print)}))
            areas.push_back(AreaInside(contour));
        // Pointwise also compares the number of contours, so a block parted too often or not at
        // all fails here.
        EXPECT_THAT(areas, testing::Pointwise(testing::FloatNear(5), expected)) << print[2].X << ", " << print[2].Z;
    }
}

TEST_F(BetweenHouses, ContoursEndWhateverTheLots)
{
    // The fixed seed makes all 200 rounds repeatable.
    Random random(7);
    for (int round = 0; round < 200; ++round)
    {
        std::vector<ZeltLot> lots;
        for (int i = random.Range(1, 5); i > 0; --i)
        {
            const Vector2 corner{random.Range(-20.0f, 90.0f), random.Range(-40.0f, 50.0f)};
            const Points print = Rectangle(corner.X, corner.Y, corner.X + 25, corner.Y + random.Range(10.0f, 110.0f));
            // The road sides are copies of the whole print or absent altogether, so they need not
            // agree with the rim. Prints may also overlap or stick out of the block.
            lots.push_back({print, std::vector<Points>(random.Range(0, 2), print)});
        }
        EXPECT_LT(FindObstacleLines(InSteps(Rectangle(0, 0, 100, 60), 5, true), lots).size(), 12u);
    }
    // This also holds when nothing was logged: the message is allowed, not required.
    EXPECT_THAT(TakeErrors(), testing::Each(testing::HasSubstr("no closed row")));
}

TEST_F(BetweenHouses, TheWidestObstacleThatFitsStandsBeforeTheGap)
{
    const auto obstacles = ObstaclesGenerator::SortObstacles({Solid(1), Solid(4), Solid(2)});
    const Quaternion askew = Quaternion::FromEuler(0, 40, 0);
    // A gap of 3 has room for the obstacles of width 1 and 2 but not 4, so 2 is expected. In a gap
    // of 0.9 none fits, which is written as 0.
    for (const auto& [width, expected] : {std::pair(3.0f, 2.0f), {0.9f, 0}})
    {
        // Both houses are 10 wide and their centres lie 10 + width apart, so the gap runs from 5
        // to 5 + width along their common heading. The callback supplies the ground height of 30.
        const NeighborBuildings pair{Solid(10, {}, 40), Solid(10, askew * Vector3{10 + width, 0, 0}, 40)};
        const Gap gap = pair.FindPointsBetweenHouses([](Vector3) { return 30; });
        EXPECT_THAT(gap.Start, IsNear(askew * Vector3{5, 30, 0}));
        EXPECT_THAT(gap.End, IsNear(askew * Vector3{5 + width, 30, 0}));

        SceneObject& parent = SceneObject::Create("Block");
        const Ref<SceneObject> placed =
            ObstaclesGenerator::SpawnObstacleInCenterPoint(pair, gap, {}, obstacles, parent);
        EXPECT_EQ(placed ? placed->Find<BoxCollider>()->Size().X : 0, expected);
        if (placed)
        {
            // Halfway along the gap is 5 + 3 / 2 = 6.5, and the obstacle stands 1 in front of that
            // line.
            EXPECT_THAT(placed->GetTransform().Position(), IsNear(askew * Vector3{6.5f, 30, -1}));
        }
        // This lot covers the whole gap, so even an obstacle that fits is turned down.
        const std::array taken{LotOf(Rectangle(-50, -50, 50, 50))};
        EXPECT_FALSE(ObstaclesGenerator::SpawnObstacleInCenterPoint(pair, gap, taken, obstacles, parent));
    }
}

TEST_F(BetweenHouses, AFenceSharesWhatIsTooLongBetweenItsEnds)
{
    // One fence piece reaches from 0 to 3 along its own Z.
    WriteAsset("ZeltResources/Fences/A.json", R"({ "Children": [{ "Position": [0, 0, 1.5], "Scale": [1, 1, 3],
        "Components": [{ "Type": "MeshVisual", "Mesh": "builtin/Box" }] }] })");
    // The first gap is 10 long and takes four pieces of 3. The surplus of 12 - 10 = 2 is shared,
    // so the fence runs from 99 to 111. The second gap is too short for a fence.
    const std::vector<Gap> gaps{{{100, 0, 0}, {110, 0, 0}}, {{}, {0.9f, 0, 0}}};
    const Objects fences = FencesGenerator::CreateFences(gaps, 0, SceneObject::Create("Anchor"));
    ASSERT_EQ(fences.size(), 1u);
    // Neighbouring pieces meet at the same X; rounding and the set reduce their vertices to one
    // entry for each joint.
    std::set<int> joints;
    for (const Vector3 vertex : SurfaceOf(*fences[0])->Positions)
        joints.insert(Math::RoundToInt(fences[0]->GetTransform().PointToWorld(vertex).X));
    EXPECT_THAT(joints, ElementsAre(99, 102, 105, 108, 111));
}

TEST_F(BetweenHouses, WallsAndBordersFaceOutwards)
{
    const Points square = Rectangle(0, 0, 10, 10);
    // Both stand on the plane through the origin, where their missing floor adds nothing to the volume.
    EXPECT_NEAR(VolumeOf(WallsGenerator::ExtrudeWall(square, 15, 0)), 1500, 0.1f);
    // The inner ring lies 1 inwards along the diagonal of each corner, which is about 0.71 from
    // each side: 10 - 1.41 = 8.59. The ring between covers about 26.3, and half of that is the
    // expected volume.
    const float innerSide = 10 - std::sqrt(2.0f);
    EXPECT_NEAR(VolumeOf(BorderGenerator::ExtrudeBorder(square, {0.5f, 1, 0, 0.5f})), (100 - innerSide * innerSide) / 2,
                0.01f);
    EXPECT_TRUE(WallsGenerator::ExtrudeWall({}, 15, 0).Indices.empty());

    SceneObject& block = SceneObject::Create("Block");
    EXPECT_GT(AreaFacing(*SurfaceOf(BorderGenerator::CreateCurbRamp(square, 1, 0.1f, block))), 28);
    // A border without any size is refused with an error, and no object is made.
    EXPECT_FALSE(BorderGenerator::CreateBorder(square, {}, block));
    EXPECT_THAT(TakeErrors(), ElementsAre(testing::HasSubstr("Invalid size border.")));
}
}
