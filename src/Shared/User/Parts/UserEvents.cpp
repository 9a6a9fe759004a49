/*
 * Turns the event cycle told by the server into live event models and hands out the available ones
 * in order. `Apply` and the per-step timer both lead to `InitCycle`, which drops the old models
 * and starts one `Build` for each kind that has events. Each build waits for the server's runs and
 * passes the models that are still valid to `Keep`, which wires their signals to `Updated`.
 * `_models` and `_subscriptions` hold everything tied to one cycle, so both are emptied whenever a
 * cycle begins.
 */
#include "Shared/User/Parts/UserEvents.h"

#include "Engine/Reactive/ClockStreams.h"
#include "Engine/Reactive/Streams.h"
#include "Runtime/Log.h"
#include "Shared/User/Diff.h"
#include "Shared/User/PlayerRules.h"
#include "WebContent/Content.h"

namespace Game
{
UserEvents::UserEvents(const UserServices& services) : UserPart(services, &Diff::events), _services(services) {}

void UserEvents::Apply(const EventsDiff& section)
{
    InitCycle({section.startCycleTime, section.cycleDurationSeconds});
    for (const EventsDiff::ChangedEvent& changed : EntriesOrNone(section.changedEvents))
        if (const auto event = std::ranges::find(_events, changed.id, &EventModel::ContentID); event != _events.end())
            (*event)->SetEventState(changed.state);
    _updated.Execute();
}

void UserEvents::InitCycle(EventCycle cycle)
{
    _cycle = cycle;
    // The listeners go before the models, so nothing that the old models raise while they are
    // released reaches `_updated`.
    _subscriptions.Clear();
    _events.clear();
    _models.Clear(); // also ends a build that still waits for the server
    Streams::EveryPhysicsStep().Subscribe([this] { BeginNextCycleIfDue(); }).AddTo(_subscriptions);
    CreateEventModels();
}

/// A game that has stood still keeps the server's beat: the cycle begins when it was due, not when that was noticed.
void UserEvents::BeginNextCycleIfDue()
{
    // With a duration of 3600 and, say, a pause of 60, the period is 3660. If 8000 seconds have
    // passed, 8000 % 3660 = 680, so the new cycle starts 680 seconds ago. A negative duration
    // counts as 0.
    const int64_t period = std::max<int64_t>(_cycle.Duration, 0) + PlayerRules::SecondsBetweenEventCycles;
    const int64_t passed = Now() - _cycle.StartTime;
    if (passed >= period)
        InitCycle({Now() - passed % period, _cycle.Duration});
}

void UserEvents::CreateEventModels()
{
    Events created;
    for (const WebContent::EventEntries& row : _content.EventEntries)
        if (const auto event = row.Enabled ? EventModel::Create(_services, row, _cycle) : nullptr)
            created.push_back(event);
    for (const EventKind* kind : EventKind::All())
    {
        // Grouped by kind because one request covers all its runs; a kind without events sends
        // none.
        Events events;
        std::ranges::copy_if(created, std::back_inserter(events),
                             [kind](const auto& event) { return event->Kind() == *kind; });
        if (!events.empty())
            Build(*kind, std::move(events)).AddTo(_models);
    }
}

/// The server answers for all runs of a kind at once. One that it does not answer for keeps no other waiting.
Task<> UserEvents::Build(const EventKind& kind, Events events)
{
    const auto asked = Requests(kind).AwaitGeneratedData();
    const EventGeneratedData runs = co_await asked;
    for (const std::shared_ptr<EventModel>& event : events)
    {
        event->Init(runs);
        // `Init` may leave a model disposed or without an announce time; such a model is never
        // listed.
        if (!event->IsDisposed() && event->AnnounceUtcTime() != 0)
            Keep(event);
    }
    _updated.Execute();
}

void UserEvents::Keep(const std::shared_ptr<EventModel>& event)
{
    _events.push_back(event);
    Disposable::Owning(event).AddTo(_models);
    event->TimeToNotifyHUD().Subscribe([this, event] { _timeToNotifyHUD.Execute(event); }).AddTo(_subscriptions);
    Streams::Merge(event->PositionUpdated(), event->TimeToAnnounce(), event->TimeToNotifyHUD(), event->Synchronized(),
                   event->Disposed())
        .Subscribe([this] { _updated.Execute(); })
        .AddTo(_subscriptions);
}

UserEvents::Events UserEvents::GetAvailableEvents() const
{
    Events events;
    std::ranges::copy_if(_events, std::back_inserter(events), &EventModel::IsAvailable);
    std::ranges::stable_sort(events, {}, [](const std::shared_ptr<IEvent>& event) {
        // The state is negated so that higher values come first: states 2 and 1 become -2 and -1.
        // Equal pairs keep the order of `_events`.
        return std::pair(-static_cast<int>(event->State().Value()), event->TimeLeft());
    });
    return events;
}

UserEvents::Events UserEvents::GetAvailableEvents(const EventKind& kind) const
{
    Events events = GetAvailableEvents();
    std::erase_if(events, [&](const auto& event) { return event->Kind() != kind; });
    return events;
}

UserEvents::Events UserEvents::GetAvailableTournamentEvents(std::string_view mechanic) const
{
    Events events = GetAvailableEvents(EventKind::Tournament);
    // The tournament settings are read only after the filter by kind.
    std::erase_if(events,
                  [&](const auto& event) { return event->SettingsTournamentEvent().TournamentMechanic != mechanic; });
    return events;
}

RpcCall UserEvents::GetEventCycleData()
{
    return Then(Call(Calls::GetEventCycleData), [this](RpcResult& result) {
        if (!result.CustomData.IsObject() || result.CustomData.Members().empty())
            return;
        try
        {
            // Only the first member is read; it may be the object itself or text that holds it as
            // JSON. An empty reply changes nothing, and an unreadable one turns the outcome into a
            // failure.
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
