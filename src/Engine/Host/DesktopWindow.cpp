#include "Engine/Host/DesktopWindow.h"

#include "Engine/Base/Format.h"
#include "Engine/Base/Loop.h"
#include "Engine/Canvas/Drawing/SpritePainter.h"
#include "Engine/Device/Device.h"
#include "Engine/Rendering/Presentation.h"
#include "Engine/Rendering/Screen.h"

#include <SDL.h>
#include <utility>

namespace Engine
{
namespace
{
constexpr int SmallestWidth = 480;
constexpr int SmallestHeight = 270;

/// Needs the window's context to be current.
DisplayFacts ReadDisplayFacts(SDL_Window* window)
{
    constexpr unsigned RendererName = 0x1F01;
    constexpr unsigned DedicatedKilobytes = 0x9047;
    const auto getText = reinterpret_cast<const char* (*)(unsigned)>(SDL_GL_GetProcAddress("glGetString"));
    const auto getNumber = reinterpret_cast<void (*)(unsigned, int*)>(SDL_GL_GetProcAddress("glGetIntegerv"));
    int kilobytes = 0;
    if (SDL_GL_ExtensionSupported("GL_NVX_gpu_memory_info"))
        getNumber(DedicatedKilobytes, &kilobytes);

    const int display = SDL_GetWindowDisplayIndex(window);
    SDL_DisplayMode mode{};
    SDL_GetDesktopDisplayMode(display, &mode);
    DisplayFacts facts{getText(RendererName), kilobytes / 1024, mode.w, mode.h};
    SDL_GetDisplayDPI(display, &facts.DotsPerInch, nullptr, nullptr);
    return facts;
}

template <class Code>
Key Lookup(std::initializer_list<std::pair<Code, Key>> table, int code)
{
    for (const auto& [listed, key] : table)
        if (listed == code)
            return key;
    return Key::None;
}

Key KeyboardKey(SDL_Scancode code)
{
    const auto counted = [code](SDL_Scancode firstCode, Key firstKey) {
        return static_cast<Key>(static_cast<int>(firstKey) + code - firstCode);
    };
    if (code >= SDL_SCANCODE_A && code <= SDL_SCANCODE_0)
        return counted(SDL_SCANCODE_A, Key::A);
    if (code >= SDL_SCANCODE_F1 && code <= SDL_SCANCODE_F12)
        return counted(SDL_SCANCODE_F1, Key::F1);
    return Lookup<SDL_Scancode>({{SDL_SCANCODE_RETURN, Key::Enter},      {SDL_SCANCODE_KP_ENTER, Key::Enter},
                                 {SDL_SCANCODE_ESCAPE, Key::Escape},     {SDL_SCANCODE_BACKSPACE, Key::Backspace},
                                 {SDL_SCANCODE_TAB, Key::Tab},           {SDL_SCANCODE_SPACE, Key::Space},
                                 {SDL_SCANCODE_DELETE, Key::Delete},     {SDL_SCANCODE_HOME, Key::Home},
                                 {SDL_SCANCODE_END, Key::End},           {SDL_SCANCODE_PAGEUP, Key::PageUp},
                                 {SDL_SCANCODE_PAGEDOWN, Key::PageDown}, {SDL_SCANCODE_LEFT, Key::Left},
                                 {SDL_SCANCODE_RIGHT, Key::Right},       {SDL_SCANCODE_UP, Key::Up},
                                 {SDL_SCANCODE_DOWN, Key::Down},         {SDL_SCANCODE_LSHIFT, Key::Shift},
                                 {SDL_SCANCODE_RSHIFT, Key::Shift},      {SDL_SCANCODE_LCTRL, Key::Control},
                                 {SDL_SCANCODE_RCTRL, Key::Control},     {SDL_SCANCODE_LALT, Key::Alt}},
                                code);
}

Key MouseKey(int button)
{
    return Lookup<int>(
        {{SDL_BUTTON_LEFT, Key::MouseLeft}, {SDL_BUTTON_RIGHT, Key::MouseRight}, {SDL_BUTTON_MIDDLE, Key::MouseMiddle}},
        button);
}

Key PadKey(int button)
{
    return Lookup<SDL_GameControllerButton>({{SDL_CONTROLLER_BUTTON_A, Key::PadSouth},
                                             {SDL_CONTROLLER_BUTTON_B, Key::PadEast},
                                             {SDL_CONTROLLER_BUTTON_X, Key::PadWest},
                                             {SDL_CONTROLLER_BUTTON_Y, Key::PadNorth},
                                             {SDL_CONTROLLER_BUTTON_BACK, Key::PadBack},
                                             {SDL_CONTROLLER_BUTTON_START, Key::PadStart},
                                             {SDL_CONTROLLER_BUTTON_LEFTSHOULDER, Key::PadLeftShoulder},
                                             {SDL_CONTROLLER_BUTTON_RIGHTSHOULDER, Key::PadRightShoulder},
                                             {SDL_CONTROLLER_BUTTON_DPAD_UP, Key::PadUp},
                                             {SDL_CONTROLLER_BUTTON_DPAD_DOWN, Key::PadDown},
                                             {SDL_CONTROLLER_BUTTON_DPAD_LEFT, Key::PadLeft},
                                             {SDL_CONTROLLER_BUTTON_DPAD_RIGHT, Key::PadRight}},
                                            button);
}

void SendKey(Key key, float pressure)
{
    if (key != Key::None)
        Input::Send::Pressure(key, pressure);
}

void SendPadAxis(int axis, int position)
{
    // Negative and positive side, in the library's order of axes.
    constexpr std::pair<Key, Key> Sides[] = {{Key::LeftStickLeft, Key::LeftStickRight},
                                             {Key::LeftStickUp, Key::LeftStickDown},
                                             {Key::RightStickLeft, Key::RightStickRight},
                                             {Key::RightStickUp, Key::RightStickDown},
                                             {Key::None, Key::PadLeftTrigger},
                                             {Key::None, Key::PadRightTrigger}};
    const float value = static_cast<float>(position) / SDL_JOYSTICK_AXIS_MAX;
    SendKey(Sides[axis].first, -value);
    SendKey(Sides[axis].second, value);
}

/// No event tells of a stick or trigger that stays where it is. A button has to be pressed anew, or coming back would
/// press what the pointer is over.
void SendHeldPadAxes()
{
    for (int device = 0; device < SDL_NumJoysticks(); ++device)
        if (SDL_GameController* pad = SDL_GameControllerFromInstanceID(SDL_JoystickGetDeviceInstanceID(device)))
            for (int axis = 0; axis < SDL_CONTROLLER_AXIS_MAX; ++axis)
                SendPadAxis(axis, SDL_GameControllerGetAxis(pad, static_cast<SDL_GameControllerAxis>(axis)));
}

void SendFinger(const SDL_TouchFingerEvent& finger)
{
    const TouchPhase phase = finger.type == SDL_FINGERDOWN ? TouchPhase::Began
                             : finger.type == SDL_FINGERUP ? TouchPhase::Ended
                                                           : TouchPhase::Moved;
    Input::Send::Finger(static_cast<int>(finger.fingerId), phase, Scale({finger.x, 1 - finger.y}, Screen::Size()));
}

/// Who drags out of the window goes on dragging, and letting go out there is heard. Not with a finger on the screen:
/// the library would swallow the end of its touch. It counts a finger before we have read of it.
void HoldPointer()
{
    int fingerCount = 0;
    for (int device = 0; device < SDL_GetNumTouchDevices(); ++device)
        fingerCount += SDL_GetNumTouchFingers(SDL_GetTouchDevice(device));
    // The library misses a release while another window has the keyboard, and the desktop takes a finger for a button.
    const Uint32 buttons = SDL_GetMouseState(nullptr, nullptr) & SDL_GetGlobalMouseState(nullptr, nullptr);
    SDL_CaptureMouse(buttons != 0 && fingerCount == 0 ? SDL_TRUE : SDL_FALSE);
}

[[noreturn]] void Refuse(std::string_view what)
{
    const std::string message = Format("{0}. Start with --headless to run without a window.", what);
    SDL_Quit();
    throw std::runtime_error(message);
}
}

DesktopWindow::DesktopWindow(const std::string& title)
{
    SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");
    SDL_SetHint(SDL_HINT_VIDEO_X11_NET_WM_BYPASS_COMPOSITOR, "0");
    SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");
    SDL_SetHint(SDL_HINT_IME_SUPPORT_EXTENDED_TEXT, "1");
    SDL_SetHint(SDL_HINT_MOUSE_AUTO_CAPTURE, "0"); // see HoldPointer
    // Left to itself the library falls back on a driver that shows nothing.
    const bool hasDisplay = SDL_getenv("DISPLAY") || SDL_getenv("WAYLAND_DISPLAY") || SDL_getenv("SDL_VIDEODRIVER");
    SDL_SetHint(SDL_HINT_VIDEODRIVER, "x11,wayland");
    SDL_setenv("SDL_VIDEO_X11_WMCLASS", title.c_str(), false); // the desktop groups and remembers windows by it
    if (!hasDisplay || SDL_Init(SDL_INIT_VIDEO) != 0)
        Refuse("There is no display");
    SDL_InitSubSystem(SDL_INIT_GAMECONTROLLER); // the keyboard does without it

    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_CORE);
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 24);
    for (const SDL_GLattr channel : {SDL_GL_RED_SIZE, SDL_GL_GREEN_SIZE, SDL_GL_BLUE_SIZE})
        SDL_GL_SetAttribute(channel, 8);
    _window = SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, Screen::Width(),
                               Screen::Height(), SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
    _context = _window ? SDL_GL_CreateContext(_window) : nullptr;
    if (!_context)
        Refuse(Format("The display gives no window with OpenGL 3.3 ({0})", SDL_GetError()));

    SDL_SetWindowMinimumSize(_window, SmallestWidth, SmallestHeight);
    SDL_GL_SetSwapInterval(1);
    MeasureScreen();
    Device::SetDisplay(ReadDisplayFacts(_window));
    Input::UseClipboard(this);
    Presentation::UseScreenFiller([this](int width, int height) { FillScreen(width, height); });
}

void DesktopWindow::FitDesktop()
{
    // The frame is known once the desktop has shown the window.
    SDL_PumpEvents();
    int top = 0, left = 0, bottom = 0, right = 0;
    SDL_GetWindowBordersSize(_window, &top, &left, &bottom, &right);
    SDL_Rect desktop{};
    SDL_GetDisplayUsableBounds(SDL_GetWindowDisplayIndex(_window), &desktop);
    const int widest = desktop.w - left - right;
    const int highest = desktop.h - top - bottom;
    int width = 0, height = 0;
    SDL_GetWindowSize(_window, &width, &height);
    if (desktop.w == 0 || (width <= widest && height <= highest))
        return;
    width = std::min(width, widest);
    height = std::min(height, highest);
    SDL_SetWindowSize(_window, width, height);
    SDL_SetWindowPosition(_window, desktop.x + left + (widest - width) / 2, desktop.y + top + (highest - height) / 2);
    MeasureScreen();
}

void DesktopWindow::SetIcon(const Sprite& picture)
{
    constexpr int Side = 128;
    Bitmap bitmap = PaintSprite(picture, Side, Side);
    SDL_Surface* icon = SDL_CreateRGBSurfaceWithFormat(0, Side, Side, 32, SDL_PIXELFORMAT_RGBA32);
    for (int row = 0; row < Side; ++row) // ours count from the bottom, and have a rim
        std::copy_n(bitmap.At(1, Side - row), Side * 4, static_cast<uint8_t*>(icon->pixels) + row * icon->pitch);
    SDL_SetWindowIcon(_window, icon);
    SDL_FreeSurface(icon);
}

void DesktopWindow::ShowMessage(const std::string& title, const std::string& text)
{
    SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, title.c_str(), text.c_str(), nullptr);
}

DesktopWindow::~DesktopWindow()
{
    Input::UseClipboard(nullptr);
    Presentation::UseScreenFiller(nullptr);
    SDL_GL_DeleteContext(_context);
    SDL_DestroyWindow(_window);
    SDL_Quit();
}

void DesktopWindow::ReadEvents()
{
    _keyboard.FollowTextEntry();
    SDL_Event event;
    while (SDL_PollEvent(&event))
        Handle(event);
    _keyboard.SendKeys();
}

void DesktopWindow::Present()
{
    SDL_GL_SwapWindow(_window);
}

void DesktopWindow::SetVerticalSync(bool isOn)
{
    if (std::exchange(_hasVerticalSync, isOn) != isOn)
        SDL_GL_SetSwapInterval(isOn);
}

bool DesktopWindow::IsMinimized() const
{
    return (SDL_GetWindowFlags(_window) & SDL_WINDOW_MINIMIZED) != 0;
}

void DesktopWindow::KeepScreenAwake(bool isOn)
{
    (isOn ? SDL_DisableScreenSaver : SDL_EnableScreenSaver)();
}

int DesktopWindow::RefreshRate() const
{
    SDL_DisplayMode mode{};
    SDL_GetCurrentDisplayMode(SDL_GetWindowDisplayIndex(_window), &mode);
    return mode.refresh_rate;
}

void DesktopWindow::Handle(const SDL_Event& event)
{
    switch (event.type)
    {
    case SDL_QUIT: return Loop::RequestQuit();
    case SDL_WINDOWEVENT:
        if (event.window.event == SDL_WINDOWEVENT_SIZE_CHANGED)
            MeasureScreen();
        if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST || event.window.event == SDL_WINDOWEVENT_FOCUS_GAINED)
            SetFocus(event.window.event == SDL_WINDOWEVENT_FOCUS_GAINED);
        return;
    case SDL_KEYDOWN:
        if (event.key.keysym.scancode == SDL_SCANCODE_F11 && !event.key.repeat)
            ToggleFullScreen();
        [[fallthrough]];
    case SDL_KEYUP: return _keyboard.TakeKey(KeyboardKey(event.key.keysym.scancode), event.key);
    case SDL_TEXTINPUT: return _keyboard.TakeText(event.text.text);
    case SDL_TEXTEDITING: return _keyboard.TakeComposition(event.edit.text);
    case SDL_TEXTEDITING_EXT: _keyboard.TakeComposition(event.editExt.text); return SDL_free(event.editExt.text);
    case SDL_FINGERDOWN:
    case SDL_FINGERMOTION:
    case SDL_FINGERUP: return SendFinger(event.tfinger);
    case SDL_MOUSEMOTION:
        if (event.motion.which != SDL_TOUCH_MOUSEID)
            MovePointer(event.motion.x, event.motion.y);
        return;
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP:
        if (event.button.which == SDL_TOUCH_MOUSEID)
            return;
        HoldPointer();
        MovePointer(event.button.x, event.button.y);
        return SendKey(MouseKey(event.button.button), event.button.state);
    case SDL_MOUSEWHEEL: return Input::Send::Wheel({event.wheel.preciseX, event.wheel.preciseY});
    case SDL_CONTROLLERDEVICEADDED: SDL_GameControllerOpen(event.cdevice.which); return;
    case SDL_CONTROLLERDEVICEREMOVED:
        SDL_GameControllerClose(SDL_GameControllerFromInstanceID(event.cdevice.which));
        return Input::Send::ReleaseAll();
    case SDL_CONTROLLERBUTTONDOWN:
    case SDL_CONTROLLERBUTTONUP:
        if (_hasFocus)
            SendKey(PadKey(event.cbutton.button), event.cbutton.state);
        return;
    case SDL_CONTROLLERAXISMOTION:
        if (_hasFocus)
            SendPadAxis(event.caxis.axis, event.caxis.value);
        return;
    }
}

void DesktopWindow::ToggleFullScreen()
{
    const Uint32 flags = SDL_GetWindowFlags(_window);
    const bool wasFull = flags & SDL_WINDOW_FULLSCREEN;
    if (!wasFull)
        _isMaximizedBelow = flags & SDL_WINDOW_MAXIMIZED;
    SDL_SetWindowFullscreen(_window, wasFull ? 0 : SDL_WINDOW_FULLSCREEN_DESKTOP);
    if (wasFull && _isMaximizedBelow)
        SDL_MaximizeWindow(_window);
}

void DesktopWindow::SetFocus(bool hasFocus)
{
    _hasFocus = hasFocus;
    hasFocus ? SendHeldPadAxes() : Input::Send::ReleaseAll();
}

/// The desktop counts from the top, and on a dense display in larger units than pixels.
void DesktopWindow::MovePointer(int x, int y)
{
    int width = 1, height = 1;
    SDL_GetWindowSize(_window, &width, &height);
    Input::Send::PointerTo(Scale(Vector2{(x + 0.5f) / width, 1 - (y + 0.5f) / height}, Screen::Size()));
}

void DesktopWindow::MeasureScreen()
{
    int width = 0, height = 0;
    SDL_GL_GetDrawableSize(_window, &width, &height);
    Screen::SetSize(width, height);
}

void DesktopWindow::FillScreen(int width, int height)
{
    const SDL_DisplayMode wanted{.w = width, .h = height};
    SDL_DisplayMode nearest{};
    if (SDL_GetClosestDisplayMode(SDL_GetWindowDisplayIndex(_window), &wanted, &nearest))
        SDL_SetWindowDisplayMode(_window, &nearest);
    SDL_SetWindowFullscreen(_window, SDL_WINDOW_FULLSCREEN);
    MeasureScreen();
}

std::string DesktopWindow::Read()
{
    const std::unique_ptr<char, void (*)(void*)> text(SDL_GetClipboardText(), SDL_free);
    return text ? text.get() : "";
}

void DesktopWindow::Write(const std::string& text)
{
    SDL_SetClipboardText(text.c_str());
}
}
