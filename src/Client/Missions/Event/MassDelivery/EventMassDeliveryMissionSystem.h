#pragma once

#include "Client/Missions/Event/EventSystemBase.h"

namespace Game
{
class CargoSystem;
class EventMassDeliveryMission;
class EventMassDeliveryMissionPoint;
class EventMassDeliveryMissionUI;
class MarkerPointTracker;

/// Plays the mass deliveries: enlists the player at the start, runs the clock, and claims the result.
class EventMassDeliveryMissionSystem final : public EventSystemBase
{
public:
    struct Params
    {
        EventWorld World;
        /// Empty in a world that has no mass deliveries.
        std::vector<Ref<EventMassDeliveryMissionPoint>> StartPoints;
        Ref<Game::CargoSystem> CargoSystem;
        Ref<Game::MarkerPointTracker> MarkerPointTracker;
        Ref<EventMassDeliveryMissionUI> Ui;
    };

    explicit EventMassDeliveryMissionSystem(Params params);

    /// The player's final score.
    Observable<int> EventComplete() const { return _eventComplete; }
    /// The lit points of the active mission.
    std::vector<Vector3> CurrentActiveCheckPoints() const;
    /// Goes on with a mass delivery that the player had joined before the game was closed. It needs a bike in the city.
    void AskRestoreActiveMission();

private:
    std::string ZoneOf(const EventModel& event) const override;
    std::shared_ptr<EventSession> CreateMission(std::shared_ptr<EventModel> event) override;
    void RegisterToMission(EventSession& mission) override;
    void OnEventCanceled(EventSession& mission) override;

    Task<> Play(std::shared_ptr<EventMassDeliveryMission> mission);
    void Display(EventMassDeliveryMission& mission, DisposableGroup& running);
    /// Ends a mission for good, unlike the world's end, after which the next game may go on with it.
    void EndMission(EventSession& mission);

    const Params _params;
    ReactiveCommand<int> _eventComplete;
};
}
