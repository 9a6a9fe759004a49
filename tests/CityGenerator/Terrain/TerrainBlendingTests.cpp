/*
 * Checks how terrain is fitted to roads, blocks and houses: the heights, the hidden ground, the
 * trees and grass, and the foundations under houses. The larger tests build a city with
 * `MakeGridCity`, grab its terrains and call `BlendTerrains`, in that order, because blending
 * works on the terrains saved beforehand. The smaller ones use a flat `Meadow`, or a bare block of
 * heights with a `HeightBlender`, where results can be worked out by hand. Terrain stores heights
 * and tree positions as fractions of its size, so the tests convert to metres before comparing.
 */
#include "../AwkwardOutlines.h"
#include "../MadeUpCity.h"
#include "CityGenerator/Blocks/BlockPlan.h"
#include "CityGenerator/Blocks/GroundShapes.h"
#include "CityGenerator/Blocks/ZeltCell.h"
#include "CityGenerator/Geometry/Curves.h"
#include "CityGenerator/Geometry/GroundRays.h"
#include "CityGenerator/Geometry/Surfaces.h"
#include "CityGenerator/Terrain/Foundations.h"
#include "CityGenerator/Terrain/HeightBlender.h"
#include "CityGenerator/Terrain/HeightMapTools.h"
#include "CityGenerator/Terrain/VegetationClearing.h"
#include "Engine/Base/Files.h"
#include "Engine/Base/Random.h"
#include "Engine/Base/Records.h"
#include "Engine/Physics/Physics.h"
#include "Engine/Rendering/Visuals/DetailLevels.h"
#include "Engine/Rendering/Visuals/MeshVisual.h"
#include "Engine/Scene/Instantiate.h"
#include "Engine/Terrain/Terrain.h"
#include "Support/EngineTest.h"

using namespace Engine;
using namespace Game::CityGenerator;
using namespace Testing;
using testing::ElementsAre;

namespace
{
// Holds what the tests share: a root object for the scene, a hilly plan for whole cities, and flat
// meadows with a known number of tufts and trees.
class Blending : public EngineTest
{
protected:
    /// Level at height 0, 100 m a side from `corner`, with a sample and a tuft every metre.
    Terrain& Meadow(Vector2 corner = {}, std::vector<Vector2> trees = {})
    {
        // 101 samples span 100 m, which puts one on every whole metre. The object gets a plain
        // pointer to the data, so `_data` keeps the ownership.
        TerrainData& data = *_data.emplace_back(std::make_unique<TerrainData>(101, Vector3{100, 50, 100}, 100, 2));
        // Both layers are filled with ones, 100 by 100, so an untouched meadow counts 10000 tufts
        // in each.
        for (const int layer : {0, 1})
            data.SetDetailLayer(0, 0, layer, {100, 100, 1});
        std::vector<TreeInstance> planted;
        for (const Vector2 tree : trees)
            planted.push_back({Vector3::FromXZ(tree / 100)});
        data.SetTrees(planted);
        SceneObject& object = SceneObject::Create("Meadow", &_root);
        object.GetTransform().SetPosition(Vector3::FromXZ(corner));
        object.SetLayer(Layers::Named("Terrain"));
        object.AddComponent<TerrainCollider>(&data);
        return object.AddComponent<Terrain>(&data);
    }

    static std::vector<int> TreesAlongZ(const Terrain& terrain)
    {
        std::vector<int> places;
        for (const TreeInstance& tree : terrain.Data->Trees())
            places.push_back(Math::RoundToInt(tree.Position.Z * 100));
        return places;
    }

    static int Tufts(const Terrain& terrain, int layer = 1)
    {
        return std::ranges::count(terrain.Data->GetDetailLayer(0, 0, 100, 100, layer).Values, 1);
    }

    // Outlives the scene objects that tests destroy, so a terrain's data can be handed to a new
    // object later. The order is that of the `Meadow` calls.
    std::vector<std::unique_ptr<TerrainData>> _data;
    SceneObject& _root = SceneObject::Create("City");
    // The centre lies off the origin, so world positions and positions on the terrain differ here.
    const GroundPlan _hillside{.Center = {300, -200},
                               .Size = 400,
                               .Slope = {0.05f, 0.02f},
                               .Hills = {{.At = {300, -150}, .Height = 5, .Radius = 45},
                                         {.At = {240, -310}, .Height = -4, .Radius = 40},
                                         {.At = {355, -255}, .Height = -6, .Radius = 40}},
                               .RimWidth = 60,
                               .TreesPerHectare = 600};
};

TEST_F(Blending, FitsAHillsideToItsCity)
{
    const PavedCity city = MakeGridCity(_hillside, 2, 2, _root);
    SavedTerrains terrains;
    terrains.GrabActiveTerrains();
    std::vector<int> left;
    // The callback receives the number of steps still to do and must end at 0. A grid of 2 by 2
    // blocks has 4 blocks, 9 crossings and 12 stretches of road, 25 steps together.
    BlendTerrains(terrains, city, [&](int now, int) { left.push_back(now); });
    EXPECT_EQ(left.size(), 4u + 9 + 12);
    EXPECT_EQ(left.back(), 0);

    const Terrain& terrain = *_root.FindBelow<Terrain>();
    for (const PavedRoad& road : city.Roads)
        for (const float across : {-4.95f, 0.0f, 4.95f})
            for (const Vector3 point : InSteps(ZeltUtils::OffsetPath(road.CentreLine, across), 0.7f, false))
            {
                ASSERT_LT(terrain.HeightAt(point), point.Y) << point.X << ", " << point.Z;
                ASSERT_GT(terrain.HeightAt(point), point.Y - 0.4f) << point.X << ", " << point.Z;
            }

    // Flattens the surfaces into one list in which three points in a row make a triangle, which is
    // the form `Cover` is given here.
    Points shown;
    for (const Ref<MeshVisual>& visual : _root.FindAllBelow<MeshVisual>())
        if (const MeshData* surface = SurfaceOf(visual->GetSceneObject()))
            for (const uint32_t index : surface->Indices)
                shown.push_back(surface->Positions[index]);
    constexpr int Finer = 3;
    TerrainGrid grid = TerrainGrid::Of(terrain);
    // `samples` keeps the old resolution while the grid gets the finer one: 101 samples would
    // become 100 * 3 + 1 = 301. Each old sample then falls on every third new one. `Cover` is
    // built afterwards because it has to use the finer grid.
    const int samples = std::exchange(grid.Resolution, (grid.Resolution - 1) * Finer + 1);
    const Cover surfaces(grid, shown);
    int hidden = 0;
    for (int z = 0; z < samples; ++z)
        for (int x = 0; x < samples; ++x)
        {
            if (!terrain.Data->IsHidden(x, z))
                continue;
            ++hidden;
            // Hiding a sample affects the ground up to its neighbours, so the check covers one old
            // sample to either side, 7 by 7 fine places. Testing the sample alone would miss a gap
            // between two of them.
            for (int row = Finer * (z - 1); row <= Finer * (z + 1); ++row)
                for (int column = Finer * (x - 1); column <= Finer * (x + 1); ++column)
                {
                    const Vector3 place = grid.PlaceOf(column, row);
                    ASSERT_GT(surfaces.At(column, row).value_or(0), terrain.HeightAt(place))
                        << place.X << ", " << place.Z;
                }
        }
    // Counts samples of 2.5 m by 2.5 m: 220 * 220 / 6.25 = 7744, and more than half of them, 3872,
    // must be hidden.
    EXPECT_GT(hidden, 220 * 220 / (2.5f * 2.5f) / 2) << "most of the city's ground is hidden";

    // Makes sure that trees are left, since the loop below would pass on an empty list.
    ASSERT_GT(terrain.Data->Trees().size(), 1000u);
    const LayerMask built = RoadLayers() | LayerMask::Of(Layers::Named("Building"));
    for (const TreeInstance& tree : terrain.Data->Trees())
    {
        const Vector3 foot = TerrainGrid::Of(terrain).ToWorld(tree.Position);
        EXPECT_NEAR(foot.Y, terrain.HeightAt(foot), 0.01f);
        // Looks down from 100 m above the foot: no road or building may be in the way, and the
        // topmost ground must be less than 0.5 m above the foot.
        EXPECT_FALSE(HeightBelow(foot + Vector3::Up * 100, built)) << foot.X << ", " << foot.Z;
        EXPECT_LT(*HeightBelow(foot + Vector3::Up * 100, GroundLayers()), foot.Y + 0.5f) << "buried by a lawn";
    }

    for (const Ref<ZeltCell>& cell : city.Cells)
        for (const Ref<SceneObject>& house : cell->Made().Buildings)
        {
            const Footprint lowest = ColliderRectangles(*house).back();
            // A corner may float by less than 0.07 above the ground of its cell.
            for (const Vector3 corner : lowest)
                EXPECT_LT(corner.Y, cell->GroundHeightAt(corner) + 0.07f) << house->Name();
        }
}

TEST_F(Blending, KeepsGrassUnderTheCreasesOfAPavedSquare)
{
    for (const int seed : {10, 18, 20})
    {
        Random random(seed);
        GroundPlan hills{.Size = 300, .Spacing = 3, .RimWidth = 20, .TreesPerHectare = 0};
        // Braces evaluate their values from left to right, so a seed gives the same place and
        // height for each hill on every run.
        for (int i = 0; i < 6; ++i)
            hills.Hills.push_back({random.PointInCircle() * 100, {}, random.Range(-14.0f, 14.0f), 60});
        SceneObject& root = SceneObject::Create("City");
        const PavedCity city = MakeGridCity(hills, 1, 1, root);
        DressBlock(*city.Cells[0], {.Kind = BlockKind::Square});
        SavedTerrains terrains;
        terrains.GrabActiveTerrains();
        BlendTerrains(terrains, city);

        const Terrain& terrain = *root.FindBelow<Terrain>();
        // Steps of 0.7 m do not line up with the 3 m spacing, so places between the samples are
        // checked as well, where a crease in the paving could let the terrain through.
        for (float x = -45; x < 45; x += 0.7f)
            for (float z = -45; z < 45; z += 0.7f)
                ASSERT_LT(terrain.HeightAt({x, 0, z}), city.Cells[0]->GroundHeightAt({x, 0, z}) - 0.05f)
                    << seed << ": " << x << ", " << z;
        // The next round grabs the active terrains, and this one must not be among them.
        root.DestroyImmediate();
    }
}

TEST_F(Blending, RepeatsToTheBitAndCanBeTakenBack)
{
    const PavedCity city = MakeGridCity(_hillside, 1, 1, _root);
    // A reference to the data the terrain itself uses, so each later `ToBytes` shows its current
    // state.
    const TerrainData& data = *_root.FindBelow<Terrain>()->Data;
    const std::string untouched = data.ToBytes();
    SavedTerrains terrains;
    terrains.GrabActiveTerrains();

    BlendTerrains(terrains, city);
    const std::string blended = data.ToBytes();
    const size_t colliders = _root.FindAllBelow<Collider>().size();
    // Compared inside EXPECT_TRUE, because EXPECT_EQ would print both byte strings on a failure.
    EXPECT_TRUE(blended != untouched);
    // A second blend must give the same bytes and the same number of colliders, so it may neither
    // build on the first one's heights nor add its objects twice.
    BlendTerrains(terrains, city);
    EXPECT_TRUE(data.ToBytes() == blended);
    EXPECT_EQ(_root.FindAllBelow<Collider>().size(), colliders);
    terrains.ResetTerrain();
    EXPECT_TRUE(data.ToBytes() == untouched);
}

TEST_F(Blending, SavesTerrainsByPlaceAndFindsALostOneByItsData)
{
    // Created in the order east, north, south, which makes `_data[0]` the data of the eastern one.
    // The saved order goes by x and then by z: (0, 0), (0, 100), (100, 0).
    const Ref<Terrain> east = &Meadow({100, 0}), north = &Meadow({0, 100}), south = &Meadow({0, 0});
    SavedTerrains terrains;
    terrains.GrabActiveTerrains();
    std::vector<Ref<Terrain>> order;
    for (const StoredTerrain& saved : terrains.All())
        order.push_back(saved.GetTerrain());
    EXPECT_THAT(order, ElementsAre(south, north, east));

    east->DestroyImmediate();
    BlendTerrains(terrains, {});
    EXPECT_THAT(TakeErrors(), ElementsAre(testing::HasSubstr("Terrains, Not Verifiable")));
    // The new terrain shares nothing with the lost one but its data, and its object is switched
    // off. Verifying has to find it all the same and switch it on.
    SceneObject& reloaded = SceneObject::Create("Reloaded");
    reloaded.SetActive(false);
    reloaded.AddComponent<Terrain>(_data[0].get());
    EXPECT_TRUE(terrains.VerifyTerrains());
    EXPECT_TRUE(reloaded.IsActive());
}

TEST_F(Blending, FadesFromAShapesEdgeOverTwoRadii)
{
    const TerrainGrid grid{{}, {100, 50, 100}, 101};
    // `roof` covers z 55 to 99 at height 7, and ground fitted under it comes to 6.9, or to 6.5
    // where the rule is given a clearance of 0.5.
    const Cover open(grid, {}), roof(grid, TrianglesInside(Points{{0, 7, 55}, {100, 7, 55}, {100, 7, 99}, {0, 7, 99}}));
    const Vector3 a{40, 12.1f, 50}, b{60, 10.1f, 50};
    using Rule = std::function<void(HeightBlender&)>;
    // The ground lies at 20; each expectation is x, the height, z.
    const std::pair<Rule, Points> rules[] = {
        {[&](auto& on) { on.BlendTerrainAtPolygon(a, b, 10, roof); },
         {{45, 11.925f, 49},
          {50, 15.5f, 40},
          {50, 20, 30},
          {66, 15, 42},
          {39, 20, 45},
          {50, 20, 52},
          {50, 6.9f, 60},
          {59, 20, 79}}},
        {[&](auto& on) { on.BlendTerrainAtLine(a, b, 10, roof, 0.5f); },
         {{50, 11, 42}, {50, 15.5f, 30}, {50, 6.5f, 60}, {68, 15, 54}, {68, 20, 46}, {68, 20, 60}}},
        {[&](auto& on) { on.BlendRoad(Points{{50, 10.1f, 0}, {50, 10.1f, 100}}, 10, roof); },
         {{65, 15, 3}, {35, 15, 45}, {50, 20, 20}, {76, 20, 20}, {50, 6.9f, 97}}},
        {[&](auto& on) { on.BlendTerrainAtPoint({50, 10, 40}, 10, roof); },
         {{50, 20, 45}, {70, 15, 40}, {50, 6.9f, 60}}},
        {[&](auto& on) { on.BlendSideWalkAtLine(a, b, 10, roof); }, {{50, 20, 45}, {50, 6.9f, 60}, {90, 20, 60}}},
        {[&](auto& on) { on.BlendPoly(Points{{0, 0.1f, 9}, {9, 0.1f, 9}, {9, 0.1f, 30}}, 99, open, true); },
         {{4, 0.909f, 0}, {1, 20, 20}}},
    };
    for (int number = 0; const auto& [rule, expected] : rules)
    {
        // Each rule starts from fresh, level ground: 0.4 of the terrain's height of 50 m is 20 m.
        TerrainBlock<float> heights(101, 101, 0.4f);
        HeightBlender blender(grid, heights);
        rule(blender);
        for (const Vector3 point : expected)
            EXPECT_NEAR(heights.At(point.X, point.Z) * 50, point.Y, 0.01f)
                << "rule " << number << " at " << point.X << ", " << point.Z;
        ++number;
    }
}

TEST_F(Blending, LeavesNoRidgeOutsideABendWhereTwoRoadsJoin)
{
    const TerrainGrid grid{{}, {100, 50, 100}, 101};
    const Cover open(grid, {});
    TerrainBlock<float> heights(101, 101, 0.4f);
    HeightBlender blender(grid, heights);
    // The roads meet at a right angle, one from the west and one leading north, so the outer side
    // of the bend points to +x and -z. Both ends are given this diagonal, with opposite signs.
    const Vector3 joint{50, 10, 50}, outwards = Vector3{1, 0, -1}.Normalized();
    blender.BlendRoad(Points{{10, 10, 50}, joint}, 10, open, {.End = -outwards});
    blender.BlendRoad(Points{joint, {50, 10, 90}}, 10, open, {.Start = outwards});
    // Walks out along the diagonal from about 11 m to 21 m from the joint, within the 25 m that a
    // fade from a 10 m wide road reaches. The ground there must have come down from 20.
    for (int metres = 8; metres < 16; ++metres)
        EXPECT_LT(heights.At(50 + metres, 50 - metres) * 50, 19.9f) << metres;
}

TEST_F(Blending, ClearsAllAlongALongRoadAndNothingForOneOnOtherLand)
{
    Terrain& terrain = Meadow({}, {{50, 56}, {30, 55}, {31, 55}, {70, 44}, {50, 50}, {15, 15}, {15, 21}});
    VegetationClearing clearing(terrain);
    // This road runs at z 130, beyond the meadow's 100 m, and must clear nothing. The outline
    // takes the tree at (15, 15), spares the one at (15, 21) and leaves the grass alone.
    clearing.RemoveDetailUnderRoad(OnGround({{0, 130}, {100, 130}}), 8);
    clearing.RemoveDetailUnderPoly(OnGround({{10, 10}, {20, 10}, {20, 20}, {10, 20}}), false);
    clearing.Apply();
    EXPECT_EQ(Tufts(terrain), 10000);
    EXPECT_THAT(TreesAlongZ(terrain), ElementsAre(56, 55, 55, 44, 50, 21));

    // The 8 m wide road clears five rows of 100 tufts. Trees up to 5 m from its line go, and those
    // 6 m away at z 44 and 56 stay.
    clearing.RemoveDetailUnderRoad(OnGround({{0, 50}, {100, 50}}), 8);
    clearing.RemoveGrass({80, 0, 80}, 2);
    clearing.Apply();
    EXPECT_THAT(TreesAlongZ(terrain), ElementsAre(56, 44, 21));
    EXPECT_EQ(Tufts(terrain), 9500);
    // `RemoveGrass` took nine tufts from layer 0 and none from layer 1.
    EXPECT_EQ(Tufts(terrain, 0), 9500 - 9);
}

TEST_F(Blending, HangsAFoundationUnderAHouseThatFloats)
{
    Meadow();
    SceneObject& house = Instantiate(*LoadTemplate("ZeltThemeVillage/VillageBuildings/Inn"));
    house.GetTransform().SetLocalScale(Vector3::One * 2);
    // Moves the house, checks it again and returns the size of the foundation, or zero if there is
    // none. Any foundation left from the call before is still there when the next one starts.
    const auto foundationAt = [&](float height) {
        house.GetTransform().SetPosition({50, height, 50});
        CheckFoundation(&house, {}, 0.0618f, true);
        const SceneObject* foundation = house.FindChild(FoundationName);
        return foundation ? foundation->Find<MeshVisual>()->WorldBounds().Size : Vector3();
    };
    // A gap of 0.06 is under the limit of 0.0618 passed in, so nothing is built.
    EXPECT_EQ(foundationAt(0.06f), Vector3());
    // The foundation is as tall as twice the gap and 0.1 more: 2.1 for a gap of 1 and 4.1 for 2.
    // These are world sizes, not doubled again by the house's scale.
    EXPECT_LT(Distance(foundationAt(1), {28, 2.1f, 20}), 0.01f);
    EXPECT_LT(Distance(foundationAt(2), {28, 4.1f, 20}), 0.01f);
    // Every level shows its own visual and the current foundation, with nothing left over from the
    // earlier one.
    for (const DetailLevel& level : house.Find<DetailLevels>()->Levels())
        EXPECT_THAT(level.Visuals, ElementsAre(testing::_, house.FindChild(FoundationName)->Find<Visual>()));
}

TEST_F(Blending, FillsTheLotUnderABuildingThatIsNoTemplate)
{
    Meadow();
    SceneObject& house = Instantiate(*LoadTemplate("ZeltThemeVillage/VillageBuildings/Inn"));
    house.GetTransform().SetPose({50, 1, 50}, Quaternion::FromEuler(0, 90, 0));
    // With the last argument false the shape comes from the lot, and an empty lot is reported in
    // the log.
    CheckFoundation(&house, {}, 0.0618f, false);
    EXPECT_THAT(LoggedLines(), testing::Contains(testing::HasSubstr("Building Lot Empty")));

    // The second run must replace the first foundation: the most detailed level ends with two
    // visuals, not three.
    for (int run = 0; run < 2; ++run)
        CheckFoundation(&house, Points{{30, 1, 40}, {70, 1, 40}, {70, 1, 60}, {30, 1, 60}}, 0.0618f, false);
    const Ref<MeshVisual> foundation = house.FindChild(FoundationName)->Find<MeshVisual>();
    // The box follows the lot in world space although the house is turned by 90 degrees. It
    // reaches from the house's height of 1 down to -1.1.
    EXPECT_LT(Distance(foundation->WorldBounds().Min(), {30, -1.1f, 40}), 0.01f);
    EXPECT_LT(Distance(foundation->WorldBounds().Max(), {70, 1, 60}), 0.01f);
    const std::vector<DetailLevel>& levels = house.Find<DetailLevels>()->Levels();
    EXPECT_EQ(levels.at(0).Visuals.size(), 2u);
    EXPECT_EQ(levels.at(1).Visuals.size(), 1u);
}

TEST_F(Blending, LevelsTheGroundUnderABridgeAndDoesNotDrawItUpToTheDeck)
{
    const Terrain& terrain = Meadow();
    SavedTerrains terrains;
    terrains.GrabActiveTerrains();
    // The ground is fitted to the lower line, not to the deck at 9. Under the road it comes to 2.1
    // - 0.1 = 2; 15 m from the centre line it is halfway back to 0, and 30 m away it is untouched.
    const Points deck{{10, 9, 50}, {90, 9, 50}}, below{{10, 2.1f, 50}, {90, 2.1f, 50}};
    BlendTerrains(terrains, {.Roads = {{.CentreLine = deck, .Width = 10, .IsRaised = true, .GroundLine = below}}});
    for (const Vector3 point : Points{{50, 2, 47}, {50, 1, 65}, {50, 0, 80}})
        EXPECT_NEAR(terrain.HeightAt(point), point.Y, 0.01f) << point.Z;
}

TEST_F(Blending, MakesTheLandOfAPlan)
{
    const auto plan = Records::FromText<GroundPlan>(R"({ "Size": 400, "RimWidth": 50, "WaterLevel": -2,
        "Slope": [0.01, 0], "TreesPerHectare": 400, "Clearings": [{ "At": [0, 100], "Radius": 20 }],
        "Hills": [{ "At": [0, 0], "Height": 12, "Radius": 50 },
                  { "At": [-300, -200], "To": [300, -200], "Height": -9, "Radius": 110, "TopRadius": 70 }] })");
    const Terrain& terrain = *MakeGround(plan, _root).FindBelow<Terrain>();
    // The second point shows the slope alone, 100 * 0.01 = 1. The third lies in the clearing,
    // which is level: the slope would have given 0.15 there.
    for (const Vector3 point : Points{{0, 12, 0}, {100, 1, 0}, {15, 0, 100}, {0, -9, -195}})
        EXPECT_NEAR(*HeightBelow(point.WithY(200), GroundLayers()), point.Y, 0.02f) << point.X << ", " << point.Z;
    EXPECT_GT(terrain.HeightAt({0, 0, 195}), 15);
    for (const TreeInstance& tree : terrain.Data->Trees())
    {
        const Vector3 foot = TerrainGrid::Of(terrain).ToWorld(tree.Position);
        EXPECT_TRUE(foot.Y > -2 && Distance(foot.XZ(), {0, 100}) >= 20);
    }
    // The sphere hangs 5 m above the trough's floor at -9 and 2 m below the water level of -2, so
    // the one collider it touches is not the ground.
    EXPECT_EQ(Physics::OverlapSphere({0, -4, -170}, 0.5f, {.HitsTriggers = true}).size(), 1u);
    // The land ends 200 m from the centre, and a ray at height 90 must meet something there.
    EXPECT_TRUE(Physics::CastRay({{0, 90, 0}, Vector3::Right}, 201));
    EXPECT_ANY_THROW(Records::FromText<GroundPlan>(R"({ "Spacing": 0 })"));
}

TEST_F(Blending, PacksPicturesAndWritesTheirFloats)
{
    using namespace HeightMapTools;
    const FloatPicture red(2, 1, Color::Red), pair = TextureFromColourMap({Color::Blue, {0.25f, 0, 0}}, 2, 1);
    const FloatPicture both = CombineTextures(std::array{pair, red}, 2);
    // The second picture fills the row above the first. A third has no place left and throws.
    EXPECT_EQ(GetBlock(both, 0, 1, 2, 1), red);
    EXPECT_THROW(CombineTextures(std::array{pair, red, red}, 2), std::out_of_range);
    SaveTextureAsPNG(both, Folder() + "/both.exr");
    const std::string file = Files::Read(Folder() + "/both.exr").value();
    EXPECT_TRUE(file.starts_with("\x76\x2f\x31\x01"));
    // Two floats of four bytes, 0 and 0.25: the red of the blue pixel and of the one beside it.
    // The length is given because the string contains zero bytes.
    EXPECT_TRUE(file.ends_with(std::string("\0\0\0\0\0\0\x80\x3e", 8))) << "the red of the lowest row comes last";
}
}
