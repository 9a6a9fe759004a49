#include "Shared/User/Parts/UserEvents.h"

#include "Runtime/Log.h"
#include "Shared/User/Calls/Events.h"
#include "Shared/User/Diff.h"

namespace Game
{
UserEvents::UserEvents(const UserServices& services) : UserPart(services, &Diff::events) {}

void UserEvents::Apply(const EventsDiff& section)
{
    _cycle = section;
    _updated.Execute();
}

RpcCall UserEvents::GetEventCycleData()
{
    return Then(Call(Calls::GetEventCycleData), [this](RpcResult& result) {
        if (!result.CustomData.IsObject() || result.CustomData.Members().empty())
            return;
        try
        {
            const Json& cycle = result.CustomData.Members().front();
            Apply(Records::FromJson<EventsDiff>(cycle.IsText() ? Json::Parse(cycle.AsText()) : cycle));
        }
        catch (const JsonError& error)
        {
            Log::Error(std::string("Unable to read the event cycle: ") + error.what());
            result.Outcome = RpcOutcome::Failed;
        }
    });
}
}
