#pragma once

#include "Engine/Base/EnumDesc.h"

namespace Engine
{
/// Everything that can be pressed. Letters are named by their place on a US keyboard, whatever the layout. The pad's
/// triggers and the four directions of each stick are keys that can be pressed in part.
// clang-format off
enum class Key : uint8_t
{
    None,
    A, B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y, Z,
    Digit1, Digit2, Digit3, Digit4, Digit5, Digit6, Digit7, Digit8, Digit9, Digit0,
    F1, F2, F3, F4, F5, F6, F7, F8, F9, F10, F11, F12,
    Enter, Escape, Backspace, Tab, Space, Delete, Home, End, PageUp, PageDown, Left, Right, Up, Down,
    Shift, Control, Alt,
    MouseLeft, MouseRight, MouseMiddle,
    PadSouth, PadEast, PadWest, PadNorth, PadBack, PadStart, PadLeftShoulder, PadRightShoulder,
    PadUp, PadDown, PadLeft, PadRight, PadLeftTrigger, PadRightTrigger,
    LeftStickLeft, LeftStickRight, LeftStickUp, LeftStickDown,
    RightStickLeft, RightStickRight, RightStickUp, RightStickDown,
};
DESCRIBE_ENUM(Key, None,
    A, B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y, Z,
    Digit1, Digit2, Digit3, Digit4, Digit5, Digit6, Digit7, Digit8, Digit9, Digit0,
    F1, F2, F3, F4, F5, F6, F7, F8, F9, F10, F11, F12,
    Enter, Escape, Backspace, Tab, Space, Delete, Home, End, PageUp, PageDown, Left, Right, Up, Down,
    Shift, Control, Alt,
    MouseLeft, MouseRight, MouseMiddle,
    PadSouth, PadEast, PadWest, PadNorth, PadBack, PadStart, PadLeftShoulder, PadRightShoulder,
    PadUp, PadDown, PadLeft, PadRight, PadLeftTrigger, PadRightTrigger,
    LeftStickLeft, LeftStickRight, LeftStickUp, LeftStickDown,
    RightStickLeft, RightStickRight, RightStickUp, RightStickDown)
// clang-format on

constexpr int KeyCount = static_cast<int>(Key::RightStickDown) + 1;
}
