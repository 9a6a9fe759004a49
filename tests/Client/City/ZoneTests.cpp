/*
 * Checks the geometry behind zones and districts: whether a point lies within an outline, the wall
 * mesh drawn along it, and which district holds the player. The outline is loaded from JSON and
 * the wall generated from bare points, while the district follows a position that the test changes
 * as time runs.
 */
#include "Client/Districts/DistrictsSystem.h"
#include "Client/Zones/ZeltGeometryUtils.h"
#include "Client/Zones/ZoneOutline.h"
#include "Engine/Rendering/Visuals/MeshVisual.h"
#include "Engine/Scene/Catalogue.h"
#include "Engine/Scene/Instantiate.h"
#include "Support/EngineTest.h"
#include "Support/Matchers.h"

using namespace Game;
using testing::ElementsAre;

namespace
{
using Zones = Testing::EngineTest;

TEST_F(Zones, AnOutlineContainsWhatIsInsideItsWallAndBand)
{
    WriteAsset("Zone.json", R"({"Template": "templates/zones/Outline", "Position": [10, 0, 0],
        "Components": [{"Type": "ZoneOutline", "DeltaHeightMax": 4}],
        "Children": [{}, {"Position": [1, 0, 0]}, {"Position": [1, 2, 1]}, {"Position": [0, 0, 1]}]})");
    const ZoneOutline& zone = Instantiate(*Catalogue::Get<ZoneOutline>("Zone"));
    // The lower sides in X and Z belong to the zone and the upper ones do not, so neighbouring
    // zones would not share an edge. The band ends below 6, the highest point 2 plus
    // DeltaHeightMax 4.
    const std::pair<Vector3, bool> cases[] = {
        {{10.5f, 5.9f, 0.5f}, true}, {{10.5f, 6, 0.5f}, false}, {{10.5f, -1, 0.5f}, false}, {{10, 0, 0.5f}, true},
        {{11, 0, 0.5f}, false},      {{10.5f, 0, 0}, true},     {{10.5f, 0, 1}, false}};
    for (const auto& [point, isInside] : cases)
        EXPECT_EQ(zone.Contains(point), isInside) << testing::PrintToString(point);
    EXPECT_EQ(zone.Wall()->WorldBounds(), Bounds::FromMinMax({10, 0, 0}, {11, 6, 1}));
    // At corner 0, between neighbours 3 and 1, the way inside is the diagonal between the two
    // edges.
    EXPECT_THAT(ZeltGeometryUtils::DirectionInsidePoint(zone.Points(), 3, 0, 1),
                Testing::IsNear(Vector3{1, 0, 1}.Normalized()));
}

TEST_F(Zones, AWallOfAnyLengthHasAFaceToEachSide)
{
    const Vector3 ends[] = {{0, 0, 0}, {5, 0, 0}};
    MeshData open = BorderGenerator::Generate(ends, 4, 3, false);
    // The first four corners form one side, from the ground to height 4. The other four run the
    // opposite way and reach down to -3, the third argument.
    EXPECT_THAT(open.Positions, ElementsAre(Vector3{0, 0, 0}, Vector3{0, 4, 0}, Vector3{5, 0, 0}, Vector3{5, 4, 0},
                                            Vector3{5, -3, 0}, Vector3{5, 4, 0}, Vector3{0, -3, 0}, Vector3{0, 4, 0}));
    EXPECT_EQ(open.Uvs[7], (Vector2{1, 1}));
    open.RecalculateNormals();
    EXPECT_EQ(open.Normals[0], -open.Normals[7]);
    // A closed line of 600 points has 600 stretches, each with two faces of two triangles: 2400.
    // That the points coincide must not drop any.
    EXPECT_EQ(Mesh(BorderGenerator::Generate(std::vector<Vector3>(600), 4, 0, true)).TriangleCount(), 2400);
    // A single point has no stretch to build, even when the line is closed.
    EXPECT_TRUE(BorderGenerator::Generate({ends, 1}, 4, 0, true).Indices.empty());
}

TEST_F(Zones, TheDistrictIsTheFirstThatHoldsThePlayerEveryTenSeconds)
{
    DistrictsConfig config;
    // The small triangle lies within the large one, so the start position is in both and the order
    // of the list decides.
    config.Districts = {{"small", {{{0, 0, 0}, {10, 0, 0}, {0, 0, 10}}}},
                        {"large", {{{0, 0, 0}, {90, 0, 0}, {0, 0, 90}}}}};
    Vector3 player{1, 500, 1};
    DistrictsSystem districts;
    districts.Init({[&] { return player; }, &config});
    std::vector<std::optional<std::string>> told;
    std::ignore = districts.CurrentDistrictCode().Subscribe([&](const auto& code) { told.push_back(code); });
    for (const float x : {30.0f, 300.0f})
    {
        player.X = x;
        const size_t before = told.size();
        // The check falls due at 10 s: nothing may be told after 9.5, and the news must be there
        // after 10.1. The second round ends at 20.2, just past the next check.
        RunSeconds(9.5f);
        EXPECT_EQ(told.size(), before);
        RunSeconds(0.6f);
    }
    // The first entry is there from the start, before any wait; outside both triangles the
    // district becomes empty.
    EXPECT_THAT(told, ElementsAre("small", "large", std::nullopt));
}
}
