#pragma once

#include "Engine/Base/EnumDesc.h"

namespace Game
{
/// A service whose accounts can be linked to the player's. The names are sent to the server.
enum class AuthCode : int32_t
{
    GooglePlay = 0,
    GameCenter = 1,
    Facebook = 2,
    Platform = 3, ///< whichever of them is the device's own
};
DESCRIBE_ENUM(AuthCode, GooglePlay, GameCenter, Facebook, Platform)
}
