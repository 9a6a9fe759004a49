#pragma once

#include "Client/Missions/Event/Race/EventRaceSystem.h"

namespace Game
{
/// The races that are ridden in the streets, in the room that the player is in.
class EventRaceCityMissionSystem final : public EventRaceSystem
{
public:
    explicit EventRaceCityMissionSystem(EventRaceSystemParams params);

private:
    void RegisterToMission(EventSession& mission) override;
    Task<> Play(std::shared_ptr<EventRaceMission> mission, Ref<EventRaceTrackPoint> track);
};
}
