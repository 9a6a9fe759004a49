/*
 * Takes the player through one race, from the request to the verdict. A derived system calls
 * AskToRace and passes the riders it returns to Ride, which connects the display and the gate
 * arrow, leaves the racing to RideToTheLine, and then fetches and shows the result. The steps
 * share the mission, which holds score, laps and time limit. What has to be undone hangs on local
 * disposable groups, so it is undone as well when a coroutine is ended at one of its waits.
 */
#include "Client/Missions/Event/Race/EventRaceSystem.h"

#include "Client/Events/Views/EventRaceMissionUI.h"
#include "Client/Missions/ActiveMissionObserver.h"
#include "Client/Missions/Event/EventResultWindow.h"
#include "Client/Missions/Event/Race/CheckpointRoute.h"
#include "Client/Missions/Event/Race/EventRaceMission.h"
#include "Client/Missions/Event/Race/EventRaceMissionPoint.h"
#include "Client/Missions/Event/Race/EventRaceTrackPoint.h"
#include "Client/Missions/MarkerPointTracker.h"
#include "Client/Player/Bike/BikePhysicsInputHandler.h"
#include "Client/UI/BikeControls/BikeUiProvider.h"
#include "Client/UI/Notices/NotificationWindow.h"
#include "Shared/User/RefusalReason.h"
#include "Shared/User/User.h"
#include "WebContent/Content.h"

namespace Game
{
namespace
{
/// The others may see the result only if the server knows that the player is through.
constexpr RepeatPolicy CompletionPolicy{.PauseClock = Clock::Real};

/// For which the player sees that he is through, before a window covers it.
constexpr float SecondsPastTheLine = 1.5f;

Task<RpcResult> ReportCompletion(std::shared_ptr<EventModel> event)
{
    const RpcCall call = event->Requests().Complete(event->Run());
    co_return co_await call;
}
}

// The base class is built before the members, so it reads the world and the start points before
// `params` is moved from.
EventRaceSystem::EventRaceSystem(EventRaceSystemParams params, MissionType type, const EventKind& kind)
    : EventSystemBase(params.World, type, kind, {params.StartPoints.begin(), params.StartPoints.end()}),
      _params(std::move(params))
{
}

Disposable EventRaceSystem::Init()
{
    for (const Ref<EventRaceMissionPoint>& point : _params.StartPoints)
        point->OnPlayerBikeIsNotValid()
            .Subscribe(
                [this](const std::vector<std::string>& admitted) { _params.Ui->ShowUnsuitableBikePopup(admitted); })
            .AddTo(_disposables);
    return EventSystemBase::Init();
}

std::shared_ptr<const EventRaceMission> EventRaceSystem::Race() const
{
    // The cast holds because CreateMission makes nothing but race missions.
    return std::static_pointer_cast<const EventRaceMission>(Mission());
}

std::string EventRaceSystem::ZoneOf(const EventModel& event) const
{
    return event.Race().AreaPreset;
}

std::shared_ptr<EventSession> EventRaceSystem::CreateMission(std::shared_ptr<EventModel> event)
{
    return std::make_shared<EventRaceMission>(_world, Type(), std::move(event));
}

void EventRaceSystem::OnEventCanceled(EventSession& mission)
{
    // The player is told only about the race he is enlisted in; the cancelling of another one
    // passes in silence.
    if (&mission == Mission().get())
        Conclude(_params.Ui->ShowRaceNotStarted());
}

Task<std::optional<EventStartInfoData>> EventRaceSystem::AskToRace(std::shared_ptr<EventRaceMission> mission)
{
    // The asking goes on until the server has answered or given an error. An answer without a room
    // is still a refusal, which is sorted out below.
    const auto asked = mission->AskToStart(
        [](const EventStartInfoData& reply) { return reply.IsAnswered || !reply.ErrorMessage.empty(); });
    const EventStartInfoData reply = co_await asked;
    if (!reply.RoomId.empty())
        co_return reply;
    if (reply.ErrorMessage == EnumText(RefusalReason::ERR_RACE_EVENT_NOT_STARTED))
        Conclude(_params.Ui->ShowRaceNotStarted());
    else
        GetNotificationWindow()->ErrorNotifier("events_not_started");
    co_return std::nullopt;
}

void EventRaceSystem::Conclude(const WindowLease<>& verdict)
{
    // The window belongs to the system and not to the mission, so it stays open when the mission
    // is disposed of.
    _verdict = verdict.AddTo(_disposables);
}

int EventRaceSystem::OwnPlace(const Riders& riders) const
{
    const auto own = std::ranges::find(riders, _world.User->UserId(), &EventStartInfoData::Participant::UserId);
    // 0 means that the server's grid does not list the player.
    return own == riders.end() ? 0 : own->Place;
}

Task<> EventRaceSystem::Ride(std::shared_ptr<EventRaceMission> mission, Ref<EventRaceTrackPoint> track, Riders riders)
{
    const Ref<EventRaceMissionUI> ui = _params.Ui;
    DisposableGroup riding;
    Display(*mission, riding);
    // This listens before the race begins, so the arrow is set as soon as the first gate opens.
    LeadFromGateToGate(*mission, *track, riding);
    const Task<> ridden = RideToTheLine(mission, track, std::move(riders));
    co_await ridden;
    // Who ran out of time reports no completion and asks for no result.
    if (!mission->IsCompleted())
        co_return Conclude(ui->OnEventExpired());

    ui->ShowWaitingResults();
    // The others may ride for minutes yet. Whoever is through may begin something else, and gets the display back.
    mission->AllowOtherActivities();
    // `waiting` is declared after `riding` and so destroyed before it; the listener below, which
    // holds `riding` by reference, cannot outlive it.
    DisposableGroup waiting;
    _world.Observer->HasActiveMissionReactive()
        .When(true)
        .First()
        .Subscribe([&riding] { riding.Clear(); })
        .AddTo(waiting);
    const auto fetched = FetchResult(mission);
    const Task<> crossedTheLine = Delay(SecondsPastTheLine);
    co_await crossedTheLine;
    // The result is looked at only after the 1.5 seconds above, however early it arrives. If none
    // came, the ride ends without a verdict window.
    const std::optional<EventResultData> result = co_await fetched;
    if (!result)
        co_return;
    // The rows are made before the wait for a free moment, which may be long. Who leaves the room
    // during that wait is still listed.
    std::vector<EventResultRow> rows = ResultRows(mission, *result);
    const Task<> free = WaitUntilFreeForResult(_world, mission->Event()->Run());
    co_await free;
    // Whoever was away for too long is not in it, and those who are may have left.
    Conclude(rows.empty() ? ui->OnEventExpired() : ui->OnMissionCompletedResult(std::move(rows)));
}

Task<> EventRaceSystem::RideToTheLine(std::shared_ptr<EventRaceMission> mission, Ref<EventRaceTrackPoint> track,
                                      Riders riders)
{
    const Ref<EventRaceMissionUI> ui = _params.Ui;
    const Ref<BikeUiProvider> buttons = _params.BikeUiProvider;
    buttons->RefreshStateButtons(true);
    DisposableGroup racing;
    // The buttons are set back on each way out of this coroutine. The provider may be gone by
    // then, hence the check.
    Disposable::FromAction([buttons] {
        if (buttons)
            buttons->RefreshStateButtons(false);
    }).AddTo(racing);
    {
        BikePhysicsInputHandler& controls = _params.BikeUiProvider->PhysicsInputHandler();
        // The inner block sets how long the bike is locked: the group releases it at the closing
        // brace, after the countdown and just before RaceStart. Without the block the bike would
        // stay locked through the race.
        DisposableGroup locked;
        controls.LockBike({});
        Disposable::FromAction([input = Ref(&controls)] {
            if (input)
                input->ReleaseBikeLock();
        }).AddTo(locked);
        mission->FollowRoom();
        // The riders are copied here, because the wait below still needs the list and takes it
        // over.
        mission->LineUp(*track, OwnPlace(riders), riders);
        _missionStarted.Execute(mission);

        ui->OnMissionWaitingPlayers();
        const Task<> gathered = WaitForRiders(mission, std::move(riders));
        co_await gathered;
        ui->OnMissionStartCountdown();
        const auto go = FirstValue(ui->OnRaceCountdownOver());
        co_await go;
    }
    mission->RaceStart();
    const Task<> over = WaitUntil([mission] { return mission->IsCompleted() || mission->IsTimeUp(); });
    co_await over;
    // After the last lap the race has already ended itself; when the time is up, this is what
    // closes the gates and stops the counting.
    mission->RaceEnd();
    _missionFinished.Execute({mission, std::string(Completed)});
}

/// The others may still be riding, so the questions are spread over the time that the race may yet take.
Task<std::optional<EventResultData>> EventRaceSystem::FetchResult(std::shared_ptr<EventRaceMission> mission)
{
    const auto told = AskUntil(
        CompletionPolicy, [mission] { return ReportCompletion(mission->Event()); },
        [](const RpcResult& result) { return result.Succeeded(); });
    // The result is asked for only once the completion report is through or its attempts have
    // ended.
    co_await told;
    // The time left is read after the report, so the questions are spread over what then remains.
    const auto fetched = mission->FetchResult(static_cast<float>(mission->TimeLeft()));
    co_return co_await fetched;
}

// The listeners hold the mission by reference. This works because they live in the caller's group,
// which is destroyed before the caller's own share of the mission.
void EventRaceSystem::Display(EventRaceMission& mission, DisposableGroup& riding)
{
    const Ref<EventRaceMissionUI> ui = _params.Ui;
    ui->Init({}).AddTo(riding);

    mission.LapsDone()
        .Subscribe([ui, &mission](int laps) { ui->OnUpdateLocalPlayerCountLaps(laps, mission.Laps()); })
        .AddTo(riding);
    mission.Clock()
        .CurrentLapTime()
        .Subscribe([ui](float time) { ui->OnUpdateLocalPlayerCurrentLapTime(time); })
        .AddTo(riding);
    mission.Clock()
        .BestLapTime()
        .Subscribe([ui](float time) { ui->OnUpdateLocalPlayerBestLapTime(time); })
        .AddTo(riding);
    mission.Participants()
        .Changed()
        .StartWith()
        .SampleAtEndOfFrame()
        // While the room is lost the last place stands.
        .Filter([&mission] { return mission.RiderCount() > 0; })
        .Subscribe([ui, &mission] { ui->OnUpdateLocalPlayerPlace(mission.GetPlaceInRace(), mission.RiderCount()); })
        .AddTo(riding);
    mission.CheckPointPassed().Subscribe([this] { _onLocalPlayerCheckPointPassed.Execute(); }).AddTo(riding);
}

void EventRaceSystem::LeadFromGateToGate(const EventRaceMission& mission, const EventRaceTrackPoint& track,
                                         DisposableGroup& riding)
{
    const Ref<MarkerPointTracker> tracker = _params.MarkerPointTracker;
    track.Route()
        .CurrentActiveCheckPoints()
        .Subscribe([this, tracker, &mission](const CheckpointRoute::CheckPoints& next) {
            // The route has already switched its gates when this fires, so at a fork the arrow
            // goes to the branch that is nearest to the rider at that moment; it is not chosen
            // again until the next gate.
            _nextGatesChanged.Execute();
            if (!next.empty())
                tracker->TryTrackCode(mission.ID(), mission.GpsArrowTargetPosition());
            else if (tracker->TrackedPointCode().Value() == mission.ID())
                tracker->ClearTrack();
        })
        .AddTo(riding);
}

/// With the server's figures and the room's names; who has left the room is not listed.
std::vector<EventResultRow> EventRaceSystem::ResultRows(const std::shared_ptr<EventRaceMission>& mission,
                                                        EventResultData result)
{
    std::ranges::stable_sort(result.Leaderboard, {}, &EventLeaderboardRow::Score);
    const std::vector<EventSession::Standing> inRoom = mission->Standings();
    std::vector<EventResultRow> rows;
    for (const EventLeaderboardRow& row : result.Leaderboard)
    {
        // Rows are matched by user id, which stays the same when a rider reconnects under another
        // network id.
        const auto rider = std::ranges::find(inRoom, row.UserId, &EventSession::Standing::UserId);
        if (rider == inRoom.end())
            continue;
        const std::string& money = row.Reward.MoneyCode;
        rows.push_back({.Place = row.Place,
                        .Nickname = rider->Nick,
                        .Score = row.Score,
                        .Reward = row.Reward.MoneyAmount,
                        .IsOwn = rider->IsMy,
                        .MoneyCode = money.empty() ? std::string(_world.Content->UiSettings->SoftMoneyCode) : money});
        // The signal carries the server's place, not the one worked out during the ride. It does
        // not fire if the own rider is missing from the room or from the leaderboard.
        if (rider->IsMy)
            _raceComplete.Execute({mission, row.Place});
    }
    return rows;
}
}
