/*
 * Sends the calls of one kind of event and turns their replies into records. A public method gets
 * the call's name from the kind and hands it to _front; where the reply carries data to be read, a
 * coroutine above awaits and reads it. Those coroutines are free functions that take the call by
 * value, so they do not reach back into the EventRequests that began them.
 */
#include "Shared/Events/EventRequests.h"

#include "Shared/User/AskUntilAnswered.h"
#include "Shared/User/UserDiffHandler.h"

namespace Game
{
namespace
{
bool HasData(const RpcResult& result)
{
    return result.Succeeded() && !result.CustomData.IsNull();
}

Task<EventStartInfoData> StartInfoOf(RpcCall call)
{
    const RpcResult result = co_await call;
    if (HasData(result))
        co_return ReadStartInfo(result.CustomData);
    // IsAnswered stays false, so IsConfirmed is false whether or not there is an error text.
    EventStartInfoData failure;
    failure.ErrorMessage = result.Error;
    co_return failure;
}

Task<std::optional<EventGeneratedData>> GeneratedDataOf(RpcCall call)
{
    const RpcResult result = co_await call;
    // None tells a lost answer from an empty list: EventModel keeps the old run for the one and
    // drops it for the other.
    if (!HasData(result))
        co_return std::nullopt;
    co_return ReadGeneratedData(result.CustomData);
}

Task<EventGeneratedData> RunsOf(Task<RpcResult> answered)
{
    const RpcResult result = co_await answered;
    co_return ReadGeneratedData(result.CustomData);
}

Task<EventRewardsReply> RewardsOf(RpcCall call)
{
    const RpcResult result = co_await call;
    EventRewardsReply reply{.ErrorMessage = result.Error};
    if (HasData(result))
        reply.Result = ReadResult(result.CustomData);
    co_return reply;
}
}

RpcCall EventRequests::Queue(const EventRunId& run) const
{
    return _front.Rpc(RemoteCall<EventRunId>{_kind.CallName(EventOperations::Queue)}, run);
}

Task<EventStartInfoData> EventRequests::Start(const EventRunId& run) const
{
    return StartInfoOf(_front.Rpc(RemoteCall<EventRunId>{_kind.CallName(EventOperations::Start)}, run));
}

Task<std::optional<EventGeneratedData>> EventRequests::GetGeneratedData() const
{
    const std::string name = _kind.CallName(EventOperations::GetGeneratedData);
    return GeneratedDataOf(_front.Rpc(RemoteCall<EmptyRpcParameters>{name}, {}));
}

Task<EventGeneratedData> EventRequests::AwaitGeneratedData() const
{
    // The name is copied because the lambda may be called again after this function has returned;
    // the front is held by reference and has to outlive the asking.
    const auto ask = [&front = _front, name = _kind.CallName(EventOperations::GetGeneratedData)] {
        return front.Rpc(RemoteCall<EmptyRpcParameters>{name}, {});
    };
    return RunsOf(AskUntilAnswered(_front, ask));
}

RpcCall EventRequests::SendProgress(const EventRunId& run, int score) const
{
    // The same operation as Complete, but with the score, which stands between the id and the
    // UUID.
    return _front.Rpc(RemoteCall<EventScoreRpcParameters>{_kind.CallName(EventOperations::Complete)},
                      {run.eventId, score, run.eventUUID});
}

RpcCall EventRequests::Complete(const EventRunId& run) const
{
    return _front.Rpc(RemoteCall<EventRunId>{_kind.CallName(EventOperations::Complete)}, run);
}

Task<EventRewardsReply> EventRequests::Rewards(const EventRunId& run,
                                               std::shared_ptr<const IMissionAnalytics> mission) const
{
    return RewardsOf(_front.Rpc(RemoteCall<EventRunId>{_kind.CallName(EventOperations::Rewards)}, run,
                                {std::string(_kind.RewardEvent), std::string(_kind.RewardItem), std::move(mission)}));
}
}
