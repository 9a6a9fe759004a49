#pragma once

#include "Engine/Base/EnumDesc.h"

namespace Game
{
/// What a bike carries. The numbers stand in the game data and are sent to the room.
enum class DeliveryMissionPackageTypes : int32_t
{
    Unknown = 0,
    Food = 1,
    Box = 2,
    Documents = 4,
    Special = 8,
};
DESCRIBE_ENUM(DeliveryMissionPackageTypes, Unknown, Food, Box, Documents, Special)
}
