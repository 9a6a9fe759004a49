#pragma once

#include "Shared/User/RpcCall.h"

namespace Game
{
class UserDiffHandler;

/// Settles a change that the player has asked for in a window, also if that has closed by then: runs `report` once it
/// is made, or tells the player that it was not. Both functions capture by value. Cancelling ends only the wait for it.
Task<bool> SettleAndTell(UserDiffHandler& server, RpcCall call, std::function<bool()> isDone, std::string failureKey,
                         std::function<void()> report = {});
}
