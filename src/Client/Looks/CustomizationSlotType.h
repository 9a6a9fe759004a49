#pragma once

#include "Engine/Base/EnumDesc.h"

namespace Game
{
/// What a look is put on. The first three are also the numbers of the paint slots in the player's state.
enum class CustomizationSlotType
{
    FrontBike = 1,
    MiddleBike,
    RearBike,
    Flag,
    NitroFireColor,
    NitroTraceShape,
    NitroTraceColor,
};
DESCRIBE_ENUM(CustomizationSlotType, FrontBike, MiddleBike, RearBike, Flag, NitroFireColor, NitroTraceShape,
              NitroTraceColor)

constexpr bool IsPaintType(CustomizationSlotType slot)
{
    return slot < CustomizationSlotType::Flag;
}

constexpr bool IsNitroType(CustomizationSlotType slot)
{
    return slot > CustomizationSlotType::Flag;
}
}
