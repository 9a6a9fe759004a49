/*
 * Runs a state machine over one event and turns the signals of the event and its surroundings into
 * commands. Each state keeps its subscriptions in `_inState`, which `ChangeState` empties before
 * the next state adds its own, so signals meant for a past state no longer act. `Complete` sends
 * the last command and then the completion.
 */
#include "Client/Events/Activities/Activity.h"

#include "Engine/Reactive/ClockStreams.h"
#include "Shared/Events/EventModel.h"

namespace Game
{
using enum ActivityCommands;

Activity::Activity(std::shared_ptr<EventModel> event, ActivitySurroundings surroundings)
    : _event(std::move(event)), _surroundings(std::move(surroundings))
{
}

void Activity::Begin()
{
    _event->State().Value() == EventStates::Started ? EnterStarted() : EnterPending();
}

void Activity::ChangeState(ActivityStates state)
{
    _inState.Clear();
    _state = state;
}

void Activity::On(const Observable<>& signal, std::function<void()> action)
{
    signal.Subscribe(std::move(action)).AddTo(_inState);
}

bool Activity::CanStart() const
{
    return _surroundings.PlayersInRoom() >= _event->MinPlayers();
}

void Activity::EnterPending()
{
    ChangeState(ActivityStates::Pending);
    // A new pending signal replaces the running timer. With 10 seconds left it fires after 8; with
    // 1 left the delay is held at 0, so registration is due at once.
    const Observable<> registrationDue = _event->State().When(EventStates::Pending).SwitchToLatest([this] {
        return Streams::Timer(std::max(0.0f, static_cast<float>(_event->TimeLeft()) - RegistrationLead), Clock::Real);
    });
    // The number of players is checked here and again at the start, as some may leave in between.
    On(registrationDue, [this] { CanStart() ? _commandFired.Execute(AddUserIntoTournament) : Cancel(); });
    On(_event->Started(), [this] { CanStart() ? EnterStarted() : Cancel(); });
    On(_event->Disposed(), [this] { Cancel(); });
}

void Activity::EnterStarted()
{
    ChangeState(ActivityStates::Started);
    _commandFired.Execute(_surroundings.HasActiveMission() ? ActivityStartedWithActiveMission
                                                           : ActivityStartedNotActiveMission);
    // The present value comes at once, so a mission command follows the starting command straight
    // away; after that only changes are passed on.
    _surroundings.HasActiveMissionReactive.SkipRepeats()
        .Subscribe([this](bool isBusy) {
            _commandFired.Execute(isBusy ? StartedMissionInActiveEvent : FinishedMissionInActiveEvent);
        })
        .AddTo(_inState);
    On(_event->Expired(), [this] { EnterCompleted(); });
    On(_event->Disposed(), [this] { Cancel(); });
    On(_surroundings.Progress, [this] { _commandFired.Execute(RecordActivityProgress); });
    On(_surroundings.Resets, [this] { _commandFired.Execute(ResetActivityScore); });
}

void Activity::EnterCompleted()
{
    const bool counts = _event->HasMinPermittedScore();
    ChangeState(counts ? ActivityStates::Succeeded : ActivityStates::Failed);
    const ActivityCommands result = counts ? ActivityCompletedWithSuccess : ActivityCompletedWithFailure;
    if (!_surroundings.HasActiveMission())
        return Complete(result);

    // The mission's own result comes first.
    _commandFired.Execute(ActivityCompletedWithActiveMission);
    // Asks for an open window followed by none, so that a present value of "no window" is not
    // taken for a closing.
    const Observable<> lastWindowClosed =
        _surroundings.IsAnyWindowOpened.Pairwise()
            .Filter([](const ValuePair<bool>& is) { return is.Previous && !is.Current; })
            .AsUnit();
    // While the mission runs the inner stream is empty and closings do not count. After it, the
    // result waits until the windows have closed.
    On(_surroundings.HasActiveMissionReactive.SwitchToLatest(
           [lastWindowClosed](bool isBusy) { return isBusy ? Observable<>() : lastWindowClosed; }),
       [this, result] { Complete(result); });
}

void Activity::Cancel()
{
    if (_state != ActivityStates::Pending && _state != ActivityStates::Started)
        return;
    ChangeState(ActivityStates::Cancelled);
    Complete(CancelActivity);
}

void Activity::Complete(ActivityCommands lastCommand)
{
    // Emptied first, so that a signal raised while the last command is handled cannot complete the
    // activity twice.
    _inState.Clear();
    _commandFired.Execute(lastCommand);
    _completed.Execute();
}
}
