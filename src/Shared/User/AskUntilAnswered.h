#pragma once

#include "Shared/User/RpcCall.h"

namespace Game
{
class UserDiffHandler;

/// Asks the server for what the game cannot go on without, such as new work, until it agrees: again at growing
/// intervals, and at once when a server that was silent to all is heard again. `ask` makes the call, or ends the asking
/// with `RpcCall::NotAllowed` when nothing is left to ask for, as after an answer that came too late. Only for calls
/// that may count twice.
Task<RpcResult> AskUntilAnswered(UserDiffHandler& server, std::function<RpcCall()> ask);
}
