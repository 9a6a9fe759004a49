#pragma once

#include "Shared/Events/EventKind.h"
#include "Shared/Events/EventReplies.h"
#include "Shared/User/Calls/Events.h"
#include "Shared/User/RpcCall.h"

namespace Game
{
class IMissionAnalytics;
class UserDiffHandler;

/// The five remote calls of one kind of event. A cheap handle: what it starts does not need it any more. No call
/// throws.
class EventRequests
{
public:
    EventRequests(UserDiffHandler& front, const EventKind& kind) : _front(front), _kind(kind) {}

    RpcCall Queue(const EventRunId& run) const;
    Task<EventStartInfoData> Start(const EventRunId& run) const;
    /// None if the call failed.
    Task<std::optional<EventGeneratedData>> GetGeneratedData() const;
    /// The runs of this kind in the cycle, asked for until the server answers.
    Task<EventGeneratedData> AwaitGeneratedData() const;
    /// Tournament, mastery and mass delivery: the score so far, as often as it changes.
    RpcCall SendProgress(const EventRunId& run, int score) const;
    /// Races: the player has crossed the line.
    RpcCall Complete(const EventRunId& run) const;
    /// Claims the result; what it pays arrives as a diff, and is reported with `mission`, or whichever is active.
    Task<EventRewardsReply> Rewards(const EventRunId& run,
                                    std::shared_ptr<const IMissionAnalytics> mission = nullptr) const;

private:
    UserDiffHandler& _front;
    const EventKind& _kind;
};
}
