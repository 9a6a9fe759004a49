/*
 * Takes a mass delivery from registration to the result window. Play is the backbone: it waits for
 * the event to start, asks the server to let the player in, runs the mission until the clock is
 * out and then fetches the result. A stored flag, StartedMassDelivery, is set once the server has
 * confirmed and cleared by EndMission, so that AskRestoreActiveMission can register again for an
 * event that was cut short. Display connects the running mission to the UI through subscriptions
 * that end with the mission.
 */
#include "Client/Missions/Event/MassDelivery/EventMassDeliveryMissionSystem.h"

#include "Client/Events/Views/EventMassDeliveryMissionUI.h"
#include "Client/LocalStorage/LocalDataStorage.h"
#include "Client/Missions/ActiveMissionObserver.h"
#include "Client/Missions/Delivery/Cargo/CargoSystem.h"
#include "Client/Missions/Event/EventResultWindow.h"
#include "Client/Missions/Event/MassDelivery/EventMassDeliveryCheckPointsRoute.h"
#include "Client/Missions/Event/MassDelivery/EventMassDeliveryMission.h"
#include "Client/Missions/Event/MassDelivery/EventMassDeliveryMissionPoint.h"
#include "Client/Missions/MarkerPointTracker.h"
#include "Client/Player/Bike/IPlayer.h"
#include "Client/Player/Bike/PlayerBike.h"
#include "Engine/Reactive/Streams.h"
#include "RealtimeNetwork/RealtimeClient.h"
#include "Shared/User/Parts/UserFinishedEvents.h"
#include "Shared/User/RefusalReason.h"
#include "Shared/User/User.h"
#include "WebContent/Content.h"

namespace Game
{
// The base is built before _params, so it reads the world and the start points before params is
// moved from.
EventMassDeliveryMissionSystem::EventMassDeliveryMissionSystem(Params params)
    : EventSystemBase(params.World, MissionType::EventMassDelivery, EventKind::MassDelivery,
                      {params.StartPoints.begin(), params.StartPoints.end()}),
      _params(std::move(params))
{
}

/// A world's only point serves every area.
std::string EventMassDeliveryMissionSystem::ZoneOf(const EventModel& event) const
{
    if (_params.StartPoints.size() == 1)
        return _params.StartPoints.front()->MissionZoneName();
    return event.GeneratedData() ? event.GeneratedData()->Area : std::string();
}

std::shared_ptr<EventSession> EventMassDeliveryMissionSystem::CreateMission(std::shared_ptr<EventModel> event)
{
    const auto point =
        std::ranges::find(_params.StartPoints, ZoneOf(*event), [](const auto& one) { return one->MissionZoneName(); });
    // Each start point brings its own route, so the zone decides which stops the mission uses.
    return std::make_shared<EventMassDeliveryMission>(_world, std::move(event), _params.CargoSystem, (*point)->Route());
}

void EventMassDeliveryMissionSystem::RegisterToMission(EventSession& mission)
{
    // Registering twice would start a second Play for the same mission.
    if (mission.IsRegistered() || _world.Observer->HasActiveMission())
        return;
    _params.MarkerPointTracker->ClearTrack();
    mission.Register();
    Play(std::static_pointer_cast<EventMassDeliveryMission>(mission.shared_from_this())).AddTo(mission.Disposables());
}

void EventMassDeliveryMissionSystem::OnEventCanceled(EventSession& mission)
{
    // A player who had not joined is not told that the event was called off.
    if (!mission.IsRegistered())
        return;
    _params.Ui->ShowNotStarted();
    _world.Storage->Runtime.StartedMassDelivery.SetValue(false);
}

void EventMassDeliveryMissionSystem::EndMission(EventSession& mission)
{
    _world.Storage->Runtime.StartedMassDelivery.SetValue(false);
    DisposeMission(mission);
}

std::vector<Vector3> EventMassDeliveryMissionSystem::CurrentActiveCheckPoints() const
{
    std::vector<Vector3> places;
    // The cast holds because CreateMission makes no other kind of mission. Without an active
    // mission the list is empty.
    if (const auto mission = std::static_pointer_cast<EventMassDeliveryMission>(Mission()))
        for (const Ref<EventMassDeliveryPoint>& point : mission->CheckPointsRoute().CurrentActiveCheckPoints())
            places.push_back(point->Position());
    return places;
}

void EventMassDeliveryMissionSystem::AskRestoreActiveMission()
{
    // Restoring needs the flag from an earlier run, a bike, and no mission already active here.
    if (!_world.Storage->Runtime.StartedMassDelivery.Value() || !_world.Player->Bike().Value() || Mission())
        return;
    const std::vector<std::shared_ptr<EventSession>> missions = AvailableMissions();
    // Only an event that is still running and whose reward is outstanding for this player is taken
    // up again. The first match is enough, since one mission is played at a time.
    for (const std::shared_ptr<EventSession>& mission : missions)
        if (mission->Event()->State().Value() == EventStates::Started &&
            _world.User->DeliveryEvent().HasNotRewardedUUID(mission->ID()))
            return RegisterToMission(*mission);
}

/// It belongs to the mission, so whatever ends that ends this at its next wait.
Task<> EventMassDeliveryMissionSystem::Play(std::shared_ptr<EventMassDeliveryMission> mission)
{
    const auto started = FirstValue(mission->Event()->State().When(EventStates::Started));
    co_await started;
    // Another mission may have begun during the wait, and then this one gives way. It uses
    // DisposeMission rather than EndMission because the stored flag may belong to the mission that
    // is running.
    if (Mission() || _world.Observer->HasActiveMission())
        co_return DisposeMission(*mission);

    Activate(*mission);
    // A reply that still says scheduled is no decision, so the request goes on until the state is
    // another.
    const auto answered =
        mission->AskToStart([](const EventStartInfoData& reply) { return reply.State != EventStateScheduled; });
    const EventStartInfoData reply = co_await answered;
    // The player is in only with both a confirmation and a room to play in.
    if (!reply.IsConfirmed() || reply.RoomId.empty())
    {
        // Only a cancelled or unstarted event gets this notice; after other refusals the mission
        // ends without it.
        if (reply.State == EventStateCanceled ||
            reply.ErrorMessage == EnumText(RefusalReason::ERR_DELIVERY_EVENT_NOT_STARTED))
            _params.Ui->ShowNotStarted();
        co_return EndMission(*mission);
    }

    _world.Storage->Runtime.StartedMassDelivery.SetValue(true);
    // A new room ends the mission for good. The callback holds a plain pointer, because a shared
    // one stored in the mission's own disposables would keep the mission alive through itself.
    _world.Realtime->ConnectedToNewRoom()
        .Subscribe([this, own = mission.get()] { EndMission(*own); })
        .AddTo(mission->Disposables());
    mission->FollowRoom();
    // The countdown starts before Display, which reads its duration and follows the seconds left.
    const auto timeIsUp = FirstValue(mission->StartCountdown(static_cast<int>(mission->TimeLeft())));
    // The UI is connected before OnStarted initialises the route, so the change that lights the
    // first stops reaches _targetChanged.
    Display(*mission, mission->Disposables());
    mission->OnStarted();
    _missionStarted.Execute(mission);
    co_await timeIsUp;

    _missionFinished.Execute({mission, std::string(Completed)});
    // Sends the final score once more before the result is fetched, in case an earlier report did
    // not arrive.
    mission->ReportScore(mission->OwnScore());
    _params.Ui->ShowWaitingResults();
    const auto fetched = mission->FetchResult();
    const std::optional<EventResultData> result = co_await fetched;
    // EndMission also disposes this task, but that takes effect only at a wait. None follows, so
    // the window is still shown.
    _params.Ui->HideWaitingResults();
    // A result waits while a mission runs, so this one ends first.
    EndMission(*mission);
    // Without a result there is neither a window nor an _eventComplete.
    if (!result)
        co_return;
    // The window belongs to the system's own group, since the mission's has just been disposed.
    ShowEventResult(_world, mission->Event()->Run(), *result).AddTo(_disposables);
    _eventComplete.Execute(result->Score);
}

void EventMassDeliveryMissionSystem::Display(EventMassDeliveryMission& mission, DisposableGroup& running)
{
    const Ref<EventMassDeliveryMissionUI> ui = _params.Ui;
    // The own score is passed along because the UI must not assume that a mission begins at zero.
    ui->OnMissionStarted(*mission.Event(), mission.OwnScore());
    Disposable::FromAction([ui] { ui->OnMissionCompleted(); }).AddTo(running);

    const int duration = mission.CountdownDuration();
    // The clock counts down but the UI wants the time gone by: with a duration of 600 and 450
    // left, it gets 150.
    mission.SecondsLeft()
        .Subscribe([ui, duration](float left) { ui->UpdateTimer(static_cast<float>(duration) - left, duration); })
        .AddTo(running);
    mission.OnLocalPlayerCheckPointPassed()
        .Subscribe([ui, &mission] { ui->UpdateLocalPlayerProgress(mission.OwnScore()); })
        .AddTo(running);
    // StartWith draws the common progress at once, before the first change among the participants.
    mission.Participants()
        .Changed()
        .StartWith()
        .Subscribe([ui, &mission] {
            const int total = mission.AllPlayersScores();
            ui->UpdateAllPlayersProgress(total, CoopTarget(mission.Event()->SettingsDeliveryEvent(), total));
        })
        .AddTo(running);

    const EventMassDeliveryCheckPointsRoute& route = mission.CheckPointsRoute();
    const Ref<CargoSystem> cargo = _params.CargoSystem;
    cargo->CargoHealthChanged().Subscribe([ui](float health) { ui->UpdateCargoHealth(health); }).AddTo(running);
    cargo->CargoDestroyed().Subscribe([ui] { ui->LoseDelivery(); }).AddTo(running);
    route.CompleteAllDelivery().Subscribe([ui] { ui->CompleteDelivery(); }).AddTo(running);
    route.StartDeliveryPointPassed().Subscribe([ui] { ui->ResetDelivery(); }).AddTo(running);
    // Going to the garage ends the tracking, but not the event.
    const auto rodeOut = _world.Player->Bike().Filter([](const Ref<PlayerBike>& bike) { return bike != nullptr; });
    // Sampling joins all changes of one frame into a single _targetChanged, sent after the route
    // has settled.
    Streams::Merge(route.Changed(), rodeOut.AsUnit())
        .SampleAtEndOfFrame()
        .Subscribe([this] { _targetChanged.Execute(); })
        .AddTo(running);
}
}
