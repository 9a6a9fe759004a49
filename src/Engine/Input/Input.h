#pragma once

#include "Engine/Base/Disposable.h"
#include "Engine/Base/Rect.h"
#include "Engine/Input/Key.h"

#include <span>

namespace Engine
{
enum class TouchPhase
{
    Began,
    Moved,
    Stationary,
    Ended,
    Cancelled, ///< also ended, but not by the player: the window has lost it
};

/// A finger. It begins in one frame and ends in a later one.
struct Touch
{
    /// 0 is the mouse with its left button down. With Alt held as it goes down, finger 1 mirrors it about the middle
    /// of the screen, for pinching. All others are on a touch screen.
    int Id = 0;
    TouchPhase Phase = TouchPhase::Began;
    /// Screen pixels from the lower left corner.
    Vector2 Position;
    /// The way since the frame before.
    Vector2 Delta;

    bool IsOver() const { return Phase == TouchPhase::Ended || Phase == TouchPhase::Cancelled; }
};

/// One step of typing: some text, or else a key that went down or repeats.
struct Keystroke
{
    std::string Text;
    Engine::Key Key = Key::None;
    bool Shift = false;
    bool Control = false;
};

/// What the player does. It is the same all through a frame, from `Phase::Input` on.
namespace Input
{
// These take the names of "settings/Input"; an unknown name throws `std::invalid_argument`.

bool IsHeld(std::string_view button);
/// Went down in this frame. A tap shorter than a frame is not lost: its release waits for the next one.
bool WasPressed(std::string_view button);
bool WasReleased(std::string_view button);
/// 0..1: how far a trigger or stick is pushed.
float Pressure(std::string_view button);
/// -1..1
float Axis(std::string_view axis);
/// The keys that hold the button press no named button any more, until they are let go.
void UseUp(std::string_view button);

/// Until it is disposed the buttons go by their `MenuKeys`, and the pad is a mouse: the left stick moves the pointer,
/// and south is its left button. The arrow keys and Space do the same, unless text is being entered.
[[nodiscard]] Disposable BeginMenu();
/// Whether the pad or the keys have used the pointer in this menu, and the mouse has not since.
bool IsPadPointing();

/// In real seconds. Who presses twice within it means one thing.
inline constexpr double DoublePressTime = 0.5;

bool IsHeld(Key key);
bool WasPressed(Key key);
bool WasReleased(Key key);

std::span<const Touch> Touches();
/// Where the mouse is, pressed or not.
Vector2 PointerPosition();
/// Notches in this frame; y is positive away from the player.
Vector2 Wheel();

/// What was typed in this frame, in its order.
std::span<const Keystroke> Keystrokes();
/// Until it is disposed the keyboard writes text, and presses no named button.
[[nodiscard]] Disposable BeginTextEntry();
bool IsEnteringText();

/// What an input method is making of the typed letters. It is no keystroke yet, but shown where it will be written.
const std::string& Composition();
/// Ends it as it is. Whoever stops listening writes this down, or the last syllable would be lost.
std::string TakeComposition();
/// The screen pixels beside which an input method may open its own windows.
Rect TextArea();
void SetTextArea(Rect area);

/// What the player finds on a key: at the place of a letter what the layout of the keyboard has there.
std::string CapOf(Key key);
struct IKeyboard
{
    /// For the keys `A` to `Z`, in capitals.
    virtual std::string LetterAt(Key key) = 0;
    virtual void DropComposition() = 0;

protected:
    ~IKeyboard() = default;
};
/// Called by the host; null for the keyboard of the USA.
void UseKeyboard(IKeyboard* keyboard);

/// The text of the clipboard: the desktop's while there is a window.
std::string Clipboard();
void SetClipboard(const std::string& text);
struct IClipboard
{
    virtual std::string Read() = 0;
    virtual void Write(const std::string& text) = 0;

protected:
    ~IClipboard() = default;
};
/// Called by the host; null for none.
void UseClipboard(IClipboard* clipboard);

/// How devices, scripts and tests act. It takes effect in the next frame, in the order it was sent.
namespace Send
{
/// For a key that is down already this is a repeat, which only typing notices.
void Press(Key key);
void Release(Key key);
/// Down in the next frame, up in the one after.
void Tap(Key key);
/// 0..1
void Pressure(Key key, float pressure);
/// Presses the first key of a named button.
void Press(std::string_view button);
void Release(std::string_view button);

void PointerTo(Vector2 position);
/// One finger of a touch screen; `number` tells it from the others that are down.
void Finger(int number, TouchPhase phase, Vector2 position);
/// Moves there and taps the left button: two frames.
void Click(Vector2 position);
void Wheel(Vector2 notches);
void Text(std::string text);
void Composition(std::string text);
/// Lets go of all keys and lifts all fingers, as when the window loses the keyboard.
void ReleaseAll();
}
}
}
