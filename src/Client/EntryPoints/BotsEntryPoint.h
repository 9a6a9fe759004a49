#pragma once

#include "Engine/Base/Vector3.h"
#include "Engine/Scene/Component.h"
#include "Engine/Tasks/Task.h"
#include "MetaNetwork/AuthResponses.h"
#include "RealtimeNetwork/RealtimeClient.h"
#include "Runtime/Game.h"

namespace Game
{
class Content;

/// The root of the scene "Bots": it fills the rooms of a server with players that creep along, to see what the server
/// bears. Each has a link of its own, and sees no one else.
class BotsEntryPoint final : public Component
{
    OBJECT_TYPE(BotsEntryPoint)

    BotsEntryPoint();
    ~BotsEntryPoint() override;

private:
    struct Bot
    {
        Ref<Game::NetworkPlayer> NetworkPlayer;
        /// Metres per second.
        float Velocity = 0;
        Vector3 Position;
    };

    void OnStarted() override;
    void OnFrame() override;
    Task<> InitInternal();
    void ReadCommandLine();
    /// Where the sign-in service says that the rooms are.
    Task<> FindServer();
    Ref<RealtimeClient> AddClient();
    Task<> Connect(Ref<RealtimeClient> client) const;
    Task<> FindRooms();
    Task<> AddRoom(Ref<RealtimeClient> client);
    /// Joins the first room with a place left; a new one if there is none. False if the server gives none.
    Task<bool> JoinAnyRoom(Ref<RealtimeClient> client);

    void InstantiateNetworkPlayer(NetworkPlayer& player);
    void DestroyNetworkPlayer(const Ref<NetworkPlayer>& player);
    static void SyncBotTransform(Bot& bot);
    void Report();

    int _botsCount = 30;
    int _maxBotsInRoomCount = 30;
    std::string _authUrl;
    std::string _orleansIP;
    int _realtimePort = 0;
    int _realtimeWWWPort = 0;
    std::string _roomId;
    Ref<RealtimeClient> _clientTemplate;

    std::unique_ptr<Content> _content;
    std::vector<RoomInfo> _roomInfos;
    /// The room that is being filled, and the bots that it has.
    size_t _room = 0;
    int _botsInRoom = 0;
    std::vector<Ref<RealtimeClient>> _realtimeClients;
    std::vector<Bot> _spawnedBots;
    int _lostLinks = 0;
    std::string _report;
    DisposableGroup _subscriptions;
};
}
