#include "Client/Bike/OfflineRideTest.h"
#include "Client/CameraSystem/WorldCamera.h"
#include "Client/Player/Bike/BikeFastBrakeController.h"
#include "Client/Player/BikePreset.h"
#include "Client/Player/Character/PlayerCharacter.h"
#include "Client/UI/BikeControls/BikeInputUi.h"
#include "Client/UI/BikeControls/DragSensors.h"
#include "Client/UI/BikeControls/TurnWidget.h"
#include "Engine/Base/Random.h"
#include "Engine/Canvas/Image.h"
#include "Engine/Canvas/UiRect.h"
#include "Engine/Input/Input.h"
#include "Engine/Rendering/Camera.h"
#include "Engine/Rendering/Visuals/Ribbons.h"
#include "Engine/Scene/Scene.h"
#include "Workshop/Script/ScriptPlayer.h"
#include "Workshop/Yards/OfflineRide.h"
#include "Workshop/Yards/TestBikeSceneEntryPoint.h"

namespace Testing
{
namespace
{
TEST_F(OfflineRideTest, KeysAndSticksBecomeAxes)
{
    EXPECT_EQ(InputWith({Key::W, Key::A, Key::Space}), (BikeInputSnapshot{{-1, 1}, -1}));
    EXPECT_EQ(InputWith({Key::S, Key::D, Key::X}), (BikeInputSnapshot{{1, -1}, 1}));
    EXPECT_EQ(InputWith({Key::W, Key::S, Key::A, Key::D, Key::Space, Key::X}), BikeInputSnapshot());

    InputWith({});
    Input::Send::Pressure(Key::LeftStickRight, 0.6f);
    RunFrames(2);
    EXPECT_NEAR(Bike().Input().DriveAxes.X, 0.55f, 0.1f);

    TheRide.Controls().GetTurnWidget().ChangeSensitivity(ControlType::Buttons, 0);
    InputWith({Key::D});
    for (int frame = 0; frame < 3; ++frame, RunFrames())
        EXPECT_FLOAT_EQ(Bike().Input().DriveAxes.X, 0.8f);

    TheRide.Controls().SetButtonsEnabled(false, {BikeControlsTypes::Accelerate});
    EXPECT_EQ(InputWith({Key::W}), BikeInputSnapshot());
}

TEST_F(OfflineRideTest, EachFormOfSteeringWorksWithTheMouse)
{
    const Vector2 throttle = PlaceOf("Throttle").Center();
    EXPECT_EQ(InputWithMouseAt(throttle, throttle), Throttle);
    const Vector2 left = PlaceOf("Steering/Buttons/Left").Center();
    EXPECT_EQ(InputWithMouseAt(left, left), (BikeInputSnapshot{{-1, 0}}));

    TheRide.Controls().GetTurnWidget().SelectedControlType(ControlType::Joystick);
    const Rect pad = PlaceOf("Steering/Joystick/Area");
    EXPECT_EQ(InputWithMouseAt(pad.Center(), pad.Center() + Vector2{400, 400}), (BikeInputSnapshot{{1, 0}, -1}));
    EXPECT_EQ(InputWithMouseAt(pad.Center(), pad.Center() + Vector2{0, pad.Size().Y / 5}).WheelsAxis, 0);

    TheRide.Controls().GetTurnWidget().SelectedControlType(ControlType::Slider);
    const Rect bar = PlaceOf("Steering/Slider/Area");
    EXPECT_NEAR(InputWithMouseAt(bar.Center(), bar.Center() - Vector2{bar.Size().X / 4, 0}).DriveAxes.X, -0.5f, 0.02f);
    const Vector2 wheelie = PlaceOf("Steering/Slider/Wheelie").Center();
    EXPECT_EQ(InputWithMouseAt(wheelie, wheelie), (BikeInputSnapshot{{}, -1})) << "its wheel buttons do not steer";
    EXPECT_EQ(InputWith({}), BikeInputSnapshot());
    EXPECT_EQ(InputWith({Key::D, Key::Space}), (BikeInputSnapshot{{1, 0}, -1})) << "keys work beside any form";
}

TEST_F(OfflineRideTest, AThumbGoesOnSteeringWhateverAnotherFingerPresses)
{
    TheRide.Controls().GetTurnWidget().SelectedControlType(ControlType::Slider);
    const Rect bar = PlaceOf("Steering/Slider/Area");
    const Vector2 thumb = bar.Center() + Vector2{bar.Size().X / 4, 0};
    Input::Send::Finger(1, TouchPhase::Began, thumb);
    for (const Vector2 other : {PlaceOf("Steering/Slider/Wheelie").Center(), bar.Center()})
        for (const TouchPhase phase : {TouchPhase::Began, TouchPhase::Ended})
        {
            Input::Send::Finger(2, phase, other);
            RunFrames(2);
            EXPECT_NEAR(Bike().Input().DriveAxes.X, 0.5f, 0.02f);
        }
    Input::Send::Finger(1, TouchPhase::Ended, thumb);
    RunFrames(2);
    EXPECT_EQ(Bike().Input(), BikeInputSnapshot());
}

TEST_F(OfflineRideTest, AControlIgnoresPressesDuringItsCooldown)
{
    const BikeInputButton nitro(BikeControlsTypes::Nitro, nullptr, 0.5f);
    InputWith({Key::E});
    EXPECT_TRUE(nitro.IsPressed());
    InputWith({Key::E});
    EXPECT_FALSE(nitro.IsPressed());
    RunSeconds(0.5f);
    EXPECT_TRUE(nitro.IsPressed());
}

TEST_F(OfflineRideTest, DragSensorsTellASwipeFromATap)
{
    SceneObject& area = SceneObject::Create("Area", &TheRide.Controls().GetSceneObject());
    const Vector2 middle = area.AddComponent<UiRect>().WorldRect().Center();
    area.AddComponent<Image>();
    float moved = 0;
    std::vector<float> swipes;
    std::ignore = area.AddComponent<RawInputSource>().OnMoveX().Subscribe([&](float pixels) { moved += pixels; });
    const auto& sensor = area.AddComponent<UIDragHandler>();
    std::ignore = sensor.OnUpFinger().Subscribe([&] { swipes.push_back(0); });
    std::ignore = sensor.OnUpFingerAfterDrag().Subscribe([&](float pixels) { swipes.push_back(pixels); });

    for (const float pixels : {19.0f, -20.0f, 19.0f})
        InputWithMouseAt(middle, middle + Vector2{pixels, 0});
    InputWith({});
    EXPECT_THAT(swipes, testing::ElementsAre(0, -20, 0));
    EXPECT_EQ(moved, 18);
}

TEST_F(OfflineRideTest, BrakingInAStopAreaAboveTwentyStopsTheBikeDeadOnce)
{
    ReactiveCommand<StopAreaType> areas;
    int brakes = 0;
    const auto brake = [&] {
        ++brakes;
        return TheRide.PhysicsInputHandler().FastBrake();
    };
    const BikeFastBrakeController controller(areas, brake, &TheRide.Player());
    InputWith({Key::S});
    for (const auto& [speed, expected] : {std::pair(20.0f, 0), {20.1f, 1}})
    {
        Bike().Rigidbody().SetVelocity({0, 0, speed / KilometersPerHourPerMeterPerSecond});
        areas.Execute(StopAreaType::Garage);
        EXPECT_EQ(brakes, expected) << speed;
    }
    RunFrames(2);
    EXPECT_LT(Bike().SpeedKilometersPerHour(), 1);
    EXPECT_TRUE(InputWith({Key::W}).FastBraking);
    RunSeconds(0.85f);
    EXPECT_TRUE(Bike().Input().FastBraking);
    RunSeconds(0.2f);
    EXPECT_EQ(Bike().Input(), Throttle);

    RunSeconds(1.5f);
    InputWith({Key::S});
    RunFrames(4);
    EXPECT_GT(Bike().SpeedKilometersPerHour(), 20);
    EXPECT_EQ(brakes, 1);
}

TEST_F(OfflineRideTest, TheEndOfAFastBrakeLeavesALaterLockAlone)
{
    BikePhysicsInputHandler& handler = TheRide.PhysicsInputHandler();
    handler.FastBrake();
    RunSeconds(0.5f);
    handler.LockBike({}); // as on a race's grid
    RunSeconds(1);
    EXPECT_TRUE(handler.IsInputBlocked());
    handler.ReleaseBikeLock();
    EXPECT_FALSE(handler.IsInputBlocked());
}

TEST_F(OfflineRideTest, TheCameraStaysWithAThrownRiderAndIsBehindTheBikeAgainAtTheReset)
{
    const PlayerCharacter& rider = *TheRide.Player().Character().Value();
    const auto behind = [&] { return Eye().GetTransform().Position() - Bike().Rigidbody().Position(); };
    const Vector3 atTheStart = behind();
    InputWith({Key::W});
    RunSeconds(5);
    InputWith({});
    Bike().CrushBike();
    Bike().Rigidbody().SetVelocity({}); // as at a low barrier

    float farthest = 0;
    for (int frame = 0; !rider.IsOnBike().Value(); ++frame, RunFrames())
    {
        ASSERT_LT(frame, 300);
        const Vector3 hips = rider.CameraTarget().Position();
        farthest = std::max(farthest, Distance(hips, Bike().Rigidbody().Position()));
        ASSERT_TRUE(Eye().Sees(hips, 0));
        ASSERT_LT(Distance(hips, Eye().GetTransform().Position()), 10);
    }
    EXPECT_GT(farthest, 10) << "or following the bike would have done";
    EXPECT_THAT(behind(), IsNear(atTheStart, 0.3f));
}

TEST_F(OfflineRideTest, ARiderWhoHasWalkedAwayMountsOnTheSeat)
{
    PlayerCharacter& rider = *TheRide.Player().Character().Value();
    rider.GetTransform().SetPosition({-4, 0, 0});
    rider.SetOnBike(false);
    RunSeconds(1);
    EXPECT_EQ(TheRide.GetWorldCamera().CurrentMode(), CameraModes::Character);
    EXPECT_NEAR(Eye().GetTransform().Position().X, -4, 0.2f);
    rider.SetOnBike(true);
    EXPECT_THAT(TheRide.Player().WorldPosition(), IsNear(Vector3::Zero, 0.2f));
}

TEST_F(OfflineRideTest, TheCameraTrailsTheBikeWidensWithSpeedAndIgnoresAFlip)
{
    const float narrow = Eye().FieldOfView;
    InputWith({Key::W, Key::D});
    RunSeconds(3);
    InputWith({Key::W});
    RunSeconds(1.5f);
    const Vector3 heading = Bike().Velocity().Normalized();
    EXPECT_GT(Eye().FieldOfView, narrow + 5);
    EXPECT_LT(Angle(Eye().GetTransform().Forward().WithY(0), heading), 1);

    RigidBody& body = Bike().Rigidbody();
    body.SetPose(body.Position().WithY(30), body.Rotation());
    RunFrames(30);
    const float atTakeOff = Eye().FieldOfView;
    InputWith({Key::Space, Key::A});
    for (int frame = 0; frame < 80; ++frame, RunFrames())
    {
        ASSERT_LT(Angle(Eye().GetTransform().Forward().WithY(0), heading), 1) << frame;
        ASSERT_TRUE(Eye().Sees(Bike().Rigidbody().Position(), 1)) << frame;
    }
    EXPECT_EQ(Eye().FieldOfView, atTakeOff);

    const CameraPresets& presets = TheRide.GetWorldCamera().ActivePresetsCollection();
    for (const int expected : {1, 2, 0})
    {
        InputWith({Key::C});
        EXPECT_EQ(presets.ActivePresetIndex, expected);
    }
}

TEST_F(OfflineRideTest, TheCameraGlidesToANewTargetAndFollowsItWithoutABike)
{
    TheRide.Player().Dispose();
    ASSERT_FALSE(TheRide.Player().Bike().Value());
    Transform& walker = SceneObject::Create("Walker").GetTransform();
    walker.SetPose({20, 0, 0}, Quaternion::FromEuler(0, 90, 0));
    Scene::FindAnywhere<CameraFollow>()->SetFollowTarget(&walker);

    const auto degreesOff = [&] { return Angle(Eye().GetTransform().Forward().WithY(0), walker.Forward()); };
    RunFrames();
    EXPECT_GT(degreesOff(), 60);
    RunSeconds(6);
    EXPECT_LT(degreesOff(), 5);
    EXPECT_LT(Distance(Eye().GetTransform().Position(), walker.Position()), 8);
}

TEST_F(OfflineRideTest, TheCameraStaysInFrontOfAWallAndComesBack)
{
    const Transform& eye = Eye().GetTransform();
    const Vector3 free = eye.Position();
    AddBox({0, 5, -2.5f}, {0.3f, 10, 0.3f});
    RunSeconds(0.2f);
    EXPECT_THAT(eye.Position(), IsNear(free, 0.02f)) << "a post makes nobody jump";

    SceneObject& wall = AddBox({0, 5, -3}, {20, 10, 1});
    RunSeconds(0.2f);
    EXPECT_THAT(eye.Position(), IsNear(Vector3{0, 1.8f, -2.3f}, 0.2f));

    // Two houses with a slit between them, of which more is on the right.
    wall.GetTransform().SetPosition({-10.19f, 5, -3});
    SceneObject& neighbour = AddBox({10.95f, 5, -3}, {20, 10, 1});
    RunSeconds(1);
    EXPECT_THAT(eye.Position(), IsNear(Vector3{0, 1.8f, -2.3f}, 0.2f));
    neighbour.Destroy();

    wall.GetTransform().SetPosition({0, 5, -1.8f});
    RunSeconds(0.2f);
    EXPECT_GT(eye.Position().Y, 2.4f) << "the rider fills the picture";

    // Now only the left edge of the picture is blocked.
    wall.GetTransform().SetPosition({-10.05f, 5, -3});
    RunSeconds(0.2f);
    EXPECT_NEAR(eye.Position().X, 0.3f, 0.02f);

    wall.GetTransform().SetPosition({0, 5, -30});
    RunSeconds(0.2f);
    EXPECT_GT(Distance(eye.Position(), free), 0.5f);
    RunSeconds(2.5f);
    EXPECT_THAT(eye.Position(), IsNear(free, 0.02f));

    // Between a house and a pillar on the pavement.
    AddBox({-5.98f, 5, -0.51f}, {10, 10, 20}).GetTransform().SetRotation(Quaternion::FromEuler(0, -5.9f, 0));
    AddBox({1.4f, 5, -3}, {1.2f, 10, 1.2f});
    RunSeconds(1);
    EXPECT_THAT(eye.Position(), IsNear(free, 0.02f));
}

TEST_F(OfflineRideTest, AWheelieAtSpeedDoesNotJudderAtAnyFrameRate)
{
    const Transform& nose = Bike().Rigidbody().GetSceneObject().FindChild("Wheelie/Stoppie")->GetTransform();
    InputWith({Key::W});
    RunSeconds(6);
    Random random(1);
    for (const float rate : {30.0f, 60.0f, 144.0f})
    {
        InputWith({Key::W, Key::Space});
        RunFrames(3);
        Vector3 place = Eye().GetTransform().PointToLocal(nose.Position());
        std::optional<Vector3> velocity;
        for (int frame = 0; frame < rate / 2; ++frame)
        {
            const float seconds = random.Range(0.7f, 1.3f) / rate;
            RunFrames(1, seconds);
            const Vector3 move = Eye().GetTransform().PointToLocal(nose.Position()) - place;
            ASSERT_LT(Distance(move, velocity.value_or(move / seconds) * seconds), 0.005f) << rate;
            place += move;
            velocity = move / seconds;
        }
        InputWith({Key::W});
        RunSeconds(1);
    }
}

struct TestBikeSceneTest : EngineTest
{
    static void Play(std::string_view steps)
    {
        ScriptPlayer({.RunFrame = [] { RunFrames(1, 1 / 60.0f); }}).Play(Script(steps));
    }
};

TEST_F(TestBikeSceneTest, StartRidesOffWithATrailThatStaysUntilItIsCleared)
{
    Scene::LoadNow("TestBike").Activate();
    RunFrames();
    OfflineRide& ride = *Scene::FindAnywhere<OfflineRide>();
    const BikePhysics& bike = ride.Player().Bike().Value()->Physics();
    const auto click = [](const std::string& button) { Play("click Buttons/" + button + "; pass 0.02"); };
    const SceneObject& bench = Scene::FindAnywhere<TestBikeSceneEntryPoint>()->GetSceneObject();

    for (int run = 0; run < 2; ++run)
    {
        click("Start");
        RunSeconds(2);
        EXPECT_GT(bike.RoundedSpeedKilometersPerHour(), 15);
        click("Respawn");
        EXPECT_EQ(bike.Input(), BikeInputSnapshot());
        EXPECT_LT(bike.TotalDistance().Value(), 0.1f);
    }
    EXPECT_EQ(bench.FindAllBelow<TrailVisual>().size(), 2);
    click("Clear");
    EXPECT_EQ(bench.FindAllBelow<TrailVisual>().size(), 0);
}

TEST_F(TestBikeSceneTest, ARecordedRideEndsAtTheSamePlaceBitForBit)
{
    const auto replay = [] {
        Scene::LoadNow("TestBike").Activate();
        Play("pass 0.1; tap NextBike; press Up; pass 0.8; hold RearWheelButton 0.6; pass 5.4; press Right; pass 0.3;"
             "hold Down 0.3; pass 1.9; release Right; pass 0.5; hold Left 0.7; pass 1.3; tap ResetBike; pass 2;"
             "hold FrontWheelButton 0.4; pass 1.8");
        const RigidBody& body = Scene::FindAnywhere<OfflineRide>()->Player().Bike().Value()->Physics().Rigidbody();
        const std::pair end(body.Position(), body.Rotation());
        Loop::Reset();
        return end;
    };
    const auto first = replay();
    EXPECT_GT(Distance(first.first, {0, 0, -156}), 50);
    EXPECT_EQ(replay(), first);
}
}
}
