#pragma once

#include "Engine/Base/EnumDesc.h"

namespace Game
{
/// Why the server refuses a call. The name is the error text of the reply, and a code of the game data's server errors.
enum class RefusalReason
{
    ERR_NOT_FOUND, ///< the game data or the player's state has no such thing
    ERR_INVALID_VALUE,
    ERR_NOT_ENOUGH_MONEY,
    ERR_NOT_OWNED,
    ERR_ALREADY_OWNED,
    ERR_NOT_FOR_SALE,
    ERR_ALREADY_DONE,
    ERR_NOT_EARNED,
    ERR_TOO_EARLY,
    ERR_LIMIT_REACHED,
    ERR_NOT_ALLOWED,
    ERR_PROFILE_NICK_ALREADY_USED,
    ERR_SOCIAL_LINK_ALREADY_USED,
    ERR_RACE_EVENT_NOT_STARTED,
    ERR_DELIVERY_EVENT_NOT_STARTED,
};
DESCRIBE_ENUM(RefusalReason, ERR_NOT_FOUND, ERR_INVALID_VALUE, ERR_NOT_ENOUGH_MONEY, ERR_NOT_OWNED, ERR_ALREADY_OWNED,
              ERR_NOT_FOR_SALE, ERR_ALREADY_DONE, ERR_NOT_EARNED, ERR_TOO_EARLY, ERR_LIMIT_REACHED, ERR_NOT_ALLOWED,
              ERR_PROFILE_NICK_ALREADY_USED, ERR_SOCIAL_LINK_ALREADY_USED, ERR_RACE_EVENT_NOT_STARTED,
              ERR_DELIVERY_EVENT_NOT_STARTED)
}
