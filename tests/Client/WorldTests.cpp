#include "Client/GameTest.h"
#include "Client/Player/Bike/PlayerBike.h"
#include "Client/Player/BikePreset.h"
#include "Client/World/Services/RidingServices.h"
#include "Client/World/WorldServices.h"
#include "Engine/Physics/Physics.h"
#include "Engine/Physics/RigidBody.h"
#include "Engine/Scene/Catalogue.h"
#include "Engine/Scene/Instantiate.h"
#include "LocalRealm/Rooms/Round.h"
#include "MetaNetwork/AuthResponses.h"
#include "RealtimeNetwork/RealtimeClient.h"
#include "RealtimeNetwork/Tree/NetworkPlayer.h"
#include "Runtime/TemplatePool.h"
#include "Shared/User/Parts/UserBikes.h"
#include "Shared/User/User.h"
#include "Workshop/Yards/OfflineRide.h"

using namespace Game;

namespace
{
using WorldTest = Testing::GameTest;
using TownTest = Testing::EngineTest;

TEST_F(WorldTest, ThePlayerSitsOnTheEquippedBikeAmongTheOthersAndTheRoomKnows)
{
    LocalRealm::RealmOptions options = RealmWithGameData();
    options.Rooms.Riders = 3;
    TheRealm.emplace(options);
    Boot();
    ASSERT_TRUE(ReachesTheWorld());
    const RidingServices& riding = The<WorldEntryPoint>().Services().Riding;
    ASSERT_TRUE(RunUntil([&] { return riding.PlayerSpawner->RemotePlayersByNetId().Count() == 4; }));
    RunSeconds(1);

    EXPECT_GT(Client().TemplatePool->IdleCount(*Catalogue::Get<PlayerCharacter>("templates/riding/Character")), 0);

    const PlayerBike& bike = *riding.LocalPlayer->Bike().Value();
    EXPECT_EQ(bike.Id(), Client().User->Bikes().EquippedBikeId().Value());
    EXPECT_TRUE(bike.Physics().IsAllWheelsGrounded().Value());

    const NetworkPlayer& me = *Client().RealtimeClient->MyNetworkPlayer().Value();
    EXPECT_EQ(me.PlayerCustomization().CustomizationParams().BikeId(), bike.Id());
    EXPECT_EQ(me.PlayerCustomization().CustomizationParams().Username().Value(), Client().User->Username().Value());
    EXPECT_LT(Distance(me.GetTransform().Position(), The<WorldEntryPoint>().Services().Scene.Start->Position()), 0.5f);
    EXPECT_EQ(The<ClientEntryPoint>().Restarter().LastNetId, me.Id());
}

TEST_F(WorldTest, WithoutARoomServerThePlayerRidesAlone)
{
    RealtimeConfigResponse dead;
    dead.Regions.Set("nowhere", {"127.0.0.1", 1, 1, "room"});
    TheRealm->SetRoomDirectory([dead] { return dead; }, [] { return RealtimeRoomsConfigResponse(); });
    Boot();
    ASSERT_TRUE(RunUntil([] { return The<LoadingScreen>().CurrentStep() == LoadingStep::ConnectingToRealtimeServer; }));
    Loop::RunFrame(5, FrameSeconds);
    RunFrames(3);
    EXPECT_EQ(The<LoadingScreen>().CurrentStep(), LoadingStep::Loaded);
    TakeErrors();
}

TEST_F(TownTest, HasGroundAndAWallInEveryDirection)
{
    Instantiate(*Catalogue::Get<SceneObject>("templates/world/Town"));
    for (int heading = 0; heading < 360; ++heading)
    {
        const Vector3 outwards = Quaternion::FromEuler(0, heading, 0) * Vector3::Forward;
        const std::optional<CastHit> wall = Physics::CastRay({Vector3::Up * 60, outwards}, 1000);
        ASSERT_TRUE(wall) << heading;
        for (float distance = wall->Distance - 0.1f; distance > 0; distance -= 9)
            ASSERT_TRUE(Physics::CastRay({Vector3::Up * 60 + outwards * distance, -Vector3::Up}, 60.1f)) << heading;
    }
}

TEST_F(TownTest, TheScriptedRidersKeepToFreeAsphaltAtARidersPace)
{
    constexpr float Step = 2;
    Instantiate(*Catalogue::Get<SceneObject>("templates/world/Town"));
    for (const LocalRealm::Round& round : LocalRealm::Round::OfTheTown())
        for (float distance = 0; distance < round.Length(); distance += Step)
        {
            const LocalRealm::Round::Place place = round.At(distance);
            SCOPED_TRACE(testing::PrintToString(std::array{place.Position.X, place.Position.Z}));
            const Vector3 above = place.Position + Vector3::Up;
            ASSERT_FALSE(Physics::CastSphere({above, place.Heading}, 0.9f, Step));
            // Pavement and grass lie centimetres lower.
            ASSERT_NEAR(Physics::CastRay({above, Vector3::Down}, 2).value().Distance, 1, 0.005f);
            ASSERT_GT(place.Speed, 5);
            ASSERT_LT(place.Speed * place.Speed * std::abs(place.Curvature), 6) << "metres a second squared, sideways";
        }
}

TEST_F(TownTest, EveryJumpCanBeTakenAtFullThrottleOnTheFirstBike)
{
    struct Run
    {
        const char* Name;
        Vector3 Start;
        float Heading;
        float Metres;
    };
    const Run runs[] = {{"avenue", {5.5f, 0, -160}, 0, 120},   {"two tables", {32, 0, -10}, 180, 130},
                        {"humps", {50, 0, -10}, 180, 130},     {"big table", {70, 0, 5}, 180, 140},
                        {"containers", {92, 0, 60}, 180, 200}, {"launch", {115, 0, 5}, 180, 145},
                        {"pond", {-78, 0, 5}, 180, 160}};
    Instantiate(*Catalogue::Get<SceneObject>("templates/world/Town"));
    OfflineRide& ride = Instantiate(*Catalogue::Get<OfflineRide>("templates/yard/OfflineRide"));
    for (const Run& run : runs)
    {
        ride.Init({.Position = run.Start, .Rotation = Quaternion::FromEuler(0, run.Heading, 0)});
        ride.ChangeBike(*Catalogue::Get<BikePreset>("bikes/Courier"));
        BikePhysics& bike = ride.Player().Bike().Value()->Physics();
        RunSeconds(0.3f);
        ride.PhysicsInputHandler().BlockInput();
        bike.SetInput({.DriveAxes = {0, 1}});

        const auto covered = [&] { return Distance(bike.Rigidbody().Position(), run.Start); };
        float secondsInAir = 0;
        for (int frame = 0; frame < 1000 && covered() < run.Metres && !bike.IsCrashed().Value(); ++frame)
        {
            RunFrames();
            secondsInAir += bike.IsAnyWheelGrounded().Value() ? 0 : FrameSeconds;
        }
        EXPECT_GE(covered(), run.Metres) << run.Name;
        EXPECT_GT(secondsInAir, 0.5f) << run.Name;
        ride.Dispose();
    }
}
}
