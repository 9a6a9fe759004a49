#pragma once

#include "Client/Missions/Event/EventSession.h"
#include "Client/Missions/IMissionsSystem.h"
#include "Engine/Base/OrderedMap.h"

namespace Game
{
class EventStartPoint;

/// What the systems of mastery, the races and the mass delivery have in common. It keeps one session for each available
/// event of its kind, gives each start point the foremost event of its zone, and holds the one active session.
///
/// A session ends with its model, unless it is the active one: that goes on to its result, and takes up the new model
/// if the cycle is built anew. A cancelled event ends its session in any case, and so does the end of the time for
/// joining it, unless the player has registered.
class EventSystemBase : public Object, public IMissionsSystem
{
public:
    static constexpr std::string_view Completed = "completed";

    /// From now on it follows the player's events.
    [[nodiscard]] Disposable Init();

    MissionType Type() const final { return _type; }
    std::shared_ptr<IMission> Mission() const final { return _activeMission.Value(); }
    Observable<MissionChange> Changed() const final;
    Observable<MissionType> ChangedCountMissions() const final;
    Observable<std::shared_ptr<IMission>> MissionStarted() const final { return _missionStarted; }
    Observable<MissionResult> MissionFinished() const final { return _missionFinished; }
    Observable<> ActiveMissionChanged() const final;
    bool DropCurrentMission() override { return false; }
    AnalyticsTask GetAnalyticsTask() const override { return {EventSession::NotAvailable}; }

protected:
    EventSystemBase(const EventWorld& world, MissionType type, const EventKind& kind,
                    std::vector<Ref<EventStartPoint>> startPoints);

    /// The `MissionZoneName` of the point at which this event gathers.
    virtual std::string ZoneOf(const EventModel& event) const = 0;
    virtual std::shared_ptr<EventSession> CreateMission(std::shared_ptr<EventModel> event) = 0;
    /// The point of its zone asks for it, while no session is active.
    virtual void RegisterToMission(EventSession& mission) = 0;
    /// Called before the session of an event that was called off ends.
    virtual void OnEventCanceled(EventSession&) {}

    std::vector<std::shared_ptr<EventSession>> AvailableMissions() const;
    /// The session of that event, which is made if there is none.
    EventSession& Offer(const std::shared_ptr<EventModel>& event, Vector3 position);
    void Activate(EventSession& mission);
    /// Ends that session alone. The caller must not use it afterwards, unless it shares it.
    void DisposeMission(EventSession& mission);

    const EventWorld _world;
    ReactiveCommand<std::shared_ptr<IMission>> _missionStarted;
    ReactiveCommand<MissionResult> _missionFinished;
    /// The active mission leads elsewhere now.
    ReactiveCommand<> _targetChanged;
    /// Ends with the world.
    DisposableGroup _disposables;

private:
    void UpdateAvailableMissions();
    void OnModelDisposed(EventSession& mission);
    bool IsOverForThisPlayer(const EventModel& event) const;

    const MissionType _type;
    const EventKind& _kind;
    const std::vector<Ref<EventStartPoint>> _startPoints;
    OrderedMap<std::string, std::shared_ptr<EventSession>> _availableMissions;
    ReactiveProperty<std::shared_ptr<EventSession>> _activeMission;
    ReactiveCommand<> _availableChanged;
};
}
