#include "Engine/Input/Input.h"

#include "Engine/Base/Loop.h"
#include "Engine/Base/Time.h"
#include "Engine/Input/InputBindings.h"
#include "Engine/Rendering/Screen.h"
#include "Engine/Scene/Catalogue.h"

#include <deque>
#include <variant>

namespace Engine
{
namespace
{
/// A trigger or stick counts as held from here on.
constexpr float HeldPressure = 0.5f;

struct KeyEvent
{
    Engine::Key Key;
    float Pressure;
};
struct PointerEvent
{
    Vector2 Position;
};
struct WheelEvent
{
    Vector2 Notches;
};
using Event = std::variant<KeyEvent, PointerEvent, WheelEvent, std::string>;

bool IsOnKeyboard(Key key)
{
    return key < Key::MouseLeft;
}

/// The devices in one frame.
struct Snapshot
{
    float& operator[](Key key) { return Pressures[static_cast<int>(key)]; }
    float operator[](Key key) const { return Pressures[static_cast<int>(key)]; }
    bool IsHeld(Key key) const { return (*this)[key] >= HeldPressure; }

    float PressureOn(const ButtonBinding& button) const
    {
        float pressure = 0;
        for (const Key key : button.Keys)
            if (!IsTyped[static_cast<int>(key)])
                pressure = std::max(pressure, (*this)[key]);
        return pressure;
    }

    std::array<float, KeyCount> Pressures{};
    /// Keys that belong to a text entry, until they are let go: the Escape that ends it must not also pause the game.
    std::array<bool, KeyCount> IsTyped{};
    Vector2 Pointer;
};

struct InputState
{
    void BeginFrame()
    {
        Frame = Time::FrameCount();
        Before = Now;
        Wheel = {};
        Keystrokes.clear();
        while (!Queue.empty() && std::visit([this](const auto& event) { return Apply(event); }, Queue.front()))
            Queue.pop_front();
        for (int key = 0; IsOnKeyboard(static_cast<Key>(key)); ++key)
            Now.IsTyped[key] = Now.Pressures[key] > 0 && (TextEntries > 0 || Before.IsTyped[key]);
        UpdateTouches();
    }

    // An event that would hide another of this frame is refused, and waits for the next with all that follow it.

    bool Apply(KeyEvent event)
    {
        const bool isDown = event.Pressure >= HeldPressure;
        // A stick that rests at half its way crosses the limit many times a frame; waiting would pile up a backlog.
        const bool isPartial = event.Pressure > 0 && event.Pressure < 1;
        if (!isPartial && HasChanged(event.Key) && isDown != Now.IsHeld(event.Key))
            return false;
        Now[event.Key] = event.Pressure;
        if (isDown && IsOnKeyboard(event.Key))
            Keystrokes.push_back(
                {.Key = event.Key, .Shift = Now.IsHeld(Key::Shift), .Control = Now.IsHeld(Key::Control)});
        return true;
    }

    bool Apply(PointerEvent event)
    {
        if (HasChanged(Key::MouseLeft))
            return false;
        Now.Pointer = event.Position;
        return true;
    }

    bool Apply(WheelEvent event)
    {
        Wheel += event.Notches;
        return true;
    }

    bool Apply(const std::string& text)
    {
        Keystrokes.push_back({.Text = text});
        return true;
    }

    bool HasChanged(Key key) const { return Now.IsHeld(key) != Before.IsHeld(key); }

    void UpdateTouches()
    {
        Touches.clear();
        const bool isDown = Now.IsHeld(Key::MouseLeft);
        const bool wasDown = Before.IsHeld(Key::MouseLeft);
        if (!isDown && !wasDown)
            return;

        Touch touch{.Position = Now.Pointer};
        if (wasDown)
        {
            touch.Delta = Now.Pointer - Before.Pointer;
            const TouchPhase held = touch.Delta == Vector2::Zero ? TouchPhase::Stationary : TouchPhase::Moved;
            touch.Phase = isDown ? held : TouchPhase::Ended;
        }
        else
            HasSecondFinger = Now.IsHeld(Key::Alt);
        Touches.push_back(touch);
        if (HasSecondFinger)
            Touches.push_back({1, touch.Phase, Screen::Size() - touch.Position, -touch.Delta});
    }

    std::deque<Event> Queue;
    int64_t Frame = 0;
    Snapshot Now;
    Snapshot Before;
    Vector2 Wheel;
    std::vector<Keystroke> Keystrokes;
    std::vector<Touch> Touches;
    bool HasSecondFinger = false;
    int TextEntries = 0;
    std::string Clipboard;
    Ref<InputBindings> Bindings;
};

InputState state;
constinit Input::IClipboard* desktopClipboard = nullptr;

/// Whoever comes first in a frame begins it, so other listeners of the input phase need not come after ours.
InputState& Current()
{
    if (state.Frame != Time::FrameCount())
        state.BeginFrame();
    return state;
}

const LoopHook frameHook(Phase::Input, [] { Current(); });
const LoopHook resetHook(Phase::EndSystems, [] { state = {}; });

const InputBindings& Bindings()
{
    if (!state.Bindings)
        state.Bindings = Catalogue::Get<InputBindings>("settings/Input");
    return *state.Bindings;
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
    return IsHeld(button) && !IsHeldIn(state.Before, button);
}

bool Input::WasReleased(std::string_view button)
{
    return !IsHeld(button) && IsHeldIn(state.Before, button);
}

float Input::Pressure(std::string_view button)
{
    return Math::InverseLerp(Bindings().DeadZone, 1, Current().Now.PressureOn(Bindings().ButtonNamed(button)));
}

float Input::Axis(std::string_view axis)
{
    const AxisBinding& binding = Bindings().AxisNamed(axis);
    return Pressure(binding.Positive) - Pressure(binding.Negative);
}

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

std::string Input::Clipboard()
{
    return desktopClipboard ? desktopClipboard->Read() : state.Clipboard;
}

void Input::SetClipboard(const std::string& text)
{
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
    Press(key);
    Release(key);
}

void Input::Send::Pressure(Key key, float pressure)
{
    Current().Queue.push_back(KeyEvent{key, Math::Clamp01(pressure)});
}

void Input::Send::Press(std::string_view button)
{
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
    PointerTo(position);
    Tap(Key::MouseLeft);
}

void Input::Send::Wheel(Vector2 notches)
{
    Current().Queue.push_back(WheelEvent{notches});
}

void Input::Send::Text(std::string text)
{
    Current().Queue.push_back(std::move(text));
}

void Input::Send::ReleaseAll()
{
    for (int key = 0; key < KeyCount; ++key)
        Release(static_cast<Key>(key));
}
}
