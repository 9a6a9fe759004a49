#include "Client/Events/Activities/DistanceActivityReactions.h"

#include "Client/Events/Views/EventCompletePopups.h"
#include "Client/Events/Views/EventNotices.h"
#include "Client/Events/Views/EventPopups.h"
#include "Client/Events/Views/TournamentEventMissionView.h"
#include "Client/Player/Bike/IPlayer.h"
#include "Client/UI/BikeControls/BikeUiProvider.h"
#include "Engine/Tasks/Waits.h"
#include "RealtimeNetwork/RealtimeClient.h"
#include "RealtimeNetwork/Tree/NetworkPlayer.h"
#include "Shared/Events/EventModel.h"
#include "Shared/User/User.h"
#include "WebContent/Records/EventRecords.h"

namespace Game
{
namespace
{
constexpr int StartTries = 99;
constexpr int RewardRetries = 100;
// Seconds.
constexpr float RetryPause = 0.5f;
constexpr float ProgressPeriod = 1;

/// A model is also dropped when the cycle is built anew, and then a new one takes its place.
bool IsOnlyReplaced(const EventModel& event)
{
    return event.IsDisposed() && event.State().Value() != EventStates::Canceled && event.GeneratedData() &&
           !event.GeneratedData()->IsOver();
}
}

DistanceActivityReactions::DistanceActivityReactions(Dependencies dependencies, std::shared_ptr<EventModel> event)
    : _dependencies(dependencies), _event(std::move(event))
{
}

void DistanceActivityReactions::Execute(ActivityCommands command)
{
    using enum ActivityCommands;
    switch (command)
    {
    case AddUserIntoTournament: return AddUserIntoTournamentReaction();
    case ActivityStartedWithActiveMission: return StartedReaction(true);
    case ActivityStartedNotActiveMission: return StartedReaction(false);
    case StartedMissionInActiveEvent: return MissionChangedReaction(true);
    case FinishedMissionInActiveEvent: return MissionChangedReaction(false);
    case RecordActivityProgress: return RecordScoreReaction();
    case ResetActivityScore: return _score.ResetCurrentScore();
    case ActivityCompletedWithActiveMission:
        // The server will not wait for the mission's end.
        _event->Requests().SendProgress(_event->Run(), _score.MaxScore().Value());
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
    _isClaiming = false;
}

void DistanceActivityReactions::AddUserIntoTournamentReaction()
{
    if (!_event->GeneratedData())
        return;
    RegisterInRoom();
    _event->Requests().Queue(_event->Run());
}

void DistanceActivityReactions::RegisterInRoom() const
{
    const Ref<ISyncEventParams> room = _dependencies.Player->EventParams();
    if (!room || room->CurrentEventId() == _event->ID())
        return;
    room->RegisterToEvent(_event->ID(), _dependencies.Client->User->UserId());
    room->SyncEventScores(_score.MaxScore().Value());
}

void DistanceActivityReactions::StartedReaction(bool isActiveMission)
{
    _isRunning = true;
    _dependencies.BikeUiProvider->RefreshStateButtons(isActiveMission);
    if (!isActiveMission)
        _dependencies.EventAttentionInHudView->Hide();
    _dependencies.TournamentEventMissionView->OnEventStarted(_event, isActiveMission).AddTo(_running);
    StartAsync().AddTo(_running);
}

Task<> DistanceActivityReactions::StartAsync()
{
    const EventRunId run = _event->Run();
    const Task<RpcResult> queued = _event->Requests().Queue(run);
    co_await queued;
    for (int attempt = 0; attempt < StartTries; ++attempt)
    {
        const EventStartInfoData start = co_await _event->Requests().Start(run);
        if (start.IsConfirmed())
            break;
        co_await Delay(RetryPause);
    }
    ShareScore();
}

void DistanceActivityReactions::ShareScore()
{
    const RealtimeClient& room = *_dependencies.Client->RealtimeClient;
    // One who has come late is not registered yet, and one whose link broke is not any more.
    RegisterInRoom();
    room.MyNetworkPlayer().SampleAtEndOfFrame().Subscribe([this] { RegisterInRoom(); }).AddTo(_running);
    room.ConnectedToNewRoom().Subscribe([this] { _roomLeft.Execute(); }).AddTo(_running);

    for (const auto& [netId, rider] : room.NetworkPlayers())
        FollowRival(rider);
    room.OnPlayerCreated().Subscribe([this](Ref<NetworkPlayer> rider) { FollowRival(rider); }).AddTo(_running);

    const ReadOnlyProperty<int>& best = _score.MaxScore();
    best.Subscribe([this](int score) {
            if (const Ref<ISyncEventParams> own = _dependencies.Player->EventParams())
                own->SyncEventScores(score);
        })
        .AddTo(_running);
    best.SkipCurrent()
        .Sample(ProgressPeriod)
        .StartWith(best.Value())
        .Subscribe([this](int score) { _event->Requests().SendProgress(_event->Run(), score); })
        .AddTo(_running);
}

void DistanceActivityReactions::FollowRival(Ref<NetworkPlayer> rider)
{
    if (!rider || rider->IsMy())
        return;
    const NetworkPlayerEventParams& part = rider->Events();
    const ReadOnlyProperty<std::string>& name = rider->PlayerCustomization().CustomizationParams().Username();
    // His object is pooled, and will stand for someone else.
    const auto gone = _dependencies.Client->RealtimeClient->OnPlayerDestroyed().When(rider);
    Streams::Merge(part.OnParticipantAdded(), part.OnParticipantUpdated(), name)
        .TakeUntil(gone)
        .Filter([this, &part, &name] { return part.CurrentEventId() == _event->ID() && !name.Value().empty(); })
        .Subscribe([this, &part, &name] {
            _dependencies.TournamentEventMissionView->OnRespectSync(name.Value(), part.CurrentEventScores());
        })
        .AddTo(_running);
}

void DistanceActivityReactions::MissionChangedReaction(bool isActiveMission) const
{
    _dependencies.BikeUiProvider->RefreshStateButtons(isActiveMission);
    _dependencies.TournamentEventMissionView->RefreshUiEvent(isActiveMission);
}

void DistanceActivityReactions::RecordScoreReaction()
{
    _score.AddPoint();
    const int best = _score.MaxScore().Value();
    _event->UpdateLocalPlayerScore(best);
    _dependencies.TournamentEventMissionView->OnRespectGained(_dependencies.Client->User->Username().Value(), best);
}

void DistanceActivityReactions::StopRunning()
{
    _running.Clear();
    if (std::exchange(_isRunning, false) && _dependencies.BikeUiProvider)
        _dependencies.BikeUiProvider->RefreshStateButtons(false);
}

void DistanceActivityReactions::CompletedReaction()
{
    StopRunning();
    _isClaiming = true;
    ShowCompletePopup().AddTo(_claim);
}

Task<> DistanceActivityReactions::ShowCompletePopup()
{
    const EventRunId run = _event->Run();
    const Task<RpcResult> sent = _event->Requests().SendProgress(run, _score.MaxScore().Value());
    co_await sent;
    EventRewardsReply reply = co_await _event->Requests().Rewards(run);
    for (int retry = 0; !reply.Result && retry < RewardRetries; ++retry)
    {
        co_await Delay(RetryPause);
        reply = co_await _event->Requests().Rewards(run);
    }
    _isClaiming = false;

    const WebContent::SettingsTournamentEvent& settings = _event->SettingsTournamentEvent();
    if (reply.Result && reply.Result->Score >= settings.MinScorePermit)
        _dependencies.Client->WindowManager->Show<TournamentEventCompletePopup>(
            {.Leaderboard = reply.Result->Leaderboard,
             .MinScores = settings.MinScorePermit,
             .CurrentPlayerScores = reply.Result->Score,
             .TitlePhrase = std::string(_event->EventType().TitlePhrase),
             .RewardMoneyCode = std::string(settings.RewardMoneyCode)});
}

void DistanceActivityReactions::CancelActivityReaction()
{
    const bool wasAwaited = _event->ServerUtcTimeNow() >= _event->HUDNotificationUtcTime() && !IsOnlyReplaced(*_event);
    Dispose();
    _event->Dispose();
    if (wasAwaited)
        _dependencies.Client->WindowManager->Show<EventCancelledPopup>({std::string(_event->EventType().TitlePhrase)});
}
}
