/*
 * Drives shipped bikes through real physics steps and checks the outcome: speed, gears, lean,
 * drift, crashes, ground type and the network record. A test takes a settled bike from AddBike,
 * usually brings it to speed with Ride or Launch, and reads its state once the frames have run.
 * Where one bike serves several cases, each case begins with ResetState, because the crash, drift
 * or motion of the case before would otherwise carry over. The obstacle course at the end sends
 * six bikes over a kerb and a ramp from seeded random starts.
 */
#include "Client/Bike/BikeTest.h"
#include "Engine/Base/Random.h"
#include "Engine/Device/Preferences.h"
#include "Engine/Rendering/Material.h"
#include "Engine/Tasks/Waits.h"
#include "Engine/Terrain/Terrain.h"
#include "RealtimeNetwork/Sync/SyncBikePhysics.h"

namespace Testing
{
namespace
{
using BikePhysicsTest = BikeTest;

// In metres. It goes into the expected yaw rate of the Courier, the bike that AddBike gives by
// default.
constexpr float Wheelbase = 1.4f;

TEST_F(BikePhysicsTest, TheStarterBikeSpeedsUpAndStopsByItsFigures)
{
    BikePhysics& bike = AddBike();
    EXPECT_FALSE(bike.IsMoving().Value());
    Ride(bike, Throttle, 2);
    // The throttle phases add up, as Ride neither stops nor resets the bike: 31 is read after 2 s,
    // 98 after 6 s, just under 132 after 7.7 s and 132 after 7.82 s. The last 2 s show that the
    // speed then holds.
    EXPECT_EQ(bike.RoundedSpeedKilometersPerHour(), 31);
    Ride(bike, Throttle, 4);
    EXPECT_EQ(bike.RoundedSpeedKilometersPerHour(), 98);
    Ride(bike, Throttle, 1.7f);
    EXPECT_LT(bike.RoundedSpeedKilometersPerHour(), 132);
    Ride(bike, Throttle, 0.12f);
    EXPECT_EQ(bike.RoundedSpeedKilometersPerHour(), 132);
    Ride(bike, Throttle, 2);
    EXPECT_EQ(bike.RoundedSpeedKilometersPerHour(), 132);

    const float start = bike.TotalDistance().Value();
    int steps = 0;
    // The input is set once and stays in force for the whole loop. The limit of 500 steps ends the
    // loop if the bike never stops, and the time check below then fails.
    for (bike.SetInput(Brake); bike.IsMovingForward() && steps < 500; ++steps)
        RunFrames();
    EXPECT_NEAR(steps * FrameSeconds, 2.3f, 0.07f);
    EXPECT_NEAR(bike.TotalDistance().Value() - start, 31.5f, 0.3f);

    // 10 m/s is 36 km/h, yet 47 is expected: the rounded reading is a scaled figure for display,
    // about 1.3 times the real speed. Don't compare it with MaxSpeed, which is matched against the
    // unscaled speeds.
    bike.Rigidbody().SetVelocity({0, 0, 10});
    EXPECT_EQ(bike.RoundedSpeedKilometersPerHour(), 47);
}

TEST_F(BikePhysicsTest, AGearBoxShiftsUpToTopSpeedAndDownIntoReverse)
{
    BikePhysics& bike = AddBike("Wasp");
    std::string gears;
    const BikeTransmission& box = bike.Transmission();
    // Both shift streams are merged, so the string keeps the order of the shifts, each noted by
    // the gear that is in after it.
    std::ignore = box.GearShiftedUp().Merge(box.GearShiftedDown()).Subscribe([&] { gears += box.GearText(); });

    Ride(bike, Throttle, 6);
    EXPECT_NEAR(bike.SpeedKilometersPerHour(), bike.Settings().MaxSpeed, 0.1f);
    Ride(bike, Brake, 4);
    EXPECT_NEAR(bike.SignedSpeedKilometersPerHour(), -bike.Settings().MaxReverseSpeed, 0.1f);
    Ride(bike, {}, 0.1f);
    // Six seconds of throttle give 1234, the brake gives 321 and goes on through N into R, and
    // letting go gives the last N.
    EXPECT_EQ(gears, "1234321NRN");
}

TEST_F(BikePhysicsTest, ABikeThatLandsInTooLowAGearDrivesOnAtItsSpeed)
{
    for (const char* name : {"Courier", "Wasp"})
    {
        BikePhysics& bike = AddBike(name);
        RigidBody& body = bike.Rigidbody();
        Ride(bike, Throttle, 8);
        // Thrown up at 4 m/s, the bike flies for about 2 × 4 / 9.81 = 0.8 s, so it is still in the
        // air 0.3 s later, when the wheel speed is set to zero. On the ground the tyre could spin
        // the wheel up again and hide the case.
        body.SetVelocity(bike.Velocity().WithY(4));
        Ride(bike, {}, 0.3f);
        bike.Transmission().SetRearWheelRpmAndSyncEngine(0); // as after a wheel has touched something sideways
        EXPECT_LE(bike.Transmission().CurrentGear(), BikeTransmission::FirstGear) << name;
        // This second covers the landing. The short throttle after it is too brief to regain lost
        // speed, so a ratio above 0.9 means that the speed was kept.
        Ride(bike, {}, 1);
        Ride(bike, Throttle, 0.1f);
        EXPECT_GT(bike.CurrentSpeedRatio(), 0.9f) << name;
        body.GetSceneObject().SetActive(false);
    }
}

TEST_F(BikePhysicsTest, TheBackOfARampDoesNotFlingTheBike)
{
    // A roof of 20 degrees on either side, with its ridge at z = 40.
    for (const float side : {-1.0f, 1.0f})
    {
        const Quaternion slope = Quaternion::FromEuler(20 * side, 0, 0);
        // The offset is half the slab's thickness down and half its length outwards, so the top
        // edges of both slabs meet at y = 3, z = 40. A slab of 12 m at 20 degrees drops 4.1 m,
        // which puts its foot below the ground and leaves no step to ride over.
        AddBox(Vector3{0, 3, 40} + slope * Vector3{0, -0.1f, 6 * side}, {10, 0.2f, 12}, slope.ToEuler());
    }
    BikePhysics& bike = AddBike();
    // Where the steps fall decides whether the rear tyre touches the back.
    for (float start = 0; start < 0.4f; start += 0.05f)
    {
        bike.ResetState({0, 0, start}, {});
        Launch(bike, 28);
        // 28 m/s is 100.8 km/h, near the Courier's top speed, so a kick from the back of the roof
        // would soon break the limit of MaxSpeed + 2.
        for (int step = 0; step < 90; ++step, RunFrames())
            ASSERT_LT(bike.HorizontalSpeedKilometersPerHour(), bike.Settings().MaxSpeed + 2) << start;
        // Higher than the ridge after 90 steps, so the bike did fly off and the speed check was
        // not passed by one that stopped before the roof.
        EXPECT_GT(bike.Rigidbody().Position().Y, 3);
    }
}

TEST_F(BikePhysicsTest, NitroRaisesTheTopSpeedWithoutAJoltWhenCoasting)
{
    BikePhysics& bike = AddBike();
    Ride(bike, {}, 0.1f);
    Launch(bike, 28);
    // Raised only after the launch, so the 3 s of throttle have to carry the bike from its normal
    // range to 1.2 times MaxSpeed.
    bike.Transmission().MaxEngineRpmMultiplier = 1.2f;
    Ride(bike, Throttle, 3);
    const float boosted = bike.SpeedKilometersPerHour();
    EXPECT_NEAR(boosted, bike.Settings().MaxSpeed * 1.2f, 0.1f);
    // The throttle is let go and taken up again within 0.06 s. A transmission that lost the raised
    // limit in between would pull the bike back by far more than the 1 km/h allowed.
    Ride(bike, {}, 0.04f);
    Ride(bike, Throttle, 0.02f);
    EXPECT_NEAR(bike.SpeedKilometersPerHour(), boosted, 1);
}

TEST_F(BikePhysicsTest, ItTurnsAndLeansToTheSideItIsSteeredAndComesBack)
{
    BikePhysics& bike = AddBike();
    const Transform& body = bike.Rigidbody().GetTransform();
    // The last is a stick that is barely pushed.
    for (const float steering : {1.0f, -1.0f, 0.02f})
    {
        bike.ResetState({}, {});
        Launch(bike, 17);
        Ride(bike, {.DriveAxes = {steering, 0}}, 0.6f);
        const float speed = bike.SpeedMetersPerSecond();
        // The usual bicycle rule: yaw rate is speed times steering angle over wheelbase, with the
        // angle in radians standing for its tangent. The distance covered in one step is added to
        // the wheelbase.
        const float bicycleYaw = speed * Math::Radians(bike.SteerAngle()) / (Wheelbase + speed * FrameSeconds);
        EXPECT_NEAR(bike.Rigidbody().LocalAngularVelocity().Y / bicycleYaw, 1, 0.05f) << steering;
        // Dividing by the steering makes one check serve both sides, since left gives a negative
        // over a negative. It also scales the demand: at 0.02 the forward vector needs to turn
        // only 0.2 × 0.02 = 0.004 to the side.
        EXPECT_GT(body.Forward().X / steering, 0.2f);
        EXPECT_GT(body.Up().X / steering, 0.3f);
        Ride(bike, {}, 1);
        EXPECT_EQ(bike.SteerAngle(), 0);
        EXPECT_LT(Angle(body.Up(), Vector3::Up), 1);
    }
}

TEST_F(BikePhysicsTest, TheBrakeStartsADriftThatEndsOnTakeOffCrashAndReset)
{
    BikePhysics& bike = AddBike();
    // Three ways to end a drift: leaving the ground, crashing and resetting. The hop alone needs
    // frames to run, for the wheels to come off the ground; the other two must clear the drift at
    // once.
    const std::function<void()> endings[] = {[&] {
                                                 bike.Rigidbody().SetVelocity(bike.Velocity().WithY(8));
                                                 RunFrames(4);
                                             },
                                             [&] { bike.CrushBike(); }, [&] { bike.ResetState({}, {}); }};
    for (const auto& end : endings)
    {
        bike.ResetState({}, {});
        Launch(bike, 20);
        // Steering at full throttle must not start a drift by itself. The short brake in the turn
        // starts it, and with the throttle back on it grows. IsDrifting holds a number and not a
        // flag, which is why it can be compared with 2.
        Ride(bike, {.DriveAxes = {1, 1}}, 0.6f);
        EXPECT_EQ(bike.IsDrifting().Value(), 0);
        Ride(bike, {.DriveAxes = {1, -1}}, 0.3f);
        Ride(bike, {.DriveAxes = {1, 1}}, 1);
        EXPECT_GT(bike.IsDrifting().Value(), 2);
        end();
        EXPECT_EQ(bike.IsDrifting().Value(), 0);
    }
}

TEST_F(BikePhysicsTest, ALiftedWheelCrashesAtItsAngleAndLeavesTheBikeStraight)
{
    // With the highest angle equal to the crash angle, a wheel that is held up is bound to reach
    // the crash. The same 60 degrees for both wheels let one timeline serve both directions.
    BikePhysics& bike = AddBike("Courier", [](BikeSettings& settings) {
        settings.WheeleMaxAngle = settings.WheeleCrashAngle = settings.StopieMaxAngle = settings.StopieCrashAngle = 60;
    });
    const Transform& model = bike.Rigidbody().GetSceneObject().FindChild("Wheelie/Stoppie")->GetTransform();
    for (const float axis : {-1.0f, 1.0f})
    {
        bike.ResetState({}, {});
        Ride(bike, {.WheelsAxis = axis}, 0.5f);
        // The lift input does nothing on a standing bike, so the angle measured below starts from
        // zero after the launch.
        EXPECT_EQ(bike.WheeleeVisualAngle(), 0) << "at rest";
        Launch(bike, 20);
        Ride(bike, {.WheelsAxis = axis}, 0.5f);
        EXPECT_THAT(model.Rotation(), IsNear(Quaternion::FromEuler(30 * axis, 0, 0), 2));
        // 30 degrees after 0.5 s means 60 degrees after 1 s. The total of 1.08 s goes just past
        // that, far enough to crash.
        RunSeconds(0.58f);
        EXPECT_TRUE(bike.IsCrashed().Value());
        // Once crashed, the model has to line up with its body again, with nothing left of the
        // lift.
        EXPECT_THAT(model.Rotation(), IsNear(bike.Rigidbody().GetTransform().Rotation()));
    }
}

TEST_F(BikePhysicsTest, WhatCrashesAndWhatDoesNot)
{
    struct Case
    {
        const char* What;
        Vector3 Position;
        float Roll;
        float KilometersPerHourDown;
        bool Crashes;
    };
    // A post under the engine, which the wheels miss.
    AddBox({50, 2.5f, 0}, {1, 5, 0.3f});
    // CrashSpeed is set to 10 below, so 8 and 11 km/h on the body lie on either side of it.
    // Landing on the wheels is no crash even at 150, while a bike turned over crashes at 1.
    const Case cases[] = {{"on the wheels", {0, 1, 0}, 0, 150, false},
                          {"on the body, gently", {50, 4.55f, 0}, 0, 8, false},
                          {"on the body, too hard", {50, 4.55f, 0}, 0, 11, true},
                          {"on its side, gently", {0, 0.48f, 0}, 100, 1, false},
                          {"turned over, gently", {0, 1.45f, 0}, 180, 1, true}};
    BikePhysics& bike = AddBike("Courier", [](BikeSettings& settings) { settings.CrashSpeed = 10; });
    int touches = 0;
    std::ignore = bike.Rigidbody().OnContactBegun().Subscribe([&] { ++touches; });
    for (const Case& fall : cases)
    {
        // A stay high up ends the contacts of the last case, so that the next touch counts as a
        // new one. The counter is cleared after it and before the fall.
        bike.ResetState({0, 100, 0}, {});
        RunFrames(3);
        touches = 0;
        bike.ResetState(fall.Position, Quaternion::FromEuler(0, 0, fall.Roll));
        bike.Rigidbody().SetVelocity(Vector3::Down * (fall.KilometersPerHourDown / 3.6f));
        RunFrames(4);
        // Without this, a bike that met nothing at all would pass as one that didn't crash. Wheels
        // on the ground count too, beside contacts of the body.
        EXPECT_TRUE(touches > 0 || bike.IsAllWheelsGrounded().Value()) << fall.What;
        EXPECT_EQ(bike.IsCrashed().Value(), fall.Crashes) << fall.What;
    }
}

TEST_F(BikePhysicsTest, APlumbWallCrashesWhoRidesIntoItFasterThanTheCrashSpeed)
{
    AddBox({0, 2, 90}, {20, 4, 1});
    BikePhysics& bike = AddBike();
    for (const float speed : {7.f, 13.f, 18.f, 24.f})
    {
        // The wall's near face is at z = 89.5. The start moves back by a quarter of a second's
        // travel, so faster bikes have more room for the launch: 7 m/s starts at 81.25 and 24 m/s
        // at 77.
        bike.ResetState({0, 0, 83 - speed / 4}, {});
        Launch(bike, speed);
        Ride(bike, {}, 2);
        // The four speeds are 25.2, 46.8, 64.8 and 86.4 km/h, and the settings decide which of
        // them must crash.
        EXPECT_EQ(bike.IsCrashed().Value(), speed * 3.6f > bike.Settings().CrashSpeed) << speed;
    }
}

TEST_F(BikePhysicsTest, ACarIsACrashHoweverItMovesUnlessItIsOnlyBumped)
{
    struct Case
    {
        const char* What;
        float CarSpeed;
        float BikeSpeed;
        bool Crashes;
    };
    // What counts is the speed at which the two close in: 20, 6, 16, 4, 28 and 15 m/s in this
    // order. So a bike at 24 crashes into a car driving off at 8, and one at 12 does not.
    constexpr Case Cases[] = {{"it stands", 0, 20, true},     {"it is bumped", 0, 6, false},
                              {"it drives off", 8, 24, true}, {"it is bumped from behind", 8, 12, false},
                              {"it comes", -8, 20, true},     {"it comes, and the bike is slow", -8, 7, true}};
    constexpr float SecondsBefore = 0.5f;
    BikePhysics& bike = AddBike();
    SceneObject& car = AddBox({}, {1.8f, 1.3f, 4.5f});
    // Kinematic, so the car keeps to the path the loop gives it and the bike can't push it away.
    car.AddComponent<RigidBody>(1200.0f).SetKinematic(true);
    for (const auto& [what, carSpeed, bikeSpeed, crashes] : Cases)
    {
        bike.ResetState({}, {});
        // Parked far behind during the launch. It is placed ahead only when the bike has its
        // speed.
        car.GetTransform().SetPosition({0, 0.7f, -100});
        Launch(bike, bikeSpeed);
        bike.SetInput({});
        bool hasTouched = false;
        // The handler writes to hasTouched, which lives for one case. The slot is declared after
        // it and is therefore destroyed first.
        DisposableSlot touching;
        touching = bike.Rigidbody().OnContactBegun().Subscribe(
            [&](const Contact& contact) { hasTouched |= contact.OtherBody != nullptr; });
        // The gap is what the two close in half a second, plus 3.6 m for the lengths of car and
        // bike. With the bike at 20 and the car at -8 the car is placed 3.6 + 28 × 0.5 = 17.6 m
        // ahead.
        float place = bike.Rigidbody().Position().Z + 3.6f + (bikeSpeed - carSpeed) * SecondsBefore;
        for (int step = 0; step < 75; ++step)
        {
            car.GetTransform().SetPosition({0, 0.7f, place += carSpeed * FrameSeconds});
            RunFrames();
            ASSERT_TRUE(bike.IsCrashed().Value() || bike.SlopeAngle() < 10) << what;
        }
        EXPECT_TRUE(hasTouched) << what;
        EXPECT_EQ(bike.IsCrashed().Value(), crashes) << what;
    }
}

TEST_F(BikePhysicsTest, ACrashBeforeAnyContactCarriesNone)
{
    BikePhysics& bike = AddBike();
    // Has to wait before the crash is made: CrushBike reports it at once, and no frame runs before
    // the result is read.
    const auto crash = FirstValue(bike.OnCollision());
    bike.CrushBike();
    EXPECT_FALSE(crash.Result().Collision);
}

TEST_F(BikePhysicsTest, ThrottleAgainstAWallNeitherClimbsItNorTraps)
{
    AddBox({0, 2, 6}, {40, 4, 1});
    BikePhysics& bike = AddBike();
    bike.SetInput(Throttle);
    for (int step = 0; step < 300; ++step)
    {
        RunFrames();
        ASSERT_LT(bike.SlopeAngle(), 15) << step;
    }
    // The wall's near face is at z = 5.5, so the bike has stayed up against it. Braking then has
    // to back it off, which shows that it isn't stuck.
    EXPECT_GT(bike.Rigidbody().Position().Z, 4);
    Ride(bike, Brake, 2);
    EXPECT_LT(bike.Rigidbody().Position().Z, 2);

    bike.ResetState({0, 0, 4}, Quaternion::FromEuler(0, 45, 0));
    Ride(bike, Throttle, 4);
    EXPECT_GT(bike.Rigidbody().Position().X, 8) << "met askew, it turns the bike along";
    EXPECT_FALSE(bike.IsCrashed().Value());
}

TEST_F(BikePhysicsTest, TheGroundIsToldByItsMaterialAndSlowsTheBike)
{
    Instantiate(*Catalogue::Get<SceneObject>("templates/yard/Yard"), {.Position = Vector3{0, 10, 0}});
    BikePhysics& bike = AddBike();
    using enum GroundPhysicMaterial;
    // The test ground is a bare collider with no material to read, hence None.
    EXPECT_EQ(bike.IsOnGroundType().Value(), None) << "on a collider that is not seen";
    // Grass comes last on purpose: the ride below starts there and expects the drag of that
    // ground.
    const std::pair<Vector3, GroundPhysicMaterial> places[] = {
        {{0, 10, -150}, Road}, {{-88, 10, -120}, Dirt}, {{-88, 10, 120}, Sand}, {{-60, 10, -160}, Grass}};
    for (const auto& [position, ground] : places)
    {
        bike.ResetState(position, {});
        RunSeconds(1);
        EXPECT_EQ(bike.IsOnGroundType().Value(), ground);
    }
    Ride(bike, Throttle, 3);
    // The wheel turns faster than the bike moves, and on this ground the bike keeps 0.8 of the
    // wheel's speed.
    EXPECT_NEAR(bike.SpeedMetersPerSecond() / bike.RearWheel().LinearSpeedMetersPerSecond(), 0.8f, 0.01f);
    const float beforeHop = bike.SpeedMetersPerSecond();
    bike.Rigidbody().SetVelocity(bike.Velocity().WithY(2.5f));
    EXPECT_TRUE(RunUntil([&] { return !bike.IsAnyWheelGrounded().Value(); }, FrameSeconds));
    RunSeconds(0.5f);
    EXPECT_GT(bike.HorizontalSpeedMetersPerSecond(), beforeHop) << "a hop does not slow it again";
    RunSeconds(0.5f);

    Preferences::SetInt("IsGroundCheck", 0);
    bike.Rigidbody().SetPose({0, 100, 0}, {});
    RunSeconds(0.2f);
    // With the preference at 0 the bike still reads Grass, though it has been moved 100 m up, away
    // from it.
    EXPECT_EQ(bike.IsOnGroundType().Value(), Grass);
}

TEST_F(BikePhysicsTest, ItStandsOnTheGrassOfASlopedTerrain)
{
    TerrainData slope(2, {100, 10, 100});
    slope.SetHeights(0, 1, {2, 1, 1});
    auto& terrain = SceneObject::Create("Terrain").AddComponent<Terrain>(&slope);
    terrain.GetTransform().SetPosition({20, 5, 20});
    terrain.Material = Catalogue::Get<Material>("materials/Grass");
    terrain.GetSceneObject().AddComponent<TerrainCollider>(&slope);
    BikePhysics& bike = AddBike();
    bike.ResetState({60, 11, 70}, {});
    RunSeconds(3);

    const Vector3 position = bike.Rigidbody().Position();
    EXPECT_NEAR(position.Y, terrain.HeightAt(position), 0.1f);
    EXPECT_TRUE(bike.IsAllWheelsGrounded().Value() && !bike.IsCrashed().Value());
    EXPECT_EQ(bike.IsOnGroundType().Value(), GroundPhysicMaterial::Grass);

    // Raising the shore above the bike turns the same spot from grass to sand, without moving the
    // bike or changing the material.
    terrain.ShoreHeight = position.Y + 1;
    RunSeconds(0.2f);
    EXPECT_EQ(bike.IsOnGroundType().Value(), GroundPhysicMaterial::Sand);
}

TEST_F(BikePhysicsTest, ItFillsItsNetworkRecord)
{
    BikePhysics& bike = AddBike();
    Launch(bike, 20);
    // Braking in a turn starts a drift, and steering on with a lifted wheel adds the other angles,
    // so that all four figures sent are in use at the same moment.
    Ride(bike, {.DriveAxes = {1, -1}}, 0.6f);
    Ride(bike, {.DriveAxes = {1, 1}, .WheelsAxis = -1}, 0.3f);
    auto& record = SceneObject::Create("Record").AddComponent<SyncBikePhysics>();
    bike.SyncPlayerNetworkData(record, false);

    const Transform& body = bike.Rigidbody().GetTransform();
    EXPECT_THAT(record.GetTransform().Position(), IsNear(body.Position()));
    EXPECT_THAT(record.GetTransform().Rotation(), IsNear(body.Rotation()));
    EXPECT_EQ(record.Velocity(), bike.Velocity());
    EXPECT_TRUE(record.IsAnyWheelsGrounded() && record.IsRearWheelGrounded());
    const std::array sent{record.LeanAngle(), record.SteerAngle(), record.VisualWheeleeAngle(), record.DriftPower()};
    EXPECT_THAT(sent, testing::ElementsAre(bike.LeanAngle(), bike.SteerAngle(), bike.WheeleeVisualAngle(),
                                           bike.IsDrifting().Value()));
    // Four zeros would match as well and prove nothing.
    EXPECT_THAT(sent, testing::Each(testing::Ne(0)));
}

TEST_F(BikePhysicsTest, RubbishInputLeavesNoTrace)
{
    BikePhysics& bike = AddBike();
    Launch(bike, 10);
    // Both drive axes and the wheel axis are bad here. A NaN that got into the velocity would stay
    // in it, as every sum with NaN is NaN.
    Ride(bike, {{std::nanf(""), Math::Infinity}, std::nanf("")}, 0.5f);
    EXPECT_THAT(bike.Velocity().Normalized(), IsNear(Vector3::Forward, 0.01f));
}

/// A thousand runs, in batches that can be run side by side.
class ObstacleCourseTest : public BikeTest, public testing::WithParamInterface<int>
{
public:
    static constexpr int BatchCount = 10;
    static constexpr int RunsPerBatch = 100;
    static constexpr float PastTheRamp = 100;

    /// Along z: a deck of 3 m with a kerb on it, and a ramp of 30 degrees behind the longest jump from there.
    ObstacleCourseTest()
    {
        AddBox({0, 1.5f, 20}, {60, 3, 40});
        AddBox({0, 3, 25}, {60, 0.3f, 0.5f});
        AddBox({0, 0, 90}, {60, 1, 8}, {-30, 0, 0});
    }

    // Heading is in degrees, and MaxSpeed in km/h, hence the division by 3.6 for the body. The
    // transmission is brought to the same speed afterwards; otherwise wheel and body would
    // disagree and the tyre would brake the bike.
    static void StartAtFullSpeed(BikePhysics& bike, Vector3 position, float heading)
    {
        const Quaternion rotation = Quaternion::FromEuler(0, heading, 0);
        bike.ResetState(position, rotation);
        Ride(bike, Throttle, 0.1f);
        bike.Rigidbody().SetVelocity(rotation * Vector3::Forward * (bike.Settings().MaxSpeed / 3.6f));
        bike.Transmission().CatchUpWithRearWheel(bike.RearWheel().LinearSpeedToRpm(bike.Settings().MaxSpeed));
    }
};

TEST_P(ObstacleCourseTest, AtFullSpeedLeavesEveryBikeWholeAndStill)
{
    BikePhysics* bikes[] = {&AddBike("Courier"),  &AddBike("Wasp"),   &AddBike("Thunderhead"),
                            &AddBike("Ironside"), &AddBike("Dunlin"), &AddBike("Nightjar")};
    // The bikes are all made at the origin. Only the one on its run is active, so they can't hit
    // each other.
    for (BikePhysics* bike : bikes)
        bike->Rigidbody().GetSceneObject().SetActive(false);

    // The batch number is the seed, so a failing run comes back with the same starts when its
    // batch is run again.
    Random random(GetParam());
    for (int run = 0; run < RunsPerBatch; ++run)
    {
        SCOPED_TRACE(run);
        BikePhysics& bike = *bikes[run % std::size(bikes)];
        RigidBody& body = bike.Rigidbody();
        body.GetSceneObject().SetActive(true);
        StartAtFullSpeed(bike, {random.Range(-1.0f, 1.0f), 3, random.Range(18.0f, 20.0f)}, random.Range(-3.0f, 3.0f));
        RunFrames();
        // Makes sure that the run really begins at full speed.
        ASSERT_GT(bike.CurrentSpeedRatio(), 0.99f);

        for (int step = 0; step < 1500 && bike.IsMovingForward(); ++step)
        {
            const bool isPast = body.Position().Z > PastTheRamp;
            // Full throttle over the kerb and the ramp, then the hardest braking once past z =
            // 100. A bike that stops earlier ends the loop and fails the position check.
            bike.SetInput({.DriveAxes = {0, isPast ? -1.0f : 1}, .FastBraking = isPast});
            RunFrames();
            ASSERT_TRUE(body.Position().IsFinite() && body.AngularVelocity().IsFinite());
            ASSERT_GT(body.GetTransform().PointToWorld({0, 0.7f, 0}).Y, 0) << "the engine is under the ground";
        }
        // A crashed bike gets 6 s to come to rest, a whole one 1.5 s, before both are held to the
        // same limits for standing still.
        Ride(bike, {}, bike.IsCrashed().Value() ? 6 : 1.5f);
        EXPECT_GT(body.Position().Z, PastTheRamp);
        EXPECT_LT(body.Velocity().Length(), 0.01f);
        EXPECT_LT(body.AngularVelocity().Length(), 0.01f);
        body.GetSceneObject().SetActive(false);
    }
}
INSTANTIATE_TEST_SUITE_P(Batch, ObstacleCourseTest, testing::Range(0, ObstacleCourseTest::BatchCount));
}
}
