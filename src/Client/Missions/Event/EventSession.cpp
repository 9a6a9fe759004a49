#include "Client/Missions/Event/EventSession.h"

#include "Client/LocalStorage/LocalDataStorage.h"
#include "Client/Missions/ActiveMissionObserver.h"
#include "Client/Player/Bike/IPlayer.h"
#include "Client/UI/Notices/NotificationWindow.h"
#include "Engine/Base/Time.h"
#include "Engine/Reactive/ClockStreams.h"
#include "Engine/Reactive/Streams.h"
#include "Engine/Tasks/Waits.h"
#include "RealtimeNetwork/RealtimeClient.h"
#include "RealtimeNetwork/Tree/NetworkPlayer.h"
#include "Shared/User/User.h"

namespace Game
{
namespace
{
constexpr RepeatPolicy StartPolicy;
/// The result is due by the server's clock, which knows no slow motion.
constexpr RepeatPolicy ResultPolicy{.PauseClock = Clock::Real};
/// In which the server should have the result of an event that has ended.
constexpr float SecondsToJudge = 20;
/// From the end on, in real time; a result that is faster needs no words.
constexpr float SecondsUntilLate = 6;

Task<> TellIfLate(Task<EventRewardsReply> asked)
{
    const Task<int> soon = FirstOf(WhenEnded(asked), RealDelay(SecondsUntilLate));
    co_await soon;
    if (!asked.IsDone())
        GetNotificationWindow()->InfoNotifier("events_race_results");
}

Task<EventRewardsReply> AskOnceStored(TaskHandle storing, RepeatPolicy policy,
                                      std::function<Task<EventRewardsReply>()> ask)
{
    co_await WhenEnded(storing);
    const auto asked = AskUntil(policy, ask, [](const EventRewardsReply& reply) { return reply.Result.has_value(); });
    co_return co_await asked;
}

Task<std::optional<EventResultData>> ResultOf(Task<EventRewardsReply> asked, Ref<LocalDataStorage> storage,
                                              std::string run, bool mayWin, bool isShownWaiting)
{
    if (mayWin && !isShownWaiting)
        co_await TellIfLate(asked);
    const EventRewardsReply reply = co_await asked;
    if (reply.Result && storage)
        storage->Runtime.DropEventClaim(run);
    // The server still owes it: it is asked again at a later ride-out, or pays at the next sign-in.
    if (!reply.Result && mayWin)
        GetNotificationWindow()->InfoNotifier("events_no_result");
    co_return reply.Result;
}
}

EventSession::EventSession(const EventWorld& world, MissionType type, std::shared_ptr<EventModel> event)
    : _world(world), _type(type), _event(std::move(event))
{
    const EventScoreData& stored = _world.Storage->Runtime.EventScore.Value();
    if (stored.EventUUID == ID() && stored.UserId == _world.User->UserId())
        _ownScore = stored.Score;
}

void EventSession::Dispose()
{
    _disposables.Dispose();
    AllowOtherActivities();
    const Ref<ISyncEventParams> room = _world.Player ? _world.Player->EventParams() : nullptr;
    if (std::exchange(_isRegistered, false) && room && room->CurrentEventId() == ID())
        room->UnregisterFromEvent(ID());
}

void EventSession::Register()
{
    if (std::exchange(_isRegistered, true))
        return;
    // A reconnect brings a network player who knows nothing of the event.
    _world.Player->GetNetworkPlayer().Subscribe([this] { TellRoom(); }).AddTo(_disposables);
    _event->Requests().Queue(_event->Run());
}

/// The score goes first, or that of the last event would count for a moment in this one.
void EventSession::TellRoom()
{
    if (const Ref<ISyncEventParams> room = _world.Player->EventParams())
    {
        room->SyncEventScores(_ownScore);
        room->RegisterToEvent(ID(), _world.User->UserId());
    }
}

bool EventSession::HasEnoughPlayers() const
{
    return _world.Realtime->NetworkPlayers().Count() >= _event->MinPlayers();
}

void EventSession::BarOtherActivities()
{
    if (!_event->AllowOtherActivities())
        _bar = _world.Observer->SetActiveMission(shared_from_this(), [] {});
}

Task<EventStartInfoData> EventSession::AskToStart(std::function<bool(const EventStartInfoData&)> willDo) const
{
    return AskUntil(StartPolicy, [event = _event] { return event->Requests().Start(event->Run()); }, std::move(willDo));
}

Task<std::optional<EventResultData>> EventSession::FetchResult(float secondsToEnd) const
{
    RepeatPolicy policy = ResultPolicy;
    const float pause = (secondsToEnd + SecondsToJudge) / static_cast<float>(policy.Repeats);
    policy.PauseSeconds = std::max(policy.PauseSeconds, pause);
    // One that bars others is reported as the mission, though it may allow them by now.
    const auto mission = _event->AllowOtherActivities() ? nullptr : shared_from_this();
    const auto ask = [event = _event, mission] { return event->Requests().Rewards(event->Run(), mission); };
    // Who has too few points is shown no result, and needs none kept.
    const bool mayWin = _ownScore >= _event->Terms().MinScorePermit;
    TaskHandle storing;
    if (mayWin)
        storing = _world.Storage->Runtime.ClaimEvent({_world.User->UserId(), _event->ContentID(), ID()});
    return ResultOf(AskOnceStored(storing, policy, ask), _world.Storage, ID(), mayWin, !_event->AllowOtherActivities());
}

void EventSession::FollowRoom()
{
    const RealtimeClient& room = *_world.Realtime;
    room.OnPlayerCreated().Subscribe([this](Ref<NetworkPlayer> player) { Follow(*player); }).AddTo(_disposables);
    for (const auto& [id, player] : room.NetworkPlayers())
        Follow(*player);
}

void EventSession::Follow(NetworkPlayer& player)
{
    const int64_t id = player.Id();
    // The object goes back to a pool with its player, and will be another's.
    const auto gone = _world.Realtime->OnPlayerDestroyed().When(Ref<NetworkPlayer>(&player));
    gone.First().Subscribe([this, id] { _participants.RemoveParticipant(id); }).AddTo(_disposables);
    // Whoever comes back to the room has a new id there.
    if (player.IsMy())
        return _participants.SyncParticipantPoints(id, _ownScore, _world.User->UserId());

    const Ref<NetworkPlayerEventParams> part = &player.Events();
    Streams::Merge(part->OnParticipantAdded(), part->OnParticipantUpdated())
        .TakeUntil(gone)
        .Filter([this, part] { return part->CurrentEventId() == ID(); })
        .Subscribe(
            [this, part, id] { _participants.SyncParticipantPoints(id, part->CurrentEventScores(), part->UUID()); })
        .AddTo(_disposables);
}

std::vector<EventSession::Standing> EventSession::Standings() const
{
    std::vector<Standing> standings;
    for (const auto& [id, score] : _participants.SortedTopScores())
    {
        const Ref<NetworkPlayer>* player = _world.Realtime->NetworkPlayers().Find(id);
        if (!player)
            continue;
        if ((*player)->IsMy())
            standings.push_back({id, _world.User->UserId(), _world.User->Username().Value(), score, true});
        else
            standings.push_back({id, (*player)->Events().UUID(),
                                 (*player)->PlayerCustomization().CustomizationParams().Username().Value(), score});
    }
    return standings;
}

void EventSession::SetOwnScore(int score)
{
    _ownScore = score;
    if (const int64_t netId = _world.Player->NetId())
        _participants.SyncParticipantPoints(netId, score, _world.User->UserId());
    if (const Ref<ISyncEventParams> room = _world.Player->EventParams())
        room->SyncEventScores(score);
}

RpcCall EventSession::ReportScore(int score) const
{
    _world.Storage->Runtime.EventScore.SetValue({_world.User->UserId(), ID(), score});
    return _event->Requests().SendProgress(_event->Run(), score);
}

Observable<> EventSession::StartCountdown(int seconds)
{
    _countdownDuration = seconds;
    _secondsLeft.SetValue(static_cast<float>(seconds));
    Streams::EveryPhysicsStep()
        .Subscribe([this] {
            // A slow machine drops steps, but the server does not wait for it.
            const bool isOver = _event->State().Value() == EventStates::Completed;
            _secondsLeft.SetValue(isOver ? 0 : std::max(0.f, _secondsLeft.Value() - Time::PhysicsStep));
        })
        .AddTo(_disposables);
    return _secondsLeft.When(0).First().AsUnit();
}

std::string EventSession::AnalyticsStageCoords() const
{
    return AnalyticConsts::ToAnalyticsCoords(Position());
}
}
