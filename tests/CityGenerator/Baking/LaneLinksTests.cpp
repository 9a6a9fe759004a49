/*
 * Checks how lanes are joined where roads meet, and what the traffic check reports about the
 * result. A test lays roads in the fixture's graph, bakes them, and then reads either the ways
 * stored at a node or the lanes and lights of the baked city. The graph is shared by all steps of
 * a test, so a new layout needs ClearGraph first unless it is meant to add to the old one.
 */
#include "CityGenerator/Baking/LaneLinks.h"

#include "../Graph/GraphTest.h"
#include "CityGenerator/Baking/TrafficBaker.h"
#include "CityGenerator/Checking/CityCheck.h"
#include "Engine/Base/Format.h"

using namespace Game;
using namespace Game::CityGenerator;
using namespace Testing;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace
{
class LaneLinks : public GraphTest
{
protected:
    // Baking also leaves its ways in the graph's nodes, which is why WaysFromSouth can ignore the
    // returned city.
    TrafficCity Bake()
    {
        RegenerateTrafficData(Graph);
        BuildTrafficData(Graph);
        return BakeTraffic(Graph, {Graph.Rules}).City;
    }

    static std::vector<std::string> FindingsIn(const TrafficCity& city)
    {
        std::vector<std::string> texts;
        for (const Finding& finding : CheckTraffic(city))
            texts.push_back(finding.Text);
        return texts;
    }

    /// The ways of those who come from the south, in the order they were made: "1N0" leads from the second lane from
    /// the edge northwards into the outermost.
    std::string WaysFromSouth(int ownLanes, int otherLanes, bool isLinkedFirst = true)
    {
        Graph.ClearGraph();
        // The order of laying matters: ways made for the road linked first are already there when
        // the second one gets its own, and may block some of them.
        if (!isLinkedFirst)
            Lay({{0, -100}, {0, 0}, {0, 100}}, Lanes(ownLanes));
        Lay({{-100, 0}, {0, 0}, {100, 0}}, Lanes(otherLanes));
        if (isLinkedFirst)
            Lay({{0, -100}, {0, 0}, {0, 100}}, Lanes(ownLanes));
        Bake();
        // Counts lanes from the edge inwards, at 3 to a lane. With 4 lanes an offset of 4.5 gives
        // 2 - 1 - 1 = 0, the outermost, and 1.5 gives 1. A single lane is always 0.
        const auto laneOf = [](float offset, int lanes) {
            return lanes == 1 ? 0 : lanes / 2 - 1 - Math::FloorToInt(std::abs(offset) / 3);
        };
        std::string ways;
        for (const ZeltIntersectionRoute& way : Node({0, 0}).IntersectionRoutes)
        {
            // The node lies at the origin, so comparing Z with the size of X tells the side: (1.5,
            // -10) is south because -10 < -1.5. FinalRoutePoint serves as the start of the way,
            // the last waypoint as its end.
            const Vector3 from = way.FinalRoutePoint;
            const Vector3 to = way.Route.Waypoints.back();
            const bool isStraight = to.Z > std::abs(to.X);
            if (from.Z < -std::abs(from.X))
                ways += Format("{0}{1}{2} ", laneOf(from.X, ownLanes), isStraight ? 'N' : (to.X > 0 ? 'E' : 'W'),
                               isStraight ? laneOf(to.X, ownLanes) : laneOf(to.Z, otherLanes));
        }
        return ways;
    }
};

TEST_F(LaneLinks, EachLaneTakesTheWaysThatSuitItsPlace)
{
    EXPECT_EQ(WaysFromSouth(2, 2), "0E0 0N0 0W0 ");
    // Two lanes arrive from the south: the outer one turns right or goes straight on, the inner
    // one goes straight on or turns left.
    EXPECT_EQ(WaysFromSouth(4, 2), "0E0 0N0 1N1 1W0 ");
    EXPECT_EQ(WaysFromSouth(2, 4), "0E1 0E0 0N0 0W0 ");
    EXPECT_EQ(WaysFromSouth(4, 1), "0E0 1E0 0N0 1N1 ") << "not into the one-way road";
    EXPECT_EQ(WaysFromSouth(1, 4), "0E1 0N0 0W0 ");
    EXPECT_EQ(WaysFromSouth(6, 4), "0E0 1E1 1N1 2N2 2W1 ");
    EXPECT_EQ(WaysFromSouth(6, 4, false), "0E0 1N1 2N2 2W1 ") << "the others would cross ways that are there";
    // The rule outlives the ClearGraph in WaysFromSouth, so both calls below run on the left.
    Graph.Rules.LeftHandTraffic = true;
    EXPECT_EQ(WaysFromSouth(2, 2), "0W0 0N0 0E0 ");
    EXPECT_EQ(WaysFromSouth(2, 4), "0W1 0W0 0N0 0E0 0E1 ");
}

TEST_F(LaneLinks, ARingOfConnectorsIsOneRoundInEachLaneHoweverItsRoadsRun)
{
    for (const bool isLeftHand : {false, true})
        for (const int lanes : {1, 2, 4})
        {
            Graph.ClearGraph();
            Graph.Rules.LeftHandTraffic = isLeftHand;
            Lay({{0, 0}, {100, 0}, {100, 100}}, Lanes(lanes));
            // One-way roads have to run head to tail to make a ring, so the second road starts
            // where the first ends. With lanes both ways it starts at the same corner as the first
            // instead, and the ring must still close.
            Lay(lanes == 1 ? std::vector<Vector2>{{100, 100}, {0, 100}, {0, 0}}
                           : std::vector<Vector2>{{0, 0}, {0, 100}, {100, 100}},
                Lanes(lanes));
            const TrafficCity city = Bake();
            for (const TrafficLane& lane : city.Roads[0].Lanes)
            {
                const TrafficWaypoint* start = &city.GetWaypoint(lane.LanePath.Waypoints[0]);
                const TrafficWaypoint* at = start;
                int steps = 0;
                // Follows the lane until it is back at its first waypoint. The last hop is not
                // counted, as the comparison with start ends the loop first. A round that does not
                // close stops at 100 steps, which the range of 36 to 60 then rejects.
                do
                {
                    const TrafficWaypoint* next = &city.GetNextWaypoint(*at);
                    ASSERT_LT(Distance(at->Position, next->Position), 17) << lanes << " lanes, left " << isLeftHand;
                    at = next;
                } while (at != start && ++steps < 100);
                EXPECT_NEAR(steps, 48, 12);
            }
        }
}

TEST_F(LaneLinks, ARoadWithoutEnoughLightsOrThatDoesNotFitItsConnectorIsAnError)
{
    // Four lanes mean two towards the junction, and a stop sign does not provide for both, so the
    // road gets no ways at all there.
    RoadSettings signed4 = Lanes(4);
    signed4.LightType = RoadLightType::StopSign;
    const ZeltRoad& road = Lay({{0, -100}, {0, 0}}, signed4);
    Lay({{-100, 0}, {0, 0}, {100, 0}});
    Bake();
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("In V0V1, error: expected a light or a sign for 2 lanes")));
    EXPECT_THAT(road.Routes.Right, IsEmpty());

    Graph.ClearGraph();
    RoadSettings wide = Lanes(2);
    wide.LaneWidth = 6;
    // The roads meet end to end at (0, 0), four lanes against two wider ones, so the lanes cannot
    // be paired.
    Lay({{0, -100}, {0, 0}}, Lanes(4));
    Lay({{0, 0}, {0, 100}}, wide);
    Bake();
    EXPECT_THAT(TakeErrors(), ElementsAre("Regenerate road V1V2"));
}

TEST_F(LaneLinks, TheCheckFindsDeadEndsPartedNetsAndCrossingGreens)
{
    // A plain ring has one round in each direction and no link between them.
    Lay({{0, 0}, {100, 0}, {100, 100}, {0, 100}, {0, 0}});
    EXPECT_THAT(FindingsIn(Bake()), Contains(HasSubstr("no round trip"))) << "nowhere to turn round";

    // The second ring shares the side from (0, 0) to (0, 100). Its ends become junctions of three
    // roads, where cars can change from one round to the other.
    Lay({{0, 0}, {-100, 0}, {-100, 100}, {0, 100}});
    TrafficCity city = Bake();
    EXPECT_THAT(FindingsIn(city), IsEmpty());
    std::vector<LightSettings>& lights = city.LightClusters.at(0).LightMap.Lights;
    // With the same colours both lights are green at once. The finding counts lights from 1, the
    // list from 0.
    lights[1].Colors = lights[0].Colors;
    EXPECT_THAT(FindingsIn(city), ElementsAre("the lights 1 and 2 let cars cross each other's way"));

    // The new road ends at (200, 0) with nothing beyond: its outward lane has no exit and its
    // inward lane no entry. Baking afresh also drops the colours altered above, so only these two
    // findings remain.
    Lay({{100, 0}, {200, 0}});
    EXPECT_THAT(FindingsIn(Bake()), ElementsAre("nothing leads into lane 0 of V1V6", "lane 1 of V1V6 leads nowhere"));
}
}
