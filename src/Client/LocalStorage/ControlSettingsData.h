#pragma once

#include "Engine/Base/RecordDesc.h"

namespace Game
{
/// The scheme of the on-screen controls.
enum class ControlType : int32_t
{
    None = 0,
    Buttons = 1,
    Joystick = 2,
    Slider = 3,
};
DESCRIBE_ENUM(ControlType, None, Buttons, Joystick, Slider)

/// The names are part of stored keys.
enum class ControlUIElementType : int32_t
{
    None = 0,
    SliderRearWheel = 1,
    SliderFrontWheel = 2,
    Slider = 3,
    Joystick = 4,
    ButtonsRearWheel = 5,
    ButtonsFrontWheel = 6,
    ButtonsTurnLeft = 7,
    ButtonsTurnRight = 8,
    MoveForward = 9,
    Brake = 10,
    Stunt1 = 11,
    Stunt2 = 12,
    Stunt3 = 13,
    Stunt4 = 14,
    Emotions = 15,
    Nitro = 16,
};
DESCRIBE_ENUM(ControlUIElementType, None, SliderRearWheel, SliderFrontWheel, Slider, Joystick, ButtonsRearWheel,
              ButtonsFrontWheel, ButtonsTurnLeft, ButtonsTurnRight, MoveForward, Brake, Stunt1, Stunt2, Stunt3, Stunt4,
              Emotions, Nitro)

/// Where the player has put one on-screen control.
struct ControlSettingsData
{
    RECORD(ControlSettingsData)

    ControlUIElementType ControllerType = ControlUIElementType::None;
    /// In interface units.
    float AnchoredPositionX = 0;
    float AnchoredPositionY = 0;
    /// 1 is the control's normal size.
    float Size = 1;

    bool operator==(const ControlSettingsData&) const = default;
};
}
