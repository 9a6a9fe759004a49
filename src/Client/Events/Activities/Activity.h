#pragma once

#include "Engine/Reactive/ReactiveCommand.h"
#include "Engine/Reactive/ReactiveProperty.h"
#include "Runtime/Game.h"

namespace Game
{
class EventModel;

enum class ActivityCommands : int32_t
{
    ActivityStartedWithActiveMission = 4,
    ActivityStartedNotActiveMission = 5,
    StartedMissionInActiveEvent = 6,
    FinishedMissionInActiveEvent = 7,
    ActivityCompletedWithActiveMission = 8,
    ActivityCompletedWithSuccess = 10,
    ActivityCompletedWithFailure = 11,
    CancelActivity = 16,
    ResetActivityScore = 17,
    RecordActivityProgress = 18,
    AddUserIntoTournament = 19,
};

enum class ActivityStates : int32_t
{
    None = 0,      ///< not begun
    Pending = 3,   ///< waits for the event's start
    Started = 4,   ///< counts
    Succeeded = 5, ///< over, with a score that counts; it may wait for a mission to end
    Failed = 6,    ///< over, with too few points to count
    Cancelled = 7,
};

/// What an activity needs to know of the game around it.
struct ActivitySurroundings
{
    std::function<int()> PlayersInRoom;
    /// Whether the player is busy with something else, which a window may be too.
    std::function<bool()> HasActiveMission;
    // These two tell their present value at once.
    Observable<bool> HasActiveMissionReactive;
    Observable<bool> IsAnyWindowOpened;
    /// Each is one point.
    Observable<> Progress;
    /// Each begins a new run.
    Observable<> Resets;
};

/// The player's part in one tournament. It follows the event and only says when something is due; what is then done is
/// up to whoever listens to its commands.
class Activity final : public Object
{
public:
    /// Seconds before the start at which the player is entered.
    static constexpr float RegistrationLead = 2;

    Activity(std::shared_ptr<EventModel> event, ActivitySurroundings surroundings);

    /// Call it once, after subscribing. An event that has started is joined at once.
    void Begin();
    /// Does nothing once the event is over.
    void Cancel();

    ActivityStates State() const { return _state; }
    Observable<ActivityCommands> CommandFired() const { return _commandFired; }
    /// Fires once, after its last command.
    Observable<> Completed() const { return _completed; }

private:
    void ChangeState(ActivityStates state);
    void On(const Observable<>& signal, std::function<void()> action);
    bool CanStart() const;
    void EnterPending();
    void EnterStarted();
    void EnterCompleted();
    void Complete(ActivityCommands lastCommand);

    std::shared_ptr<EventModel> _event;
    ActivitySurroundings _surroundings;
    ActivityStates _state = ActivityStates::None;
    ReactiveCommand<ActivityCommands> _commandFired;
    ReactiveCommand<> _completed;
    /// What the present state listens to.
    DisposableGroup _inState;
};
}
