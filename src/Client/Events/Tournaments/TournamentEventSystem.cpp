/*
 * Runs the tournaments of one mechanic for the player. When the user's events change,
 * `UpdateAvailableEvents` enters those that are new: `Enter` builds a mission, an `Activity` that
 * decides what is due and the reactions that do it, and ties them together in an `Entry`. A start
 * makes the mission the active one, and the end of the event retires it. The entry itself stays
 * until it is completed and its result claimed, and while it does, the same event is not entered
 * again.
 */
#include "Client/Events/Tournaments/TournamentEventSystem.h"

#include "Client/Events/Tournaments/EventTournamentMission.h"
#include "Client/Events/Tournaments/EventTournamentMissionPoint.h"
#include "Client/Missions/ActiveMissionObserver.h"
#include "Client/Player/Bike/Physics/BikePhysics.h"
#include "Client/Tutorial/Gate/TutorialGate.h"
#include "Client/UI/Windows/IWindowManager.h"
#include "RealtimeNetwork/RealtimeClient.h"
#include "Shared/User/Parts/UserEvents.h"
#include "Shared/User/Parts/UserFinishedEvents.h"
#include "Shared/User/User.h"
#include "WebContent/Records/EventRecords.h"

namespace Game
{
// What belongs to one entered tournament. The subscriptions stand last and so are destroyed first,
// before the activity and the reactions that their handlers use.
struct TournamentEventSystem::Entry
{
    Entry(const TournamentEventSystemParams& params, std::shared_ptr<EventTournamentMission> mission,
          ActivitySurroundings surroundings)
        : Mission(mission), Reactions(params.Reactions, mission), Activity(mission->Event(), std::move(surroundings))
    {
    }

    std::shared_ptr<EventTournamentMission> Mission;
    DistanceActivityReactions Reactions;
    Game::Activity Activity;
    bool IsCompleted = false;
    DisposableGroup Subscriptions;
};

// Defined here because `Entry` is complete only in this file, and destroying the entries needs the
// full type.
TournamentEventSystem::TournamentEventSystem() = default;
TournamentEventSystem::~TournamentEventSystem() = default;

void TournamentEventSystem::Init()
{
    // The events are followed once the tutorial lets them through. `StartWith` then runs a first
    // update at once, and several changes within a frame make one update.
    World()
        .Tutorial->UnblockOnStep(TutorialIndex::BikeCollect)
        .SwitchToLatest([this] { return World().User->Events().Updated().AsUnit().SampleAtEndOfFrame().StartWith(); })
        .Subscribe([this] { UpdateAvailableEvents(); })
        .AddTo(Disposables());
    AtDispose([this] {
        for (Entry& entry : _entries)
        {
            // The reactions give up what is under way while their mission is still there; the
            // mission goes after them.
            entry.Reactions.Dispose();
            entry.Mission->Dispose();
        }
        _entries.clear();
        _activeEvent.SetValue(nullptr);
    });
}

Observable<MissionChange> TournamentEventSystem::Changed() const
{
    return Streams::Merge(ActiveMissionChanged(), ChangedCountMissions()).Map([this] {
        return MissionChange{Type(), Mission() ? Mission()->ID() : ""};
    });
}

Observable<MissionType> TournamentEventSystem::ChangedCountMissions() const
{
    // Entering three tournaments in one update is thus told as one change.
    return _availableEventsChanged.SampleAtEndOfFrame().Map([this] { return Type(); });
}

void TournamentEventSystem::UpdateAvailableEvents()
{
    // A completed entry is kept while the player has yet to see the result, because its reactions
    // still work the popup.
    std::erase_if(_entries, [](const Entry& entry) { return entry.IsCompleted && !entry.Reactions.IsClaiming(); });
    const Ref<EventTournamentMissionPoint> point = FindStartPoint();
    if (!point)
        return;
    const User& user = *World().User;
    for (const std::shared_ptr<EventModel>& event :
         user.Events().GetAvailableTournamentEvents(InputParams().Mechanic.Name))
    {
        const auto isEntered = [&](const Entry& entry) { return entry.Mission->Event() == event; };
        if (std::ranges::any_of(_entries, isEntered))
            continue;
        // A reward that waits shows that the player had started in it before the game was closed.
        if (event->IsTooLateToJoin() && !user.TournamentEvent().HasNotRewardedUUID(event->ID()))
            event->Dispose();
        else
            Enter(event, *point);
    }
}

// A single point serves whatever its name. Among several the name has to match: with points "a"
// and "b", the mechanic "b" gets the second.
Ref<EventTournamentMissionPoint> TournamentEventSystem::FindStartPoint() const
{
    const auto& points = InputParams().StartPoints;
    for (const Ref<EventTournamentMissionPoint>& point : points)
        if (points.size() == 1 || point->MechanicName() == InputParams().Mechanic.Name)
            return point;
    return nullptr;
}

// Sets up an event in a fixed order: place, mission with its score, entry, subscriptions, and then
// the start of the activity.
void TournamentEventSystem::Enter(const std::shared_ptr<EventModel>& event, EventTournamentMissionPoint& point)
{
    if (!(event->Position() == point.StartPoint()))
        event->UpdatePosition(point.StartPoint());
    const auto mission = std::make_shared<EventTournamentMission>(World(), Type(), event);
    // The same ID in a new event object means that the player had already started in this
    // tournament.
    const bool isRebuilt = _lastStarted && _lastStarted->ID() == event->ID();
    // Has to be done before the entry is made, since its reactions take their first count from the
    // mission's own score.
    if (isRebuilt)
        mission->SetOwnScore(_lastStarted->OwnScore());
    // The handlers below keep a reference to the entry, so `_entries` has to leave its elements in
    // place when others are added or erased.
    Entry& entry = _entries.emplace_back(InputParams(), mission, SurroundingsOf(*event));
    // The points of before a restart stay, but whoever lay on the ground then does not ride on with them.
    if (!isRebuilt && InputParams().Mechanic.IsResetByCrash)
        entry.Reactions.Execute(ActivityCommands::ResetActivityScore);
    // The handle lies with the mission, so disposing of the mission takes the tournament off the
    // point.
    point.Show(event).AddTo(entry.Mission->Disposables());

    // Before the activity hears of the end, so that it does not wait for its own mission.
    event->Expired()
        .Merge(event->Disposed())
        .First()
        .Subscribe([this, &entry] { Retire(entry.Mission); })
        .AddTo(entry.Subscriptions);
    // The reactions go first, so that their work is under way by the time the start is announced
    // to others.
    entry.Activity.CommandFired()
        .Subscribe([this, &entry](ActivityCommands command) {
            entry.Reactions.Execute(command);
            if (command == ActivityCommands::ActivityStartedNotActiveMission ||
                command == ActivityCommands::ActivityStartedWithActiveMission)
                OnStarted(entry.Mission);
        })
        .AddTo(entry.Subscriptions);
    // Just sets a mark: the entry can't be erased from within a handler of its own activity, so
    // the next update does it.
    entry.Activity.Completed().Subscribe([&entry] { entry.IsCompleted = true; }).AddTo(entry.Subscriptions);
    entry.Reactions.RoomLeft().Subscribe([&entry] { entry.Activity.Cancel(); }).AddTo(entry.Subscriptions);
    // Comes after the subscriptions, because a command fired right at the beginning would
    // otherwise be lost.
    entry.Activity.Begin();
    _availableEventsChanged.Execute();
}

ActivitySurroundings TournamentEventSystem::SurroundingsOf(const EventModel& event) const
{
    const Params& params = InputParams();
    // `INT_MIN` lets every metre through when the mechanic has no need of speed. With a minimum of
    // 30, a metre at 29 is dropped and one at 30 counts.
    const int minSpeed = params.Mechanic.NeedsSpeed ? event.SettingsTournamentEvent().MinSpeed : INT_MIN;
    const auto isFastEnough = [minSpeed](const Ref<BikePhysics>& bike) {
        return bike->RoundedSpeedKilometersPerHour() >= minSpeed;
    };
    // The two functions are asked afresh whenever the activity wants to know, while the streams
    // tell it of changes. `IsBusyWithOtherThan` is given this event's ID, so that the tournament's
    // own mission does not count as a hindrance.
    return {.PlayersInRoom = [room = World().Realtime] { return static_cast<int>(room->NetworkPlayers().Count()); },
            .HasActiveMission = [observer = World().Observer] { return observer->HasActiveMission(); },
            .HasActiveMissionReactive = World().Observer->IsBusyWithOtherThan(event.ID()),
            .IsAnyWindowOpened = World().Windows->IsAnyWindowOpened(),
            .Progress = params.Metres.Filter(isFastEnough).AsUnit(),
            .Resets = params.Mechanic.IsResetByCrash ? params.Crashes : Observable<>()};
}

void TournamentEventSystem::OnStarted(const std::shared_ptr<EventTournamentMission>& mission)
{
    // A tournament that starts beside another active mission leaves the other activities alone.
    if (!World().Observer->CurrentActiveMission())
        mission->BarOtherActivities();
    // Kept after the mission is retired, so that `Enter` can take over the score if the same event
    // comes again.
    _lastStarted = mission;
    // Set before the start is announced, so that listeners already find the active event.
    _activeEvent.SetValue(mission);
    _eventStarted.Execute(mission);
}

void TournamentEventSystem::Retire(const std::shared_ptr<EventTournamentMission>& mission)
{
    mission->Dispose();
    _availableEventsChanged.Execute();
    // A tournament that was not started, or that another has since replaced as the active one,
    // ends without a finish being announced.
    if (_activeEvent.Value() != mission)
        return;
    // The state at this moment decides: an event disposed of before it reached `Completed` is
    // reported as canceled.
    const bool hasRunOut = mission->Event()->State().Value() == EventStates::Completed;
    // Announced while the active event is still set, so that listeners can look at it.
    _eventFinished.Execute({mission, hasRunOut ? "completed" : "canceled"});
    _activeEvent.SetValue(nullptr);
}
}
