/*
 * Lays small road networks whose geometry can be worked out by hand and checks what the graph
 * builds from them: intersections, lanes, edits, cycles and blocks. Nodes are named V0, V1 and so
 * on in the order they are created, and the expected strings rest on that, so swapping two calls
 * to Lay, or adding a call to Node, changes them. Cycles are found on demand and become blocks
 * only when they are passed to UpdateCells.
 */
#include "../Meshes.h"
#include "CityGenerator/Blocks/ZeltCell.h"
#include "CityGenerator/Graph/CycleQueries.h"
#include "CityGenerator/Terrain/GroundPlan.h"
#include "Engine/Rendering/Visuals/MeshVisual.h"
#include "Engine/Scene/Scene.h"
#include "Engine/Terrain/Terrain.h"
#include "GraphTest.h"

using namespace Game;
using namespace Game::CityGenerator;
using namespace Testing;
using testing::Contains;
using testing::Each;
using testing::ElementsAre;
using testing::HasSubstr;

namespace
{
using Intersections = GraphTest;
using Roads = GraphTest;
using Edits = GraphTest;
using Cycles = GraphTest;

// The first place comes again at the end so that Lay closes the ring. On an empty graph its
// corners become V0 to V3.
const std::vector<Vector2> Square{{0, 0}, {100, 0}, {100, 100}, {0, 100}, {0, 0}};

/// "V0V1 V2V3".
std::string NamesOf(const std::vector<NodeList>& lists)
{
    std::string names;
    for (const NodeList& list : lists)
    {
        names += names.empty() ? "" : " ";
        for (const Ref<ZeltNode>& node : list)
            names += node->Name();
    }
    return names;
}

TEST_F(Intersections, FourRoadsStopAtTheirWidthAndShareTheirCutsWithThePolygon)
{
    Lay({{100, 0}, {0, 0}, {0, 100}});
    Lay({{-100, 0}, {0, 0}, {0, -100}});
    const ZeltRoad& east = *Graph.Roads()[0];
    const ZeltNode& node = Node({0, 0});
    EXPECT_EQ(NamesOf({node.AdjacentNodes()}), "V0V4V3V2") << "east, south, west, north";
    EXPECT_THAT(node.Shape().Radii, ElementsAre(10, 10, 10, 10));

    const Points& curve = node.Shape().CornerPoints[0];
    // A radius of 10 reaches the corner of the road's end, not its middle: with half a width of 5
    // the cut lies at the root of 100 - 25, which is 8.66.
    EXPECT_THAT(curve.front(), IsNear(Vector3{8.66f, 0, -5}));
    EXPECT_THAT(curve.back(), IsNear(Vector3{5, 0, -8.66f}));
    // Compared exactly, since road and intersection have to share the point for their surfaces to
    // meet without a crack.
    EXPECT_EQ(east.LeftEdge().back(), curve.front()) << "it runs westwards";
    // The cross, and at each corner of 7.07 m a third of the triangle that the curve cuts off.
    EXPECT_NEAR(AreaFacing(*SurfaceOf(node.Intersection())), 100 + 40 * 3.66f + 4 * 3.66f * 3.66f / 6, 0.5f);
    EXPECT_NEAR(AreaFacing(*SurfaceOf(*east.GetSceneObject().FindChild("Road surface/DecalB"))), 36.576f, 0.01f);
    EXPECT_THAT(east.SignAt(node)->GetTransform().Position(), IsNear(Vector3{12.318f, 0, 5.8f}));
    EXPECT_THAT(east.SignAt(node)->GetTransform().Forward(), IsNear(Vector3::Left));
}

TEST_F(Intersections, ASharpCornerPushesTheStopOutAndRoadsInLineDoNot)
{
    Lay({{-70.3f, -71.1f}, {0, 0}, {70.3f, 71.11f}});
    Lay({{0, 0}, {100, 0}});
    // The two roads at 45.3 degrees have edges that meet 5 / sin(22.66) = 12.98 from the node, and
    // they stop 1 beyond that. The first and second are in line to within a hundredth of a degree,
    // so their edges are almost parallel and must not be used to find a crossing far away.
    EXPECT_THAT(Node({0, 0}).Shape().Radii,
                ElementsAre(10, testing::FloatNear(13.98f, 0.02f), testing::FloatNear(13.98f, 0.02f)));
}

TEST_F(Intersections, ArePavedLikeTheirRoadsIfThoseAreAllAlike)
{
    RoadSettings quay = Lanes(2);
    quay.RoadMaterial = LoadMaterial("Concrete");
    Lay({{-100, 0}, {0, 0}, {100, 0}}, quay);
    // The third road is needed because two alike would get a connector and no surface on the
    // intersection itself.
    Lay({{0, 0}, {0, 100}}, quay);
    const auto paving = [&] { return Node({0, 0}).Intersection().Find<MeshVisual>()->Material; };
    EXPECT_EQ(paving(), quay.RoadMaterial);
    Lay({{0, 0}, {0, -100}});
    EXPECT_EQ(paving(), Graph.IntersectionMaterial);
}

TEST_F(Intersections, TwoRoadsGetAConnectorUnlessTheirWidthsDiffer)
{
    Lay({{0, 100}, {0, 0}, {100, 100}});
    const ZeltNode& bend = Node({0, 0});
    ASSERT_EQ(bend.Type(), IntersectionType::ContinuedSection);
    EXPECT_FALSE(SurfaceOf(bend.Intersection()));
    EXPECT_THAT(SurfaceOf(*bend.Intersection().FindChild("ConnectorRoad"))->Normals, Each(IsNear(Vector3::Up)))
        << "nothing folds over in a bend of 45 degrees";

    ZeltRoad& second = *bend.ConnectedRoads()[1];
    // This makes the road 2 * 2 + 4 = 8 wide against 10. The node changes its type once the road
    // is regenerated.
    second.Settings.LaneWidth = 2;
    second.Regenerate(false);
    EXPECT_EQ(bend.Type(), IntersectionType::TConnect);
    EXPECT_TRUE(bend.Intersection().Children().empty() && bend.Routes.Left.empty());
}

TEST_F(Roads, HaveTheirLanesBesideTheCentreAndEndThemBeforeTheNodes)
{
    RoadSettings settings = Lanes(4);
    settings.CenterSpacing = 1;
    Lay({{0, -100}, {0, 0}}, settings);
    const ZeltRoad& road = Lay({{0, 0}, {0, 100}}, settings);
    Lay({{-100, 100}, {0, 100}, {100, 100}}, settings);

    const auto [left, right] = road.Routes;
    ASSERT_EQ(left.size() + right.size(), 4u);
    // The road is 4 * 3 + 2 * 2 + 1 = 17 wide, so it starts 14.72 from the node, where its edge is
    // 17 away.
    const float cut = std::sqrt(17 * 17 - 8.5f * 8.5f);
    // Left lanes run against the road, so their last waypoint is at its start. Half the centre gap
    // and half a lane put the inner lane at 0.5 + 1.5 = 2 and the outer at 5.
    EXPECT_THAT(left[0].Waypoints.back(), IsNear(Vector3{-5, 0.5f, cut + 1.6f}, 0.01f));
    EXPECT_THAT(left[1].Waypoints.back(), IsNear(Vector3{-2, 0.5f, cut + 1.6f}, 0.01f));
    EXPECT_THAT(right[0].Waypoints[1], IsNear(Vector3{2, 0.5f, cut + 10}, 0.2f));
    const Points& outer = right[1].Waypoints;
    EXPECT_THAT(outer.back(), IsNear(Vector3{5, 0.5f, cut + 70 - 4}, 0.5f));
    EXPECT_THAT(outer[outer.size() - 2], IsNear(outer.back() + Vector3::Back * 2));
}

TEST_F(Roads, OneThatIsTooShortIsAnErrorAndANarrowOneIsNot)
{
    RoadSettings path = Lanes(1);
    path.LaneWidth = 1.5f;
    path.LeftShoulderWidth = path.RightShoulderWidth = 0;
    path.SegmentLength = 0;
    // A segment length of 0 is raised to 1.
    EXPECT_EQ(Lay({{0, 50}, {30, 50}, {30, 80}}, path).SegmentLength(), 1);

    // The road stays in the graph without points, and the error names it by its nodes. V0 to V2
    // belong to the path before.
    EXPECT_TRUE(Lay({{0, 0}, {8, 0}}).SnipPoints().empty());
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("V3V4 is too short")));
}

TEST_F(Roads, FollowTheGroundAndAreLevelAtTheirNodesUnlessTheyStandOnSupports)
{
    const Ref<ZeltRoad> street = &Lay({{0, 0}, {0, 200}});
    AddGround(0, 0.05f);
    // The street was laid before there was ground, so it has to be rebuilt to follow it.
    Graph.UpdateCityGraph();
    const Points& line = street->SnipPoints();
    EXPECT_NEAR(line[1].Y, 0.1f, 0.01f);
    EXPECT_NEAR(line[line.size() / 2].Y, line[line.size() / 2].Z * 0.05f + 0.1f, 0.01f);
    // The height of the node, 200 * 0.05 + 0.1, holds at the end of the road.
    EXPECT_NEAR(line.back().Y, 10.1f, 0.01f);

    RoadSettings high = Lanes(2);
    high.Level = RoadLevel::HighWay;
    const ZeltRoad* bridge = Graph.CreateRoadFromKnots({{100, 9, 0}, {200, 9, 0}}, high);
    // A highway keeps the height of its knots, although the ground here is at 0.
    EXPECT_NEAR(bridge->SnipPoints()[10].Y, 9, 0.01f);
    EXPECT_EQ(bridge->GetSceneObject().FindChild("Road surface/SupportBase")->Children().size(), 4u);
}

TEST_F(Edits, AreRefusedForNearNodesSharpAnglesAndCrossings)
{
    Lay(Square);
    EXPECT_FALSE(Graph.NodePlacement({-50, 0, 0}));
    // A new node has to be more than 50 from the others.
    EXPECT_TRUE(Graph.NodePlacement({-50.1f, 0, 0}));
    EXPECT_FALSE(Graph.ConnectNodes(Node({100, 0}), Node({0, 0}), Lanes(2)));
    // This way leaves V0 at less than 6 degrees from the road to V1. The call to Node has made V4
    // even though the road is refused.
    EXPECT_FALSE(Graph.ConnectNodes(Node({0, 0}), Node({200, -20}), Lanes(2)));
    EXPECT_THAT(LoggedLines(), Contains("Angle Test Failed, VA: V0 VB: V4"));

    // Roads that are only touched at the ends of the way do not count as crossed.
    EXPECT_FALSE(Graph.EdgeIntersection({0, 0, 0}, {100, 0, 100}));
    EXPECT_EQ(Graph.EdgeIntersection({0, 0, 0}, {200, 0, 100})->Name(), "V1V2");
    ZeltNode& corner = Node({0, 0});
    EXPECT_TRUE(Graph.CanMove(corner, {-30, 0, 20}));
    // From there the road to V3 would cross the one between V1 and V2.
    EXPECT_FALSE(Graph.CanMove(corner, {130, 0, 50}));
    EXPECT_FALSE(Graph.MovedNode(corner, {-2000, 0, 0}));
    EXPECT_EQ(Graph.Roads().size(), 4u);
}

TEST_F(Edits, MovingANodeKeepsItsRoadsDirectionsAndDeletingOneRebuildsItsNeighbours)
{
    const Ref<ZeltRoad> arriving = &Lay(Square);
    Lay({{100, 100}, {200, 100}});
    ASSERT_TRUE(Graph.MovedNode(Node({0, 0}), {0, 0, -40}));
    // The road still starts at V3 and ends at the moved node. Had it been turned round, the front
    // would be at the low end.
    EXPECT_GT(arriving->SnipPoints().front().Z, 85);
    EXPECT_LT(arriving->SnipPoints().back().Z, -20);

    Graph.DestroyMasterNode(Node({0, 100}));
    // The reference turns empty when its road is destroyed along with the node. V2 is left with
    // two roads and the moved node with one, which gives the types below.
    EXPECT_FALSE(arriving);
    EXPECT_EQ(Node({100, 100}).Type(), IntersectionType::ContinuedSection);
    EXPECT_EQ(Node({0, -40}).Type(), IntersectionType::CulDeSac);
    Graph.ClearGraph();
    EXPECT_EQ(Node({0, 0}).Name(), "V0");
}

TEST_F(Edits, ShowWhatIsSelectedOrBrokenAndTakeNewMaterials)
{
    const auto materialOf = [](const char* name) {
        for (const Ref<MeshVisual>& visual : Scene::FindAllAnywhere<MeshVisual>())
            if (visual->GetSceneObject().Path().ends_with(name))
                return visual->Material;
        // The empty result is how the test sees that the graphics are gone.
        return Ref<Material>();
    };
    ZeltRoad& road = Lay({{0, 50}, {100, 50}});
    Lay({{0, 0}, {8, 0}});
    TakeErrors();
    Graph.EnableNodeGraphics();
    EXPECT_EQ(materialOf("V0/Graphic"), LoadMaterial("NodeMaterial"));
    EXPECT_EQ(materialOf("V3/Graphic"), LoadMaterial("BrokenNode"));
    Graph.DisableNodeGraphics();
    EXPECT_FALSE(materialOf("V0/Graphic"));

    road.SetSelected(true);
    EXPECT_EQ(materialOf("V0V1/Road surface"), LoadMaterial("ActiveRoadMaterial"));
    Graph.RoadMaterial = LoadMaterial("Concrete");
    Graph.UpdateAllMaterials();
    // The new material shows even on the road that is still selected.
    EXPECT_EQ(materialOf("V0V1/Road surface"), Graph.RoadMaterial);
}

TEST_F(Edits, HousesAtTheRimKeepOffRoadsAndClearingGivesTheGroundItsShapeBack)
{
    WriteAsset("ZeltResources/DownTownTemplates/Tower.json", R"({ "Name": "Tower" })");
    SceneObject& land = CreateObject("Land", nullptr);
    MakeGround(GroundPlan{}, land);
    Graph.Terrains.GrabActiveTerrains();
    const ZeltRoad& road = *Graph.CreateRoadFromKnots({{0, 1, 0}, {100, 1, 0}}, Lanes(2));
    Graph.UpdateBoundaryCells(std::array{Points{{50, 0, 0}, {50, 0, 30}}});
    EXPECT_EQ(road.GetSceneObject().Parent()->Parent()->FindChild("BoundaryCellsHolder")->Children().size(), 1u);

    TerrainData& ground = *land.FindBelow<Terrain>()->Data;
    const auto heights = [&ground] { return ground.GetHeights(0, 0, 2, 2); };
    TerrainBlock<float> changed = heights();
    // The exchange hands back the old height while putting 0 in the copy. The ground itself
    // changes only with SetHeights.
    const float before = std::exchange(changed.At(0, 0), 0);
    ground.SetHeights(0, 0, changed);
    Graph.ClearGraph();
    EXPECT_EQ(heights().At(0, 0), before);
}

TEST_F(Cycles, GoRoundDeadEndsThatReachInAndLeaveOthersAsFilaments)
{
    Lay(Square);
    Lay({{100, 100}, {50, 50}});
    Lay({{0, 100}, {-60, 100}, {-120, 100}});
    const ZeltMCB found = Graph.FindCycles();
    // The cycle goes into V4 and back, so V2 comes twice. The other dead end leads away from the
    // square and is listed from its loose end to the node where it joins.
    EXPECT_EQ(NamesOf(found.Cycles), "V0V1V2V4V2V3");
    EXPECT_EQ(NamesOf(found.Filaments), "V6V5V3");

    Graph.DestroyRoad(*RoadGraph::RoadBetween(Node({0, 0}), Node({100, 0})));
    EXPECT_TRUE(Graph.FindCycles().Cycles.empty());
}

TEST_F(Cycles, TellWhichOfThemAWayLeadsIntoAndCanBeLedRoundIt)
{
    using namespace CycleQueries;
    Lay(Square);
    // Taken before the next roads are laid, so the list holds the plain square.
    std::vector<NodeList> cycles = Graph.FindCycles().Cycles;
    Lay({{-60, -60}, {0, 0}, {50, 50}});
    ZeltNode& corner = Node({0, 0});
    EXPECT_EQ(GetLeftMost(Node({-60, -60}), corner)->Name(), "V5");
    EXPECT_FALSE(GetLeftMost(corner, Node({50, 50})));
    // The way to V4 leaves the square and the way to V5 leads into it, which is what the two
    // answers tell apart.
    EXPECT_FALSE(SameCycle(corner, GetCycleEdges(corner, Node({-60, -60}), cycles).value(), cycles));
    EXPECT_TRUE(SameCycle(corner, GetCycleEdges(corner, Node({50, 50}), cycles).value(), cycles));

    NodeList longer = cycles[0];
    AddFilamentToCycle(longer, {&Node({50, 50}), &corner});
    // This changes the list: the longer cycle takes the place of the one given first.
    FindCycleIndex(cycles[0], longer, cycles);
    EXPECT_EQ(NamesOf(cycles), "V0V5V0V1V2V3");
}

TEST_F(Cycles, KeepTheirBlocksWhileTheyDoNotChange)
{
    Lay(Square);
    Graph.UpdateCells(Graph.FindCycles().Cycles, false);
    const Ref<ZeltCell> first = Graph.Blocks().at(0).Cell;

    Lay({{0, 0}, {-100, 0}, {-100, 100}, {0, 100}});
    EXPECT_EQ(NamesOf(Graph.FindCycles().Cycles), "V4V0V3V5 V0V1V2V3");
    Graph.UpdateCells(Graph.FindCycles().Cycles, false);
    // The new cycle is listed first, so the old block moves from 0 to 1. Its cell has to be the
    // same object, not one built again.
    EXPECT_EQ(Graph.Blocks().at(1).Cell, first);

    Lay({{0, 0}, {100, 100}});
    Graph.UpdateCells(Graph.FindCycles().Cycles, false);
    EXPECT_EQ(Graph.Blocks().size(), 3u);
    // The diagonal splits the first square, so its cycle no longer exists and its cell is
    // destroyed.
    EXPECT_FALSE(first);
}
}
