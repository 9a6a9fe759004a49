#pragma once

#include "Engine/Scene/Catalogue.h"
#include "Engine/Scene/Instantiate.h"
#include "LocalRealm/Rooms/RoomServer.h"
#include "RealtimeNetwork/RealtimeClient.h"
#include "RealtimeNetwork/Tree/NetworkCar.h"
#include "RealtimeNetwork/Tree/NetworkPlayer.h"
#include "RealtimeNetwork/Tree/NetworkRoom.h"
#include "Support/EngineTest.h"

namespace Testing
{
inline Game::RealtimeClient& MakeRealtimeClient()
{
    return Engine::Instantiate(*Engine::Catalogue::Get<Game::RealtimeClient>("templates/network/RealtimeClient"));
}

/// A message of a component, as its sender's tree would build it: `ids` from the component up to the root.
template <class Payload>
std::string ComponentMessage(const Payload& payload, auto... ids)
{
    std::string message(Payload::BufferSize, 0);
    Game::NetworkBinaryWriter writer(message);
    writer.Write(payload);
    (writer.Write(static_cast<int64_t>(ids)), ...);
    return std::string(writer.Finish(Game::Realtime::MessageType::Message).substr(0, writer.Length()));
}

/// A room server in this process, and clients for it. The server gives nobody up for silence: the test's clock may
/// stand.
class RoomTest : public EngineTest
{
public:
    Game::RealtimeClient& Connect(std::string userId = {})
    {
        Game::RealtimeClient& client = MakeRealtimeClient();
        Await(client.Connect("127.0.0.1", Server->RealtimePort(), Server->WWWPort(), userId, false));
        return client;
    }

    /// A new client in the room on offer.
    Game::RealtimeClient& Join(std::string userId = {})
    {
        Game::RealtimeClient& client = Connect(userId);
        EXPECT_TRUE(Await(client.JoinRoom(RoomOnOffer())));
        return client;
    }

    std::string RoomOnOffer() { return Server->Regions().Regions.At("local").OrleansServerRoomId; }

    static Game::NetworkPlayer& Own(const Game::RealtimeClient& client) { return *client.MyNetworkPlayer().Value(); }

    /// What `viewer` has of `other`, once it has it.
    static Game::NetworkPlayer& Seen(const Game::RealtimeClient& viewer, const Game::RealtimeClient& other)
    {
        EXPECT_TRUE(RunUntil([&] { return viewer.NetworkPlayers().Contains(other.Id()); }));
        return *viewer.NetworkPlayers().At(other.Id());
    }

    /// Returns when `receiver` has handled all that `sender` has sent.
    void Settle(const Game::RealtimeClient& sender, const Game::RealtimeClient& receiver)
    {
        const Game::SyncNitroCustomization& marks = Seen(receiver, sender).NitroCustomization();
        Own(sender).NitroCustomization().UpdateNitroCustomization(++_lastMark, 0, 0);
        EXPECT_TRUE(RunUntil([&] { return marks.FireColorId() == _lastMark; }));
    }

    std::optional<LocalRealm::RoomServer> Server{std::in_place, LocalRealm::RoomOptions{.SilenceSeconds = 0}};

private:
    int _lastMark = 0;
};
}
