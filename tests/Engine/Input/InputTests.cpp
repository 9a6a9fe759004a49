#include "Engine/Input/Input.h"
#include "Support/EngineTest.h"
#include "Support/Matchers.h"

using namespace Engine;
using namespace Testing;

using Inputs = EngineTest;

TEST_F(Inputs, ATapShorterThanAFrameIsPressedInOneAndReleasedInTheNext)
{
    Input::Send::Tap(Key::R);
    EXPECT_FALSE(Input::IsHeld("ResetBike"));
    RunFrames();
    EXPECT_TRUE(Input::WasPressed("ResetBike"));
    RunFrames();
    EXPECT_TRUE(Input::WasReleased("ResetBike"));
    RunFrames();
    EXPECT_FALSE(Input::WasReleased("ResetBike"));
    EXPECT_THROW(Input::IsHeld("Fly"), std::invalid_argument);
}

TEST_F(Inputs, KeysAndSticksShareButtonsAndAxes)
{
    Input::Send::Press(Key::W);
    Input::Send::Pressure(Key::LeftStickLeft, 0.575f);
    Input::Send::Pressure(Key::PadLeftTrigger, 0.1f);
    RunFrames();
    EXPECT_NEAR(Input::Axis("Horizontal"), -0.5f, 1e-4f);
    EXPECT_EQ(Input::Axis("Vertical"), 1) << "a resting trigger is inside the dead zone";

    Input::Send::Press(Key::Up);
    Input::Send::Release(Key::W);
    RunFrames();
    EXPECT_FALSE(Input::WasPressed("Up") || Input::WasReleased("Up"));
    Input::Send::ReleaseAll();
    RunFrames();
    EXPECT_TRUE(Input::WasReleased("Up"));
}

TEST_F(Inputs, QuickClicksKeepTheirPlacesAndAltAddsAFinger)
{
    Input::Send::Click({10, 20});
    Input::Send::Press(Key::Alt);
    Input::Send::Click({600, 300});
    const std::tuple<TouchPhase, float, size_t> frames[] = {{TouchPhase::Began, 10, 1},
                                                            {TouchPhase::Ended, 10, 1},
                                                            {TouchPhase::Began, 600, 2},
                                                            {TouchPhase::Ended, 600, 2}};
    for (const auto& [phase, x, fingers] : frames)
    {
        RunFrames();
        ASSERT_EQ(Input::Touches().size(), fingers);
        EXPECT_EQ(Input::Touches()[0].Phase, phase);
        EXPECT_EQ(Input::Touches()[0].Position.X, x);
    }
    EXPECT_THAT(Input::Touches()[1].Position, IsNear(Vector2{680, 420}));
}

TEST_F(Inputs, TypingPressesNoButtonNotEvenWithTheKeyThatEndsIt)
{
    Disposable entry = Input::BeginTextEntry();
    Input::Send::Press(Key::W);
    Input::Send::Text("w");
    Input::Send::Press(Key::Escape);
    RunFrames();
    ASSERT_EQ(Input::Keystrokes().size(), 3u);
    EXPECT_EQ(Input::Keystrokes()[1].Text, "w");
    EXPECT_FALSE(Input::IsHeld("Up"));

    entry.Dispose();
    RunFrames();
    EXPECT_FALSE(Input::IsHeld("Cancel"));
    Input::Send::Release(Key::Escape);
    Input::Send::Press(Key::Escape);
    RunFrames(2);
    EXPECT_TRUE(Input::WasPressed("Cancel"));
}

TEST_F(Inputs, KeysOfTheRideAndOfTypingLeaveTheMenusPointerAlone)
{
    Input::Send::Press(Key::Up);
    RunFrames();
    const Disposable menu = Input::BeginMenu();
    Input::Send::Press(Key::Up);
    Input::Send::Tap(Key::Space);
    RunFrames();
    EXPECT_FALSE(Input::IsPadPointing() || Input::IsHeld(Key::MouseLeft));

    Input::Send::Tap(Key::Left);
    RunFrames(3);
    EXPECT_TRUE(Input::IsPadPointing());
    const Vector2 before = Input::PointerPosition();
    const Disposable entry = Input::BeginTextEntry();
    Input::Send::Press(Key::Right);
    Input::Send::Press(Key::Space);
    RunFrames(2);
    EXPECT_EQ(Input::PointerPosition(), before);
    EXPECT_FALSE(Input::IsHeld(Key::MouseLeft));
}

TEST_F(Inputs, AStickThatTremblesAtHalfItsWayHoldsNothingUp)
{
    for (int report = 0; report < 20; ++report)
        Input::Send::Pressure(Key::LeftStickLeft, report % 2 == 0 ? 0.51f : 0.49f);
    Input::Send::Press(Key::PadSouth);
    RunFrames();
    EXPECT_TRUE(Input::WasPressed("Nitro"));
}
