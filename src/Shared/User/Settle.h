#pragma once

#include "Shared/User/RpcCall.h"

namespace Game
{
class UserDiffHandler;

/// Whether `isDone`, once the server has dealt with `call`, however late that is. It asks the player's state and not
/// the result, since a reply that came too late for its caller may still have brought the change.
Task<bool> Settle(UserDiffHandler& server, Task<RpcResult> call, std::function<bool()> isDone);
}
