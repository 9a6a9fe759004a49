/*
 * Declares the journey between the home world and a race track as one replaceable task over state
 * that both directions share.
 */
#pragma once

#include "Client/Missions/Event/Race/IRaceTravel.h"
#include "Client/Scenes/WorldEntryPointParams.h"
#include "RealtimeNetwork/RealtimeClient.h"

namespace Game
{
class ScenesLoader;

class RaceTravel final : public Object, public IRaceTravel
{
public:
    /// Between the two halves of a world's loading, for what the old world leaves behind.
    static constexpr float SecondsBetweenWorlds = 1;

    RaceTravel(Ref<ScenesLoader> scenesLoader, Ref<RealtimeClient> realtimeClient, WorldEntryPointParams worldParams)
        : _scenesLoader(scenesLoader), _realtimeClient(realtimeClient), _worldParams(std::move(worldParams))
    {
    }

    const std::string& RaceId() const override { return _raceId; }
    void GoToTrack(std::string raceId, std::string world, const EventStartInfoData& start) override;
    void GoHome() override;

private:
    // Takes its arguments by value, because they are still read after the first wait, when the
    // caller's own may be gone.
    Task<> Depart(std::string world, ConnectInfo room);
    Task<> Return();
    Task<bool> JoinTrack(ConnectInfo room);
    void LeaveWorldFor(const std::string& address);
    Task<> EnterWorld();

    const Ref<ScenesLoader> _scenesLoader;
    const Ref<RealtimeClient> _realtimeClient;
    const WorldEntryPointParams _worldParams;

    // Set by GoToTrack and emptied on the way home, so it is empty after a failed departure too.
    std::string _raceId;
    std::string _homeWorld;
    ConnectInfo _homeRoom;
    DisposableSlot _journey;
};
}
