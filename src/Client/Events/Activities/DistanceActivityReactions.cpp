/*
 * Carries out the commands of an activity: it registers the rider, starts the run, counts and
 * shows points, and claims the result. `Execute` picks the reaction for each command. Work that
 * belongs to the run is held in `_running` and the claim in `_claim`, so the end of a run leaves a
 * claim going, while `Dispose` drops both.
 */
#include "Client/Events/Activities/DistanceActivityReactions.h"

#include "Client/Events/Views/EventNotices.h"
#include "Client/Events/Views/EventPopups.h"
#include "Client/Events/Views/TournamentEventMissionView.h"
#include "Client/Missions/Event/EventResultWindow.h"
#include "Client/UI/BikeControls/BikeUiProvider.h"
#include "RealtimeNetwork/RealtimeClient.h"
#include "Shared/User/User.h"
#include "WebContent/Records/EventRecords.h"

namespace Game
{
namespace
{
/// Seconds.
constexpr float ProgressPeriod = 1;

/// A model is also dropped when the cycle is built anew, and then a new one takes its place.
bool IsOnlyReplaced(const EventModel& event)
{
    // Without generated data this is false, so such an event counts as gone rather than replaced.
    return event.IsDisposed() && event.State().Value() != EventStates::Canceled && event.GeneratedData() &&
           !event.GeneratedData()->IsOver();
}
}

DistanceActivityReactions::DistanceActivityReactions(Dependencies dependencies, std::shared_ptr<EventSession> session)
    : _dependencies(dependencies), _session(session), _event(session->Event()), _score(session->OwnScore())
{
}

void DistanceActivityReactions::Execute(ActivityCommands command)
{
    using enum ActivityCommands;
    switch (command)
    {
    case AddUserIntoTournament: return _session->Register();
    case ActivityStartedWithActiveMission: return StartedReaction(true);
    case ActivityStartedNotActiveMission: return StartedReaction(false);
    case StartedMissionInActiveEvent: return MissionChangedReaction(true);
    case FinishedMissionInActiveEvent: return MissionChangedReaction(false);
    case RecordActivityProgress: return RecordScoreReaction();
    case ResetActivityScore: _score.ResetCurrentScore(); return ShowOwnScore();
    case ActivityCompletedWithActiveMission:
        // The server will not wait for the mission's end.
        _session->ReportScore(_score.MaxScore().Value());
        return StopRunning();
    case ActivityCompletedWithSuccess:
    case ActivityCompletedWithFailure: return CompletedReaction();
    case CancelActivity: return CancelActivityReaction();
    }
}

void DistanceActivityReactions::Dispose()
{
    StopRunning();
    _claim.Clear();
    // A claim that is dropped midway does not reach its own last line, which lowers this flag
    // otherwise.
    _isClaiming = false;
}

void DistanceActivityReactions::StartedReaction(bool isActiveMission)
{
    _isRunning = true;
    _dependencies.BikeUiProvider->RefreshStateButtons(isActiveMission);
    if (!isActiveMission)
        _dependencies.EventAttentionInHudView->Hide();
    // What the view returns is kept with the run, so `StopRunning` releases it too.
    _dependencies.TournamentEventMissionView->OnEventStarted(_event, isActiveMission).AddTo(_running);
    ShowOwnScore();
    StartAsync().AddTo(_running);
}

Task<> DistanceActivityReactions::StartAsync()
{
    // A latecomer has not registered yet. Registering twice does no harm.
    _session->Register();
    // Sharing begins only after the queue request and the request to start have both ended, so the
    // reports of `ShareScore` cannot overtake them.
    const Task<RpcResult> queued = _event->Requests().Queue(_event->Run());
    co_await queued;
    const auto started = _session->AskToStart(&EventStartInfoData::IsConfirmed);
    co_await started;
    ShareScore();
}

void DistanceActivityReactions::ShareScore()
{
    _dependencies.World.Realtime->ConnectedToNewRoom().Subscribe([this] { _roomLeft.Execute(); }).AddTo(_running);
    _session->FollowRoom();
    // Several changes within a frame lead to one refresh, and `StartWith` adds a first one for the
    // riders who are already there.
    _session->Participants()
        .Changed()
        .SampleAtEndOfFrame()
        .StartWith()
        .Subscribe([this] { UpdatePlayersProgress(); })
        .AddTo(_running);

    const ReadOnlyProperty<int>& best = _score.MaxScore();
    best.Subscribe([this](int score) { _session->SetOwnScore(score); }).AddTo(_running);
    // The session learns of a new best at once, but reports go out at most once a period, apart
    // from the first. A best of 3 at the start is reported immediately; if it rises to 4 and 5
    // within one period, only 5 is sent.
    best.SkipCurrent()
        .Sample(ProgressPeriod)
        .StartWith(best.Value())
        .Subscribe([this](int score) { _session->ReportScore(score); })
        .AddTo(_running);
}

void DistanceActivityReactions::UpdatePlayersProgress() const
{
    for (const EventSession::Standing& rider : _session->Standings())
        _dependencies.TournamentEventMissionView->OnRespectSync(rider.Nick, rider.Score);
}

void DistanceActivityReactions::MissionChangedReaction(bool isActiveMission) const
{
    _dependencies.BikeUiProvider->RefreshStateButtons(isActiveMission);
    _dependencies.TournamentEventMissionView->RefreshUiEvent(isActiveMission);
}

void DistanceActivityReactions::RecordScoreReaction()
{
    // Nothing is sent from here: if the point makes a new best, the subscriptions of `ShareScore`
    // pass it on.
    _score.AddPoint();
    ShowOwnScore();
}

void DistanceActivityReactions::ShowOwnScore() const
{
    // With a current score of 4 and a best of 7, the event and the rider's standing get 7, and
    // only `ShowRun` gets both.
    const int best = _score.MaxScore().Value();
    _event->UpdateLocalPlayerScore(best);
    _dependencies.TournamentEventMissionView->OnRespectGained(_dependencies.World.User->Username().Value(), best);
    _dependencies.TournamentEventMissionView->ShowRun(_score.CurrentScore(), best);
}

void DistanceActivityReactions::StopRunning()
{
    _running.Clear();
    // The buttons are set back only if a run was on. A second call, as when a completion follows a
    // mission that outlasted the event, leaves them alone.
    if (std::exchange(_isRunning, false) && _dependencies.BikeUiProvider)
        _dependencies.BikeUiProvider->RefreshStateButtons(false);
}

void DistanceActivityReactions::CompletedReaction()
{
    StopRunning();
    // Raised before the task starts, because the task lowers it at its end.
    _isClaiming = true;
    ShowCompletePopup().AddTo(_claim);
}

Task<> DistanceActivityReactions::ShowCompletePopup()
{
    // The periodic reports can lag behind by a period, so the final best is sent, and the sending
    // awaited, before the result is fetched.
    const Task<RpcResult> sent = _session->ReportScore(_score.MaxScore().Value());
    co_await sent;
    const auto fetched = _session->FetchResult();
    const std::optional<EventResultData> result = co_await fetched;
    // No result, or one below the minimum, ends the claim without a window: with a minimum of 10,
    // a score of 10 shows it and 9 does not.
    if (result && result->Score >= _event->Terms().MinScorePermit)
    {
        const Task<> shown = ShowEventResult(_dependencies.World, _event->Run(), *result);
        co_await shown;
    }
    _isClaiming = false;
}

void DistanceActivityReactions::CancelActivityReaction()
{
    // Worked out before the event is cancelled below, as both checks read the event. The player is
    // told only from the notification time on, and not when a new model takes this one's place.
    const bool wasAwaited = _event->ServerUtcTimeNow() >= _event->HUDNotificationUtcTime() && !IsOnlyReplaced(*_event);
    Dispose();
    // Unlike a mere disposal this lets the event expire, and so takes the way to its place off the display.
    if (!_event->IsDisposed())
        _event->CancelEvent();
    if (wasAwaited)
        _dependencies.World.Windows->Show<EventCancelledPopup>({std::string(_event->EventType().TitlePhrase)});
}
}
