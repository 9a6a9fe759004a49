/*
 * Takes a mastery event from registration to the result window. Play waits for the start, asks the
 * server for entry, scores jumps until the time is up and then fetches the result. Depending on
 * its settings, the event may run beside another mission, so the UI also follows whether the
 * player is busy. The subscriptions for the live display have a group of their own, which is
 * cleared before the wait for the result, while the mission itself lasts until that wait is over.
 */
#include "Client/Missions/Event/Mastery/EventMasteryMissionSystem.h"

#include "Client/Events/Views/EventMasteryMissionUI.h"
#include "Client/Missions/ActiveMissionObserver.h"
#include "Client/Missions/Event/EventResultWindow.h"
#include "Client/Missions/Event/Mastery/EventMasteryMission.h"
#include "Client/Stunts/StuntsModel.h"
#include "RealtimeNetwork/RealtimeClient.h"
#include "Shared/User/User.h"
#include "WebContent/Content.h"

namespace Game
{
EventMasteryMissionSystem::EventMasteryMissionSystem(Params params)
    : EventSystemBase(params.World, MissionType::EventMastery, EventKind::Mastery, params.StartPoints),
      _params(std::move(params))
{
}

std::string EventMasteryMissionSystem::ZoneOf(const EventModel& event) const
{
    return event.SettingsMasteryEvent().MissionZoneName;
}

std::shared_ptr<EventSession> EventMasteryMissionSystem::CreateMission(std::shared_ptr<EventModel> event)
{
    return std::make_shared<EventMasteryMission>(_world, std::move(event), _params.StuntsSystem, _params.StuntsModel);
}

void EventMasteryMissionSystem::RegisterToMission(EventSession& mission)
{
    // Registering twice would start a second Play. Another active mission is no obstacle yet; Play
    // decides on that when the event starts.
    if (mission.IsRegistered())
        return;
    mission.Register();
    Play(std::static_pointer_cast<EventMasteryMission>(mission.shared_from_this())).AddTo(mission.Disposables());
}

// Only the active mission can have put bonuses into the jump, so cancelling another event leaves
// the jump alone.
void EventMasteryMissionSystem::OnEventCanceled(EventSession& mission)
{
    // The jump that is under way may hold the event's bonuses.
    if (&mission == Mission().get())
        _params.StuntsModel->ResetModel();
}

/// It belongs to the mission, so whatever ends that ends this at its next wait.
Task<> EventMasteryMissionSystem::Play(std::shared_ptr<EventMasteryMission> mission)
{
    const auto started = FirstValue(mission->Event()->State().When(EventStates::Started));
    co_await started;
    // Another mission is in the way only if the event does not allow other activities.
    const bool isBusy = !mission->Event()->AllowOtherActivities() && _world.Observer->HasActiveMission();
    // The event is also dropped if too few players have joined by the start.
    if (Mission() || isBusy || !mission->HasEnoughPlayers())
        co_return DisposeMission(*mission);

    Activate(*mission);
    // Either a confirmation or a room id is enough. The same test serves as the condition for
    // waiting and as the check of the final reply, which may still fail it.
    const auto hasBegun = [](const EventStartInfoData& reply) { return reply.IsConfirmed() || !reply.RoomId.empty(); };
    const auto answered = mission->AskToStart(hasBegun);
    const EventStartInfoData reply = co_await answered;
    if (!hasBegun(reply))
    {
        _params.Ui->ShowNotStarted();
        co_return DisposeMission(*mission);
    }

    // The callback sits in the mission's own disposables, so it holds a plain pointer; a shared
    // one would keep the mission alive.
    _world.Realtime->ConnectedToNewRoom()
        .Subscribe([this, own = mission.get()] { DisposeMission(*own); })
        .AddTo(mission->Disposables());
    mission->FollowRoom();
    mission->OnStarted();
    // The countdown has to run before Display, which takes the duration and the seconds left from
    // it.
    const auto timeIsUp = FirstValue(mission->StartCountdown(static_cast<int>(mission->TimeLeft())));
    _missionStarted.Execute(mission);
    DisposableGroup running;
    Display(*mission, running);
    co_await timeIsUp;

    // Scoring is closed before the finish is announced, so a jump still in the air adds nothing
    // after that.
    mission->OnFinished();
    _missionFinished.Execute({mission, std::string(Completed)});
    // Closes the live display now, not after the result has been fetched.
    running.Clear();
    // The call after the last jump may have been lost.
    mission->ReportScore(mission->OwnScore());
    const auto fetched = mission->FetchResult();
    const std::optional<EventResultData> result = co_await fetched;
    // The score must exceed the minimum: with a minimum of 100, a result of 100 opens no window
    // and sends no _eventComplete.
    if (result && result->Score > mission->Event()->Terms().MinScorePermit)
        ShowResult(*mission, *result);
    DisposeMission(*mission);
}

void EventMasteryMissionSystem::Display(EventMasteryMission& mission, DisposableGroup& running) const
{
    const Ref<EventMasteryMissionUI> ui = _params.Ui;
    // The UI learns here whether the player is busy, so the subscription below skips the current
    // value and passes on only changes.
    ui->OnMissionStarted(mission.Event(), _world.Observer->HasActiveMission());
    Disposable::FromAction([ui] { ui->OnMissionCompleted(); }).AddTo(running);
    if (mission.Event()->AllowOtherActivities())
        _world.Observer->HasActiveMissionReactive()
            .SkipCurrent()
            .Subscribe([ui](bool isBusy) { ui->RefreshUiOnChangeStateMission(isBusy); })
            .AddTo(running);

    const int duration = mission.CountdownDuration();
    mission.SecondsLeft()
        .Subscribe([ui, duration](float left) { ui->UpdateTimer(static_cast<float>(duration) - left, duration); })
        .AddTo(running);
    mission.OnRespectGained()
        .Subscribe([this, ui, &mission] { ui->OnRespectGained(_world.User->Username().Value(), mission.OwnScore()); })
        .AddTo(running);
    // StartWith fills the list at the beginning, and sampling redraws it at most once a frame
    // however many riders change.
    mission.Participants()
        .Changed()
        .StartWith()
        .SampleAtEndOfFrame()
        .Subscribe([ui, &mission] {
            for (const EventSession::Standing& rider : mission.Standings())
                ui->OnRespectSync(rider.Nick, rider.Score);
        })
        .AddTo(running);
}

/// The window lists those of the live list, with the server's figures and the room's names.
void EventMasteryMissionSystem::ShowResult(const EventMasteryMission& mission, EventResultData result)
{
    // Moves the server's rows aside and leaves the list empty, to be filled again in the order of
    // the standings.
    const std::vector<EventLeaderboardRow> leaderboard = std::exchange(result.Leaderboard, {});
    for (const EventSession::Standing& rider : mission.Standings())
    {
        // A rider without a row from the server still appears, with default figures and the name
        // from the room. Server rows of riders who are not in the standings are left out.
        const auto ranked = std::ranges::find(leaderboard, rider.UserId, &EventLeaderboardRow::UserId);
        EventLeaderboardRow row = ranked == leaderboard.end() ? EventLeaderboardRow{.UserId = rider.UserId} : *ranked;
        row.UserNick = rider.Nick;
        result.Leaderboard.push_back(row);
        // Listeners get the own rider's place here, not the score.
        if (rider.IsMy)
            _eventComplete.Execute(row.Place);
    }
    // The window goes into the system's group, so it stays when Play disposes the mission right
    // after this.
    ShowEventResult(_world, mission.Event()->Run(), result).AddTo(_disposables);
}
}
