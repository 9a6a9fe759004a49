#include "Engine/Host/DesktopWindow.h"
#include "Engine/Rendering/Device/OffscreenContext.h"
#include "Support/EngineTest.h"

#include <SDL.h>

using namespace Engine;
using namespace Testing;

using DesktopWindows = EngineTest;

TEST_F(DesktopWindows, APadThatIsPluggedInRidesAndLetsGoWhenItIsPulledOut)
{
    SDL_setenv("SDL_VIDEODRIVER", "offscreen", true);
    SDL_setenv("SDL_JOYSTICK_ALLOW_BACKGROUND_EVENTS", "1", true); // such a window never has the focus
    const OffscreenContext driver;                                 // unloading it would leak its memory
    DesktopWindow window("Test");
    const auto runFrame = [&] {
        window.ReadEvents();
        RunFrames();
    };
    const int device = SDL_JoystickAttachVirtual(SDL_JOYSTICK_TYPE_GAMECONTROLLER, SDL_CONTROLLER_AXIS_MAX,
                                                 SDL_CONTROLLER_BUTTON_MAX, 0);
    runFrame();
    SDL_Joystick* pad = SDL_JoystickFromInstanceID(SDL_JoystickGetDeviceInstanceID(device));
    ASSERT_NE(pad, nullptr) << "the window opens it";

    SDL_JoystickSetVirtualAxis(pad, SDL_CONTROLLER_AXIS_TRIGGERRIGHT, SDL_JOYSTICK_AXIS_MAX);
    SDL_JoystickSetVirtualAxis(pad, SDL_CONTROLLER_AXIS_LEFTX, SDL_JOYSTICK_AXIS_MIN / 2);
    SDL_JoystickSetVirtualAxis(pad, SDL_CONTROLLER_AXIS_LEFTY, SDL_JOYSTICK_AXIS_MAX);
    SDL_JoystickSetVirtualButton(pad, SDL_CONTROLLER_BUTTON_A, SDL_PRESSED);
    runFrame();
    EXPECT_EQ(Input::Axis("Vertical"), 1);
    EXPECT_NEAR(Input::Axis("Horizontal"), -0.41f, 0.01f);
    EXPECT_TRUE(Input::IsHeld(Key::LeftStickDown));
    EXPECT_TRUE(Input::WasPressed("Nitro"));

    SDL_JoystickDetachVirtual(device);
    runFrame();
    EXPECT_EQ(Input::Axis("Vertical"), 0);
    EXPECT_FALSE(Input::IsHeld("Nitro"));
}
