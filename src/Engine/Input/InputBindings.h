#pragma once

#include "Engine/Input/Key.h"
#include "Engine/Scene/Asset.h"

namespace Engine
{
struct ButtonBinding
{
    RECORD(ButtonBinding)

    std::string Name;
    /// Any of them presses it.
    std::vector<Key> Keys;
    /// Those that press it in a menu. Most buttons have none, and so rest there.
    std::vector<Key> MenuKeys;
};

/// The pressure on one named button minus that on another.
struct AxisBinding
{
    RECORD(AxisBinding)

    std::string Name;
    std::string Negative;
    std::string Positive;
};

/// The file "settings/Input".
class InputBindings final : public Asset
{
    OBJECT_TYPE(InputBindings)

    // Both throw `std::invalid_argument` for an unknown name.
    const ButtonBinding& ButtonNamed(std::string_view name) const;
    const AxisBinding& AxisNamed(std::string_view name) const;

    std::vector<ButtonBinding> Buttons;
    std::vector<AxisBinding> Axes;
    /// The share of a stick's or trigger's way that does nothing.
    float DeadZone = 0.15f;
    /// In a menu, with the left stick pushed all the way: heights of the screen a second.
    float PointerSpeed = 1.1f;
};
}
