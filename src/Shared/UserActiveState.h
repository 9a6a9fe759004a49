#pragma once

#include "Engine/Base/EnumDesc.h"

namespace Game
{
/// Where a player is. The numbers are sent to the room.
enum class UserActiveState
{
    InGarage = 0,
    InCity = 1,
};
DESCRIBE_ENUM(UserActiveState, InGarage, InCity)
}
