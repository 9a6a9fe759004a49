#pragma once

#include "Engine/Host/DesktopKeyboard.h"

struct SDL_Window;
union SDL_Event;

namespace Engine
{
class Sprite;

/// The program's window with its graphics context. It turns what the devices do into `Input`, and keeps `Screen` at
/// its size. F11 fills the screen.
class DesktopWindow final : private Input::IClipboard
{
public:
    /// Opens it as large as `Screen`. Throws `std::runtime_error` if there is no display, or no OpenGL 3.3 on it.
    explicit DesktopWindow(const std::string& title);
    DesktopWindow(const DesktopWindow&) = delete;
    DesktopWindow& operator=(const DesktopWindow&) = delete;
    ~DesktopWindow();

    /// Makes it small enough for the desktop, with the frame that the desktop has put around it.
    void FitDesktop();
    void SetIcon(const Sprite& picture);

    /// Uses a box of the system's own, for a game that has nothing to draw one with. Returns when it is closed.
    static void ShowMessage(const std::string& title, const std::string& text);

    /// Closing the window asks the loop to quit.
    void ReadEvents();
    /// Shows what was drawn.
    void Present();
    /// Whether `Present` waits for the display's refresh.
    void SetVerticalSync(bool isOn);
    bool IsMinimized() const;
    /// At first it is on.
    static void KeepScreenAwake(bool isOn);
    /// Pictures a second of the display it is on.
    int RefreshRate() const;

private:
    void Handle(const SDL_Event& event);
    void ToggleFullScreen();
    void SetFocus(bool hasFocus);
    void MovePointer(int x, int y);
    void MeasureScreen();
    void FillScreen(int width, int height);
    std::string Read() override;
    void Write(const std::string& text) override;

    DesktopKeyboard _keyboard;
    SDL_Window* _window = nullptr;
    void* _context = nullptr;
    bool _hasVerticalSync = true;
    /// While it fills the screen: what it goes back to.
    bool _isMaximizedBelow = false;
    /// Without it no pad counts.
    bool _hasFocus = true;
};
}
