#pragma once

#include "Client/Events/Activities/DistanceActivityReactions.h"
#include "Client/Events/Tournaments/TournamentMechanic.h"
#include "Client/Missions/IMissionsSystem.h"
#include "Runtime/Initializable.h"

#include <list>

namespace Game
{
class BikePhysics;
class EventTournamentMission;
class EventTournamentMissionPoint;

struct TournamentEventSystemParams
{
    TournamentMechanic Mechanic;
    DistanceActivityReactions::Dependencies Reactions;
    std::vector<Ref<EventTournamentMissionPoint>> StartPoints;
    // What the watchers of the own bike report.
    Observable<Ref<BikePhysics>> Metres;
    Observable<> Crashes;
};

/// Enters the player in every tournament of one mechanic: each gets a place in the city, a mission and an `Activity`.
class TournamentEventSystem final : public Initializable<TournamentEventSystemParams>, public IMissionsSystem
{
    INITIALIZABLE(TournamentEventSystem, TournamentEventSystemParams)

    TournamentEventSystem();
    ~TournamentEventSystem() override;

    MissionType Type() const override { return InputParams().Mechanic.Type; }
    /// The tournament that runs; one that is only announced does not count.
    std::shared_ptr<IMission> Mission() const override { return _activeEvent.Value(); }
    Observable<MissionChange> Changed() const override;
    Observable<MissionType> ChangedCountMissions() const override;
    Observable<std::shared_ptr<IMission>> MissionStarted() const override { return _eventStarted; }
    Observable<MissionResult> MissionFinished() const override { return _eventFinished; }
    Observable<> ActiveMissionChanged() const override { return _activeEvent.AsUnit(); }
    bool DropCurrentMission() override { return false; }
    AnalyticsTask GetAnalyticsTask() const override { return {"n/a"}; }

private:
    struct Entry;

    const EventWorld& World() const { return InputParams().Reactions.World; }
    void Init() override;
    void UpdateAvailableEvents();
    Ref<EventTournamentMissionPoint> FindStartPoint() const;
    void Enter(const std::shared_ptr<EventModel>& event, EventTournamentMissionPoint& point);
    ActivitySurroundings SurroundingsOf(const EventModel& event) const;
    void OnStarted(const std::shared_ptr<EventTournamentMission>& mission);
    void Retire(const std::shared_ptr<EventTournamentMission>& mission);

    /// One stays after its event until the result has been seen.
    std::list<Entry> _entries;
    /// The last that ran. If the cycle is built anew in its midst, the score goes on from its own.
    std::shared_ptr<EventTournamentMission> _lastStarted;
    ReactiveProperty<std::shared_ptr<IMission>> _activeEvent;
    ReactiveCommand<> _availableEventsChanged;
    ReactiveCommand<std::shared_ptr<IMission>> _eventStarted;
    ReactiveCommand<MissionResult> _eventFinished;
};
}
