/*
 * Sets up a hilly terrain with a collider and checks it from four sides: the stored data, physics,
 * the triangles drawn and the finished picture. TerrainData is shared by the drawn Ground and the
 * collider, so a change through Data must show in both. On gives world points on the ground and
 * serves as the measure for hits and pixels; TrianglesFrom places the eye, counts triangles and
 * checks that coarse ones stay below the true surface.
 */
#include "Engine/Physics/Physics.h"
#include "Engine/Physics/RigidBody.h"
#include "Engine/Rendering/DrawList.h"
#include "Engine/Rendering/Picture.h"
#include "Engine/Rendering/Stage.h"
#include "Engine/Terrain/Terrain.h"
#include "Support/Matchers.h"

using namespace Engine;
using Testing::IsNear;
using Testing::LooksLike;
using Testing::Picture;

namespace
{
/// Rough hills of 300 m a side, whose samples do not fill the last patches.
struct Terrains : Testing::Stage
{
    // 151 samples make 150 steps over 300 m, so they lie 2 m apart. From the corner the ground
    // reaches over X from -100 to 200 and Z from 40 to 340.
    static constexpr int Resolution = 151;
    static constexpr Vector3 Corner{-100, -20, 40};

    Terrains()
    {
        TerrainBlock<float> heights(Resolution, Resolution);
        for (int z = 0; z < Resolution; ++z)
            for (int x = 0; x < Resolution; ++x)
                heights.At(x, z) = Math::Noise(x * 0.07f, z * 0.05f);
        Data.SetHeights(0, 0, heights);
        Ground.Data = &Data;
        Ground.GetSceneObject().AddComponent<TerrainCollider>(&Data);
    }

    /// As drawn from above the middle. None may lie above the ground.
    int64_t TrianglesFrom(float height)
    {
        Eye.Far = 10000;
        // (50, 190) is the middle of the ground, and the eye looks straight down. It stays there
        // for a picture taken afterwards.
        Eye.GetTransform().SetPose({50, height, 190}, Quaternion::FromEuler(90, 0, 0));
        DrawList list;
        list.Build(Eye, {.ShadowMapSize = 0});
        float mostAbove = 0;
        for (const DrawList::Call& call : list.OpaqueCalls())
            for (size_t i = 0; i < call.Mesh->Indices().size(); i += 3)
            {
                const auto corner = [&](size_t n) { return call.Mesh->Positions()[call.Mesh->Indices()[i + n]]; };
                // Mesh positions count from the terrain's corner, HeightAt wants world
                // coordinates.
                const Vector3 middle = Corner + (corner(0) + corner(1) + corner(2)) / 3;
                mostAbove = std::max(mostAbove, middle.Y - Ground.HeightAt(middle));
            }
        EXPECT_LT(mostAbove, 0.01f);
        return list.TriangleCount();
    }

    Vector3 On(float x, float z) const { return {x, Ground.HeightAt({x, 0, z}), z}; }

    // The 100 detail cells along each side are 3 m wide, unlike the 2 m steps of the heights.
    TerrainData Data{Resolution, {300, 30, 300}, 100, 1};
    Terrain& Ground = Add<Terrain>(Corner);
};

TEST_F(Terrains, KeepBlocksToTheBitAlsoThroughAFile)
{
    const TerrainBlock<float> saved = Data.GetHeights(140, 3, 11, 5);
    // Heights are fractions of the full 30 m, so the 2 is held to 1. The sample read next, (150,
    // 7), is the far corner of the block.
    Data.SetHeights(140, 3, {11, 5, 2});
    EXPECT_EQ(Data.GetHeights(150, 7, 1, 1).At(0, 0), 1);
    Data.SetHeights(140, 3, saved);
    Data.SetDetailLayer(98, 1, 0, {2, 1, 7});
    // The tree is given at height 0 and must be set on the ground: 0.5 and 0.25 of 300 m from the
    // corner are X 50 and Z 115.
    Data.SetTrees({{.Position = {0.5f, 0, 0.25f}}}, true);
    EXPECT_THAT(Corner + Scale(Data.Trees()[0].Position, Data.Size()), IsNear(On(50, 115)));
    // 141 + 11 is 152, one sample more than there are.
    EXPECT_THROW(Data.GetHeights(141, 0, 11, 1), std::out_of_range);
    EXPECT_THROW(Data.SetDetailLayer(0, -1, 0, {1, 1}), std::out_of_range);

    const std::string bytes = Data.ToBytes();
    const auto read = TerrainData::FromBytes(bytes);
    EXPECT_EQ(read->GetHeights(140, 3, 11, 5), saved);
    EXPECT_EQ(read->Trees(), Data.Trees());
    // Starts one cell before the two that were filled, so a shift by one would show.
    EXPECT_THAT(read->GetDetailLayer(97, 1, 3, 1, 0).Values, testing::ElementsAre(0, 7, 7));
    EXPECT_THROW(TerrainData::FromBytes(bytes.substr(0, bytes.size() - 1)), std::invalid_argument);
}

TEST_F(Terrains, AreHitWhereTheirHeightIsAndFollowAChangeAtOnce)
{
    for (const Vector3 spot : {On(13.3f, 77.9f), On(0, 100), On(-100, 40), On(199.9f, 339)})
        for (const Vector3 from : {Vector3{0, 500, 0}, Vector3{-70, 90, 41}})
        {
            // Aims back at the spot from straight above and from the side. The spots include the
            // very corner and one close to the far edge.
            const auto hit = Physics::CastRay({spot + from, -from.Normalized()});
            ASSERT_TRUE(hit);
            EXPECT_THAT(hit->Point, IsNear(spot, 0.01f));
        }
    EXPECT_FALSE(Physics::CastRay({{-101, 50, 100}, -Vector3::Up}));

    Data.SetHeights(0, 0, {Resolution, Resolution, 0.5f});
    // Half of 30 m above -20 puts the ground at -5. The sphere's centre touches down at -4, 20
    // below its start, and moves 3 across for each 1 down, hence 60.
    EXPECT_NEAR(Physics::CastSphere({{0, 16, 100}, Vector3{3, -1, 0}.Normalized()}, 1)->Point.X, 60, 0.01f);
    RigidBody& crate = Add<BoxCollider>({3, 0, 99}).GetSceneObject().AddComponent<RigidBody>(10.0f);
    RunSeconds(3);
    // Resting on -5, a box one metre high has its middle at -4.5.
    EXPECT_THAT(crate.GetTransform().Position(), IsNear(Vector3{3, -4.5f, 99}, 0.1f));
}

TEST_F(Terrains, AreDrawnCoarserFromAfarAndNeverAboveTheGround)
{
    EXPECT_LT(4 * TrianglesFrom(3000), TrianglesFrom(280));
}

TEST_F(Terrains, AreDrawnRoughlyButWithoutAHoleWhereTheyAreHidden)
{
    TerrainBlock<float> asInACity = Data.GetHeights(0, 0, Resolution, Resolution);
    for (float& height : asInACity.Values)
        height /= 10;
    Data.SetHeights(0, 0, asInACity);
    Ground.Material = Catalogue::Get<Material>("materials/Unlit");
    Ground.GroundColor = Ground.RockColor = Color::Green;
    const int64_t all = TrianglesFrom(280);
    // Hides 110 by 120 of the 150 by 150 squares, about 59 percent. They are still drawn, only
    // coarser, so the count falls below two thirds.
    Data.SetHidden(21, 13, {110, 120, 1});
    EXPECT_LT(3 * TrianglesFrom(280), 2 * all);

    // The points lie in the hidden part or at its edge and must still show green ground instead of
    // a gap.
    const Picture picture = Picture::OfScreen();
    for (float x = -60; x < 160; x += 7)
        for (float z = 160; z < 220; z += 3)
            ASSERT_GT(picture.At(On(x, z)).G, 0.9f) << x << ", " << z;
}

TEST_F(Terrains, ShowGroundTreesAndGrass)
{
    Data.SetHeights(0, 0, {Resolution, Resolution, 0.5f});
    const Ref<Material> unlit = Catalogue::Get<Material>("materials/Unlit");
    const Ref<Mesh> box = Catalogue::Get<Mesh>("builtin/SharpBox");
    Ground.Material = unlit;
    Ground.GroundColor = Color::Green;
    Ground.TreePrototypes = Ground.DetailPrototypes = {{.Mesh = box, .Material = unlit, .MaxDistance = 40}};
    Data.SetTrees({{.Position = {0.5f, 0, 0.5f}, .WidthScale = 3, .Color = Color::Red}}, true);
    // Cells 52 and 53 cover X 56 to 62, and 49 and 50 cover Z 187 to 193, so (59, 190) is the
    // middle of the grass.
    Data.SetDetailLayer(52, 49, 0, {2, 2, 100});
    // The flat ground lies at -5, so the eye is 25 m above it and within the 40 m up to which
    // trees and grass are drawn.
    Eye.GetTransform().SetPose({50, 20, 190}, Quaternion::FromEuler(90, 0, 0));

    const Picture picture = Picture::OfScreen();
    EXPECT_THAT(picture.At(On(50, 190)), LooksLike(Color::Red));
    EXPECT_THAT(picture.At(On(59, 190)), LooksLike(Color::White));
    // As far from the tree as the grass is, but on the other side, where nothing grows.
    EXPECT_THAT(picture.At(On(41, 190)), LooksLike(Color::Green));
}
}
