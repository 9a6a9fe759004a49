#include "Shared/User/RpcCall.h"

#include "Engine/Tasks/Waits.h"

namespace Game
{
RpcCall::RpcCall(Task<RpcResult> work) : Task(Detached(work)) {}

RpcCall RpcCall::NotAllowed()
{
    return RpcCall(FromResult({.Outcome = RpcOutcome::NotAllowed}));
}

Observable<RpcResult> RpcCall::Completed() const
{
    return ResultStream(*this);
}

Observable<bool> RpcCall::Success() const
{
    return Completed().Map([](const RpcResult& result) { return result.Succeeded(); });
}

Observable<> RpcCall::OnSuccess() const
{
    return Success().When(true).AsUnit();
}
}
