#pragma once

#include "Client/Garages/Garage.h"
#include "Client/Missions/Event/Race/EventRaceSystem.h"

namespace Game
{
class IRaceTravel;

/// The races on a circuit, which is a world with a room of its own. In the city it takes the riders there; in the world
/// that was loaded for a race it runs that, and takes the player home.
class EventRaceTrackMissionSystem final : public EventRaceSystem
{
public:
    struct Params
    {
        EventRaceSystemParams Race;
        /// None in a world without a course.
        Ref<EventRaceTrackPoint> Track;
        Ref<IRaceTravel> Travel;
        /// The player has been put into the world, which may have opened a garage.
        Observable<> PlayerReady;
        /// Closes the garage, if it is open, and stands the bike there.
        std::function<void(SpawnBikeData)> CloseGarageAndSetBikeOnPoint;
    };

    explicit EventRaceTrackMissionSystem(Params params);
    [[nodiscard]] Disposable Init();

private:
    void RegisterToMission(EventSession& mission) override;
    Task<> Depart(std::shared_ptr<EventRaceMission> mission);

    Task<> RaceOnTrack();
    Task<> Play(std::shared_ptr<EventRaceMission> mission);
    Task<> WaitForRiders(std::shared_ptr<EventRaceMission> mission, Riders riders) override;

    const Params _track;
};
}
