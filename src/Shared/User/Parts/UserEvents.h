#pragma once

#include "Shared/Events/EventModel.h"
#include "Shared/User/Sections/Events.h"
#include "Shared/User/UserPart.h"

namespace Game
{
/// The cycle in which the timed events recur, with a model for each. It is not stored: start-up asks for it, and from
/// then on each cycle begins the next. `Updated` is raised whenever the available events or their order may have
/// changed.
class UserEvents final : public UserPart<EventsDiff>
{
public:
    using Events = std::vector<std::shared_ptr<IEvent>>;

    explicit UserEvents(const UserServices& services);

    /// Ends before the models exist.
    RpcCall GetEventCycleData();
    /// Unix seconds; both are 0 until the server has told.
    int64_t CycleStartTime() const { return _cycle.StartTime; }
    int64_t CycleDurationSeconds() const { return _cycle.Duration; }

    // Started ones first, then the pending and the announced; within each, the least time left first.
    Events GetAvailableEvents() const;
    Events GetAvailableEvents(const EventKind& kind) const;
    /// "distanceTime", "distanceSpeed" or "distanceNoCrash".
    Events GetAvailableTournamentEvents(std::string_view mechanic) const;

    Observable<std::shared_ptr<IEvent>> TimeToNotifyHUD() const { return _timeToNotifyHUD; }

    /// Serves runs whose model is gone, such as those whose reward waits.
    EventRequests Requests(const EventKind& kind) const { return {_services.Client, kind}; }

private:
    void Apply(const EventsDiff& section) override;
    void InitCycle(EventCycle cycle);
    void CreateEventModels();
    Task<> Build(const EventKind& kind, Events events);
    void Keep(const std::shared_ptr<EventModel>& event);
    void BeginNextCycleIfDue();

    const UserServices _services;
    EventCycle _cycle;
    /// Those of which the server has told. Within a kind in the order of the game data.
    Events _events;
    ReactiveCommand<std::shared_ptr<IEvent>> _timeToNotifyHUD;
    /// The models of the current cycle, with the tasks that build them.
    DisposableGroup _models;
    DisposableGroup _subscriptions;
};
}
