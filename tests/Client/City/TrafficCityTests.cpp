/*
 * Takes a small baked road network through saving and loading, then checks what traffic asks of
 * it: the next waypoint, the cells around a position, the phase of a light and the places of the
 * city. The fixture writes the network as an asset and instantiates it, so the tests work on
 * loaded data. Light phases depend on a clock set by hand; lamps also need simulated time for
 * their controller to refresh. A separate test covers points along a spline.
 */
#include "Client/City/TrafficCrossCollectionController.h"
#include "Client/City/TrafficSplineUtils.h"
#include "Client/City/TrafficStateModel.h"
#include "Client/City/ZeltGraph.h"
#include "Client/ServerTime/ClientTimeProvider.h"
#include "Engine/Reactive/Streams.h"
#include "Engine/Scene/AssetWriter.h"
#include "Engine/Scene/Catalogue.h"
#include "Engine/Scene/Instantiate.h"
#include "Support/EngineTest.h"
#include "Support/Matchers.h"

#include <set>

using namespace Game;
using testing::ElementsAre;
using testing::HasSubstr;
using enum LightType;

namespace
{
// Stands still until a test writes Seconds. SetTime does nothing, so other code cannot move it.
struct SetClock final : ITimeProvider
{
    double GetCurrentTime() const override { return Seconds; }
    void SetTime(DateTime) override {}

    float Seconds = 0;
};

/// Road 0 (waypoints 1, 2) ends at a light with two ways across (3 and 4) onto the two lanes of road 1. Its lane 0 (5)
/// runs on into road 0, and its lane 1 (6, 7) leads nowhere. The city has been through a file.
struct BakedCity : Testing::EngineTest
{
    // Builds the city in the scene, bakes it, writes it as a template, destroys the original and
    // instantiates the written asset. Graph and Light therefore point into the loaded copy, and a
    // field lost in saving shows up in the tests.
    BakedCity()
    {
        SceneObject& root = SceneObject::Create("City");
        auto& light = SceneObject::Create("Light", &root).AddComponent<TrafficLight>();
        light.Init(1);
        auto& head = light.GetSceneObject().AddComponent<TrafficLightGroup>();
        light.TrafficLightGroups = {&head};
        // Goes through the addresses of the four references, so that each receives a lamp object
        // of its own.
        for (Ref<Transform>* lamp : {&head.Red, &head.Yellow, &head.Green, &head.GreenBlink})
            *lamp = &SceneObject::Create("Lamp", &light.GetSceneObject()).GetTransform();

        TrafficCity baked;
        // Enters every id twice: in the city's table with its full position and in the path as a
        // bare reference. The index is the path's size before the push, so {6, 7} become 0 and 1.
        const auto path = [&](int road, uint8_t lane, uint8_t way, std::vector<int> ids) {
            TrafficPath made;
            for (const int id : ids)
            {
                baked.AllWaypoints.Add(id, {id, road, lane, way, static_cast<uint8_t>(made.Waypoints.size())});
                made.Waypoints.push_back({id});
            }
            return made;
        };
        constexpr uint8_t OnLane = TrafficWaypoint::OnLanePath;
        TrafficLane entry{path(0, 0, OnLane, {1, 2})};
        // The numbers after each path are the road and lane it leads to: road 1, lane 0 by way of
        // 3 and lane 1 by way of 4.
        entry.IntersectionPaths = {{path(0, 0, 0, {3}), 1, 0, &light}, {path(0, 0, 1, {4}), 1, 1, &light}};
        baked.Roads = {{{entry}}, {{{path(1, 0, OnLane, {5}), 0, 0}, {path(1, 1, OnLane, {6, 7})}}}};
        baked.Sidewalks = {{.Waypoints = {{0, 0}, {0, 1}, {0, 2}}}};
        baked.TimeToCross = 7;
        // One entry per second of a seven-second cycle: red for 0 and 1, green for 2 to 5, yellow
        // for 6.
        baked.LightClusters.emplace_back().LightMap.Lights = {{&light, {Red, Red, Green, Green, Green, Green, Yellow}}};
        CitySpacialMap map;
        // Each cell carries its own coordinates as the ids of its two waypoints, by which a test
        // can tell the cells apart.
        for (int x = -3; x <= 3; ++x)
            for (int y = -3; y <= 3; ++y)
                map.GetOrCreateCell({x, y}).Waypoints = {{x}, {y}};
        root.AddComponent<ZeltGraph>().SetBaked(std::move(baked), std::move(map));

        AssetWriter writer;
        writer.WriteTemplate("City", root);
        root.DestroyImmediate();
        WriteAsset("City.json", writer.Files().at("City.json"));
        Graph = &Instantiate(*Catalogue::Get<ZeltGraph>("City"));
        Light = Graph->Places<TrafficLight>().at(0);
    }

    const TrafficCity& City() const { return Graph->TrafficCity(); }
    const TrafficWaypoint& Waypoint(int id) const { return City().GetWaypoint(TrafficWaypointRef{id}); }

    Ref<ZeltGraph> Graph;
    Ref<TrafficLight> Light;
    SetClock Clock;
};

TEST_F(BakedCity, LeadsFromWaypointToWaypoint)
{
    // Waypoint 2 has two ways on, hence a set. Lane 1 of road 1 has no continuation, so its last
    // waypoint 7 leads back to its first, 6.
    const std::map<int, std::set<int>> successors = {{1, {2}}, {2, {3, 4}}, {3, {5}}, {4, {6}}, {5, {1}}, {7, {6}}};
    for (const auto& [id, expected] : successors)
    {
        std::set<int> found;
        // The choice at the crossing varies; with two equally likely ways, 50 draws miss one of
        // them practically never.
        for (int draw = 0; draw < 50; ++draw)
            found.insert(City().GetNextWaypoint(Waypoint(id)).WaypointId);
        EXPECT_EQ(found, expected) << "after " << id;
        EXPECT_EQ(City().GetTrafficLight(Waypoint(id)).Get(), id == 2 ? Light.Get() : nullptr);
    }
    // The sidewalk is a ring of three: forward from index 2 comes 0, backward from 0 comes 2.
    EXPECT_EQ(City().GetNextPedestrianWaypoint(City().GetWaypoint({0, 2}), true).WaypointIndex, 0);
    EXPECT_EQ(City().GetNextPedestrianWaypoint(City().GetWaypoint({0, 0}), false).WaypointIndex, 2);
    // An unknown id falls back to waypoint 1 and reports an error instead of failing.
    EXPECT_EQ(Waypoint(12345).WaypointId, 1);
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("No waypoint with id 12345")));
}

TEST_F(BakedCity, FindsTheCellsAroundAPosition)
{
    using Cells = std::vector<std::pair<int, int>>;
    const auto around = [&](int border, int gap, std::vector<Vector3> taken = {}) {
        std::vector<const CitySpacialMap::Cell*> cells;
        Graph->SpacialMap().FillWithNeighbourCells({-49.9f, 0, 49.9f}, taken, border, gap, cells);
        Cells places;
        for (const auto* cell : cells)
            places.emplace_back(cell->Waypoints[0].WaypointId, cell->Waypoints[1].WaypointId);
        return places;
    };
    // The results fit cells of 50 with rounding towards zero: -49.9 and 49.9 both fall into cell
    // 0. A border of 1 spans -1 to 0, without its upper end, and a gap of -1 leaves nothing out.
    EXPECT_EQ(around(1, -1), (Cells{{-1, -1}, {-1, 0}, {0, -1}, {0, 0}}));
    // A border of 2 spans -2 to 1; a gap of 1 removes the cells from -1 to 1 in both directions.
    EXPECT_EQ(around(2, 1), (Cells{{-2, -2}, {-2, -1}, {-2, 0}, {-2, 1}, {-1, -2}, {0, -2}, {1, -2}}));
    // The gap of 0 removes only the centre cell. Both -50 and -99 fall into cell -1, which removes
    // (-1, 0); 900 lies outside the range and changes nothing.
    EXPECT_EQ(around(1, 0, {{-50, 0, 0}, {-99, 0, 0}, {900, 0, 0}}), (Cells{{-1, -1}, {0, -1}}));
    // Height is ignored. Seen from cell 0, 99 is in cell 1 and within a border of 2, while 100 is
    // in cell 2 and outside it.
    EXPECT_TRUE(Graph->SpacialMap().ObjectInZone(Vector3{-49, 0, 0}, Vector3{99, 500, 0}, 2));
    EXPECT_FALSE(Graph->SpacialMap().ObjectInZone(Vector3{-49, 0, 0}, Vector3{100, 0, 0}, 2));
}

TEST_F(BakedCity, LightsFollowTheClockAlsoBeforeItsStart)
{
    const TrafficStateModel model(Clock, City());
    // Each state holds the seconds to the next change and the present colour. Half seconds go to
    // the even neighbour: 2.5 counts as 2 with four seconds of green left, 3.5 as 4 with two.
    // Times wrap by 7 on both sides: 13 and -1 become 6, -12 becomes 2. Green with two seconds
    // left no longer lets traffic go.
    const std::tuple<float, TrafficLightState, bool> cases[] = {
        {0, {2, Red}, false},     {2.5f, {4, Green}, true}, {3, {3, Green}, true},  {3.5f, {2, Green}, false},
        {13, {1, Yellow}, false}, {-1, {1, Yellow}, false}, {-12, {4, Green}, true}};
    for (const auto& [seconds, state, mayGo] : cases)
    {
        Clock.Seconds = seconds;
        EXPECT_EQ(model.GetTrafficLightState(Light), state) << seconds;
        EXPECT_EQ(model.CheckTrafficLight(Waypoint(2)), mayGo) << seconds;
        EXPECT_TRUE(model.CheckTrafficLight(Waypoint(1)));
    }
    EXPECT_EQ(model.GetTrafficLightState(nullptr), (TrafficLightState{7, Green}));
    // A schedule without a change must end the search rather than send it round for ever; for
    // these six entries the result is 7.
    EXPECT_EQ(TrafficStateModel::GetNextStateTime(4, std::vector(6, Red)), 7);
}

TEST_F(BakedCity, LampsChangeOnlyNearTheRider)
{
    const TrafficStateModel model(Clock, City());
    // The map filled by the fixture holds waypoints only, so the lights are entered before the
    // controller starts.
    Graph->SpacialMap().AddLightsToSector(Graph->Places<TrafficLight>());
    Transform& rider = SceneObject::Create("Rider").GetTransform();
    TrafficCrossCollectionController controller;
    controller.Init({&model, Graph, Streams::Return(Ref(&rider))});
    const auto litAt = [&](float seconds) {
        Clock.Seconds = seconds;
        // The controller refreshes the lamps at intervals, so reading them right after setting the
        // clock would show the previous state.
        RunSeconds(1.1f);
        std::string lit;
        for (const Ref<Transform>& lamp : Light->TrafficLightGroups[0]->RequiredTransforms())
            lit += lamp->GetSceneObject().IsActive() ? '*' : '.';
        return lit;
    };
    EXPECT_EQ(litAt(0), "*...");
    EXPECT_EQ(litAt(2), "..*.");
    // With three seconds of green left the blinking lamp has already taken over.
    EXPECT_EQ(litAt(3), "...*");
    rider.SetPosition({1000, 0, 0});
    // Second 6 is yellow, but the rider is too far away, so the lamps stay as they were.
    EXPECT_EQ(litAt(6), "...*");
}

TEST_F(BakedCity, ListsItsPlacesAlsoWhileItIsSwitchedOff)
{
    // The null start point is reported and skipped. B and the shop itself both lie at the origin,
    // and only one of them is kept, which leaves two points. The package types 5 = 1 + 4 are two
    // flags and give the two names. The garage is inactive and must be listed nonetheless.
    WriteAsset("Places.json", R"({"Template": "City", "Children": [
        {"Name": "Shop", "Components": [{"Type": "DeliveryMissionBuilding", "StartPackageTypes": 5,
                                         "StartPoints": ["./A", null, "./B", "."]}],
         "Children": [{"Name": "A", "Position": [1, 0, 0]}, {"Name": "B", "Active": false}]},
        {"Active": false, "Rotation": [0, 90, 0],
         "Components": [{"Type": "GarageBuilding", "EntryInGaragePoint": "."}]}]})");
    const ZeltGraph& city = Instantiate(*Catalogue::Get<ZeltGraph>("Places"));
    RunFrames(); // the places are read when the city is started
    city.GetSceneObject().SetActive(false);
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("/Shop' has invalid reference to mission point.")));
    EXPECT_EQ(city.DeliveryMissionBuildings().at(0).Name, "Food, Documents");
    EXPECT_THAT(city.DeliveryMissionBuildings()[0].StartPoints, ElementsAre(Vector3::Right, Vector3::Zero));
    EXPECT_THAT(city.GarageBuildings().at(0)->DirectionExit(), Testing::IsNear(Vector3::Right));
    // Asked of the fixture's own city, which has no garage: the lookup also finds places of
    // another instance.
    EXPECT_THAT(Graph->BikeDeliveryMissions<GarageBuilding>(), ElementsAre(city.GarageBuildings()[0]));
}

// The samples pair a curve parameter with the length reached there, and the evenly spaced control
// points make X three times the parameter. Length 0.5 is half of the first piece, so 0.25 and X
// 0.75; 2.5 is halfway from 1 to 4, so 0.75 and X 2.25. Beyond the end the parameter is passed
// over total: 8 / 4 = 2, so X 6.
TEST(TrafficSpline, FindsThePointOfATravelledLength)
{
    const SplineSegment samples[] = {{0.5f, 1}, {1, 4}};
    const auto at = [&](float passed) {
        return TrafficSplineUtils::CubicBezierByLength(samples, {{}, {3, 0, 0}, {1, 0, 0}, {2, 0, 0}, passed, 4}).X;
    };
    EXPECT_FLOAT_EQ(at(0.5f), 0.75f);
    EXPECT_FLOAT_EQ(at(2.5f), 2.25f);
    EXPECT_FLOAT_EQ(at(8), 6);
}
}
