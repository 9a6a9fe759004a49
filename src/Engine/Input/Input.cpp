/*
 * Turns queued device events into a state that holds still for a frame. `Send` only adds to the
 * queue; the first query of a frame, or else the hook of the input phase, begins the frame, which
 * copies `Now` to `Before` and applies events until one is refused. Queries then compare the two
 * snapshots, and named buttons go through the bindings. The mouse and the touch screen end up in
 * one list of touches. Everything but the desktop's keyboard and clipboard lives in `state`, which
 * is reset when the systems end.
 */
#include "Engine/Input/Input.h"

#include "Engine/Base/Loop.h"
#include "Engine/Base/Time.h"
#include "Engine/Input/InputBindings.h"
#include "Engine/Rendering/Screen.h"
#include "Engine/Scene/Catalogue.h"

#include <deque>
#include <optional>
#include <utility>
#include <variant>

namespace Engine
{
namespace
{
/// A trigger or stick counts as held from here on.
constexpr float HeldPressure = 0.5f;
/// The ids before it are the mouse's.
constexpr int FirstFinger = 2;
/// How far an arrow key pushes the pointer, as a share of the stick's way: it cannot be pressed gently.
constexpr float ArrowPush = 0.75f;

struct KeyEvent
{
    Engine::Key Key;
    float Pressure;
};
struct PointerEvent
{
    Vector2 Position;
};
struct FingerEvent
{
    int Id;
    TouchPhase Phase;
    Vector2 Position;
};
// Cancels touches only. The keys are released by events of their own, queued behind it.
struct LiftAllEvent
{
};
struct WheelEvent
{
    Vector2 Notches;
};
// A type of its own, because a plain string among the events is text that is already written.
struct CompositionEvent
{
    std::string Text;
};
using Event =
    std::variant<KeyEvent, PointerEvent, FingerEvent, LiftAllEvent, WheelEvent, CompositionEvent, std::string>;

// Rests on the order of the enum: the keyboard's keys stand before `MouseLeft`.
bool IsOnKeyboard(Key key)
{
    return key < Key::MouseLeft;
}

bool IsArrow(Key key)
{
    return key == Key::Left || key == Key::Right || key == Key::Up || key == Key::Down;
}

/// The devices in one frame.
struct Snapshot
{
    float& operator[](Key key) { return Pressures[static_cast<int>(key)]; }
    float operator[](Key key) const { return Pressures[static_cast<int>(key)]; }
    bool IsHeld(Key key) const { return (*this)[key] >= HeldPressure; }

    // Each snapshot goes by its own `IsInMenu`, so `Before` is still read with the keys that
    // counted in its frame.
    const std::vector<Key>& KeysOf(const ButtonBinding& button) const
    {
        return IsInMenu ? button.MenuKeys : button.Keys;
    }

    // The strongest key counts, not the sum. The dead zone is not taken off yet.
    float PressureOn(const ButtonBinding& button) const
    {
        float pressure = 0;
        for (const Key key : KeysOf(button))
            if (!IsUsedUp[static_cast<int>(key)])
                pressure = std::max(pressure, (*this)[key]);
        return pressure;
    }

    std::array<float, KeyCount> Pressures{};
    /// Keys that have done their work, until they are let go: the Escape that ends a text entry or a menu must not also
    /// pause the game.
    std::array<bool, KeyCount> IsUsedUp{};
    Vector2 Pointer;
    bool IsInMenu = false;
};

// Declared early, because the state below needs it and its body needs the state.
const InputBindings& Bindings();

struct InputState
{
    void BeginFrame()
    {
        Frame = Time::FrameCount();
        // Has to come before any event is applied, or there would be no change to see.
        Before = Now;
        Wheel = {};
        Keystrokes.clear();
        // A finger that is over stays for the frame in which it ended, and goes here. The others
        // rest until an event moves them.
        std::erase_if(Fingers, &Touch::IsOver);
        for (Touch& finger : Fingers)
            finger = {finger.Id, TouchPhase::Stationary, finger.Position};
        // Before the events, so that they are read by the menu mode of this frame.
        FollowMenus();
        // A refused event stays in front and ends the loop. Of a tap, the press is applied now and
        // the release in the next frame.
        while (!Queue.empty() && std::visit([this](const auto& event) { return Apply(event); }, Queue.front()))
            Queue.pop_front();
        // The mark lasts until the pressure is 0, so a key that was pressed while typing stays
        // without effect on named buttons even after the text entry has ended.
        for (int key = 0; key < KeyCount; ++key)
            Now.IsUsedUp[key] = Now.Pressures[key] > 0 &&
                                (Now.IsUsedUp[key] || (TextEntries > 0 && IsOnKeyboard(static_cast<Key>(key))));
        if (Now.IsInMenu)
            MovePointerByStick();
        UpdateTouches();
    }

    void FollowMenus()
    {
        // Copied once a frame, so a menu that opens in the middle of one changes no answers until
        // the next.
        Now.IsInMenu = Menus > 0;
        IsPadPointing &= Now.IsInMenu;
        AreArrowsAStick &= Now.IsInMenu && TextEntries == 0;
        // Both when a menu comes and when it goes: a key that is still held from before must not
        // press something in the new mode.
        if (Now.IsInMenu != Before.IsInMenu)
            for (const ButtonBinding& button : Bindings().Buttons)
                UseUp(button.MenuKeys);
    }

    void UseUp(const std::vector<Key>& keys)
    {
        // Only what is held is marked. Marks that are there already stay.
        for (const Key key : keys)
            Now.IsUsedUp[static_cast<int>(key)] |= Now.IsHeld(key);
    }

    void MovePointerByStick()
    {
        Vector2 stick{Now[Key::LeftStickRight] - Now[Key::LeftStickLeft],
                      Now[Key::LeftStickUp] - Now[Key::LeftStickDown]};
        if (AreArrowsAStick)
            stick += Vector2{Now[Key::Right] - Now[Key::Left], Now[Key::Up] - Now[Key::Down]} * ArrowPush;
        // With a dead zone of 0.2, a stick at 0.6 gives a push of 0.5, and so a quarter of the
        // full speed.
        const float push = Math::InverseLerp(Bindings().DeadZone, 1, stick.Length());
        if (push == 0)
            return;
        // A mouse that never moved would have it start in a corner.
        const Vector2 from = HasPointerMoved ? Now.Pointer : Screen::Size() / 2;
        // Squared, for fine work near the middle.
        const float pixels = push * push * Bindings().PointerSpeed * Screen::Size().Y * Time::UnscaledDelta();
        const Vector2 to = from + stick.Normalized() * pixels;
        Now.Pointer = {Math::Clamp(to.X, 0, Screen::Size().X - 1), Math::Clamp(to.Y, 0, Screen::Size().Y - 1)};
        IsPadPointing = HasPointerMoved = true;
    }

    /// Space only while the pointer is shown, or a wheelie would press whatever a window opens under it.
    bool PressesPointer(Key key) const
    {
        // A Space that is held already goes on as Space, so its repeats do not turn into a click.
        const bool isFreeSpace = key == Key::Space && IsPadPointing && TextEntries == 0 && !Now.IsHeld(key);
        return Now.IsInMenu && (key == Key::PadSouth || isFreeSpace);
    }

    // An event that would hide another of this frame is refused, and waits for the next with all that follow it.

    bool Apply(KeyEvent event)
    {
        const bool isDown = event.Pressure >= HeldPressure;
        // A press ends as what it began as, though the menu may have come or gone.
        if (event.Key == MouseStandIn || (isDown && PressesPointer(event.Key)))
        {
            // Handed on as the mouse's button, under the same rules; if that is refused, this
            // event waits too. The key itself is not entered in `Now`.
            if (!Apply(KeyEvent{Key::MouseLeft, event.Pressure}))
                return false;
            MouseStandIn = isDown ? std::optional(event.Key) : std::nullopt;
            IsPadPointing |= isDown;
            return true;
        }
        // A stick that rests at half its way crosses the limit many times a frame; waiting would pile up a backlog.
        const bool isPartial = event.Pressure > 0 && event.Pressure < 1;
        // Only a second crossing in one frame is refused. A repeat of a held key crosses nothing
        // and passes.
        if (!isPartial && HasChanged(event.Key) && isDown != Now.IsHeld(event.Key))
            return false;
        if (isDown && IsArrow(event.Key) && !Now.IsHeld(event.Key))
            AreArrowsAStick = Now.IsInMenu && TextEntries == 0;
        // Set before the keystroke is noted. A repeat changes nothing here, but still adds a
        // keystroke.
        Now[event.Key] = event.Pressure;
        if (isDown && IsOnKeyboard(event.Key))
            Keystrokes.push_back(
                {.Key = event.Key, .Shift = Now.IsHeld(Key::Shift), .Control = Now.IsHeld(Key::Control)});
        return true;
    }

    bool Apply(PointerEvent event)
    {
        // Once the button has gone down or up in this frame, the pointer must stay where that
        // happened.
        if (HasChanged(Key::MouseLeft))
            return false;
        Now.Pointer = event.Position;
        HasPointerMoved = true;
        IsPadPointing = false;
        return true;
    }

    bool Apply(FingerEvent event)
    {
        const auto finger = std::ranges::find(Fingers, event.Id, &Touch::Id);
        if (finger != Fingers.end())
        {
            // `Began` must be seen for a whole frame, and an ended finger must be gone before its
            // id can begin anew.
            if (finger->Phase == TouchPhase::Began || finger->IsOver())
                return false;
            finger->Phase = event.Phase == TouchPhase::Ended ? TouchPhase::Ended : TouchPhase::Moved;
            // Several moves in one frame add up: 3 and then 4 pixels make 7.
            finger->Delta += event.Position - finger->Position;
            finger->Position = event.Position;
        }
        // One that was let go when the window lost the keyboard may still move.
        else if (event.Phase == TouchPhase::Began)
        {
            Fingers.push_back({event.Id, event.Phase, event.Position});
            IsPadPointing = false;
        }
        // Also for an unknown finger that does not begin. Its event is dropped, since refusing it
        // would block the queue for good.
        return true;
    }

    bool Apply(LiftAllEvent)
    {
        // A finger that has just begun is shown as such for one frame before it is cancelled.
        if (std::ranges::count(Fingers, TouchPhase::Began, &Touch::Phase) > 0)
            return false;
        for (Touch& finger : Fingers)
            if (!finger.IsOver())
                finger.Phase = TouchPhase::Cancelled;
        // Only noted here. The release that follows makes a cancelled touch of it.
        IsMouseCancelled = Now.IsHeld(Key::MouseLeft);
        return true;
    }

    bool Apply(WheelEvent event)
    {
        Wheel += event.Notches;
        return true;
    }

    bool Apply(const CompositionEvent& event)
    {
        Composition = event.Text;
        return true;
    }

    bool Apply(const std::string& text)
    {
        Keystrokes.push_back({.Text = text});
        return true;
    }

    bool HasChanged(Key key) const { return Now.IsHeld(key) != Before.IsHeld(key); }

    // Adds the mouse to the fingers as touch 0, from the frame its button goes down to the one in
    // which it comes up.
    void UpdateTouches()
    {
        Touches = Fingers;
        const bool isDown = Now.IsHeld(Key::MouseLeft);
        const bool wasDown = Before.IsHeld(Key::MouseLeft);
        if (!isDown && !wasDown)
            return;

        // Without a button held in the frame before, it stays as it is here: begun, and with no
        // way behind it.
        Touch touch{.Position = Now.Pointer};
        if (wasDown)
        {
            touch.Delta = Now.Pointer - Before.Pointer;
            const TouchPhase held = touch.Delta == Vector2::Zero ? TouchPhase::Stationary : TouchPhase::Moved;
            touch.Phase = isDown ? held : IsMouseCancelled ? TouchPhase::Cancelled : TouchPhase::Ended;
            // Kept while the button is down, and cleared with the touch that it was meant for.
            IsMouseCancelled &= isDown;
        }
        else
            HasSecondFinger = Now.IsHeld(Key::Alt);
        Touches.push_back(touch);
        // On a screen of 800 by 600, a mouse at (300, 200) puts this finger at (500, 400), and it
        // moves the opposite way.
        if (HasSecondFinger)
            Touches.push_back({1, touch.Phase, Screen::Size() - touch.Position, -touch.Delta});
    }

    std::deque<Event> Queue;
    // The frame that was begun last.
    int64_t Frame = 0;
    Snapshot Now;
    Snapshot Before;
    Vector2 Wheel;
    std::vector<Keystroke> Keystrokes;
    std::vector<Touch> Touches;
    /// Those of a touch screen.
    std::vector<Touch> Fingers;
    /// The press that is under way ends as no click.
    bool IsMouseCancelled = false;
    // Decided as the button goes down and kept until the next press, so letting go of Alt does not
    // make the finger vanish without an end.
    bool HasSecondFinger = false;
    bool HasPointerMoved = false;
    bool IsPadPointing = false;
    /// Since one was pressed in this menu: a throttle that is still held from the ride moves nothing.
    bool AreArrowsAStick = false;
    /// The key that holds the mouse's left button down.
    std::optional<Key> MouseStandIn;
    // A count, since menus may lie on top of each other; the mode ends with the last. Text entries
    // are counted likewise.
    int Menus = 0;
    int TextEntries = 0;
    std::string Composition;
    Rect TextArea;
    std::string Clipboard;
    Ref<InputBindings> LoadedBindings;
};

InputState state;
// Neither is owned. They stand outside `state`, so a reset leaves them in place.
constinit Input::IKeyboard* desktopKeyboard = nullptr;
constinit Input::IClipboard* desktopClipboard = nullptr;

/// Whoever comes first in a frame begins it, so other listeners of the input phase need not come after ours.
InputState& Current()
{
    if (state.Frame != Time::FrameCount())
        state.BeginFrame();
    return state;
}

// Begins the frames in which nobody else asks, so that `Before` is always one frame old.
const LoopHook frameHook(Phase::Input, [] { Current(); });
const LoopHook resetHook(Phase::EndSystems, [] { state = {}; });

const InputBindings& Bindings()
{
    if (!state.LoadedBindings)
        state.LoadedBindings = Catalogue::Get<InputBindings>("settings/Input");
    return *state.LoadedBindings;
}

bool IsHeldIn(const Snapshot& snapshot, std::string_view button)
{
    return snapshot.PressureOn(Bindings().ButtonNamed(button)) >= HeldPressure;
}
}

bool Input::IsHeld(std::string_view button)
{
    return IsHeldIn(Current().Now, button);
}

bool Input::WasPressed(std::string_view button)
{
    // The left side has to come first: it begins the frame if need be, and only then is
    // `state.Before` the right one.
    return IsHeld(button) && !IsHeldIn(state.Before, button);
}

bool Input::WasReleased(std::string_view button)
{
    return !IsHeld(button) && IsHeldIn(state.Before, button);
}

float Input::Pressure(std::string_view button)
{
    // With a dead zone of 0.2, a trigger at 0.4 gives 0.25. A key that is fully down gives 1.
    return Math::InverseLerp(Bindings().DeadZone, 1, Current().Now.PressureOn(Bindings().ButtonNamed(button)));
}

float Input::Axis(std::string_view axis)
{
    const AxisBinding& binding = Bindings().AxisNamed(axis);
    // Opposite buttons that are both held cancel out.
    return Pressure(binding.Positive) - Pressure(binding.Negative);
}

void Input::UseUp(std::string_view button)
{
    Current().UseUp(Current().Now.KeysOf(Bindings().ButtonNamed(button)));
}

Disposable Input::BeginMenu()
{
    ++state.Menus;
    // One that is disposed after a reset finds 0, and must not take the count below it.
    return Disposable::FromAction([] { state.Menus = std::max(0, state.Menus - 1); });
}

bool Input::IsPadPointing()
{
    return Current().IsPadPointing;
}

// A key asked for by itself ignores `IsUsedUp` and text entries, unlike a named button.
bool Input::IsHeld(Key key)
{
    return Current().Now.IsHeld(key);
}

bool Input::WasPressed(Key key)
{
    return IsHeld(key) && state.HasChanged(key);
}

bool Input::WasReleased(Key key)
{
    return !IsHeld(key) && state.HasChanged(key);
}

// The span looks into the state's own list, which the next frame rewrites, so it must not be kept.
std::span<const Touch> Input::Touches()
{
    return Current().Touches;
}

Vector2 Input::PointerPosition()
{
    return Current().Now.Pointer;
}

Vector2 Input::Wheel()
{
    return Current().Wheel;
}

std::span<const Keystroke> Input::Keystrokes()
{
    return Current().Keystrokes;
}

Disposable Input::BeginTextEntry()
{
    ++state.TextEntries;
    return Disposable::FromAction([] { state.TextEntries = std::max(0, state.TextEntries - 1); });
}

bool Input::IsEnteringText()
{
    return state.TextEntries > 0;
}

const std::string& Input::Composition()
{
    return Current().Composition;
}

std::string Input::TakeComposition()
{
    // The input method is told as well, as it holds the unfinished text on its own side.
    if (desktopKeyboard && !Composition().empty())
        desktopKeyboard->DropComposition();
    return std::exchange(Current().Composition, {});
}

Rect Input::TextArea()
{
    return state.TextArea;
}

void Input::SetTextArea(Rect area)
{
    state.TextArea = area;
}

std::string Input::CapOf(Key key)
{
    constexpr std::string_view DigitPrefix = "Digit";
    // Needs the letters to stand together in the enum. Without a desktop keyboard the key's own
    // name serves.
    if (desktopKeyboard && key >= Key::A && key <= Key::Z)
        return desktopKeyboard->LetterAt(key);
    const std::string name = EnumText(key);
    if (name.starts_with(DigitPrefix))
        return name.substr(DigitPrefix.size());
    return key == Key::Escape ? "Esc" : name;
}

void Input::UseKeyboard(IKeyboard* keyboard)
{
    desktopKeyboard = keyboard;
}

std::string Input::Clipboard()
{
    return desktopClipboard ? desktopClipboard->Read() : state.Clipboard;
}

void Input::SetClipboard(const std::string& text)
{
    // Kept even when the desktop has a clipboard, so that there is something to read once that is
    // gone.
    state.Clipboard = text;
    if (desktopClipboard)
        desktopClipboard->Write(text);
}

void Input::UseClipboard(IClipboard* clipboard)
{
    desktopClipboard = clipboard;
}

void Input::Send::Press(Key key)
{
    Pressure(key, 1);
}

void Input::Send::Release(Key key)
{
    Pressure(key, 0);
}

void Input::Send::Tap(Key key)
{
    // Both are queued at once. The rule against a second change in one frame is what sets them
    // apart.
    Press(key);
    Release(key);
}

void Input::Send::Pressure(Key key, float pressure)
{
    // Through `Current`, which begins the frame first. Otherwise an event sent early would already
    // count in this frame.
    Current().Queue.push_back(KeyEvent{key, Math::Clamp01(pressure)});
}

void Input::Send::Press(std::string_view button)
{
    // Takes the key for play, even while a menu is open.
    Press(Bindings().ButtonNamed(button).Keys.at(0));
}

void Input::Send::Release(std::string_view button)
{
    Release(Bindings().ButtonNamed(button).Keys.at(0));
}

void Input::Send::PointerTo(Vector2 position)
{
    Current().Queue.push_back(PointerEvent{position});
}

void Input::Send::Click(Vector2 position)
{
    // The move goes first, so that the press lands there.
    PointerTo(position);
    Tap(Key::MouseLeft);
}

void Input::Send::Finger(int number, TouchPhase phase, Vector2 position)
{
    // The screen's first finger, number 0, becomes 2, as 0 and 1 belong to the mouse and its
    // mirror image.
    Current().Queue.push_back(FingerEvent{FirstFinger + number, phase, position});
}

void Input::Send::Wheel(Vector2 notches)
{
    Current().Queue.push_back(WheelEvent{notches});
}

void Input::Send::Text(std::string text)
{
    Current().Queue.push_back(std::move(text));
}

void Input::Send::Composition(std::string text)
{
    Current().Queue.push_back(CompositionEvent{std::move(text)});
}

void Input::Send::ReleaseAll()
{
    // Must precede the releases: it looks whether the mouse's button is still held, to end that
    // press as cancelled. Releasing a key that is not down changes nothing.
    Current().Queue.push_back(LiftAllEvent{});
    for (int key = 0; key < KeyCount; ++key)
        Release(static_cast<Key>(key));
}
}
