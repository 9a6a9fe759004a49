/*
 * Builds a timed event from its row of game data and walks it to its end. Init takes the server's
 * first answer, picks the state for the present time and starts FollowSchedule. That waits in
 * Reach for a time to come, asks the server anew and moves on through Advance. Completion and
 * cancellation both pass through SetState, which raises Expired and then disposes the model.
 * Listeners can dispose it in the middle of a step, so IsDisposed is looked at again after
 * signals.
 */
#include "Shared/Events/EventModel.h"

#include "Engine/Base/Format.h"
#include "Engine/Base/Text.h"
#include "Engine/Base/Time.h"
#include "Engine/Reactive/ClockStreams.h"
#include "Engine/Tasks/Waits.h"
#include "Runtime/Log.h"
#include "Shared/User/IServerTimeSystem.h"
#include "Shared/User/UserPart.h"
#include "WebContent/Content.h"

namespace Game
{
std::shared_ptr<EventModel> EventModel::Create(const UserServices& services, const WebContent::EventEntries& row,
                                               EventCycle cycle)
{
    const EventKind* kind = EventKind::Of(row);
    if (!kind || !services.Content.EventTypes.Contains(kind->Code))
    {
        Log::Error("Cant create event model. Unknown event type [" + std::string(row.EventTypeCode) + "]");
        return nullptr;
    }
    const std::optional<EventTerms> terms = kind->TermsOf(services.Content, row);
    if (!terms)
    {
        Log::Error(Format("Cant create event model. The settings of event [{0}] are missing", row.Id));
        return nullptr;
    }
    // The new model stands still until Init is called with the server's runs.
    return std::make_shared<EventModel>(services, row, cycle, *kind, *terms);
}

EventModel::EventModel(const UserServices& services, const WebContent::EventEntries& row, EventCycle cycle,
                       const EventKind& kind, EventTerms terms)
    : _content(services.Content), _serverTime(services.ServerTime), _row(row), _kind(kind), _terms(terms),
      _cycle(cycle), _requests(services.Client, kind)
{
}

void EventModel::Init(const EventGeneratedData& runs)
{
    Store(runs);
    if (IsDisposed())
        return;
    if (!_generatedData || _generatedData->IsOver())
        return CancelEvent();
    // Taken once: a later refresh replaces _generatedData but leaves this id, and so Run, as they
    // are.
    _id = _generatedData->EventUUID;
    SetState(StateByTime());
    if (IsDisposed())
        return;
    // FollowSchedule skips the start step for an event that is under way, so its checks with the
    // server begin here. The Started signal is not raised in this case.
    if (_state.Value() == EventStates::Started)
        SyncState().AddTo(_disposables);
    FollowSchedule().AddTo(_disposables);
}

void EventModel::Dispose()
{
    if (IsDisposed())
        return;
    // This comes first, so that IsDisposed is true for whoever hears Disposed, and a nested call
    // returns above.
    _disposables.Dispose();
    _disposed.Execute();
}

// Asks from the latest time back to the earliest, so the furthest state reached wins. With a start
// at 1000, a mission of 120 seconds, and board and HUD notices 300 and 60 seconds ahead, 800 gives
// Announced, 950 Pending and 1120 Completed.
EventStates EventModel::StateByTime() const
{
    const int64_t now = ServerUtcTimeNow();
    if (now >= EndUtcTime())
        return EventStates::Completed;
    if (now >= StartUtcTime())
        return EventStates::Started;
    if (now >= HUDNotificationUtcTime())
        return EventStates::Pending;
    return now >= AnnounceUtcTime() ? EventStates::Announced : EventStates::Scheduled;
}

/// One step after the other, so that a game that has stood still catches up in the right order.
Task<> EventModel::FollowSchedule()
{
    if (_state.Value() < EventStates::Announced)
    {
        // The HUD notice may be set earlier than the board. With a start at 1000, 60 seconds for
        // the board and 300 for the HUD, both steps fall due at 700, where the board alone would
        // wait until 940.
        co_await Reach(std::min(AnnounceUtcTime(), HUDNotificationUtcTime()));
        Advance(EventStates::Announced, _timeToAnnounce);
    }
    if (_state.Value() < EventStates::Pending)
    {
        co_await Reach(HUDNotificationUtcTime());
        Advance(EventStates::Pending, _timeToNotifyHUD);
    }
    if (_state.Value() < EventStates::Started)
    {
        co_await Reach(StartUtcTime());
        if (!_generatedData || _generatedData->State == EventStateCanceled)
            Dispose();
        else if (Advance(EventStates::Started, _started))
            SyncState().AddTo(_disposables);
    }
    co_await Reach(EndUtcTime());
    SetState(EventStates::Completed);
}

Task<> EventModel::Reach(int64_t time)
{
    const Task<Unit> due =
        FirstValue(Streams::EveryPhysicsStep().Filter([this, time] { return ServerUtcTimeNow() >= time; }));
    co_await due;
    co_await UpdateGeneratedData();
}

/// False if the event has ended meanwhile.
bool EventModel::Advance(EventStates state, ReactiveCommand<>& signal)
{
    // SetEventState can have put the event ahead of the schedule; such a step is passed over
    // without its signal.
    if (IsDisposed() || _state.Value() > state)
        return false;
    SetState(state);
    if (!IsDisposed())
        signal.Execute();
    return !IsDisposed();
}

Task<> EventModel::SyncState()
{
    // Fixed before the first request, so that the time the answer takes is not added: after an
    // answer of 2 seconds, 10.5 of the 12.5 remain.
    const double later = Time::Now() + EventSyncAfterStartSeconds;
    if (_kind.IsRace)
        _synchronized.Execute();
    else
        co_await SyncServerEventState();
    co_await Delay(static_cast<float>(later - Time::Now()));
    if (_kind.IsRace)
        co_await UpdateGeneratedData();
    else
        co_await SyncServerEventState();
}

Task<> EventModel::SyncServerEventState()
{
    co_await UpdateGeneratedData();
    // After a failed request this judges the run known before. Cancelling comes first, so whoever
    // hears Synchronized already sees the result.
    if (!_generatedData || _generatedData->IsOver())
        CancelEvent();
    _synchronized.Execute();
}

Task<> EventModel::UpdateGeneratedData()
{
    const auto asked = _requests.GetGeneratedData();
    // A lost answer says nothing about the run, so what was known of it still holds.
    if (const std::optional<EventGeneratedData> runs = co_await asked)
        Store(*runs);
}

void EventModel::Store(const EventGeneratedData& runs)
{
    // A run that the answer lacks is forgotten. Of several with the same EventID the first counts.
    _generatedData.reset();
    if (const auto own = std::ranges::find(runs, ContentID(), &GeneratedMissionInfoData::EventID); own != runs.end())
        _generatedData = *own;
    if (_generatedData || _kind.ReportsMissingRun)
        _generatedDataUpdated.Execute();

    if (!_kind.IsCanceledByRefresh || !_generatedData || _state.Value() >= EventStates::Completed)
        return;
    // A server that is a moment ahead at the end must not cost the player the result.
    const bool endsOnTime = _state.Value() == EventStates::Started && _generatedData->State == EventStateCompleted &&
                            ServerUtcTimeNow() >= EndUtcTime();
    // With an end at 1120, COMPLETED cancels a started event at 1119 but not at 1120, where
    // FollowSchedule goes on to Completed. CANCELED cancels at both.
    if (_generatedData->IsOver() && !endsOnTime)
        CancelEvent();
}

void EventModel::SetState(EventStates state)
{
    // Worked out before SetValue, which overwrites the old state and may wake listeners that
    // dispose the model.
    const bool ends = state >= EventStates::Completed && state != _state.Value() && !IsDisposed();
    _state.SetValue(state);
    if (!ends)
        return;
    _expired.Execute();
    Dispose();
}

void EventModel::SetEventState(std::string_view newState)
{
    for (const auto& [name, state] : {std::pair{EventStateStarted, EventStates::Started},
                                      {EventStateCompleted, EventStates::Completed},
                                      {EventStateCanceled, EventStates::Canceled}})
        if (Text::EqualsIgnoreCase(newState, name) || Text::ParseInt(newState) == static_cast<int>(state))
            SetState(state);
}

void EventModel::CancelEvent()
{
    // On a live event SetState raises Expired and Disposed, so the second Expired arrives after
    // Disposed.
    SetState(EventStates::Canceled);
    _expired.Execute();
}

void EventModel::Miss()
{
    _expired.Execute();
    Dispose();
}

bool EventModel::IsAvailable() const
{
    return !IsDisposed() && _state.Value() >= EventStates::Announced && _state.Value() <= EventStates::Started;
}

void EventModel::UpdatePosition(Vector3 newPosition)
{
    _position = newPosition;
    _positionUpdated.Execute();
}

double EventModel::TimeLeft() const
{
    // Clamped because the state changes only after the server has been asked, when the time itself
    // has already passed.
    const auto until = [this](int64_t time) { return std::max(0.0, static_cast<double>(time - ServerUtcTimeNow())); };
    switch (_state.Value())
    {
    case EventStates::Announced: return until(HUDNotificationUtcTime());
    case EventStates::Pending: return until(StartUtcTime());
    case EventStates::Started: return CycleTimeLeft();
    default: return 1;
    }
}

double EventModel::CycleTimeLeft() const
{
    // EventDuration counts here, not the MissionDuration by which the event ends. A start at 1000
    // with 180 seconds leaves 80 at 1100, and 1 from 1179 on.
    const int64_t end = _state.Value() == EventStates::Started ? StartUtcTime() + _terms.EventDuration
                                                               : _cycle.StartTime + _cycle.Duration;
    return std::max(1.0, static_cast<double>(end - ServerUtcTimeNow()));
}

bool EventModel::IsTooLateToJoin() const
{
    // The last second still admits: with a start at 1000 and 30 seconds allowed, 1030 is in time
    // and 1031 too late.
    return ServerUtcTimeNow() > StartUtcTime() + _content.EventSettings->DelaySecondsToStart;
}

int64_t EventModel::ServerUtcTimeNow() const
{
    return _serverTime.GetTimeSec();
}

int64_t EventModel::AnnounceUtcTime() const
{
    return StartUtcTime() - _row.SecondsToNotifyBoard;
}

int64_t EventModel::HUDNotificationUtcTime() const
{
    return StartUtcTime() - _row.SecondsToNotifyHUD;
}

int64_t EventModel::StartUtcTime() const
{
    return _cycle.StartTime + _row.StartTimeSeconds;
}

const WebContent::EventTypes& EventModel::EventType() const
{
    // Create has made sure that this record exists.
    return _content.EventTypes.At(_kind.Code);
}

int EventModel::ContentID() const
{
    return _row.Id;
}

std::string_view EventModel::GoalDescriptionPhrase() const
{
    return _row.GoalDescriptionPhrase;
}

bool EventModel::AllowOtherActivities() const
{
    return _row.AllowOtherActivities;
}

int EventModel::MinPlayers() const
{
    return _row.MinPlayers;
}

const WebContent::SettingsTournamentEvent& EventModel::SettingsTournamentEvent() const
{
    return _content.SettingsTournamentEvent.At(_row.Tournament);
}

const WebContent::SettingsMasteryEvent& EventModel::SettingsMasteryEvent() const
{
    return _content.SettingsMasteryEvent.At(_row.Mastery);
}

const WebContent::SettingsDeliveryEvent& EventModel::SettingsDeliveryEvent() const
{
    return _content.SettingsDeliveryEvent.At(_row.Delivery);
}

const WebContent::Races& EventModel::Race() const
{
    return _content.Races.At(_row.Race);
}
}
