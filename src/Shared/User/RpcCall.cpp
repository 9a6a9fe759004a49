#include "Shared/User/RpcCall.h"

#include "Engine/Tasks/CompletionSource.h"
#include "Engine/Tasks/Waits.h"

namespace Game
{
namespace
{
Task<> Forward(Task<RpcResult> work, CompletionSource<RpcResult> view)
{
    RpcResult result = co_await work;
    view.SetResult(std::move(result));
}

/// A task that ends like `work`, and whose cancellation does not reach it.
Task<RpcResult> ViewOf(Task<RpcResult> work)
{
    if (work.IsDone())
        return work;
    const CompletionSource<RpcResult> view;
    Forward(std::move(work), view);
    return view.GetTask();
}
}

RpcCall::RpcCall(Task<RpcResult> work) : Task(ViewOf(std::move(work))) {}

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
