#include "Client/Bike/OfflineRideTest.h"
#include "Client/CameraSystem/CameraDistanceCuller.h"
#include "Client/Player/Bike/BikePolygonDetector.h"
#include "Client/Player/Bike/DistanceWatcher.h"
#include "Client/UI/Windows/KeyFocus.h"

namespace Testing
{
namespace
{
using testing::ElementsAre;
using testing::IsEmpty;
using enum RespawnPointData::PointType;

struct RespawnTest : OfflineRideTest
{
    RespawnTest()
    {
        std::ignore = TheRide.Player().Respawned().Subscribe([this](const std::string& why) { Told.push_back(why); });
    }

    Vector3 Place() const { return Bike().Rigidbody().Position().WithY(0); }
    std::vector<std::string> TakeTold() { return std::exchange(Told, {}); }

    template <class T>
    T& Add(const std::string& text)
    {
        WriteAsset("templates/Thing.json", text);
        return *Instantiate(*Catalogue::Get<SceneObject>("templates/Thing")).Find<T>();
    }

    template <class Stream>
    void Note(const Stream& stream, const char* word)
    {
        std::ignore = stream.Subscribe([this, word] { Told.push_back(word); });
    }

    std::vector<std::string> Told;
};

TEST_F(RespawnTest, PointsAreFoundByCellThenByDistanceAndByTypeOnlyWhileActive)
{
    const auto at = [](float x, RespawnPointData::PointType type = Basic, std::string tag = {}) {
        return RespawnPointData{{{x, 0, 0}}, type, tag};
    };
    CustomRespawner respawner;
    respawner.Init({.Player = &TheRide.Player(),
                    .Points = {at(23), at(41), at(300), at(-200, Campaign, "RESCUE"), at(-100, Campaign, "other")}});
    EXPECT_EQ(respawner.GetClosestRespawnPoint({38, 0, 0})->Position().X, 23);
    EXPECT_EQ(respawner.GetClosestRespawnPoint({200, 0, 0})->Position().X, 300);
    EXPECT_EQ(respawner.GetRespawnPoint(Race), nullptr);

    respawner.SetRespawnPointsOfTypeActive(Campaign, false);
    respawner.RespawnToSpawnPointOfType(Campaign, "", {290, 0, 0});
    EXPECT_EQ(Place().X, 300);
    respawner.SetRespawnPointsOfTypeWithTagActive(Campaign, "rescue", true);
    respawner.RespawnToSpawnPointOfType(Campaign, "", {290, 0, 0});
    EXPECT_EQ(Place().X, -200);
}

TEST_F(RespawnTest, OnlyARequestedResetIsCalledOffByDrivingOn)
{
    ReactiveCommand<> pedal;
    CustomRespawner respawner;
    respawner.Init({.Player = &TheRide.Player(), .Points = {{{{50, 0, 0}}}}});
    auto& resetter = dynamic_cast<BikeCrashAutoResetter&>(TheRide.Resetter());
    resetter.Dispose();
    resetter.Init({&TheRide.Player(), &respawner, pedal});
    std::vector<float> countdown;
    std::ignore = resetter.Countdown().Subscribe([&](float seconds) { countdown.push_back(seconds); });

    resetter.ResetBikeRoadSide();
    RunSeconds(2.9f);
    pedal.Execute();
    RunSeconds(1);
    EXPECT_THAT(TakeTold(), IsEmpty());
    EXPECT_THAT(countdown, ElementsAre(3, 0));

    Bike().CrushBike();
    RunSeconds(1);
    pedal.Execute();
    resetter.ResetBikeRoadSide();
    InputWith({Key::R});
    InputWith({});
    EXPECT_THAT(TakeTold(), IsEmpty());
    RunSeconds(1);
    EXPECT_THAT(TakeTold(), ElementsAre("bike_crashed"));
    EXPECT_NEAR(Place().X, 50, 0.1f);

    // Someone else, such as a garage, is quicker.
    Bike().CrushBike();
    respawner.Respawn({}, {}, "garage");
    RunSeconds(3);
    EXPECT_THAT(TakeTold(), ElementsAre("garage"));
    resetter.Dispose();
}

TEST_F(RespawnTest, WhoFallsOffTheWorldIsPutBackOnTheRoad)
{
    Bike().ResetState({5000, -149, 5000}, {});
    RunSeconds(6);
    EXPECT_THAT(TakeTold(), ElementsAre("restricted_area_reached"));
    EXPECT_GT(Bike().Rigidbody().Position().Y, -1);
}

TEST_F(RespawnTest, TheResetKeyStandsTheBikeWhereItIsAndWithShiftWhereItBegan)
{
    InputWith({Key::W});
    RunSeconds(2);
    const Vector3 place = Place();
    InputWith({Key::R});
    EXPECT_THAT(Place(), IsNear(place, 1));
    EXPECT_LT(Bike().SpeedKilometersPerHour(), 2);
    RunSeconds(1);
    InputWith({Key::Shift, Key::R});
    EXPECT_THAT(Place(), IsNear(Vector3::Zero, 0.1f));
}

TEST_F(RespawnTest, TheResetKeyFreesABikeFromAWallAndFromBetweenTwoHouses)
{
    const auto ridesOn = [this] {
        InputWith({Key::R});
        const Vector3 place = Place();
        InputWith({Key::W});
        RunSeconds(1.5f);
        return Distance(Place(), place) > 4;
    };
    AddBox({0, 2, 21.7f}, {30, 4, 1});
    Bike().ResetState({0, 0, 20}, {});
    EXPECT_TRUE(ridesOn());
    EXPECT_GT(Place().Z, 10) << "it is only turned";

    // Too narrow to turn, and too short to ride off.
    AddBox({99, 2, 50}, {1, 4, 20});
    AddBox({101, 2, 50}, {1, 4, 20});
    AddBox({100, 2, 54}, {3, 4, 1});
    AddBox({100, 2, 48.6f}, {3, 4, 1});
    Bike().ResetState({100, 0, 52}, {});
    EXPECT_TRUE(ridesOn());
    EXPECT_LT(Place().X, 90) << "it is on the road";
}

TEST_F(RespawnTest, AfterACrashTheBikeFacesItsWayWithAFreeViewIfThereIsAPlaceForThat)
{
    std::optional<Vector3> wayAhead;
    CustomRespawner respawner;
    const Quaternion back = Quaternion::FromEuler(0, 180, 0);
    respawner.Init({.Player = &TheRide.Player(),
                    .Points = {{{{0, 0, 0}}}, {{{0, 0, 15}}}, {{{7, 0, 0}, back}}, {{{7, 0, 15}, back}}},
                    .WayAhead = [&] { return wayAhead; }});
    const auto placeAfterCrash = [&](Vector3 crash = {2, 0, 1}, Vector3 heading = {}) {
        respawner.RespawnToClosestRoad("", crash, heading);
        return Place();
    };
    // Not past what he had yet to reach.
    EXPECT_THAT(placeAfterCrash({2, 0, 10}, Vector3::Forward), IsNear(Vector3::Zero, 0.1f));
    EXPECT_THAT(placeAfterCrash({2, 0, 5}, Vector3::Back), IsNear(Vector3{7, 0, 15}, 0.1f));
    EXPECT_THAT(placeAfterCrash(), IsNear(Vector3::Zero, 0.1f));
    wayAhead = {0, 0, -100};
    EXPECT_THAT(placeAfterCrash(), IsNear(Vector3{7, 0, 0}, 0.1f));
    AddBox({7, 1, -4}, {2, 2, 4});
    EXPECT_THAT(placeAfterCrash(), IsNear(Vector3{7, 0, 15}, 0.1f));
}

TEST_F(RespawnTest, AStopDetectorTellsOfStopsInsideAndOfNoneAfterACrashHasCarriedTheBikeOut)
{
    auto& zone = Add<BikeStopDetector>(R"({ "Position": [0, 0, 50], "Layer": "Detector", "Components": [
        { "Type": "BoxCollider", "Size": [10, 6, 10], "IsTrigger": true },
        { "Type": "BikeColliderDetector" }, { "Type": "BikeStopDetector" }] })");
    zone.Init({});
    Note(zone.ObserveBikeEnter(), "enter");
    Note(zone.ObserveBikeExit(), "exit");
    Note(zone.OnBikeStopped(), "stop");
    Bike().ResetState({0, Bike().Rigidbody().Position().Y, 50}, {});
    RunSeconds(0.5f);
    EXPECT_THAT(TakeTold(), ElementsAre("stop", "enter"));

    DisposableSlot window;
    window = KeyFocus::Take();
    window.Clear();
    EXPECT_THAT(TakeTold(), IsEmpty()) << "a declined offer would come again for ever";
    const Vector3 inside = Bike().Rigidbody().Position();
    Bike().ResetState(inside + Vector3::Right * 20, {});
    RunSeconds(0.5f);
    window = KeyFocus::Take();
    Bike().ResetState(inside, {});
    RunSeconds(0.5f);
    EXPECT_THAT(TakeTold(), ElementsAre("exit", "enter"));
    window.Clear();
    EXPECT_THAT(TakeTold(), ElementsAre("stop"));

    Bike().CrushBike();
    Bike().Rigidbody().SetVelocity({0, 2, 15});
    RunSeconds(4);
    EXPECT_THAT(TakeTold(), ElementsAre("exit", "bike_crashed"));
}

TEST_F(RespawnTest, AnOutlineReachesFromAMetreBelowItAndLosesAPlayerWithoutABike)
{
    const auto square = [](float y) { return std::vector<Vector3>{{-9, y, -9}, {9, y, -9}, {9, y, 9}, {-9, y, 9}}; };
    BikePolygonTracker zone;
    BikePolygonDetector above;
    zone.Init({square(0.5f), &TheRide.Player()});
    above.Init({square(1.5f), &TheRide.Player()});
    Note(zone.OnBikeStop(), "stop");
    Note(zone.OnBikeExit(), "exit");
    RunSeconds(1.1f);
    EXPECT_THAT(TakeTold(), ElementsAre("stop"));
    EXPECT_FALSE(above.IsInside());
    TheRide.Player().Dispose();
    RunSeconds(1);
    EXPECT_THAT(TakeTold(), ElementsAre("exit"));
}

TEST_F(RespawnTest, DistanceIsCountedInStepsFromEachRespawn)
{
    float counted = 0;
    std::ignore = Game::Bike::DistanceWatcher(10, &TheRide.Player()).StartWatching().Subscribe([&](float step) {
        counted += step;
    });
    for (const float expected : {0, 20, 40})
    {
        InputWith({Key::W});
        ASSERT_TRUE(RunUntil([&] { return Bike().TotalDistance().Value() > 25; }, FrameSeconds));
        EXPECT_EQ(counted, expected);
        TheRide.Resetter().ResetBikeSamePlace();
    }
}

TEST_F(RespawnTest, TheCullerSwitchesItsAnchorByTheCamerasDistance)
{
    auto& culler =
        Add<CameraDistanceCuller>(R"({ "Components": [{ "Type": "CameraDistanceCuller", "Anchor": "." }] })");
    Transform& camera = SceneObject::Create("Viewer").GetTransform();
    culler.Init({&camera});
    for (const auto& [metres, isShown] : {std::pair(50.0f, false), {49.9f, true}})
    {
        camera.SetPosition({metres, 0, 0});
        RunSeconds(1.05f);
        EXPECT_EQ(culler.GetSceneObject().IsActive(), isShown) << metres;
    }
}
}
}
