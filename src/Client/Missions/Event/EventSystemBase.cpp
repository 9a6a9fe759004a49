/*
 * Keeps a map of sessions in step with the player's available events. News of events, the tutorial
 * step and a timer all lead to one scan at the end of the frame, which offers each joinable event
 * a session and each zone's point one event. A point answers with an id, which is looked up here
 * and handed to RegisterToMission. Sessions leave through DisposeMission, which also clears the
 * active one, so the map and the active session stay in agreement.
 */
#include "Client/Missions/Event/EventSystemBase.h"

#include "Client/Missions/Event/EventStartPoint.h"
#include "Client/Tutorial/Gate/TutorialGate.h"
#include "Engine/Reactive/ClockStreams.h"
#include "Engine/Reactive/Streams.h"
#include "Shared/User/Parts/UserEvents.h"
#include "Shared/User/Parts/UserFinishedEvents.h"
#include "Shared/User/User.h"

namespace Game
{
namespace
{
/// Seconds between two looks for events that it has become too late to join.
constexpr float LateEventsInterval = 5;
}

EventSystemBase::EventSystemBase(const EventWorld& world, MissionType type, const EventKind& kind,
                                 std::vector<Ref<EventStartPoint>> startPoints)
    : _world(world), _type(type), _kind(kind), _startPoints(std::move(startPoints))
{
}

Disposable EventSystemBase::Init()
{
    for (const Ref<EventStartPoint>& point : _startPoints)
    {
        point->OnPlayerRegisterToEvent()
            .Subscribe([this](const std::string& id) {
                // The session may have gone since the point showed its event, hence the lookup.
                // The copied shared_ptr keeps it alive through RegisterToMission, even if that
                // removes it from the map.
                if (const auto* mission = _availableMissions.Find(id); mission && !Mission())
                    RegisterToMission(*std::shared_ptr(*mission));
            })
            .AddTo(_disposables);
        Disposable::Of(point.Get()).AddTo(_disposables);
    }
    // At the end of the frame, because the scan itself moves and drops events.
    Streams::Merge(_world.User->Events().Updated(), _world.Tutorial->UnblockOnStep(TutorialIndex::BikeCollect),
                   Streams::Interval(LateEventsInterval))
        .SampleAtEndOfFrame()
        .Subscribe([this] { UpdateAvailableMissions(); })
        .AddTo(_disposables);

    return Disposable::FromAction([this] {
        // Subscriptions go first, so that no scan refills the map while it is emptied.
        // DisposeMission removes its entry, so the first one is taken until none is left.
        _disposables.Clear();
        while (!_availableMissions.IsEmpty())
            DisposeMission(*_availableMissions.EntryAt(0).Value);
    });
}

Observable<MissionChange> EventSystemBase::Changed() const
{
    // Three sessions offered in one frame give one change. The id is read on delivery, and is
    // empty without an active session.
    return Streams::Merge(_activeMission, _availableChanged.SampleAtEndOfFrame()).Map([this] {
        return MissionChange{_type, Mission() ? Mission()->ID() : ""};
    });
}

Observable<> EventSystemBase::ActiveMissionChanged() const
{
    return Streams::Merge(_activeMission.AsUnit(), _targetChanged);
}

Observable<MissionType> EventSystemBase::ChangedCountMissions() const
{
    return _availableChanged.SampleAtEndOfFrame().Map([this] { return _type; });
}

void EventSystemBase::UpdateAvailableMissions()
{
    if (!_world.Tutorial->IsAllowedOnStep(TutorialIndex::BikeCollect))
        return;
    std::vector<Ref<EventStartPoint>> takenPoints;
    for (const std::shared_ptr<EventModel>& event : _world.User->Events().GetAvailableEvents(_kind))
    {
        const auto point = std::ranges::find(_startPoints, ZoneOf(*event),
                                             [](const Ref<EventStartPoint>& one) { return one->MissionZoneName(); });
        if (point == _startPoints.end())
            continue;
        const std::shared_ptr<EventSession>* known = _availableMissions.Find(event->ID());
        if (!(known && (*known)->IsRegistered()) && IsOverForThisPlayer(*event))
        {
            event->Miss();
            continue;
        }
        Offer(event, (*point)->StartPoint());
        // If two events share a zone, both get a session, but the point shows only the one listed
        // first.
        if (std::ranges::count(takenPoints, *point) > 0)
            continue;
        takenPoints.push_back(*point);
        (*point)->Show(event, _world);
    }
}

bool EventSystemBase::IsOverForThisPlayer(const EventModel& event) const
{
    // A late event stays while its reward is outstanding. A kind without such a record goes by
    // lateness alone.
    const UserFinishedEvents* waiting = FinishedEventsOf(*_world.User, _kind);
    return event.IsTooLateToJoin() && !(waiting && waiting->HasNotRewardedUUID(event.ID()));
}

EventSession& EventSystemBase::Offer(const std::shared_ptr<EventModel>& event, Vector3 position)
{
    // A new id gets an empty entry here, which the map holds until CreateMission returns. A known
    // id with a new model keeps its session, and with it the score and registration.
    std::shared_ptr<EventSession>& mission = _availableMissions[event->ID()];
    if (mission && mission->Event() == event)
        return *mission;
    if (mission)
        mission->Rebind(event);
    else
        mission = CreateMission(event);
    // Hung on the session's own group, so the raw pointer is not used after the session has been
    // disposed.
    event->Disposed().Subscribe([this, own = mission.get()] { OnModelDisposed(*own); }).AddTo(mission->Disposables());
    _availableChanged.Execute();
    if (event->Position() != position)
        event->UpdatePosition(position);
    return *mission;
}

void EventSystemBase::OnModelDisposed(EventSession& mission)
{
    if (mission.Event()->State().Value() == EventStates::Canceled)
        OnEventCanceled(mission);
    else if (&mission == _activeMission.Value().get())
        return;
    DisposeMission(mission);
}

std::vector<std::shared_ptr<EventSession>> EventSystemBase::AvailableMissions() const
{
    // A copy, so that the caller can dispose sessions while going through it.
    std::vector<std::shared_ptr<EventSession>> missions;
    for (const auto& [id, mission] : _availableMissions)
        missions.push_back(mission);
    return missions;
}

void EventSystemBase::Activate(EventSession& mission)
{
    _activeMission.SetValue(mission.shared_from_this());
    mission.BarOtherActivities();
}

void EventSystemBase::DisposeMission(EventSession& mission)
{
    // The map may hold the last reference, and the session is still needed after its removal.
    // Listeners to the active mission hear of the end once it has left both map and room.
    const std::shared_ptr<EventSession> pinned = mission.shared_from_this();
    _availableMissions.Remove(mission.ID());
    mission.Dispose();
    if (_activeMission.Value() == pinned)
        _activeMission.SetValue(nullptr);
    _availableChanged.Execute();
}
}
