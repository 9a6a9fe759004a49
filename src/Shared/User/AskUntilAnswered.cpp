#include "Shared/User/AskUntilAnswered.h"

#include "Engine/Tasks/Waits.h"
#include "Shared/User/UserDiffHandler.h"

namespace Game
{
namespace
{
// Real seconds. Each pause is twice the one before.
constexpr float FirstPause = 3;
constexpr float LongestPause = 300;
}

Task<RpcResult> AskUntilAnswered(UserDiffHandler& server, std::function<RpcCall()> ask)
{
    for (float pause = FirstPause;; pause = std::min(2 * pause, LongestPause))
    {
        bool isServerHeard = false;
        DisposableSlot listening;
        listening = server.OnAfterApplyDiff().Subscribe([&isServerHeard] { isServerHeard = true; });
        const RpcCall call = ask();
        const RpcResult result = co_await call;
        listening.Clear();
        if (result.Succeeded() || result.Outcome == RpcOutcome::NotAllowed)
            co_return result;
        // After a silence, what the server says next shows that the link is back. One that has answered others
        // meanwhile has no answer to this.
        if (result.Outcome == RpcOutcome::Failed && !isServerHeard)
            co_await FirstOf(FirstValue(server.OnAfterApplyDiff()), RealDelay(pause));
        else
            co_await RealDelay(pause);
    }
}
}
