#pragma once

#include "RealtimeNetwork/Protocol/ResponseMapper.h"
#include "RealtimeNetwork/Transport/Connection.h"
#include "RealtimeNetwork/Tree/NetworkContainerComponent.h"

#include <unordered_set>

namespace Game
{
class NetworkPlayer;
class NetworkRoom;
class NetworkTemplatePool;
struct RealtimeRoomInfoConfig;

/// What a reconnect needs.
struct ConnectInfo
{
    std::string LastJoinedRoomId;
    std::string LastJoinedLanguageCode;
    std::string ConnectedIP;
    /// The user's id on the meta server.
    std::string MataUserID;
    int32_t ConnectedRealtimePort = 0;
    int32_t ConnectedWWWPort = 0;
};

/// The client of one room server, and the root of the networked tree. Make it from "templates/network/RealtimeClient",
/// at the origin. It is usable once its object is active:
///
///     co_await client.Connect(ip, realtimePort, wwwPort, userId, false);
///     co_await client.JoinRoom(roomId);
///     client.StartDoReconnect();
///
/// There is always a local player: outside a room it is a placeholder with the id 0. A new `Connect` or a `Dispose`
/// overtakes the operations that are under way, which then give none.
class RealtimeClient final : public NetworkContainerComponent
{
    GAME_COMPONENT(RealtimeClient, NetworkContainerParams)

    using RoomResult = Task<std::optional<RoomInfo>>;
    using Players = OrderedMap<int64_t, Ref<NetworkPlayer>>;

    RealtimeClient();
    ~RealtimeClient() override;

    /// Leaves the room and the server before. Ends when the link stands or has failed; `Ready` tells which.
    Task<> Connect(std::string ip, int realtimePort, int wwwPort, std::string userID, bool blockOtherPlayersSpawn);
    /// Joins on the present link, which can join one room. None if the server refuses or does not answer.
    RoomResult JoinRoom(std::string roomId);
    /// Changes to a room of the sign-in service's list, over a new link.
    RoomResult JoinRoom(const RealtimeRoomInfoConfig& room, std::string userID);
    RoomResult Reconnect(const ConnectInfo& info);
    /// Connects and joins that room, or else an open one of that language, or else any open one. None without a link
    /// or if all refuse; fails if the server has no such room at all.
    RoomResult Reconnect(std::string ip, int realtimePort, int wwwPort, std::string userID, std::string roomId,
                         std::string languageCode, bool blockOtherPlayersSpawn);
    /// From now on, whenever the client is outside a room and nobody is bringing it into one, it reconnects.
    void StartDoReconnect();
    /// Whether a connect or a join is under way, or a fresh link waits for its join.
    bool IsReconnecting() const;
    /// The link stands, a room is joined, and the local player is no placeholder.
    bool IsInRoom() const;

    /// Also fills `Rooms`.
    Task<std::optional<std::vector<RoomInfo>>> GetRoomList();
    RoomResult CreateRoom(std::string sceneName, std::string roomName = "EN1", std::string languageCode = "enUS",
                          RoomStatus status = RoomStatus::Open, RoomType type = RoomType::City);
    /// Whether the server has answered.
    Task<bool> SetPlayerInfo(std::string nakamaId);

    // Requests to the room, dropped outside one. The object comes or goes when the server's answer arrives.
    void CreateObject(const Realtime::CreateObject& record);
    void DestroyObject(const Realtime::DestroyObject& record);
    /// Tells the others of objects that the local player has already.
    void CreateObject(const std::vector<Realtime::CreateObject>& records);

    /// Sends the list of the local player's objects, and the state of all its components.
    void ResendData() override;
    /// Leaves the room and the server; the placeholder becomes the local player.
    void Dispose() override;

    /// While this is true, no other player appears.
    bool IsOtherPlayersSpawnBlocked() const { return _isOtherPlayersSpawnBlocked; }
    /// Lets other players appear from now on. Those who came before appear only after a reconnect.
    void DropConnectionLock() { _isOtherPlayersSpawnBlocked = false; }

    /// Whether the server has given this client its `Id`.
    const ReadOnlyProperty<bool>& Ready() const { return _ready; }
    /// The joined room. It is one object for all rooms, so a subscription to its chat follows a change of room.
    const ReadOnlyProperty<Ref<NetworkRoom>>& Room() const { return _room; }
    const ReadOnlyProperty<bool>& PlayerConnectedToRoom() const;
    /// The rooms of the last list, by id.
    const OrderedMap<std::string, RoomInfo>& Rooms() const { return _rooms; }
    /// All players of the room by their realtime ids, the local one included.
    const Players& NetworkPlayers() const { return _networkPlayers; }
    /// The local player. It is none only for the moment in which one is replaced by the next.
    const ReadOnlyProperty<Ref<NetworkPlayer>>& MyNetworkPlayer() const { return _myNetworkPlayer; }
    const ConnectInfo& GetConnectInfo() const { return _connectInfo; }

    /// A room other than the last one was joined.
    Observable<Ref<NetworkRoom>> ConnectedToNewRoom() const { return _connectedToNewRoom; }
    /// The server says that a player has come or gone.
    Observable<Ref<NetworkPlayer>> OnPlayerConnectedToRoom() const { return _onPlayerConnected; }
    Observable<Ref<NetworkPlayer>> OnPlayerDisconnectedFromRoom() const { return _onPlayerDisconnected; }
    /// Fires for every player that is made: for each one in the room, and for the placeholder that stands in for the
    /// local player outside of a room.
    Observable<Ref<NetworkPlayer>> OnPlayerCreated() const { return _onPlayerCreated; }
    /// Fires for the same players as `OnPlayerCreated`, at their end. After the call the player goes back to its pool.
    Observable<Ref<NetworkPlayer>> OnPlayerDestroyed() const { return _onPlayerDestroyed; }
    Observable<Ref<NetworkContainerComponent>> OnObjectCreated() const { return _onObjectCreated; }
    /// Fires for an object that is destroyed by itself, not for those that go with their owner.
    Observable<Realtime::DestroyObject> OnObjectDestroyed() const { return _onObjectDestroyed; }

    /// How the link behaves. A change counts from the next `Connect` on.
    Realtime::ConnectionSettings& Settings() { return _connection.Settings; }
    /// Received messages that made no sense.
    int64_t DroppedMessageCount() const { return _responseMapper.DroppedCount(); }

private:
    class Operation;

    static constexpr int64_t PlaceholderId = 0;

    void OnCreated() override;
    void OnDestroyed() override;
    void Init() override;
    void Forward(NetworkBinaryWriter& writer, Realtime::MessageType type, Realtime::Protocol protocol) override;

    Task<> DoReconnect();
    Task<> SpawnConnectedPlayers(std::string roomId);
    std::vector<std::string> RoomsToTry(const std::string& roomId, const std::string& languageCode) const;
    void OnSocketChanged(bool isConnected);
    void RepeatLostChat();

    void MapMessages();
    template <class Record>
    void MapRecord(Realtime::MessageType type, void (RealtimeClient::*handler)(const Record&));
    void OnId(const Realtime::Id& record);
    void OnPlayerConnected(const Realtime::PlayerConnected& record);
    void OnPlayerDisconnected(const Realtime::PlayerDisconnected& record);
    void OnCreateObjectMessage(const Realtime::CreateObject& record);
    void OnObjectListMessage(const std::vector<Realtime::CreateObject>& records);
    void OnDestroyObjectMessage(const Realtime::DestroyObject& record);

    bool Welcomes(const PlayerInfo& info) const;
    NetworkPlayer* CreatePlayer(const PlayerInfo& info);
    void Greet(const PlayerInfo& other);
    void DestroyPlayer(NetworkPlayer& player);
    NetworkPlayer* FindPlayer(int64_t id) const;
    void SendToRoom(const std::string& message);

    Ref<NetworkTemplatePool> _networkTemplatePool;

    std::unique_ptr<NetworkObjectFactory> _factory;
    Realtime::Connection _connection;
    ResponseMapper _responseMapper;
    ConnectInfo _connectInfo;
    /// The room that was asked for last, whether or not that has worked.
    std::string _wantedRoomId;
    OrderedMap<std::string, RoomInfo> _rooms;
    Players _networkPlayers;
    /// A list of players that was on its way while they left must not bring them back.
    std::unordered_set<int64_t> _leftWhileJoining;
    /// Ids under which this client has asked to join a room.
    std::unordered_set<int64_t> _joinedIds;
    /// What the player has said while a link was dying.
    std::vector<ChatMessage> _lostChat;
    /// Counts the links, so that an operation can tell that it was overtaken.
    int _link = 0;
    int _operationCount = 0;
    bool _awaitsJoin = false;
    bool _isOtherPlayersSpawnBlocked = false;
    int64_t _lastNewcomerFrame = -1;
    DisposableSlot _watchdog;

    ReactiveProperty<bool> _ready;
    ReactiveProperty<Ref<NetworkRoom>> _room;
    ReactiveProperty<Ref<NetworkPlayer>> _myNetworkPlayer;
    ReactiveCommand<Ref<NetworkRoom>> _connectedToNewRoom;
    ReactiveCommand<Ref<NetworkPlayer>> _onPlayerConnected;
    ReactiveCommand<Ref<NetworkPlayer>> _onPlayerDisconnected;
    ReactiveCommand<Ref<NetworkPlayer>> _onPlayerCreated;
    ReactiveCommand<Ref<NetworkPlayer>> _onPlayerDestroyed;
    ReactiveCommand<Ref<NetworkContainerComponent>> _onObjectCreated;
    ReactiveCommand<Realtime::DestroyObject> _onObjectDestroyed;
};
}
