#include "Shared/User/Settle.h"

#include "Engine/Tasks/Waits.h"
#include "Shared/User/Calls/Profile.h"
#include "Shared/User/UserDiffHandler.h"

namespace Game
{
namespace
{
constexpr float SecondsBetweenLooks = 0.2f;
}

Task<bool> Settle(UserDiffHandler& server, Task<RpcResult> call, std::function<bool()> isDone)
{
    const RpcResult result = co_await call;
    // The server takes calls in order, so with its answer to a later question its word on this one has come too. If it
    // has agreed already, the change may still follow as a notification.
    bool isAnswered = result.Outcome == RpcOutcome::Refused || result.Outcome == RpcOutcome::NotAllowed;
    while (!isDone() && !isAnswered)
    {
        call = server.Rpc(Calls::GetTime, {});
        do
            co_await RealDelay(SecondsBetweenLooks);
        while (!isDone() && !call.IsDone());
        isAnswered = call.IsDone() && call.Result().Outcome != RpcOutcome::Failed;
    }
    co_return isDone();
}
}
