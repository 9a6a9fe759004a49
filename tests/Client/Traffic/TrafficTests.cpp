/*
 * Checks the rules of traffic, first on their own (where cars may appear, how long a driver waits,
 * who may cross) and then in motion. The Streets fixture builds a small city; Drive takes a car
 * from the pool, hands it the city, the lights and the right of way, and sets it off at a
 * waypoint. Frames then move the cars, while the light follows Clock.Seconds, which stands still
 * until a test sets it. Cars lock waypoints as they go, and disposing of a car has to release its
 * locks, its crossing and the hurry it caused.
 */
#include "Client/City/TrafficStateModel.h"
#include "Client/ServerTime/ClientTimeProvider.h"
#include "Client/Traffic/CarAi.h"
#include "Client/Traffic/CarSkin.h"
#include "Client/Traffic/CarSpawnSettings.h"
#include "Client/Traffic/DriverPatience.h"
#include "Client/Traffic/PedestrianAi.h"
#include "Client/Traffic/RightOfWay.h"
#include "Client/Traffic/SpawnRules.h"
#include "Engine/Base/Time.h"
#include "Engine/Physics/Collider.h"
#include "Engine/Scene/Catalogue.h"
#include "Runtime/TemplatePool.h"
#include "Support/EngineTest.h"

#include <set>

using namespace Game;
using testing::ElementsAre;

namespace
{
TEST(SpawnRules, NothingAppearsAheadOfAFastRider)
{
    // Ahead is judged by the way the viewer faces, not by the velocity: at -10 the place 50 m in
    // front is still refused. The rule starts at a speed of 10, and its edge lies slightly behind
    // the viewer, between -0.1 and -0.2 for a place 30 m to the side.
    const struct
    {
        float Speed;
        float Ahead;
        bool IsAllowed;
    } cases[] = {{9.9f, 50, true}, {10, 50, false}, {10, -0.1f, false}, {10, -0.2f, true}, {-10, 50, false}};
    for (const auto& [speed, ahead, isAllowed] : cases)
        EXPECT_EQ((SpawnViewer{{}, Vector3::Forward, {0, 0, speed}}.Allows({30, 0, ahead})), isAllowed)
            << speed << " " << ahead;
}

TEST(SpawnRules, NothingAppearsWithinTwoSecondsAheadOfABike)
{
    // Two seconds at 30 m/s are 60 m, and the limit itself is allowed.
    const SpawnViewer rider{.Forward = Vector3::Forward, .BikeSpeed = 30};
    for (const auto& [ahead, isAllowed] : {std::pair{59.0f, false}, {60, true}, {-1, true}})
        EXPECT_EQ(rider.Allows({0, 0, ahead}), isAllowed) << ahead;
}

TEST(SpawnRules, TheWalkTakesWhatIsWantedAndFree)
{
    const auto taken = [](int wanted, int count, const std::set<int>& locked) {
        std::vector<int> indices;
        TakeAtRandom(
            wanted, count, [&](int index) { return locked.contains(index); },
            [&](int index) { indices.push_back(index); });
        return indices;
    };
    for (int draw = 0; draw < 20; ++draw)
        EXPECT_EQ(taken(2, 5, {}).size(), 2);
    // Asking for more than there is takes the free indices in order; a lone candidate is taken
    // even if locked.
    EXPECT_THAT(taken(10, 6, {0, 2, 3}), ElementsAre(1, 4, 5));
    EXPECT_THAT(taken(1, 1, {0}), ElementsAre(0));
    EXPECT_THAT(taken(1, 0, {}), ElementsAre());
}

TEST(SpawnRules, SkinsAreDrawnByTheirWeights)
{
    Random::Shared().Seed(1);
    const std::vector<CarSkinData> skins{{1}, {0}, {3}};
    std::map<int, int> drawn;
    // The weights add up to 4, so index 2 gets about three draws in four. Weight 0 is not drawn,
    // and where there is nothing else the answer is -1.
    for (int draw = 0; draw < 1000; ++draw)
        ++drawn[RandomUtils::GetRandomWeightedElement(skins)];
    EXPECT_NEAR(drawn[2], 750, 50);
    EXPECT_EQ(drawn[0] + drawn[2], 1000);
    EXPECT_EQ(RandomUtils::GetRandomWeightedElement(std::vector<CarSkinData>{{0}}), -1);
}

TEST(DriverPatience, ADriverInsistsWhenOneWaitHasTakenTooLong)
{
    // The first number is the longest wait, the second how long the insistence lasts. Driving on
    // at 3 ends the first wait, so the next runs from 4: at 8 exactly 4 seconds have passed and
    // the driver still waits, at 8.1 no longer. The insistence then lasts until 11.1, so 11 goes
    // and 11.2 waits again.
    DriverPatience driver(4, 3);
    const struct
    {
        double Now;
        bool Waits;
        bool ThenDrivesOn = false;
    } steps[] = {{0, true}, {3, true, true}, {4, true}, {8, true}, {8.1, false, true}, {11, false}, {11.2, true}};
    for (const auto& [now, waits, thenDrivesOn] : steps)
    {
        EXPECT_EQ(driver.Wait(now), waits) << now;
        if (thenDrivesOn)
            driver.DriveOn();
    }
}

TEST(DriverPatience, OneBehindHurriesADriverUntilThatDrivesOn)
{
    DriverPatience driver;
    driver.Wait(0);
    // The patience of 3 behind it is measured from the driver's own wait, which began at 0.
    // Driving on does not end the hurry; Calm does.
    driver.BeHurriedBy(DriverPatience(3));
    EXPECT_TRUE(driver.Wait(3));
    EXPECT_FALSE(driver.Wait(3.1));
    driver.DriveOn();
    EXPECT_FALSE(driver.Wait(1000)) << "the line is still ahead";
    driver.Calm();
    for (const double now : {1001, 2000})
        EXPECT_TRUE(driver.Wait(now)) << now;
}

TEST(RightOfWay, LanesThatSeeACrossingsMiddleElsewhereShareIt)
{
    TrafficCity city;
    const auto path = [&](Vector3 end) {
        const int id = city.AllWaypoints.Count();
        city.AllWaypoints.Add(id, {.WaypointId = id, .Position = end});
        return TrafficPath{{{id}}};
    };
    const auto lane = [&](Vector3 end, Vector3 exit) {
        return TrafficLane{.LanePath = path(end), .IntersectionPaths = {{path(exit)}}};
    };
    // Halfway between end and exit, the first two lanes have (-3, 0) and (7.5, -7.5), almost 13 m
    // apart, yet they block each other; the third has its own point 50 m further on.
    const TrafficLane straightOn = lane({-3, 0, -12}, {-3, 0, 12});
    const TrafficLane turningOff = lane({12, 0, -3}, {3, 0, -12});
    const TrafficLane atTheNext = lane({-3, 0, 38}, {-3, 0, 62});

    RightOfWay signs(city);
    // The lane holds the crossing until the returned object is disposed of, and the hold does not
    // shut out the lane itself.
    Disposable crossing = signs.Enter(straightOn);
    EXPECT_TRUE(signs.IsFree(straightOn));
    EXPECT_FALSE(signs.IsFree(turningOff));
    EXPECT_TRUE(signs.IsFree(atTheNext));
    crossing.Dispose();
    EXPECT_TRUE(signs.IsFree(turningOff));
}

struct SetClock final : ITimeProvider
{
    double GetCurrentTime() const override { return Seconds; }
    void SetTime(DateTime) override {}

    float Seconds = 0;
};

/// Two streets that cross at (0, 100), one northwards with a light and one eastwards without. Their lanes end 10 m
/// before the middle. The light is red for ten seconds of its clock, and then green.
struct Streets : Testing::EngineTest
{
    static constexpr float LaneWidth = 4;
    static constexpr float StopLine = 90;

    Streets()
    {
        auto& light = SceneObject::Create("Light").AddComponent<TrafficLight>();
        light.Init(1);
        std::vector<LightType> schedule(20, LightType::Green);
        std::fill_n(schedule.begin(), 10, LightType::Red);
        City.LightClusters.emplace_back().LightMap.Lights = {{&light, schedule}};
        City.TimeToCross = 4;
        AddStreet(Vector3::Forward, &light);
        AddStreet(Vector3::Right, nullptr);
        // Built last, from a city that already has its lights and streets.
        Lights.emplace(Clock, City);
    }

    void AddStreet(Vector3 direction, Ref<TrafficLight> light)
    {
        // A street takes two roads, the entry and then the exit, so street n enters by road 2n.
        // Waypoint ids count up in the order of creation: street 0 has 0 to 8 up to the stop line,
        // 9 to 11 across and 12 to 51 beyond.
        const int road = static_cast<int>(City.Roads.size());
        const auto path = [&](int roadIndex, uint8_t way, int from, int to) {
            TrafficPath made;
            for (int along = from; along <= to; along += 10)
            {
                const int id = City.AllWaypoints.Count();
                City.AllWaypoints.Add(id, {id, roadIndex, 0, way, static_cast<uint8_t>(made.Waypoints.size()),
                                           LaneWidth, Vector3{0, 0.5f, 100} + direction * static_cast<float>(along)});
                made.Waypoints.push_back({id});
            }
            return made;
        };
        TrafficLane entry{path(road, TrafficWaypoint::OnLanePath, -90, -10)};
        entry.IntersectionPaths = {{path(road, 0, -10, 10), road + 1, 0, light}};
        City.Roads.push_back({{entry}});
        City.Roads.push_back({{{path(road + 1, TrafficWaypoint::OnLanePath, 10, 400)}}});
    }

    /// Of a street's lane before the crossing.
    const TrafficWaypoint& Waypoint(int street, int index) const
    {
        return City.GetWaypoint(City.Roads[2 * street].Lanes[0].LanePath.Waypoints[index]);
    }

    CarAi& Drive(const TrafficWaypoint& start, float laneShiftRatio = 0.5f, float redLightPatience = Math::Infinity)
    {
        CarAi& car = Pool.Get(Settings->CarBaseTemplate, {.ID = ++LastId,
                                                          .TrafficCity = &City,
                                                          .StateModel = &*Lights,
                                                          .TemplatePool = &Pool,
                                                          .CarPreset = {10, 3, 7, laneShiftRatio},
                                                          .CarSpawnSettings = Settings,
                                                          .RightOfWay = &Signs,
                                                          .RedLightPatience = redLightPatience});
        car.AddTo(Cars).StartDrive(start);
        return car;
    }

    std::vector<int> HeldIds() const
    {
        std::vector<int> ids;
        // An id appears once for each lock on it, so a waypoint held twice would show twice.
        for (const auto& [id, waypoint] : City.AllWaypoints)
            ids.insert(ids.end(), waypoint.CounterLock.Count(), id);
        return ids;
    }

    TrafficCity City;
    RightOfWay Signs{City};
    SetClock Clock;
    std::optional<TrafficStateModel> Lights;
    TemplatePool& Pool = SceneObject::Create("Pool").AddComponent<TemplatePool>();
    Ref<CarSpawnSettings> Settings = Catalogue::Get<CarSpawnSettings>("settings/CarSpawnSettings");
    int LastId = 0;
    // Declared last and so destroyed first, while the city, the signs and the lights that the cars
    // point to still exist.
    DisposableGroup Cars;
};

TEST_F(Streets, ACarKeepsItsPlaceInTheLane)
{
    // The shift is the ratio less 0.5, in lane widths: 0.25 gives -1 m and 1 gives 2 m. A ratio of
    // 0 means the middle, not the left edge.
    for (const auto& [ratio, lanesToTheRight] : {std::pair{0.25f, -0.25f}, {0.5f, 0}, {1, 0.5f}, {0, 0}})
    {
        const CarAi& car = Drive(Waypoint(0, 0), ratio);
        RunSeconds(4);
        EXPECT_NEAR(car.Position().X, lanesToTheRight * LaneWidth, 0.001f) << ratio;
        EXPECT_GT(car.Position().Z, 30);
        Cars.Clear();
    }
}

TEST_F(Streets, ACarWaitsAtRedAtAnyFrameRateAndHoldsThreeWaypoints)
{
    for (const int framesPerSecond : {15, 60, 144})
    {
        Clock.Seconds = 0;
        const CarAi& car = Drive(Waypoint(0, 2));
        // The frame count grows with the rate, so each round lasts 12 seconds; the clock stays at
        // 0 and the light red.
        RunFrames(12 * framesPerSecond, 1.0f / framesPerSecond);
        EXPECT_EQ(car.Speed(), 0) << framesPerSecond;
        EXPECT_NEAR(car.Position().Z, StopLine - 1, 1) << framesPerSecond;
        EXPECT_THAT(HeldIds(), ElementsAre(7, 8, 10)); // 9 lies on 8

        Clock.Seconds = 10;
        RunSeconds(3);
        EXPECT_GT(car.Position().Z, 100);
        Cars.Clear();
        EXPECT_THAT(HeldIds(), ElementsAre());
    }
    Clock.Seconds = 0;
    const CarAi& onTheLine = Drive(Waypoint(0, 8));
    RunSeconds(1);
    EXPECT_EQ(onTheLine.Position().Z, StopLine);
}

TEST_F(Streets, AHurriedDriverStopsAtRedAndThenRunsItWithThoseAhead)
{
    const CarAi& car = Drive(Waypoint(0, 8), 0.5f, 3);
    RunSeconds(2.5f);
    EXPECT_EQ(car.Position().Z, StopLine);
    RunSeconds(10);
    EXPECT_GT(car.Position().Z, 60);

    const CarAi& patient = Drive(Waypoint(0, 8));
    RunSeconds(5);
    EXPECT_EQ(patient.Position().Z, StopLine);
    // The one behind passes its patience of 3 on to the car ahead, which would otherwise go on
    // waiting at the light.
    const CarAi& behind = Drive(Waypoint(0, 4), 0.5f, 3);
    RunSeconds(20);
    EXPECT_GT(behind.Position().Z, 100) << "it waits for one that waits for the light";

    const CarAi& leftAlone = Drive(Waypoint(0, 2));
    RunSeconds(1.5f);
    CarAi& turnsOff = Drive(Waypoint(0, 2), 0.5f, 3);
    RunSeconds(0.5f);
    // Gone after half a second, it must take its hurry with it, or the car ahead would run the red
    // light.
    turnsOff.Dispose();
    RunSeconds(20);
    EXPECT_LE(leftAlone.Position().Z, StopLine);
}

TEST_F(Streets, ACarQueuesForAsLongAsItTakesAndFollowsASecondLater)
{
    CarAi& first = Drive(Waypoint(0, 7));
    const CarAi& second = Drive(Waypoint(0, 0));
    RunSeconds(30);
    const float gap =
        first.Position().Z - second.Position().Z - 2 * first.GetSceneObject().FindBelow<CarSkin>()->Nose();
    EXPECT_GT(gap, 0.5f);
    EXPECT_LT(gap, 4);

    first.Dispose();
    // The second car sets off between 0.9 and 1.2 seconds after the way is free.
    RunSeconds(0.9f);
    EXPECT_EQ(second.Speed(), 0);
    RunSeconds(0.3f);
    EXPECT_GT(second.Speed(), 0);
}

TEST_F(Streets, AtSignsOneLaneCrossesAtATimeAndACarThatGoesFreesTheWay)
{
    // Without its light, street 0 has to go by the right of way like street 1. Both cars start
    // equally far from the middle, and the one driven first goes first.
    City.Roads[0].Lanes[0].IntersectionPaths[0].TrafficLight = nullptr;
    CarAi& first = Drive(Waypoint(0, 5));
    const CarAi& second = Drive(Waypoint(1, 5));
    for (int frame = 0; frame < 600 && first.Position().Z < 109; ++frame)
    {
        ASSERT_LT(second.Position().X, -10);
        RunFrames();
    }
    RunSeconds(4);
    EXPECT_GT(second.Position().X, 10);

    CarAi& removed = Drive(Waypoint(0, 8));
    const CarAi& waiting = Drive(Waypoint(1, 8));
    RunSeconds(1);
    EXPECT_EQ(waiting.Speed(), 0);
    removed.Dispose();
    // One frame is enough here: the car waits for the crossing, not in a queue, so there is no
    // second of delay.
    RunFrames();
    EXPECT_GT(waiting.Speed(), 0);
}

TEST_F(Streets, WheelsRollAsFarAsTheCarDrives)
{
    const CarAi& car = Drive(Waypoint(0, 0));
    RunSeconds(5);
    const Transform& axle =
        car.GetSceneObject().FindBelow<CarSkin>()->GetSceneObject().FindChild("Looks/FrontAxle")->GetTransform();
    const Vector3 spoke = axle.Up();
    RunFrames();
    // The axle's height serves as the wheel's radius, so the angle turned in one frame times that
    // height must equal the way driven.
    const float radius = axle.LocalPosition().Y;
    EXPECT_NEAR(Math::Radians(Angle(spoke, axle.Up())) * radius, car.Speed() * Time::Delta(), 0.01f);
    EXPECT_GT(Cross(spoke, axle.Up()).X, 0); // its top goes forwards
}

TEST_F(Streets, CarsThatBlockEachOtherOnACrossingGetFree)
{
    Clock.Seconds = 10;
    const CarAi& northwards = Drive(Waypoint(0, 8));
    const CarAi& eastwards = Drive(Waypoint(1, 8));
    // Both find the other across their way.
    for (const CarAi* car : {&northwards, &eastwards})
        car->GetSceneObject().FindBelow<CarSkin>()->GetSceneObject().Find<BoxCollider>()->SetSize({9, 1, 4});
    RunSeconds(4.5f);
    // Proves first that they are stuck; without it the rest would also pass for cars that never
    // met.
    ASSERT_LT(northwards.Speed() + eastwards.Speed(), 0.1f);
    RunSeconds(15);
    EXPECT_GT(northwards.Position().Z, 110);
    EXPECT_GT(eastwards.Position().X, 10);
}

TEST_F(Streets, BadDataNeitherHangsNorCrashesACar)
{
    const int id = City.AllWaypoints.Count();
    // The fixture's two streets fill roads 0 to 3, so the one added next has index 4.
    City.AllWaypoints.Add(id, {.WaypointId = id, .RoadIndex = 4, .Position = {50, 0, 50}});
    City.Roads.push_back({{{{{{id}}}}}}); // a lane of one waypoint, which leads to itself
    CarAi& car = Drive(City.GetWaypoint(TrafficWaypointRef{id}));
    for (const int skin : {-1, 1000})
    {
        car.ChangeCarSkin(skin);
        RunSeconds(0.5f);
        EXPECT_EQ(car.GetSceneObject().FindAllBelow<CarSkin>().size(), 1);
    }
    EXPECT_EQ(car.Position(), (Vector3{50, 0, 50}));
}

TEST_F(Streets, APedestrianTurnsBackAtAGapHoldsOneWaypointAndPauses)
{
    TrafficSidewalk& sidewalk = City.Sidewalks.emplace_back(TrafficSidewalk{
        .Width = 1, .IsConnectionBreak = true, .StartIndexConnectionBreak = 1, .EndIndexConnectionBreak = 2});
    // The waypoints are all in place before the walker gets a pointer to one, as a growing vector
    // would move them.
    for (const Vector3 place : {Vector3{0, 0, 0}, {4, 0, 0}, {4, 0, 4}, {0, 0, 4}, {0, 0, 3.5f}})
        sidewalk.Waypoints.push_back({0, static_cast<uint16_t>(sidewalk.Waypoints.size()), place});
    const auto people = Catalogue::Get<PedestrianSpawnSettings>("settings/PedestrianSpawnSettings");
    PedestrianAi& walker =
        Pool.Get(people->PedestrianTemplates[0], {&City, &sidewalk.Waypoints[2], {2, 2, 6, 1, 0.3f}});

    // The round is closed, with 0 after 4, but for the gap between 1 and 2. From 2 the walker goes
    // to 3, skips 4 and reaches 1 by way of 0; it turns there, passes 0 again, takes 4, skips 3,
    // and turns once more at 2.
    std::vector<int> targets;
    int framesAtRest = 0;
    for (int frame = 0; frame < 1500 && targets.size() < 7; ++frame)
    {
        const Vector3 before = walker.Position();
        RunFrames();
        framesAtRest += walker.Position() == before;
        if (targets.empty() || targets.back() != walker.TargetWaypoint()->WaypointIndex)
            targets.push_back(walker.TargetWaypoint()->WaypointIndex);
        for (const PedestrianWaypoint& waypoint : sidewalk.Waypoints)
            ASSERT_EQ(waypoint.CounterLock.Count(), &waypoint == walker.TargetWaypoint());
    }
    EXPECT_THAT(targets, ElementsAre(3, 0, 1, 0, 4, 2, 3)); // of 3 and 4, the second is too near to the first
    EXPECT_GE(framesAtRest, 35);
    walker.Dispose();
    // 3 was the last target and so the one lock the walker still held.
    EXPECT_FALSE(sidewalk.Waypoints[3].CounterLock.IsLocked());
}
}
