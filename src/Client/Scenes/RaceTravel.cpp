/*
 * Carries the player from the home world to a race track and back, changing the world and the
 * realtime room together. GoToTrack notes the present world and room, then Depart loads the track
 * while it joins the track's room. A failed join or an exception there ends in Return, which goes
 * back to what was noted. Both ways use LeaveWorldFor and then EnterWorld, the two halves of the
 * loader's world loading.
 */
#include "Client/Scenes/RaceTravel.h"

#include "Client/Loading/LoadingScreen.h"
#include "Client/Scenes/ScenesLoader.h"
#include "Engine/Base/Format.h"
#include "Engine/Base/Text.h"
#include "Engine/Tasks/Waits.h"
#include "Runtime/Log.h"
#include "Shared/Events/EventReplies.h"

namespace Game
{
void RaceTravel::GoToTrack(std::string raceId, std::string world, const EventStartInfoData& start)
{
    const EventStartInfoData::ServerInfo& server = start.OrleansServerInfoData;
    _raceId = std::move(raceId);
    // Noted before the journey starts, since LeaveWorldFor unloads the world whose name is asked
    // for here.
    _homeWorld = _scenesLoader->CurrentWorldSceneName();
    _homeRoom = _realtimeClient->GetConnectInfo();
    // A port that is no number lets nobody in.
    _journey = Depart("Worlds/" + world,
                      {.LastJoinedRoomId = start.RoomId,
                       .ConnectedIP = server.orleansServerIP,
                       .MataUserID = _homeRoom.MataUserID,
                       .ConnectedRealtimePort = Text::ParseInt(server.orleansServerPortRealtime).value_or(0),
                       .ConnectedWWWPort = Text::ParseInt(server.orleansServerPort).value_or(0)});
}

void RaceTravel::GoHome()
{
    _journey = Return();
}

Task<> RaceTravel::Depart(std::string world, ConnectInfo room)
{
    // The caller goes with its world.
    co_await NextFrame();
    LeaveWorldFor(world);
    try
    {
        const Task<bool> joined = JoinTrack(std::move(room));
        // Entering is awaited inside the try as well, so a track that fails to load also leads
        // home.
        if (co_await joined)
            co_return co_await EnterWorld();
    }
    catch (const std::exception& error)
    {
        Log::Error(Format("Can't get to the circuit. {0}", error.what()));
    }
    co_await Return();
}

Task<bool> RaceTravel::JoinTrack(ConnectInfo room)
{
    co_await _realtimeClient->Connect(room.ConnectedIP, room.ConnectedRealtimePort, room.ConnectedWWWPort,
                                      room.MataUserID, false);
    // Connect can end without a connection, and then no room is asked for.
    if (!_realtimeClient->Ready().Value())
        co_return false;
    const std::optional<RoomInfo> joined = co_await _realtimeClient->JoinRoom(room.LastJoinedRoomId);
    co_return joined.has_value();
}

Task<> RaceTravel::Return()
{
    co_await NextFrame();
    _raceId.clear();
    LeaveWorldFor(_homeWorld);
    // Without a room the player rides alone, and the client goes on trying.
    const auto joined = _realtimeClient->Reconnect(_homeRoom);
    // Waits only for the end of the attempt, so a failed one still lets the player into the home
    // world.
    co_await WhenEnded(joined);
    co_await EnterWorld();
}

void RaceTravel::LeaveWorldFor(const std::string& address)
{
    _scenesLoader->SetLoadingStep(LoadingStep::LoadingMetaScene);
    _scenesLoader->StartWorldLoading(address);
}

Task<> RaceTravel::EnterWorld()
{
    co_await RealDelay(SecondsBetweenWorlds);
    const Task<> entered = _scenesLoader->FinishWorldLoading(_worldParams);
    co_await entered;
}
}
