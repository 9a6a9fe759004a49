/*
 * Names the bike's controls and lists them again for the engine's enum description; a new value
 * belongs in both lists.
 */
#pragma once

#include "Engine/Base/EnumDesc.h"

namespace Game
{
enum class BikeControlsTypes
{
    None,
    Accelerate,
    Decelerate,
    Left,
    Right,
    Wheelie,
    Stoppie,
    StuntOne,
    StuntTwo,
    StuntThree,
    Reset,
    Nitro,
};
DESCRIBE_ENUM(BikeControlsTypes, None, Accelerate, Decelerate, Left, Right, Wheelie, Stoppie, StuntOne, StuntTwo,
              StuntThree, Reset, Nitro)
}
