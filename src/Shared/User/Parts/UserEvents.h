#pragma once

#include "Shared/User/Sections/Events.h"
#include "Shared/User/UserPart.h"

namespace Game
{
/// The cycle in which the timed events recur. It is not stored: start-up asks for it.
class UserEvents final : public UserPart<EventsDiff>
{
public:
    explicit UserEvents(const UserServices& services);

    RpcCall GetEventCycleData();
    /// Unix seconds; both are 0 until the server has told.
    int64_t CycleStartTime() const { return _cycle.startCycleTime; }
    int64_t CycleDurationSeconds() const { return _cycle.cycleDurationSeconds; }

private:
    void Apply(const EventsDiff& section) override;

    EventsDiff _cycle;
};
}
