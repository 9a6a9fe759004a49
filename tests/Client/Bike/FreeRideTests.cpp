/*
 * Plays the whole free ride as a player would, from keys, sticks and mouse through the controls to
 * the bike, its resets and its camera. Input is sent to the engine and reaches the bike only when
 * frames run, so the helpers run some before they read it. The last test replays a scripted ride
 * in its own scene and wants the same end twice.
 */
#include "Client/Bike/BikeTest.h"
#include "Client/CameraSystem/WorldCamera.h"
#include "Client/Player/Bike/BikeFastBrakeController.h"
#include "Client/Player/FreeRide.h"
#include "Client/UI/BikeControls/BikeInputUi.h"
#include "Client/UI/BikeControls/TurnWidget.h"
#include "Engine/Canvas/UiRect.h"
#include "Engine/Host/InputScript.h"
#include "Engine/Input/Input.h"
#include "Engine/Rendering/Camera.h"
#include "Engine/Scene/Scene.h"

namespace Testing
{
namespace
{
// Holds a running free ride on a Wasp, with the test ground under it. Its helpers send input and
// return what the bike was given.
class FreeRideTest : public BikeTest
{
public:
    FreeRideTest()
    {
        TheRide.Init({});
        TheRide.ChangeBike(Template("Wasp"));
        RunSeconds(0.5f);
    }

    BikePhysics& Bike() const { return TheRide.Bike().Value()->Physics(); }
    Camera& Eye() const { return *TheRide.GetWorldCamera().GetCamera(); }
    Rect PlaceOf(std::string_view control) const
    {
        return UiRect::Of(*TheRide.Controls().GetSceneObject().FindChild(control)).WorldRect();
    }

    /// What reaches the bike while these keys are held.
    BikeInputSnapshot InputWith(std::initializer_list<Key> keys) const
    {
        Input::Send::ReleaseAll();
        RunFrames();
        for (const Key key : keys)
            Input::Send::Press(key);
        RunFrames(2);
        return Bike().Input();
    }

    // Moves the pointer before pressing, so the press lands on the control, and drags afterwards.
    // The same point given twice is a plain press.
    BikeInputSnapshot InputWithMouseAt(Vector2 down, Vector2 draggedTo) const
    {
        Input::Send::ReleaseAll();
        RunFrames(3);
        Input::Send::PointerTo(down);
        Input::Send::Press(Key::MouseLeft);
        RunFrames();
        Input::Send::PointerTo(draggedTo);
        RunFrames(2);
        return Bike().Input();
    }

    // Made after BikeTest has laid the ground and before the constructor's body, which already
    // uses it.
    FreeRide& TheRide = Instantiate(*Catalogue::Get<FreeRide>("templates/FreeRide"));
};

TEST_F(FreeRideTest, KeysAndSticksBecomeAxes)
{
    EXPECT_EQ(InputWith({Key::W, Key::A, Key::Space}), (BikeInputSnapshot{{-1, 1}, -1}));
    EXPECT_EQ(InputWith({Key::S, Key::D, Key::X}), (BikeInputSnapshot{{1, -1}, 1}));
    // Opposite keys cancel each other out on every axis.
    EXPECT_EQ(InputWith({Key::W, Key::S, Key::A, Key::D, Key::Space, Key::X}), BikeInputSnapshot());

    InputWith({});
    Input::Send::Pressure(Key::LeftStickRight, 0.6f);
    RunFrames(2);
    EXPECT_NEAR(Bike().Input().DriveAxes.X, 0.55f, 0.1f);

    // At sensitivity 0 a steering button gives 0.8 instead of 1, steady from frame to frame.
    TheRide.Controls().GetTurnWidget().ChangeSensitivity(ControlType::Buttons, 0);
    InputWith({Key::D});
    for (int frame = 0; frame < 3; ++frame, RunFrames())
        EXPECT_FLOAT_EQ(Bike().Input().DriveAxes.X, 0.8f);

    // Turning off a control on the screen also silences the key that does the same.
    TheRide.Controls().SetButtonsEnabled(false, {BikeControlsTypes::Accelerate});
    EXPECT_EQ(InputWith({Key::W}), BikeInputSnapshot());
}

TEST_F(FreeRideTest, EachFormOfSteeringWorksWithTheMouse)
{
    const Vector2 throttle = PlaceOf("Throttle").Center();
    EXPECT_EQ(InputWithMouseAt(throttle, throttle), Throttle);
    const Vector2 left = PlaceOf("Steering/Buttons/Left").Center();
    EXPECT_EQ(InputWithMouseAt(left, left), (BikeInputSnapshot{{-1, 0}}));

    TheRide.Controls().GetTurnWidget().SelectedControlType(ControlType::Joystick);
    const Rect pad = PlaceOf("Steering/Joystick/Area");
    // A drag far outside the pad is held to 1 on each axis, and dragging upwards gives -1 for the
    // wheels. In the next line a fifth of the pad's height is still too little to lift one.
    EXPECT_EQ(InputWithMouseAt(pad.Center(), pad.Center() + Vector2{400, 400}), (BikeInputSnapshot{{1, 0}, -1}));
    EXPECT_EQ(InputWithMouseAt(pad.Center(), pad.Center() + Vector2{0, pad.Size().Y / 5}).WheelsAxis, 0);

    TheRide.Controls().GetTurnWidget().SelectedControlType(ControlType::Slider);
    const Rect bar = PlaceOf("Steering/Slider/Area");
    // A quarter of the bar's width from its centre is half of the way to its end, hence -0.5.
    EXPECT_NEAR(InputWithMouseAt(bar.Center(), bar.Center() - Vector2{bar.Size().X / 4, 0}).DriveAxes.X, -0.5f, 0.02f);
    EXPECT_EQ(InputWith({}), BikeInputSnapshot());
    EXPECT_EQ(InputWith({Key::D, Key::Space}), (BikeInputSnapshot{{1, 0}, -1})) << "keys work beside any form";
}

TEST_F(FreeRideTest, BrakingInAStopAreaStopsTheBikeDeadOnce)
{
    ReactiveCommand<StopAreaType> areas;
    const BikeFastBrakeController controller(areas, &TheRide.PhysicsInputHandler(), &TheRide);
    // Gets up to speed for 1.5 s and returns what is left a few frames after the brake is pressed,
    // too few for the normal brake to stop the bike.
    const auto brakeFromSpeed = [this] {
        InputWith({Key::W});
        RunSeconds(1.5f);
        InputWith({Key::S});
        RunFrames(4);
        return Bike().SpeedKilometersPerHour();
    };
    areas.Execute(StopAreaType::Garage);
    EXPECT_LT(brakeFromSpeed(), 1);
    // The fast brake still holds when the throttle is pressed right after the stop. A second later
    // the input is plain throttle again, and the next braking in the same area is an ordinary one.
    EXPECT_TRUE(InputWith({Key::W}).FastBraking);
    RunSeconds(1);
    EXPECT_EQ(Bike().Input(), Throttle);
    EXPECT_GT(brakeFromSpeed(), 20);
}

TEST_F(FreeRideTest, ACrashResetsByItselfWithRoomAheadAndShiftRGoesToTheStart)
{
    AddBox({0, 1, 40}, {40, 4, 1}, {10, 0, 0});
    InputWith({Key::W});
    RunSeconds(3.5f);
    ASSERT_TRUE(Bike().IsCrashed().Value());
    EXPECT_EQ(TheRide.GetWorldCamera().CurrentMode(), CameraModes::Ragdoll);
    // The throttle is let go, so the bike stays where the reset puts it, about 15 m before the
    // wall at z = 40, in neutral.
    InputWith({});
    RunSeconds(2.5f);
    EXPECT_FALSE(Bike().IsCrashed().Value());
    EXPECT_THAT(Bike().Rigidbody().Position(), IsNear(Vector3{0, 0, 25}, 3));
    EXPECT_EQ(Bike().Transmission().GearText(), "N");

    InputWith({Key::Shift, Key::R});
    EXPECT_THAT(Bike().Rigidbody().Position(), IsNear(Vector3::Zero, 0.1f));
}

TEST_F(FreeRideTest, TheCameraTrailsTheBikeWidensWithSpeedAndIgnoresAFlip)
{
    const float narrow = Eye().FieldOfView;
    InputWith({Key::W, Key::D});
    RunSeconds(3);
    // Straightens up after the turn, so that the heading taken below holds for the rest of the
    // test.
    InputWith({Key::W});
    RunSeconds(1.5f);
    const Vector3 heading = Bike().Velocity().Normalized();
    EXPECT_GT(Eye().FieldOfView, narrow + 5);
    EXPECT_LT(Angle(Eye().GetTransform().Forward().WithY(0), heading), 1);

    RigidBody& body = Bike().Rigidbody();
    // A fall from 30 m lasts about 2.5 s, which leaves time for the flip. The camera has to keep
    // to the heading from before it and not to the turning body.
    body.SetPose(body.Position().WithY(30), body.Rotation());
    RunFrames(20);
    const float atTakeOff = Eye().FieldOfView;
    InputWith({Key::Space, Key::A});
    for (int frame = 0; frame < 80; ++frame, RunFrames())
    {
        ASSERT_LT(Angle(Eye().GetTransform().Forward().WithY(0), heading), 1) << frame;
        ASSERT_TRUE(Eye().Sees(Bike().Rigidbody().Position(), 1)) << frame;
    }
    EXPECT_EQ(Eye().FieldOfView, atTakeOff);

    const CameraPresets& presets = TheRide.GetWorldCamera().ActivePresetsCollection();
    // There are three presets. The key steps through them from 0 and wraps around after the last.
    for (const int expected : {1, 2, 0})
    {
        InputWith({Key::C});
        EXPECT_EQ(presets.ActivePresetIndex, expected);
    }
}

using TestBikeSceneTest = EngineTest;

TEST_F(TestBikeSceneTest, ARecordedRideEndsAtTheSamePlaceBitForBit)
{
    const auto replay = [] {
        Scene::LoadNow("TestBike").Activate();
        InputScript recording("0.1 tap NextBike; 0.2 hold Up 16; 1 hold RearWheelButton 0.6; 7 hold Right 2.5;"
                              "7.3 hold Down 0.3; 10 hold Left 0.7; 12 tap ResetBike; 14 hold FrontWheelButton 0.4");
        for (int frame = 0; !recording.IsFinished(); ++frame)
        {
            // The script's time comes from the frame number and not from a running sum or the
            // clock, so both replays get each key in the same frame.
            recording.RunUntil(frame / 60.0);
            RunFrames(1, 1 / 60.0f);
        }
        const RigidBody& body = Scene::FindAnywhere<FreeRide>()->Bike().Value()->Physics().Rigidbody();
        // Copied out while the scene is still up. The reset after it keeps the first ride from
        // reaching into the second.
        const std::pair end(body.Position(), body.Rotation());
        Loop::Reset();
        return end;
    };
    const auto first = replay();
    // Two bikes that never moved would match too, so the ride has to have led well away first. The
    // comparison after it is exact, without a tolerance.
    EXPECT_GT(Distance(first.first, {0, 0, -156}), 50);
    EXPECT_EQ(replay(), first);
}
}
}
