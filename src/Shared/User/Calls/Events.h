#pragma once

// Timed events. Each kind of event has the same five calls under names of its own: see `EventKind::CallName`.

#include "Shared/User/Calls/RemoteCall.h"

namespace Game
{
/// Names one run of an event.
struct EventRunId
{
    RECORD(EventRunId)
    /// The `Id` of the row in `EventEntries`.
    int eventId = 0;
    std::string eventUUID;
};

struct EventScoreRpcParameters
{
    RECORD(EventScoreRpcParameters)
    int eventId = 0;
    int score = 0;
    std::string eventUUID;
};

namespace EventOperations
{
inline constexpr std::string_view Queue = "queue";
inline constexpr std::string_view Start = "start";
inline constexpr std::string_view GetGeneratedData = "get_generated_data";
inline constexpr std::string_view Complete = "complete";
inline constexpr std::string_view Rewards = "rewards";
}

namespace Calls
{
inline constexpr RemoteCall<EmptyRpcParameters> GetEventCycleData{"get_event_cycle_data"};
}
}
