/*
 * Throws a rolling bike into the air and follows the flight: its slowing, the speed given back at
 * landing, and what the camera and its animator make of it. The tests begin with TakeOff, and some
 * run on to Land; anything that listens for the flight has to be set up before TakeOff.
 */
#include "Client/Bike/OfflineRideTest.h"
#include "Client/CameraSystem/CameraAnimations.h"
#include "Engine/Animation/Animator.h"

namespace Testing
{
namespace
{
struct JumpTest : OfflineRideTest
{
    /// Throws the rolling bike up, as a ramp would. Gives its speed along the ground.
    float TakeOff(float upwards)
    {
        InputWith({Key::W});
        RunSeconds(2);
        InputWith({});
        // Only the upward part is replaced, so the bike keeps its speed along the ground. The
        // speed is returned once no wheel touches, before the flight slows it.
        Bike().Rigidbody().SetVelocity(Bike().Velocity().WithY(upwards));
        EXPECT_TRUE(RunUntil([&] { return !Bike().IsAnyWheelGrounded().Value(); }, FrameSeconds));
        return Speed();
    }

    void Land()
    {
        EXPECT_TRUE(RunUntil([&] { return Bike().IsAnyWheelGrounded().Value(); }, FrameSeconds));
    }
    float Speed() const { return Bike().HorizontalSpeedMetersPerSecond(); }
    const Transform& Joint(const char* path) const
    {
        return TheRide.GetWorldCamera().GetSceneObject().FindChild(path)->GetTransform();
    }
};

TEST_F(JumpTest, ALongJumpSlowsDownKeepsItsArcAndLandsAtItsSpeed)
{
    float foreseen = 0;
    std::ignore = TheRide.Player().InAirCalculatedTime().Subscribe([&](float seconds) { foreseen = seconds; });
    const float speed = TakeOff(10);
    const float start = Bike().Rigidbody().Position().Z;
    // Time up and down again for a plain throw: 2 × 10 / 9.81 is about 2 s. The slowed flight is
    // foreseen at 2.5 times that, about 5 s.
    const float fallSeconds = 2 * Bike().Velocity().Y / 9.81f;
    EXPECT_NEAR(foreseen, fallSeconds * 2.5f, 0.7f);

    RunSeconds(0.18f);
    EXPECT_FLOAT_EQ(Speed(), speed) << "a hop is never slowed";
    RunSeconds(0.14f);
    // The slowing starts between 0.18 and 0.32 s of flight and levels off at half the speed.
    EXPECT_NEAR(Speed(), speed * 0.72f, speed * 0.06f);
    RunSeconds(1);
    EXPECT_NEAR(Speed(), speed / 2, 0.01f);
    Land();
    EXPECT_FLOAT_EQ(Speed(), speed);
    // Although slowed, the bike comes down where the plain throw would have ended: at 20 m/s about
    // 41 m on.
    EXPECT_NEAR(Bike().Rigidbody().Position().Z - start, speed * fallSeconds, 2);
    RunSeconds(0.1f);
    EXPECT_GT(Speed(), speed * 0.93f);
}

TEST_F(JumpTest, ACrashInTheAirGivesNoSpeedBack)
{
    const float speed = TakeOff(10);
    RunSeconds(1);
    Bike().CrushBike();
    // Runs on for 90 frames, since the speed could also come back later, as it does after a
    // landing.
    for (int frame = 0; frame < 90; ++frame, RunFrames())
        ASSERT_LT(Speed(), speed * 0.51f) << frame;
    EXPECT_EQ(Joint("Pitch/Dip/Tilt").LocalRotation(), Quaternion());
}

TEST_F(JumpTest, TheCameraTiltsAndWidensInTheAirAndDipsAtTheLanding)
{
    TakeOff(10);
    const float narrow = Eye().FieldOfView;
    RunSeconds(1);
    EXPECT_NEAR(Eye().FieldOfView, narrow + 5, 0.5f);
    EXPECT_NEAR(Joint("Pitch/Dip/Tilt").LocalRotation().ToEuler().X, 9, 0.1f);
    EXPECT_EQ(Joint("Pitch/Dip").LocalPosition(), Vector3::Zero);

    Land();
    RunSeconds(0.16f);
    EXPECT_LT(Joint("Pitch/Dip").LocalPosition().Y, -0.25f);
    RunSeconds(1);
    EXPECT_EQ(Joint("Pitch/Dip").LocalPosition(), Vector3::Zero);
    // The tilt is measured against Pitch, its ancestor, so the camera's own pitch doesn't count.
    EXPECT_LT(Angle(Joint("Pitch/Dip/Tilt").Forward(), Joint("Pitch").Forward()), 0.1f);
    EXPECT_LT(Eye().FieldOfView, narrow + 1);
}

TEST_F(JumpTest, AKeyedCameraIsToldOfAFlightWhichItsJumpStateUsesUp)
{
    // A minimal controller that starts in Ride. Only the Jump state carries the trigger, so the
    // duration stays until Jump is played.
    WriteAsset("Keys.json", R"({ "Type": "AnimatorController",
        "Parameters": [{"Name": "FlightDuration"}, {"Name": "AnyWheelGrounded", "Kind": "Bool"}],
        "Layers": [{"States": [{"Name": "Ride"}, {"Name": "Jump", "Signals": [{"Type": "CameraJumpStateMachineTrigger"}]}]}] })");
    WriteAsset("Rig.json", R"({ "Components": [
        { "Type": "Animator", "Controller": "Keys" }, { "Type": "CameraAnimations", "Animator": "." }] })");
    SceneObject& rig = Instantiate(*Catalogue::Get<SceneObject>("Rig"));
    Animator& keys = *rig.Find<Animator>();
    rig.Find<CameraAnimations>()->Init({&TheRide.Player()});
    EXPECT_TRUE(keys.GetBool("AnyWheelGrounded"));

    TakeOff(10);
    EXPECT_FALSE(keys.GetBool("AnyWheelGrounded"));
    // The 10 m/s throw is foreseen at about 5 s, well above 4.
    EXPECT_GT(keys.GetFloat("FlightDuration"), 4);
    keys.Play("Jump");
    RunFrames(2);
    EXPECT_EQ(keys.GetFloat("FlightDuration"), 0);
}
}
}
