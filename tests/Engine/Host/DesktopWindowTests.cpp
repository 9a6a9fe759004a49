#include "Engine/Host/DesktopWindow.h"
#include "Engine/Rendering/Device/OffscreenContext.h"
#include "Engine/Rendering/Screen.h"
#include "Support/EngineTest.h"
#include "Support/Matchers.h"

#include <SDL.h>

using namespace Engine;
using namespace Testing;

namespace
{
class DesktopWindows : public EngineTest
{
protected:
    void RunFrame()
    {
        _window.ReadEvents();
        RunFrames();
    }

    static void Send(SDL_Event event) { SDL_PushEvent(&event); }
    static void SendFocus(bool hasFocus)
    {
        const Uint8 change = hasFocus ? SDL_WINDOWEVENT_FOCUS_GAINED : SDL_WINDOWEVENT_FOCUS_LOST;
        Send({.window = {.type = SDL_WINDOWEVENT, .event = change}});
    }
    static void SendFinger(Uint32 type, SDL_FingerID id, float x, float y)
    {
        Send({.tfinger = {.type = type, .fingerId = id, .x = x, .y = y}});
    }

private:
    static bool UseNoScreen()
    {
        SDL_setenv("SDL_VIDEODRIVER", "offscreen", true);
        SDL_setenv("SDL_JOYSTICK_ALLOW_BACKGROUND_EVENTS", "1", true); // such a window never has the focus
        return true;
    }

    const bool _hasNoScreen = UseNoScreen();
    const OffscreenContext _driver; // unloading it would leak its memory
    DesktopWindow _window{"Test"};
};
}

TEST_F(DesktopWindows, APadThatIsPluggedInRidesAndLetsGoWhenItIsPulledOut)
{
    const int device = SDL_JoystickAttachVirtual(SDL_JOYSTICK_TYPE_GAMECONTROLLER, SDL_CONTROLLER_AXIS_MAX,
                                                 SDL_CONTROLLER_BUTTON_MAX, 0);
    RunFrame();
    SDL_Joystick* pad = SDL_JoystickFromInstanceID(SDL_JoystickGetDeviceInstanceID(device));
    ASSERT_NE(pad, nullptr) << "the window opens it";

    SDL_JoystickSetVirtualAxis(pad, SDL_CONTROLLER_AXIS_TRIGGERRIGHT, SDL_JOYSTICK_AXIS_MAX);
    SDL_JoystickSetVirtualAxis(pad, SDL_CONTROLLER_AXIS_LEFTX, SDL_JOYSTICK_AXIS_MIN / 2);
    SDL_JoystickSetVirtualAxis(pad, SDL_CONTROLLER_AXIS_LEFTY, SDL_JOYSTICK_AXIS_MAX);
    SDL_JoystickSetVirtualButton(pad, SDL_CONTROLLER_BUTTON_A, SDL_PRESSED);
    RunFrame();
    EXPECT_EQ(Input::Axis("Vertical"), 1);
    EXPECT_NEAR(Input::Axis("Horizontal"), -0.41f, 0.01f);
    EXPECT_TRUE(Input::IsHeld(Key::LeftStickDown));
    EXPECT_TRUE(Input::WasPressed("Nitro"));

    SendFocus(false);
    RunFrame();
    SDL_JoystickSetVirtualAxis(pad, SDL_CONTROLLER_AXIS_TRIGGERRIGHT, SDL_JOYSTICK_AXIS_MAX * 3 / 4);
    RunFrame();
    EXPECT_EQ(Input::Axis("Vertical"), 0) << "eased while another window has the focus";
    SendFocus(true);
    RunFrame();
    EXPECT_GT(Input::Axis("Vertical"), 0.5f);
    EXPECT_FALSE(Input::IsHeld("Nitro"));

    SDL_JoystickDetachVirtual(device);
    RunFrame();
    EXPECT_EQ(Input::Axis("Vertical"), 0);
}

TEST_F(DesktopWindows, EachFingerIsAPointerBesideTheMouse)
{
    const auto at = [](float x, float y) { return IsNear(Scale({x, y}, Screen::Size())); };
    SendFinger(SDL_FINGERDOWN, 70, 0.25f, 0.25f);
    Send({.button = {.type = SDL_MOUSEBUTTONDOWN, .which = SDL_TOUCH_MOUSEID, .button = SDL_BUTTON_LEFT, .state = 1}});
    SendFinger(SDL_FINGERDOWN, 71, 0.75f, 0.5f);
    SendFinger(SDL_FINGERMOTION, 71, 0.75f, 0.75f);
    RunFrame();
    ASSERT_EQ(Input::Touches().size(), 2u);
    EXPECT_THAT(Input::Touches()[0].Position, at(0.25f, 0.75f));
    EXPECT_THAT(Input::Touches()[1].Position, at(0.75f, 0.5f));

    SendFinger(SDL_FINGERUP, 70, 0.25f, 0.25f);
    RunFrame();
    EXPECT_EQ(Input::Touches()[0].Phase, TouchPhase::Ended);
    EXPECT_EQ(Input::Touches()[1].Phase, TouchPhase::Moved);
    EXPECT_THAT(Input::Touches()[1].Delta, at(0, -0.25f));

    SendFocus(false);
    RunFrame();
    ASSERT_EQ(Input::Touches().size(), 1u);
    EXPECT_EQ(Input::Touches()[0].Phase, TouchPhase::Cancelled);
    SendFinger(SDL_FINGERMOTION, 71, 0.5f, 0.5f);
    RunFrame();
    EXPECT_TRUE(Input::Touches().empty());
}
