#pragma once

#include "Client/Missions/Event/EventSystemBase.h"

namespace Game
{
class EventMasteryMission;
class EventMasteryMissionUI;
class StuntsModel;
class StuntsSystem;

/// Plays the mastery events: enlists the player just before the start, runs the clock, and claims the result.
class EventMasteryMissionSystem final : public EventSystemBase
{
public:
    struct Params
    {
        EventWorld World;
        std::vector<Ref<EventStartPoint>> StartPoints;
        Ref<Game::StuntsSystem> StuntsSystem;
        Ref<Game::StuntsModel> StuntsModel;
        Ref<EventMasteryMissionUI> Ui;
    };

    explicit EventMasteryMissionSystem(Params params);

    /// The player's place, if the score has counted.
    Observable<int> EventComplete() const { return _eventComplete; }

private:
    std::string ZoneOf(const EventModel& event) const override;
    std::shared_ptr<EventSession> CreateMission(std::shared_ptr<EventModel> event) override;
    void RegisterToMission(EventSession& mission) override;
    void OnEventCanceled(EventSession& mission) override;

    Task<> Play(std::shared_ptr<EventMasteryMission> mission);
    void Display(EventMasteryMission& mission, DisposableGroup& running) const;
    void ShowResult(const EventMasteryMission& mission, EventResultData result);

    const Params _params;
    ReactiveCommand<int> _eventComplete;
};
}
