/*
 * Tests the way from a city plan to a world that can be driven and walked. Text plans go through
 * parsing and building to compare the faults they raise, while random plans are laid straight into
 * a RoadGraph and baked to check the links between waypoints. For Village and Varnholt, worlds are
 * opened and probed with checkers, ray casts and navigation queries. Several of these tests first
 * expect silence from the untouched world, then spoil it and expect the matching finding, which
 * ties the finding to the change. Plans, Village and Varnholt are one fixture under three names.
 */
#include "CityGenerator/Baking/LaneLinks.h"
#include "CityGenerator/Checking/CityCheck.h"
#include "CityGenerator/Checking/EdgeCheck.h"
#include "CityGenerator/Checking/LookCheck.h"
#include "CityGenerator/Checking/OpenWorld.h"
#include "CityGenerator/Checking/PlaceDemands.h"
#include "CityGenerator/Checking/SolidCheck.h"
#include "CityGenerator/Graph/RoadGraph.h"
#include "CityGenerator/Plan/CityBuilder.h"
#include "CityGenerator/Plan/RoadLaying.h"
#include "CityGenerator/Terrain/Cover.h"
#include "Client/City/ZeltGraph.h"
#include "Client/Districts/DistrictsConfig.h"
#include "Client/Missions/Campaign/CampaignPlaces.h"
#include "Engine/Base/Format.h"
#include "Engine/Base/Random.h"
#include "Engine/Geometry/MeshBuilder.h"
#include "Engine/Navigation/NavigationArea.h"
#include "Engine/Physics/Collider.h"
#include "Engine/Physics/Physics.h"
#include "Engine/Scene/Catalogue.h"
#include "Engine/Scene/Instantiate.h"
#include "Engine/Terrain/Terrain.h"
#include "Support/EngineTest.h"
#include "Support/Matchers.h"
#include "WebContent/Content.h"

using namespace Game;
using namespace Game::CityGenerator;
using namespace Testing;
using testing::AllOf;
using testing::AnyOf;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;
using testing::StartsWith;

namespace
{
using Plans = EngineTest;
using Village = EngineTest;
using Varnholt = EngineTest;

// Parses and builds in one go, so faults from either stage end up in the result. A PlanError
// carries all its faults in one message, one to a line, which is split here. A plan that builds
// gives an empty list, and an exception of another type passes through and fails the test.
std::vector<std::string> FaultsOf(std::string_view text)
{
    std::vector<std::string> lines;
    try
    {
        BuildCity(CityPlan::Parse(text), "Test");
    }
    catch (const PlanError& error)
    {
        std::istringstream all(error.what());
        for (std::string line; std::getline(all, line);)
            lines.push_back(line);
    }
    return lines;
}

TEST_F(Plans, ABadOneGetsEveryFaultWithItsLine)
{
    EXPECT_THAT(FaultsOf(R"({ "Kinds": { "Odd": { "Lanes": "FiveLane" } },
        "Nodes": { "A": { "At": [0, 0] }, "B": { "At": [100, 0] }, "C": { "At": [100, 100] }, "D": { "At": [0, 100] },
            "Near": { "At": [30, 30] }, "Far": { "At": [300, 30] }, "Short": { "At": [100, 152] } },
        "Roads": [ { "From": "A", "To": "B", "LightType": "None" }, { "From": "A", "To": "C" }, { "From": "A", "To": "D" },
            { "From": "B", "To": "D" },
            { "From": "A", "To": "Far" },
            { "From": "B", "To": "Nowhere" },
            { "From": "C", "To": "Short", "Lanes": "SixLane" },
            { "From": "B", "To": "A" },
            { "From": "B", "To": "C", "Kind": "Odd" },
            { "From": "B", "To": "C",
              "Colour": 1 } ] })"),
                ElementsAre(StartsWith("Plan:1: expected one of OneLane"), StartsWith("Plan:3: the node Near"),
                            "Plan:4: its lanes enter A without a light or a sign", "Plan:5: the road crosses A-C",
                            StartsWith("Plan:6: a straight line from A to Far is at 5.7 degrees to that to B"),
                            "Plan:7: expected one of the Nodes, found \"Nowhere\"",
                            StartsWith("Plan:8: expected more than 20 m"), "Plan:9: B and A have a road already",
                            StartsWith("Plan:12: expected a field of RoadPlan")));

    EXPECT_THAT(FaultsOf(R"({ "Nodes": { "A": { "At": [0, 0] }, "B": { "At": [100, 0] } },
                              "Roads": [{ "From": "A", "To": "B" }] })"),
                ElementsAre("Plan:1: the node A is a dead end for traffic", HasSubstr("B is a dead end")));
    // Three one-way roads that do not form a ring: A has roads out but none in, and C has roads in
    // but none out. B has one of each and is no dead end.
    EXPECT_THAT(FaultsOf(R"({ "Nodes": { "A": { "At": [0, 0] }, "B": { "At": [100, 0] }, "C": { "At": [50, 90] } },
                              "Roads": [{ "From": "A", "To": "B", "Lanes": "OneLane" }, { "From": "B", "To": "C", "Lanes": "OneLane" },
                                        { "From": "A", "To": "C", "Lanes": "OneLane" }] })"),
                ElementsAre(HasSubstr("A is a dead end"), HasSubstr("C is a dead end")));
    // The straight line from A to B stays at z = 0, clear of C-D, which spans z from 200 to 500.
    // It takes the bend of Via to bring the two together, so this fails if crossings are sought
    // between straight lines alone.
    EXPECT_THAT(FaultsOf(R"({ "Nodes": { "A": { "At": [0, 0] }, "B": { "At": [600, 0] }, "C": { "At": [300, 200] },
                                         "D": { "At": [300, 500] } },
                              "Roads": [{ "From": "A", "To": "B", "Via": [[300, 600]] }, { "From": "C", "To": "D" }] })"),
                Contains("Plan:3: the road's curve crosses C-D"));
    const std::string triangle =
        R"({ "Nodes": { "A": { "At": [0, 0] }, "B": { "At": [100, 0] }, "C": { "At": [50, 90] } },
        "Roads": [{ "From": "A", "To": "B", "Name": "Base", "Lanes": "OneLane" }, { "From": "B", "To": "C", "Lanes": "OneLane" },
                  { "From": "C", "To": "A", "Lanes": "OneLane" }],
        )";
    // Asks for a round against the one-way ring: the road between A and C leads from C to A.
    EXPECT_THAT(FaultsOf(triangle + R"("Rounds": [{ "Nodes": ["A", "C", "B"] }] })"),
                Contains("Plan:4: no road leads from A to C"));
    // Base is 100 m long. The sign of Along does not matter for the length it asks for: -150 needs
    // a street of 150 m.
    EXPECT_THAT(FaultsOf(triangle + R"("Spots": { "Far": { "Street": "Base", "Along": -150 } } })"),
                ElementsAre("Plan:4: there is no street \"Base\" of 150 m or more"));
    const auto onGround = [](const std::string& ground, const std::string& road) {
        return FaultsOf(R"({ "Ground": {)" + ground + R"(}, "Nodes": { "A": { "At": [0, 0] }, "B": { "At": [120, 0] },
                             "C": { "At": [120, 120] }, "D": { "At": [0, 120] } }, "Roads": [
                             { "From": "B", "To": "C" }, { "From": "C", "To": "D" }, { "From": "D", "To": "A" },
                             { "From": "A", "To": "B")" +
                        road + "}] }");
    };
    EXPECT_THAT(onGround("", R"(, "Via": [[60, 900]])"),
                ElementsAre("Plan:4: the road's curve reaches outside the ground"));
    // The same bend as before, but far longer. The limit on length must be the one fault reported,
    // although such a curve leaves the ground as well.
    EXPECT_THAT(onGround("", R"(, "Via": [[60, 40000]])"), ElementsAre("Plan:4: expected a road of 5000 m or less"));
    EXPECT_THAT(onGround("", R"(, "LaneWidth": 1e9)"), Contains("Plan:4: expected a road of 100 m or less across"));
    EXPECT_THAT(onGround("", R"(, "Parking": { "Type": "LeftSided", "Width": 6, "DesiredLength": 40 })"),
                ElementsAre(StartsWith("Plan:4: expected a parking bay narrower than the sidewalk of ")));
    EXPECT_THAT(onGround(R"("WaterLevel": 1)", ""), Contains("Plan:4: the road runs under water"));
    EXPECT_THAT(onGround(R"("Size": 1e9)", ""),
                ElementsAre(StartsWith("Plan:1: expected a size of 1 to 2048 spacings")));
    const std::string rings = R"({ "Nodes": { "A": { "At": [0, 0] }, "B": { "At": [100, 0] }, "C": { "At": [50, 90] },
        "D": { "At": [400, 0] }, "E": { "At": [500, 0] }, "F": { "At": [450, 90] } },
        "Roads": [{ "From": "A", "To": "B" }, { "From": "B", "To": "C" }, { "From": "C", "To": "A" },
                  { "From": "D", "To": "E" }, { "From": "E", "To": "F" }, { "From": "F", "To": "D" }] })";
    EXPECT_THAT(FaultsOf(rings), ElementsAre("Plan:2: no roads lead from A to D"));
    EXPECT_THAT(FaultsOf("{\n\"Blocks\": [{ \"At\": [0, 0] }] }"), ElementsAre("Plan:2: no roads enclose this place"));
    // The text breaks off where a value is due, and the fault must still name the line reached.
    EXPECT_THAT(FaultsOf("{\n\n\"Nodes\": "), ElementsAre(StartsWith("Plan:3: ")));
}

/// Two rows of three nodes, out of true, with roads of any lanes in any direction, some of them bent.
CityPlan RandomPlan(uint64_t seed, float turn, Vector2 shift)
{
    // The draws depend on the seed and not on turn or shift, so two calls with one seed give the
    // same city in two places. Adding a draw that hangs on the placement would break the
    // comparison in RandomPlans.
    Random dice(seed);
    const auto placed = [&](Vector2 at) {
        return (Quaternion::FromEuler(0, turn, 0) * Vector3::FromXZ(at)).XZ() + shift;
    };
    CityPlan plan;
    plan.Traffic.LeftHandTraffic = dice.Chance(0.25f);
    for (int node = 0; node < 6; ++node)
    {
        // Nodes 0 to 2 form the first row and 3 to 5 the second: node 4 has column 1 and row 1 and
        // starts from (110, 110). The scatter is added before turning and shifting, so it moves
        // along with the grid.
        const Vector2 onGrid{static_cast<float>(node % 3), static_cast<float>(node / 3)};
        plan.Nodes.Add(std::to_string(node),
                       {{placed(onGrid * 110 + dice.PointInCircle() * 10), dice.Range(0.0f, 2.0f)}});
    }
    // One-way roads make up a whole side of the ring, or the road across it. Where traffic keeps left, not every road
    // can be led into a single lane.
    const int oneWaySide = plan.Traffic.LeftHandTraffic ? -1 : dice.Range(-1, 3);
    // The order matters, as the index divided by 3 names the group: the first three roads lead
    // from 4 by 3 and 0 to 1, the next three from 1 by 2 and 5 to 4, and the last one from 1 to 4.
    // A group made one-way thus stays passable from end to end. The value -1 matches no group.
    for (std::array<int, 2> ends : {std::array{4, 3}, {3, 0}, {0, 1}, {1, 2}, {2, 5}, {5, 4}, {1, 4}})
    {
        const bool isOneWay = std::ssize(plan.Roads) / 3 == oneWaySide;
        // One-way roads keep their direction, since turning round a single one would leave a node
        // between them, such as 3 or 0, without a way in or out.
        if (!isOneWay)
            dice.Shuffle(ends);
        RoadPlan& road = plan.Roads.emplace_back();
        road.From = std::to_string(ends[0]);
        road.To = std::to_string(ends[1]);
        road.Lanes = isOneWay ? LaneType::OneLane : static_cast<LaneType>(dice.Range(1, 4));
        road.CreateMarkings = false;
        const Vector2 from = plan.Nodes.At(road.From).At;
        const Vector2 to = plan.Nodes.At(road.To).At;
        // The bend is measured from the nodes as placed, so it turns with them. It lies up to a
        // tenth of the road's length to either side, about 11 m for a road of 110 m.
        if (dice.Chance(0.3f))
            road.Via = {(from + to) / 2 + Perpendicular(to - from) * dice.Range(-0.1f, 0.1f)};
    }
    return plan;
}

/// What cars rely on without looking.
void ExpectSound(const BakedTraffic& baked)
{
    const TrafficCity& city = baked.City;
    int onPaths = 0;
    // Checks that the indices stored in a waypoint lead back to the very place it was reached by,
    // and counts it for the totals below. A failed ASSERT leaves just this lambda.
    const auto expectPath = [&](const TrafficPath& path, int road, int lane, int pathIndex) {
        ASSERT_FALSE(path.Waypoints.empty());
        for (int index = 0; index < std::ssize(path.Waypoints); ++index, ++onPaths)
        {
            const TrafficWaypoint& at = city.GetWaypoint(path.Waypoints[index]);
            ASSERT_TRUE(at.Position.IsFinite() && at.RoadIndex == road && at.LaneIndex == lane &&
                        at.PathIndex == pathIndex && at.WaypointIndex == index);
            const TrafficWaypoint* ahead = &at;
            // Follows the links until they are 1 m away from the start. Neighbours may share a
            // position, as paths do where they join, but if the fourth waypoint ahead is still
            // within 1 m the test fails, which also catches a waypoint that leads to itself.
            for (int steps = 0; Distance(ahead->Position, at.Position) < 1; ahead = &city.GetNextWaypoint(*ahead))
                ASSERT_LT(++steps, 5);
        }
    };
    for (int road = 0; road < std::ssize(city.Roads); ++road)
        for (int index = 0; index < std::ssize(city.Roads[road].Lanes); ++index)
        {
            const TrafficLane& lane = city.Roads[road].Lanes[index];
            expectPath(lane.LanePath, road, index, TrafficWaypoint::OnLanePath);
            for (int way = 0; way < std::ssize(lane.IntersectionPaths); ++way)
            {
                expectPath(lane.IntersectionPaths[way].Path, road, index, way);
                const TrafficWaypoint& last = city.GetWaypoint(lane.IntersectionPaths[way].Path.Waypoints.back());
                // The path across an intersection ends exactly where the waypoint after it lies,
                // so a car does not jump when it changes over. The comparison is exact, without a
                // tolerance.
                EXPECT_EQ(city.GetNextWaypoint(last).Position, last.Position);
                EXPECT_GT(lane.IntersectionPaths[way].TrafficLight->Id, 0);
            }
        }

    // Two kinds of finding count here, both about broken links. Others are let through, as random
    // roads are not expected to please CheckTraffic in full.
    for (const Finding& finding : CheckTraffic(city))
        EXPECT_THAT(finding.Text, Not(AnyOf(HasSubstr("nothing leads"), HasSubstr("leads nowhere"))));

    // A waypoint counts if it is filed under the cell that its own position gives. One that is
    // absent from the map or sits in a wrong cell leaves inCells short of onPaths, and one that
    // belongs to no path makes AllWaypoints larger than onPaths.
    int inCells = 0;
    for (const auto& [key, cell] : baked.Map.Grid())
        for (const TrafficWaypointRef waypoint : cell.Waypoints)
            inCells += baked.Map.ToGridIndex(city.GetWaypoint(waypoint).Position) == key;
    EXPECT_EQ(onPaths, city.AllWaypoints.Count());
    EXPECT_EQ(inCells, onPaths);
}

/// Each takes a share of 200 plans, so that they can run side by side.
class RandomPlans : public EngineTest, public testing::WithParamInterface<int>
{
};
INSTANTIATE_TEST_SUITE_P(Share, RandomPlans, testing::Range(0, 4));

TEST_P(RandomPlans, BakeSoundTrafficWhereverTheyLie)
{
    // Share 1 takes the seeds 1, 5, 9 and so on up to 197, so the four shares cover 0 to 199
    // without overlap. The loop ends after the first seed that fails, and the trace names it.
    for (int seed = GetParam(); seed < 200 && !HasFailure(); seed += 4)
    {
        SCOPED_TRACE(seed);
        std::vector<std::vector<float>> stops;
        // The same plan twice, the second time turned by as many degrees as the seed and moved
        // away from the origin. The stop radii of the nodes should not depend on where the city
        // lies, so the two lists are compared below.
        for (const CityPlan& plan : {RandomPlan(seed, 0, {}), RandomPlan(seed, static_cast<float>(seed), {700, -700})})
        {
            RoadGraph graph(CreateObject("City", nullptr));
            std::vector<PlanFault> faults;
            LayRoads(plan, graph, faults);
            ASSERT_TRUE(faults.empty()) << faults[0].Text;
            BuildTrafficData(graph);
            ExpectSound(BakeTraffic(graph, plan.Traffic));
            stops.emplace_back();
            for (const auto& node : graph.Nodes())
                std::ranges::copy(node->Shape().Radii, std::back_inserter(stops.back()));
        }
        // A corner that is just as far out as its road is wide may or may not push the stop out by a metre.
        EXPECT_THAT(stops[1], testing::Pointwise(testing::FloatNear(1.1f), stops[0]));
        RunFrames(); // frees what was destroyed
    }
}

TEST_F(Village, IsTheSameBytesEveryTime)
{
    const CityPlan plan = CityPlan::Load("Village");
    const AssetWriter first = BuildCity(plan, "Village");
    const AssetWriter second = BuildCity(plan, "Village");
    // With equal counts, finding each path of the first build in the second proves that both hold
    // the same files. A path that is absent makes at() throw, which fails the test too.
    ASSERT_EQ(first.Files().size(), second.Files().size());
    for (const auto& [path, bytes] : first.Files())
        EXPECT_TRUE(second.Files().at(path) == bytes) << path;
}

TEST_F(Village, PassesTheCheckWhichFindsWhatIsPutInTheWayOrTakenAway)
{
    SceneObject& root = OpenWorld("Village");
    const auto findings = [&root] {
        std::vector<std::string> texts;
        for (const Finding& finding : CheckCity(root))
            texts.push_back(finding.ToText());
        return texts;
    };
    EXPECT_THAT(findings(), IsEmpty());
    const TrafficCity& city = root.Find<ZeltGraph>()->TrafficCity();
    EXPECT_EQ(city.Sidewalks.size(), 3u);
    // Neighbouring waypoints on a sidewalk may be 2.4 to 9.6 m apart.
    for (const TrafficSidewalk& sidewalk : city.Sidewalks)
        for (const PedestrianWaypoint& waypoint : sidewalk.Waypoints)
            ASSERT_NEAR(Distance(waypoint.Position, city.GetNextPedestrianWaypoint(waypoint, true).Position), 6, 3.6f);
    SceneObject& crate = SceneObject::Create("Crate");
    crate.GetTransform().SetPosition(city.GetWaypoint(TrafficWaypointRef{3}).Position);
    crate.AddComponent<BoxCollider>();
    EXPECT_THAT(findings(), ElementsAre(HasSubstr("Crate is in the way on lane 0 of WestAvenue")));
    // The crate is still in the way, so its finding remains and Contains is used. The surface has
    // to go at once, as the check that follows runs in the same frame.
    root.FindChild("RoadHolder/Bridge/Road surface")->DestroyImmediate();
    EXPECT_THAT(findings(), Contains(HasSubstr("no ground under a waypoint of lane 1 of Bridge")));
}

TEST_F(Village, IsToldWhatStandsInSomethingElseAndWhatHovers)
{
    SceneObject& root = OpenWorld("Village");
    ShowAllSectors(root);
    EXPECT_THAT(CheckSolids(root), IsEmpty());
    Instantiate(*LoadTemplate("ZeltThemeVillage/VillageBuildings/Inn"),
                {.Parent = &root, .Position = Vector3{-24, 0, 40}});
    Instantiate(*LoadTemplate("ZeltThemeVillage/VillageStreetLight/StreetLight"),
                {.Parent = &root, .Position = Vector3{85, 9, 62}});
    // It has neither a floor nor a ceiling.
    const Terrain& land = *root.FindBelow<Terrain>();
    // Trees are stored in the terrain's own coordinates, hence the conversion. Standing the tower
    // exactly on the first tree makes sure that they overlap.
    const Vector3 tree = TerrainGrid::Of(land).ToWorld(land.Data->Trees().at(0).Position);
    Instantiate(*LoadTemplate("Props/WallTower"), {.Parent = &root, .Position = tree});
    std::vector<std::string> texts;
    for (const Finding& finding : CheckSolids(root))
        texts.push_back(finding.ToText());
    EXPECT_THAT(texts, Contains(AllOf(HasSubstr("City/Inn"), HasSubstr("/Chapel"), HasSubstr("stand in each other"))));
    EXPECT_THAT(texts, Contains(HasSubstr("City/StreetLight hovers")));
    EXPECT_THAT(texts, Contains(AllOf(HasSubstr("a tree"), HasSubstr("City/WallTower"))));
}

TEST_F(Village, IsToldOfCliffsAndOfTreesThatLeaveTheGroundFromAfar)
{
    SceneObject& root = OpenWorld("Village");
    ShowAllSectors(root);
    EXPECT_THAT(CheckLooks(root), IsEmpty());
    MeshBuilder builder;
    // The crown hangs 5 m up and does not reach the ground, so a tree shown by this mesh seems to
    // float.
    builder.At(Vector3{0, 5, 0}).AddSphere(2);
    Mesh crown(builder.Take());
    Terrain& land = *root.FindBelow<Terrain>();
    // The prototype keeps a bare pointer to the local mesh, so crown must outlive the check below.
    land.TreePrototypes.at(1).FarMesh = &crown;
    // Heights are fractions of the terrain's full height, so 1 lifts this block of 9 by 9 samples
    // to the very top, with a cliff around it.
    land.Data->SetHeights(20, 20, TerrainBlock<float>(9, 9, 1));
    std::vector<std::string> texts;
    for (const Finding& finding : CheckLooks(root))
        texts.push_back(finding.ToText());
    EXPECT_THAT(texts, ElementsAre(HasSubstr("the land falls by"), HasSubstr("tree 1")));
}

TEST_F(Village, IsToldOfAnEdgeBehindTheEndOfAStraight)
{
    const SceneObject& root = OpenWorld("Village");
    // A straight that heads for -x and ends at -128. The ridge raised below lies at x = -165, 37 m
    // past that end, where someone driving along the course would look.
    const Points course{{-100, 0.1f, 0}, {-128, 0.1f, 0}};
    EXPECT_THAT(CheckEdges(course), IsEmpty());
    const Terrain& land = *root.FindBelow<Terrain>();
    const TerrainGrid grid = TerrainGrid::Of(land);
    // Samples sit at both ends of the terrain, so the normalized 0 to 1 spans one interval fewer
    // than there are samples. Rounding to a sample shifts the place a little, which the tolerance
    // of 5 m at the end allows for.
    const Vector3 corner = grid.ToNormalized({-165, 0, -15}) * static_cast<float>(grid.Resolution - 1);
    const int x = Math::RoundToInt(corner.X), z = Math::RoundToInt(corner.Z);
    TerrainBlock<float> ridge = land.Data->GetHeights(x, z, 1, 12);
    // Turns 0.8 m into a fraction of the terrain's height: 0.008 if it were 100 m high.
    for (float& height : ridge.Values)
        height += 0.8f / grid.Size.Y;
    land.Data->SetHeights(x, z, ridge);
    const std::vector<Finding> findings = CheckEdges(course);
    ASSERT_EQ(findings.size(), 1u);
    EXPECT_NEAR(findings[0].Place.X, -165, 5);
}

void ExpectNoStepOrCrackWhereverALaneRuns(const std::string& world, float highestStep)
{
    const TrafficCity& city = OpenWorld(world).Find<ZeltGraph>()->TrafficCity();
    for (const auto& [id, waypoint] : city.AllWaypoints)
    {
        std::optional<CastHit> before;
        const Points step{waypoint.Position, city.GetNextWaypoint(waypoint).Position};
        for (const Vector3 point : ZeltUtils::CalculatePointsAlongPath(step, 0.45f))
        {
            // The ray starts at the lane itself and is 1 m long, so a gap in the paving shows as
            // no hit, or as a hit on a layer that is not a road.
            const std::optional<CastHit> hit = Physics::CastRay({point, Vector3::Down}, 1);
            ASSERT_TRUE(hit && RoadLayers().Contains(hit->Collider->GetSceneObject().Layer()))
                << point.X << " " << point.Z;
            // Measures how far the new hit lies off the plane through the last one, so a steady
            // slope counts as 0: 0.45 m along a rise of one in ten cancels out against the tilted
            // normal. A ledge of 0.05 m on level road gives 0.05, too much for Village's limit of
            // 0.01 but within Varnholt's 0.06. The first point of a stretch has nothing to compare
            // with.
            const float offPlane = before ? Dot(hit->Point - before->Point, before->Normal) : 0;
            ASSERT_NEAR(offPlane, 0, highestStep) << point.X << " " << point.Z;
            before = hit;
        }
    }
}

TEST_F(Village, HasNoStepOrCrackWhereverALaneRuns)
{
    ExpectNoStepOrCrackWhereverALaneRuns("Village", 0.01f);
}

TEST_F(Village, HasRoutesThatFollowTheRoadsAndCutAcrossTheSquare)
{
    const NavigationMesh& mesh = OpenWorld("Village").Find<NavigationArea>()->GetMesh();
    EXPECT_FALSE(mesh.NearestPoint({-60, 0.2f, 11}, 2)) << "a sidewalk";

    // The goal is first moved to the nearest walkable point within 3 m, and value() throws if
    // there is none. The buffer holds 64 corners, of which the first CornerCount belong to the
    // path, so the rest must stay out of the length.
    const auto lengthTo = [&mesh](Vector3 goal) {
        Points corners(64);
        const PathResult path = mesh.FindPath({0, 0.1f, 0}, mesh.NearestPoint(goal, 3).value(), corners);
        EXPECT_EQ(path.Status, PathStatus::Complete);
        return ZeltUtils::FindTotalDistOfPoints(PointSpan(corners).first(path.CornerCount));
    };
    // The straight line to this goal is about 105 m and to the next one about 209 m, so both
    // routes must be nearly direct.
    EXPECT_NEAR(lengthTo({85, 1.5f, 62}), 106, 6);
    EXPECT_NEAR(lengthTo({169, 2.6f, 123}), 210, 6) << "round the square it would be 270";
}

TEST_F(Village, SetsPlacesOnItsSpotsAndStreets)
{
    // Wraps the Village city in a world of its own, with two objects that can be placed and one,
    // Lost, that asks for more street than there is. Lost must raise an error without keeping the
    // others from their places.
    WriteAsset("scenes/Worlds/Test.json", R"({ "Objects": [{ "Template": "worlds/Village/City", "Children": [
        { "Name": "Coin", "Components": [{ "Type": "OnSpot", "Spot": "Square", "Offset": [2, 1, 10], "Turn": 90 },
                                         { "Type": "CollectableMarker" }] },
        { "Name": "Gate", "Components": [{ "Type": "OnSpot", "Street": "HighStreet", "Along": -10 }] },
        { "Name": "Lost", "Components": [{ "Type": "OnSpot", "Street": "HighStreet", "Along": 500 }] } ] }] })");
    const SceneObject& root = OpenWorld("Test");
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("has no street \"HighStreet\" of 500 m")));

    const Vector3 coin = root.Find<ZeltGraph>()->CommonCollectables().at(0).Position;
    EXPECT_THAT(coin.XZ(), IsNear(Vector2{95, 60}));
    // The offset's middle value, 1, is the height above the ground under the coin, not above the
    // level of the origin.
    EXPECT_NEAR(Physics::CastRay({coin, Vector3::Down}).value().Distance, 1, 1e-3f);
    EXPECT_THAT(root.FindChild("Coin")->GetTransform().Forward(), IsNear(Vector3::Back));
    EXPECT_THAT(root.FindChild("Gate")->GetTransform().Position(), IsNear(Vector3{0, 0.1f, -19.5f}, 0.1f));
}

TEST_F(Varnholt, HasNoStepOrCrackWhereverALaneRuns)
{
    // The tightest right turns brush the slope that leads up a curb.
    ExpectNoStepOrCrackWhereverALaneRuns("Varnholt", 0.06f);
}

TEST_F(Varnholt, IsToldWhichPlacesItLacksAndWhichAreInEachOthersWay)
{
    SceneObject& root = OpenWorld("Varnholt");
    EXPECT_THAT(PlacesInEachOthersZones(root), IsEmpty());
    // The position is copied out before Checks is destroyed further down. The door is put 4 m and
    // 7 m off, about 8 m away, so the two zones meet although the places do not coincide.
    const Vector3 gate = root.FindChild("Checks/HarbourSpeed2")->GetTransform().Position();
    root.FindChild("Deliveries/HarbourDoor5")->GetTransform().SetPosition(gate + Vector3{4, 0, 7});
    EXPECT_THAT(PlacesInEachOthersZones(root),
                ElementsAre(AllOf(HasSubstr("HarbourSpeed2"), HasSubstr("HarbourDoor5"))));

    // Takes away all speed checks at once and gives the followed target another type. Much more
    // may be missing after that, so the expected texts are sought among the findings instead of
    // being the whole list.
    root.FindChild("Checks")->DestroyImmediate();
    root.FindBelow<FollowCampaignMissionSceneData>()->TargetType = FollowMissionTargetType::Bike;
    const std::vector<std::string> missing = MissingPlaces(
        root, *Content::LoadShipped(), *Catalogue::Get<DistrictsConfig>("worlds/Varnholt/places/Districts"));
    EXPECT_THAT(missing, testing::IsSupersetOf({"expected 2 places of the type SpeedCheck in marina, found 0",
                                                "no place of the type SpeedCheck has the code \"harbour_quay\""}));
    EXPECT_THAT(missing, testing::Contains(HasSubstr("Rival follows no car")));
}

TEST_F(Varnholt, HasItsSpotsOnTheEdgesOfStreetsAndLeadsRoutesRoundWhatTheyKeepClear)
{
    const SceneObject& root = OpenWorld("Varnholt");
    const CitySpots& city = *root.Find<CitySpots>();
    const CityPose door = city.Spots.At("HarbourDoor1"); // on the left of a quay of 20.5 m that runs east
    // Half the width of 20.5 m is 10.25 m, so the left edge at z = -549.75 belongs to a centre
    // line at z = -560.
    EXPECT_THAT(door.Position.XZ(), IsNear(Vector2{-630, -549.75f}, 0.5f));
    EXPECT_NEAR(door.Heading, 270, 0.1f);

    const NavigationMesh& mesh = root.Find<NavigationArea>()->GetMesh();
    const CityPose garage = city.Spots.At("OldtownGarage");
    EXPECT_TRUE(mesh.NearestPoint(garage.Position, 0.5f));
    // The spot itself can be walked to, while the place 10 m behind it, as the spot faces, has
    // nothing walkable within 5 m.
    EXPECT_FALSE(mesh.NearestPoint(garage.Position + garage.Rotation() * Vector3::Back * 10, 5));
}
}
