#pragma once

#include "Engine/Reactive/ReactiveCommand.h"
#include "Engine/Reactive/ReactiveProperty.h"
#include "Shared/Events/EventRequests.h"
#include "Shared/User/IMapActivity.h"

namespace Game
{
class IServerTimeSystem;
struct UserServices;

namespace WebContent
{
struct EventTypes;
struct Races;
struct SettingsDeliveryEvent;
struct SettingsMasteryEvent;
struct SettingsTournamentEvent;
}

enum class EventStates : int32_t
{
    Unknown = 0,
    Scheduled = 1, ///< not on the board yet
    Announced = 2, ///< on the board
    Pending = 3,   ///< the display has given notice, and the start is ahead
    Started = 4,
    Completed = 5, ///< its time is over
    Canceled = 6,  ///< the server has called it off, has finished it already, or does not know it
};

/// Unix seconds of the server's clock.
struct EventCycle
{
    int64_t StartTime = 0;
    int64_t Duration = 0;
};

/// One timed event of the current cycle. It moves itself through its states by the server's clock, and asks the server
/// about its run before each step. Every model is disposed at its end, and at the latest when the cycle is built anew:
/// whoever keeps one follows `Disposed`. It stays readable after that. All times are Unix seconds of the server's
/// clock.
class EventModel final : public Object, public IMapActivity
{
public:
    /// Seconds from the start to the second look at the server's run.
    static constexpr float EventSyncAfterStartSeconds = 12.5f;
    /// Stands until a mission has placed the event.
    static constexpr Vector3 NoPosition{-1000, -1000, -1000};

    /// Logs why, and gives null, if the game data lacks the row's kind or settings.
    static std::shared_ptr<EventModel> Create(const UserServices& services, const WebContent::EventEntries& row,
                                              EventCycle cycle);
    EventModel(const UserServices& services, const WebContent::EventEntries& row, EventCycle cycle,
               const EventKind& kind, EventTerms terms);

    /// Takes the state that the time asks for, and goes on from there. `runs` is the server's answer for this kind.
    void Init(const EventGeneratedData& runs);
    void Dispose();

    // What it is.

    const EventKind& Kind() const { return _kind; }
    const EventTerms& Terms() const { return _terms; }
    const WebContent::EventEntries& EventDto() const { return _row; }
    const WebContent::EventTypes& EventType() const;
    int ContentID() const;
    std::string_view GoalDescriptionPhrase() const;
    bool AllowOtherActivities() const;
    int MinPlayers() const;
    // Each throws for an event of another kind.
    const WebContent::SettingsTournamentEvent& SettingsTournamentEvent() const;
    const WebContent::SettingsMasteryEvent& SettingsMasteryEvent() const;
    const WebContent::SettingsDeliveryEvent& SettingsDeliveryEvent() const;
    const WebContent::Races& Race() const;

    // Its run on the server: `event.Requests().Queue(event.Run())`.

    /// The run's UUID.
    std::string ID() const override { return _id; }
    EventRunId Run() const { return {ContentID(), _id}; }
    const EventRequests& Requests() const { return _requests; }
    const std::optional<GeneratedMissionInfoData>& GeneratedData() const { return _generatedData; }
    Observable<> GeneratedDataUpdated() const { return _generatedDataUpdated; }
    Task<> UpdateGeneratedData();

    // Its state. That has changed already when one of the signals is heard.

    const ReadOnlyProperty<EventStates>& State() const { return _state; }
    /// Announced, pending or started, and not disposed.
    bool IsAvailable() const;
    bool IsDisposed() const { return _disposables.IsDisposed(); }
    Observable<> TimeToAnnounce() const { return _timeToAnnounce; }
    Observable<> TimeToNotifyHUD() const { return _timeToNotifyHUD; }
    Observable<> Started() const { return _started; }
    /// Completed or cancelled; `Disposed` follows. A cancellation is heard twice.
    Observable<> Expired() const override { return _expired; }
    /// Fires once. It comes without `Expired` if the model is dropped, or its run is gone at the start.
    Observable<> Disposed() const { return _disposed; }
    /// The server has been asked whether the started event stands, and the state shows its answer.
    Observable<> Synchronized() const { return _synchronized; }

    /// Takes a name or number, in any case. Only `Started`, `Completed` and `Canceled` can be set.
    void SetEventState(std::string_view newState);
    void CancelEvent();
    /// Ends the event for this player, who has come too late to take part.
    void Miss();

    // Its times.

    int64_t ServerUtcTimeNow() const;
    int64_t AnnounceUtcTime() const;
    int64_t HUDNotificationUtcTime() const;
    int64_t StartUtcTime() const;
    /// Seconds to the notice while announced, to the start while pending, to the end while started; else one.
    double TimeLeft() const override;
    /// Seconds to the event's end while it is started, else to the cycle's; at least one.
    double CycleTimeLeft() const;
    /// Whether the time that the game data allows for joining after the start has passed.
    bool IsTooLateToJoin() const;

    // On the map.

    int Reward() const override { return 0; }
    Vector3 Position() const override { return _position; }
    void UpdatePosition(Vector3 newPosition);
    Observable<> PositionUpdated() const { return _positionUpdated; }
    /// True while a window shows its gathering place.
    const ReadOnlyProperty<bool>& IsTracked() const { return _isTracked; }
    void SetTracked(bool isTracked) { _isTracked.SetValue(isTracked); }

    void UpdateLocalPlayerScore(int score) { _localPlayerScore = score; }
    bool HasMinPermittedScore() const { return _localPlayerScore >= _terms.MinScorePermit; }

private:
    int64_t EndUtcTime() const { return StartUtcTime() + _terms.MissionDuration; }
    EventStates StateByTime() const;
    void SetState(EventStates state);
    void Store(const EventGeneratedData& runs);
    Task<> FollowSchedule();
    Task<> Reach(int64_t time);
    bool Advance(EventStates state, ReactiveCommand<>& signal);
    Task<> SyncState();
    Task<> SyncServerEventState();

    const Content& _content;
    const IServerTimeSystem& _serverTime;
    const WebContent::EventEntries& _row;
    const EventKind& _kind;
    const EventTerms _terms;
    const EventCycle _cycle;
    const EventRequests _requests;

    std::string _id;
    std::optional<GeneratedMissionInfoData> _generatedData;
    Vector3 _position = NoPosition;
    int _localPlayerScore = 0;
    ReactiveProperty<EventStates> _state;
    ReactiveProperty<bool> _isTracked;
    ReactiveCommand<> _timeToAnnounce, _timeToNotifyHUD, _started, _expired, _disposed;
    ReactiveCommand<> _synchronized, _generatedDataUpdated, _positionUpdated;
    DisposableGroup _disposables;
};
using IEvent = EventModel;
}
