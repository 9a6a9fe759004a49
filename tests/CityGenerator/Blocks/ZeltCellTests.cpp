/*
 * Builds whole blocks from a cycle of roads and checks what stands in them: houses, walls, fences,
 * sidewalks, clutter and secondary roads. The usual path is to create a cell, give it its cycle,
 * dress it by a plan, then change settings and update it again. Many tests ask the physics scene
 * or compare inventories instead of looking at single parts. Cells stay in the scene until
 * destroyed, so a test that builds several on one spot has to remove each before the next.
 */
#include "../AwkwardOutlines.h"
#include "../MadeUpCity.h"
#include "CityGenerator/Blocks/BlockPlan.h"
#include "CityGenerator/Blocks/CellGizmos.h"
#include "CityGenerator/Blocks/FencesGenerator.h"
#include "CityGenerator/Blocks/GroundShapes.h"
#include "CityGenerator/Blocks/SecondaryRoads.h"
#include "CityGenerator/Blocks/Solid.h"
#include "CityGenerator/Geometry/Curves.h"
#include "CityGenerator/Geometry/Surfaces.h"
#include "Client/City/TrafficCity.h"
#include "Engine/Base/Format.h"
#include "Engine/Physics/Physics.h"
#include "Engine/Rendering/Camera.h"
#include "Engine/Rendering/Overlay.h"
#include "Engine/Rendering/Visuals/DetailLevels.h"
#include "Engine/Rendering/Visuals/MeshVisual.h"
#include "Support/EngineTest.h"
#include "Support/Matchers.h"

using namespace Engine;
using namespace Game::CityGenerator;
using namespace Testing;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;

namespace
{
class Blocks : public EngineTest
{
protected:
    /// High up, on a slope, and askew to the axes.
    static Points Hillside(std::vector<Vector2> corners = {{0, 0}, {130, 0}, {120, 95}, {0, 110}})
    {
        Points points = OnGround(corners);
        // The right side is worked out in full before point changes, so the height follows X as
        // drawn: 40 at X 0 and 45.2 at X 130. No corner lies below 40, which other tests rely on.
        for (Vector3& point : points)
            point = Quaternion::FromEuler(0, 28, 0) * point + Vector3{700, 40 + 0.04f * point.X, -300};
        return points;
    }

    // The cell gets its roads before it is dressed. The reference is valid as long as the cell's
    // object is in the scene.
    ZeltCell& Dressed(const Points& corners = Hillside(), const BlockPlan& plan = {})
    {
        ZeltCell& cell = ZeltCell::Create(_root, _graph);
        cell.UpdateCellCycle(0, CycleThrough(corners), false);
        DressBlock(cell, plan);
        return cell;
    }

    // Describes each visual by path, tint and centre, and sorts the lines, so two builds compare
    // equal whatever the order in which their objects were made. Shifts too small for two decimals
    // may go unnoticed.
    static std::vector<std::string> Inventory(const ZeltCell& cell)
    {
        std::vector<std::string> things;
        for (const Ref<MeshVisual>& visual : cell.GetSceneObject().FindAllBelow<MeshVisual>())
        {
            const Vector3 place = visual->WorldBounds().Center;
            things.push_back(Format("{0} {1} {2:F2} {3:F2} {4:F2}", visual->GetSceneObject().Path(),
                                    visual->Tint.ToHex(), place.X, place.Y, place.Z));
        }
        std::ranges::sort(things);
        return things;
    }

    /// Of the ways from the sidewalk to the middle of the block, how many nothing solid bars.
    static int OpenWays(const ZeltCell& cell)
    {
        const Vector3 middle = cell.GetTransform().Position();
        const LayerMask walls = LayerMask::Of(Layers::Named("Boundary"));
        // Casts from 2 above the road's edge, at steps of 1, and counts the rays that meet no
        // Boundary collider within 60. A result of 0 means the block is closed all round.
        return std::ranges::count_if(InSteps(cell.Outline().OuterRing(), 1, true), [&](Vector3 point) {
            return !Physics::CastRay({point + Vector3::Up * 2, (middle - point).Normalized()}, 60, {walls});
        });
    }

    // Parent and graph are shared by all cells of a test, so a setting made on the graph concerns
    // each of them.
    SceneObject& _root = SceneObject::Create("City");
    std::shared_ptr<CellGraph> _graph = std::make_shared<CellGraph>();
};

TEST_F(Blocks, LineEveryRoadWithHousesThatStandApartAndFaceIt)
{
    for (const Points& corners : {Hillside(), Hillside({{0, 0}, {170, 0}, {80, 140}}),
                                  Hillside({{0, 0}, {150, 0}, {150, 70}, {70, 70}, {70, 150}, {0, 150}})})
    {
        const ZeltCell& cell = Dressed(corners);
        const Objects& houses = cell.Made().Buildings;
        const Points& inside = cell.HoleSideWalks();
        float frontage = 0;
        for (const Ref<SceneObject>& house : houses)
        {
            const Footprint ground = ColliderRectangles(*house).at(0);
            // Corners 2 and 3 of the footprint are its front edge: their middle is the door, and
            // their distance counts as frontage.
            const Vector3 door = (ground[2] + ground[3]) / 2, kerb = NearestOnRing(inside, door);
            EXPECT_LT(ZeltUtils::GroundDistance(door, kerb), 1.6f) << house->Name();
            EXPECT_NEAR(door.Y, kerb.Y + cell.Settings.SideWalkHeight, 0.1f) << house->Name();
            frontage += Distance(ground[2], ground[3]);
            for (const Ref<SceneObject>& other : houses)
            {
                // Stopping at the house itself compares it only with those before it, so each pair
                // is tested once.
                if (other == house)
                    break;
                EXPECT_FALSE(PolygonsOverlap(ground, ColliderRectangles(*other)[0]));
                // Houses less than 10 apart must differ in tint.
                if (Distance(house->GetTransform().Position(), other->GetTransform().Position()) < 10)
                {
                    EXPECT_NE(house->Find<Visual>()->Tint, other->Find<Visual>()->Tint);
                }
            }
        }
        // More than half of the line along the lots has to be taken up by house fronts.
        EXPECT_GT(frontage, 0.5f * ZeltUtils::FindTotalDistOfPoints(inside));
        EXPECT_EQ(GetSortedBuildings(inside, cell.Lots().Lots).size(), houses.size());
    }
}

TEST_F(Blocks, AreClosedOnHighGroundByWallsAndFences)
{
    const ZeltCell& cell = Dressed();
    EXPECT_EQ(OpenWays(cell), 0);
    // Without these two checks the loop below would pass on a block that has no fences or
    // obstacles.
    ASSERT_FALSE(cell.Made().Fences.empty());
    ASSERT_FALSE(cell.Made().CreatedObstacles.empty());
    for (const Objects& things : {cell.Made().Fences, cell.Made().CreatedObstacles})
        for (const Ref<SceneObject>& thing : things)
        {
            const Vector3 foot = thing->GetTransform().Position();
            EXPECT_NEAR(foot.Y, cell.GroundHeightAt(foot), 0.15f) << thing->Name();
        }
}

TEST_F(Blocks, KeepTheirWallsAndFencesOffARoadThatReachesIntoThem)
{
    // In the first shape the road cuts off a corner of the block, in the second it reaches in
    // between two arms. A straight line from house to house could lead across it.
    const Points shapes[] = {
        Hillside({{0, 0}, {150, 0}, {150, 70}, {70, 70}, {70, 150}, {0, 150}}),
        Hillside({{0, 0}, {200, 0}, {200, 150}, {120, 150}, {120, 60}, {80, 60}, {80, 150}, {0, 150}})};
    for (const Points& corners : shapes)
        for (const float lotWidth : {40.0f, 70.0f, 100.0f, 130.0f})
        {
            // Few houses make long gaps.
            ZeltCell& cell = Dressed(corners);
            // Changed settings take effect with the next update. Fences are made again after the
            // houses, since they fill the gaps between them.
            cell.Settings.HuddleBuildings = false;
            cell.Settings.LotWidth = cell.Settings.LotDepth = lotWidth;
            cell.UpdateCell(true);
            cell.RegenerateFences();

            // Follows the road's edge in short rays, 6 above it. Whatever crosses the edge on the
            // Boundary layer is hit, and the test stops at the first hit.
            const Points curb = InSteps(cell.Outline().OuterRing(), 2, true);
            for (size_t i = 0; i + 1 < curb.size(); ++i)
                ASSERT_FALSE(Physics::CastRay({curb[i] + Vector3::Up * 6, (curb[i + 1] - curb[i]).Normalized()},
                                              Distance(curb[i], curb[i + 1]), {LayerMask::FromStored({"Boundary"})}))
                    << corners.size() << " corners, lots of " << lotWidth;
            for (const Ref<SceneObject>& fence : cell.Made().Fences)
                EXPECT_TRUE(ZeltUtils::PointInsidePolygon(curb, fence->Find<MeshVisual>()->WorldBounds().Center));
            // The next block is built on the same spot, where the colliders of this one would be
            // hit by its rays.
            DestroyObject(&cell.GetSceneObject());
        }
}

TEST_F(Blocks, ComeOutTheSameForOneSeed)
{
    ZeltCell& cell = Dressed();
    const std::vector<std::string> first = Inventory(cell);
    // The result must be the same whether the houses are built again or kept.
    for (const bool updateBuilding : {true, true, false})
    {
        cell.UpdateCell(updateBuilding);
        cell.RegenerateFences();
        EXPECT_EQ(Inventory(cell), first);
    }
    // Freezing wins over the random seed, so nothing changes yet. Once it is off, the same update
    // gives another block.
    cell.Settings.RandomSeedOnRegenerate = cell.Settings.FreezeRegenerationObjects = true;
    cell.UpdateCell(true);
    EXPECT_EQ(Inventory(cell), first);
    cell.Settings.FreezeRegenerationObjects = false;
    cell.UpdateCell(true);
    cell.RegenerateFences();
    EXPECT_NE(Inventory(cell), first);
}

TEST_F(Blocks, AreClearedByABadRoadAndBuiltAgainWithoutIt)
{
    ZeltCell& cell = Dressed();
    // Needs to be a copy, because the updates below replace the cell's own cycle.
    const CellCycle sound = cell.Cycle();
    CellCycle bad = sound;
    // One road without a right edge is enough to clear the whole block, and the message names that
    // road.
    bad.Sides[2].RightEdge.clear();
    cell.UpdateCell(bad, true);
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Not correct rightEdge points in road: Road2")));
    EXPECT_THAT(Inventory(cell), testing::IsEmpty());

    bad = sound;
    // Here the points exist but one is infinite. This is reported under the name of the block, not
    // of a road.
    bad.Sides[0].Corner[1].X = Math::Infinity;
    cell.UpdateCell(bad, true);
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Block V0V1V2V3: ")));

    // The cell has to recover from both failures by an update alone, without being created again.
    cell.UpdateCell(sound, true);
    EXPECT_FALSE(cell.Made().Buildings.empty());
}

TEST_F(Blocks, WithoutASideWalkHaveHousesAtTheRoadsHeight)
{
    const ZeltCell& cell = Dressed(Hillside(), {.HasSideWalk = false});
    EXPECT_FALSE(cell.Made().SideWalk);
    // The lowest road corner lies at 40, so a limit of 39 shows that the footing and the houses
    // follow the road's height instead of staying near 0.
    EXPECT_GT(cell.Made().Footing->Find<MeshVisual>()->WorldBounds().Min().Y, 39);
    // Makes sure that the loop has enough houses to look at.
    ASSERT_GT(cell.Made().Buildings.size(), 20u);
    for (const Ref<SceneObject>& house : cell.Made().Buildings)
        EXPECT_GT(house->GetTransform().Position().Y, 39);
}

TEST_F(Blocks, KeepHousesOffSignsAndIntersectionsAndTreesAwayFromSigns)
{
    for (const bool hasSideWalk : {true, false})
    {
        CellCycle cycle = CycleThrough(Hillside());
        Points keptClear;
        for (const CycleSide& side : cycle.Sides)
        {
            const Vector3 place = side.LeftEdge[1];
            // Puts the sign 0.8 to the left of the edge. The cycle runs anticlockwise, so that is
            // the side of the block.
            cycle.Signs.push_back(place - ZeltUtils::RightOf(place - side.LeftEdge[0]) * 0.8f);
            // Houses have to keep off both the sign and the middle of the corner's curve; the
            // clutter is measured against the signs alone.
            keptClear.insert(keptClear.end(), {cycle.Signs.back(), side.Corner[side.Corner.size() / 2]});
        }
        // Built by hand here, because Dressed makes a cycle of its own that has no signs.
        ZeltCell& cell = ZeltCell::Create(_root, _graph);
        cell.UpdateCellCycle(0, cycle, false);
        DressBlock(cell, {.HasSideWalk = hasSideWalk});

        for (const Ref<SceneObject>& house : cell.Made().Buildings)
            for (const Vector3 point : keptClear)
                EXPECT_FALSE(ZeltUtils::PointInsidePolygon(ColliderRectangles(*house)[0], point)) << house->Name();
        for (const SceneObject* thing : cell.GetSceneObject().FindChild("StreetClutter")->Children())
            for (const Vector3 sign : cycle.Signs)
                EXPECT_GT(Distance(thing->GetTransform().Position(), sign), 10) << thing->Name();
    }
}

TEST_F(Blocks, GiveALotOneHouseUnlessTheyHuddle)
{
    ZeltCell& cell = Dressed();
    cell.Settings.HuddleBuildings = false;
    // Both settings are changed after the first build, so the update has to replace the houses
    // that already huddle.
    cell.Settings.LotInset = 3;
    cell.UpdateCell(true);
    EXPECT_GE(cell.Made().Buildings.size(), 4u);
    for (const ZeltLot& lot : cell.Lots().Lots)
        for (const Ref<SceneObject>& house : lot.Buildings)
        {
            EXPECT_EQ(lot.Buildings.size(), 1u);
            // A house's Forward points away from its road, while the lot's Fwd points towards it,
            // hence the minus.
            EXPECT_THAT(-house->GetTransform().Forward(), IsNear(lot.Fwd));
            EXPECT_TRUE(ZeltUtils::PointInsidePolygon(lot.LotPrint, house->GetTransform().Position()));
        }
}

TEST_F(Blocks, MakeRoomForABuildingPlacedByHand)
{
    // Level ground at height 0 and right angles let the plan's (x, z) be compared with the final
    // position directly.
    const Points corners = OnGround({{0, 0}, {200, 0}, {200, 160}, {0, 160}});
    const BlockPlan plan{.Buildings = {{"ZeltResources/ZeltThemeVillage/VillageBuildings/Inn", {70, 15}}}};
    const ZeltCell& cell = Dressed(corners, plan);
    ASSERT_FALSE(cell.Lots().PredefinedLots.empty());
    for (const Ref<SceneObject>& house : cell.Made().Buildings)
        EXPECT_FALSE(ZeltUtils::ContainsPredefinedLots(cell.Lots().PredefinedLots, house->GetTransform().Position()));
    EXPECT_THAT(cell.Settings.PredefinedBuildings.at(0)->GetTransform().Position(), IsNear(Vector3{70, 0.12f, 15}));
    // A square of 2 by 2 round the building's own position must be reported as taken.
    EXPECT_TRUE(cell.IsBoundsIntersectSaveBuilding({{{71, 0, 16}, {69, 0, 16}, {69, 0, 14}, {71, 0, 14}}}));
    EXPECT_EQ(OpenWays(cell), 0);

    // Also where it reaches into the lots behind those at the road.
    for (const float depth : {30.0f, 45.0f, 60.0f})
    {
        const ZeltCell& around = Dressed(
            corners, {.Buildings = {{"ZeltResources/ZeltThemeVillage/VillageLandmarks/Chapel", {70, depth}, 40}}});
        // Compares the solid shapes themselves, so a house or obstacle may stand close to the
        // building but not reach into it.
        const std::vector<Solid> chapel = Solid::AllOf(*around.Settings.PredefinedBuildings.at(0));
        for (const Objects* things : {&around.Made().Buildings, &around.Made().CreatedObstacles})
            for (const Ref<SceneObject>& thing : *things)
                EXPECT_FALSE(DoMeet(Solid::AllOf(*thing), chapel)) << thing->Name() << " at " << depth;
        // Making room must not leave an opening in the walls.
        EXPECT_EQ(OpenWays(around), 0);
        DestroyObject(&around.GetSceneObject());
    }

    EXPECT_THAT(FaultsOf(plan, cell.Cycle()), testing::IsEmpty());
    // All three faults are reported in one go, so an unknown theme does not hide the wrong
    // template or place. The point (70, 2) is only 2 from the line through the road's corners.
    EXPECT_THAT(
        FaultsOf({.Theme = "Moon", .Buildings = {{"Hut", {70, 2}}}}, cell.Cycle()),
        ElementsAre(HasSubstr("theme \"Moon\""), HasSubstr("template \"Hut\""), HasSubstr("outside its block")));
}

TEST_F(Blocks, FallBackToTheFirstThemeAndTheDefaultLight)
{
    _graph->DistrictTheme = {"Bare", "Village"};
    // Only 0 and 1 are valid for two themes, so the cell has to go back to 0. That theme offers
    // neither houses nor obstacles, which is logged and not fatal.
    _graph->Index = 2;
    ZeltCell& cell = ZeltCell::Create(_root, _graph);
    // Five corners, the second of them on a straight stretch. The expected name joins only the
    // first four.
    CellCycle cycle = CycleThrough(Hillside({{0, 0}, {60, 0}, {120, 0}, {120, 95}, {0, 110}}));
    for (size_t k = 0; const char* name : {"A1", "B22", "C333", "D4", "E5"})
        cycle.Nodes[k++].Name = name;
    cell.UpdateCellCycle(0, cycle, true);

    EXPECT_EQ(cell.GetSceneObject().Name(), "A1B22C333D4");
    EXPECT_EQ(cell.Settings.DistrictType, 0);
    EXPECT_EQ(cell.Settings.PathLight, LoadTemplate("StreetLight"));
    EXPECT_THAT(LoggedLines(), testing::IsSupersetOf({HasSubstr("No Buildings to Place"),
                                                      HasSubstr("Add elements to the obstacles in cell A1B22C333D4")}));
}

TEST_F(Blocks, RebuildOneFenceInItsPlaceOrLeaveIt)
{
    ZeltCell& cell = Dressed();
    // A copy of the list, so it still refers to the old fences after the cell has changed its own.
    const Objects before = cell.Made().Fences;
    // A number without a fence block is an error and leaves all fences as they were.
    before.at(1)->Find<FenceConfigurator>()->RegenerateMesh(99);
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("no fence block 99")));
    EXPECT_EQ(cell.Made().Fences, before);

    before[1]->Find<FenceConfigurator>()->RegenerateMesh(1);
    // The reference turns false once its object is gone, so this shows that the old fence was
    // destroyed.
    EXPECT_FALSE(before[1]);
    ASSERT_EQ(cell.Made().Fences.size(), before.size());
    // The new fence goes to the end of the cell's list but takes the old one's place among the
    // children of its parent.
    EXPECT_EQ(cell.Made().Fences.back()->SiblingIndex(), 1);
    EXPECT_EQ(cell.Made().Fences.back()->Find<FenceConfigurator>()->TemplateIndex, 1);
}

TEST_F(Blocks, DropTheirJoinedMeshesOnlyWithTheHousesAndTakeTheGraphsSideWalk)
{
    ZeltCell& cell = Dressed();
    // The first object is listed by both the cell and the graph, the second by the graph alone.
    // Only the first may go when the cell drops its joined meshes.
    const Ref<SceneObject> own = &SceneObject::Create("Own"), other = &SceneObject::Create("Other");
    SceneObject& joined = SceneObject::Create("Joined");
    joined.AddComponent<DetailLevels>();
    own->SetParent(&joined);
    cell.CombinedMeshesContainer = &joined;
    cell.CombinedRoads = {own};
    _graph->CombinedRoads = {own, other};

    // An update that keeps the houses also keeps the joined meshes.
    cell.UpdateCell(false);
    EXPECT_TRUE(own);
    cell.UpdateCell(true);
    // The joined part is destroyed, but its container only loses the DetailLevels: joined is still
    // used here, so the object has to outlive the update.
    EXPECT_FALSE(own || joined.Find<DetailLevels>());
    EXPECT_THAT(_graph->CombinedRoads, ElementsAre(other));

    _graph->SideWalkMaterial = LoadMaterial("Paving");
    // The new material arrives without another update of the cell.
    cell.ReplaceMaterials();
    EXPECT_EQ(cell.Made().SideWalk->Find<Visual>()->Material, LoadMaterial("Paving"));
}

TEST_F(Blocks, DrawTheirOwnLotsAndWaypointsWhenAsked)
{
    SceneObject::Create("Eye").AddComponent<Camera>();
    // A line is drawn as four vertices, so the count of vertices in a colour is divided by 4.
    const auto linesIn = [](Color color) {
        size_t corners = 0;
        for (const OverlayMesh* mesh : OverlaySource::CollectAll().InWorld)
            corners += std::ranges::count(mesh->Vertices, color.ToBytes(), &OverlayVertex::Color);
        return corners / 4;
    };
    ZeltCell& cell = Dressed(OnGround({{0, 0}, {100, 0}, {100, 80}, {0, 80}}));
    const std::vector<Points> roadSides{{Vector3()}, {Vector3(), Vector3::One}};
    Game::TrafficCity traffic;
    // The loop of an island inside the block comes before its own.
    traffic.Sidewalks = {{.Width = 4, .Waypoints = {{.Position = {50, 0, 40}}}},
                         {.Width = 4, .Waypoints = {{.Position = {30, 0, 8}}, {.Position = {35, 0, 8}}}}};
    for (const bool isShown : {false, true})
    {
        cell.Settings.IsDrawLots = _graph->ShowWaypoints = isShown;
        cell.UpdateCell(true);
        OnDrawPedestrianWalk(cell, traffic);
        OnDrawRoadSide(cell, roadSides);
        // When shown, there must be more red lines than four for each cross line; when hidden, the
        // comparison must fail.
        EXPECT_EQ(linesIn(Color::Red) > 4 * cell.Lots().CrossLines.size(), isShown);
        // That is 73 lines for each of the two waypoints in the block's own loop, 146 in all.
        // Taking the island's loop by mistake would give 73.
        EXPECT_EQ(linesIn(Color::Green), isShown ? 2 * (3 * 24 + 1) : 0);
        EXPECT_EQ(linesIn(Color::Gray), isShown ? 12 : 0);
    }
}

TEST_F(Blocks, GrowNoSecondaryRoadsAndCanBeRebuiltAfterwards)
{
    ZeltCell& cell = Dressed();
    SecondaryRoads roads(cell, {.RoadWidth = 0, .MinSegmentSize = 1, .MaxSegmentSize = 2});
    // Three sides of a block about 90 across. The third runs opposite the first and is the one
    // FindOppositeRoad has to pick.
    const std::vector<GrowthRoad> around{{{{}, {90, 0, 0}}}, {{{90, 0, 0}, {90, 0, 90}}}, {{{90, 0, 90}, {0, 0, 85}}}};
    EXPECT_EQ(SecondaryRoads::FindOppositeRoad(around[0], around), &around[2]);

    // Nothing can be placed with these settings: both attempts are logged, and neither nodes nor
    // markers may remain.
    Await(roads.CreateSecondaryRoads(around[0], around));
    EXPECT_THAT(LoggedLines(), Contains(HasSubstr("Can't Place")).Times(2));
    EXPECT_EQ(roads.ParamLength(), 3.5f);
    const SceneObject& markers = *cell.GetSceneObject().FindChild("Nodes");
    EXPECT_TRUE(roads.SubNodes().empty() && markers.Children().empty());

    // Both references are used after the second node was added, so adding a node must not move
    // those already there.
    SubNode &a = roads.NewNode("A", {1, 0, 0}), &b = roads.NewNode("B", {9, 0, 0});
    roads.CreateSubRoad(a, b);
    // The same stretch from the other end must not count as a second edge.
    roads.AddSubRoad({b.Position(), a.Position()});
    EXPECT_EQ(roads.SecondaryEdges().size(), 1u);
    EXPECT_TRUE(cell.GetSceneObject().FindChild("SubRoads/AB"));
    EXPECT_TRUE(SecondaryRoads::DuplicateCloseNode(a, b.AdjacentNodes));
    // Without a longest road the call ends with an error, but it first clears the markers and
    // sub-roads left from before. The Nodes object itself stays, as markers still refers to it.
    Await(roads.CreateSecondaryRoads({}, around));
    EXPECT_TRUE(markers.Children().empty() && !cell.GetSceneObject().FindChild("SubRoads/AB"));
    cell.UpdateCell(true);
    // Read only after the update, so this also shows that rebuilding the block logged no further
    // error.
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("No longest road")));

    const std::vector<SubEdge> edges{{{0, 0, 1}, {9, 0, 1}}, {{0, 0, 30}, {9, 0, 30}}};
    // The tested stretch ends at Z -1, 2 short of the first edge, and that edge is still found.
    // The one at Z 30 is not.
    EXPECT_THAT(roads.BoundingBoxTest({{5, 0, -9}, {5, 0, -1}}, edges), ElementsAre(edges[0]));
    // True means there is enough room: (5, 0, 0) is 1 from the nearest edge and fails, (5, 0, 9)
    // is 8 away and passes.
    EXPECT_FALSE(roads.SegmentProximity({5, 0, 0}, edges));
    EXPECT_TRUE(roads.SegmentProximity({5, 0, 9}, edges));
    // The flat line takes its heights and its spacing from the second one: a point 4 along a
    // length of 10 goes to X 4 with height 2, while Z stays at 4.
    EXPECT_THAT(MatchLine(OnGround({{0, 4}, {10, 4}}), Points{{0, 1, 0}, {4, 2, 0}, {10, 3, 0}}, 3),
                ElementsAre(Vector3{0, 1, 4}, Vector3{4, 2, 4}, Vector3{10, 3, 4}));
}
}
