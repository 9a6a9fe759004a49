// The link and the room. What arrives over the link is handled in RealtimeClientMessages.cpp.

#include "RealtimeNetwork/RealtimeClient.h"

#include "Engine/Base/Format.h"
#include "Engine/Net/Endpoint.h"
#include "Engine/Tasks/Waits.h"
#include "MetaNetwork/AuthResponses.h"
#include "RealtimeNetwork/Tree/NetworkObjectFactory.h"
#include "RealtimeNetwork/Tree/NetworkPlayer.h"
#include "RealtimeNetwork/Tree/NetworkRoom.h"
#include "Runtime/Log.h"

namespace Game
{
DESCRIBE_TYPE(RealtimeClient, NetworkContainerComponent, FIELD(_networkTemplatePool));

namespace
{
/// Real seconds that `Connect` waits for the id, and again for the answer to the player's info. Each takes two round
/// trips, and a slow link needs three seconds for one.
constexpr float ConnectStepSeconds = 10;
/// Real seconds between a reconnect that has failed and the next.
constexpr float RetrySeconds = 1;
constexpr const char* NoRoomText = "No available room found create if running from editor";

std::string AddressOf(const std::string& ip, int port)
{
    return "http://" + Endpoint{ip, port}.ToString();
}
}

/// Keeps the watchdog away for as long as a connect or a join runs, however that ends.
class RealtimeClient::Operation
{
public:
    // Remembers the link number of this moment. Create it after any `Dispose` of the same
    // operation, since that raises the number.
    explicit Operation(RealtimeClient& client) : _client(&client), _link(client._link) { ++client._operationCount; }
    Operation(const Operation&) = delete;

    ~Operation()
    {
        if (_client)
            --_client->_operationCount;
    }

    // True once `Dispose` has run since this operation began. Coroutines ask after a `co_await`,
    // because the connection and players may by then belong to a newer attempt.
    bool IsOvertaken() const { return _link != _client->_link; }

private:
    Ref<RealtimeClient> _client;
    int _link;
};

RealtimeClient::RealtimeClient() = default;
RealtimeClient::~RealtimeClient() = default;

void RealtimeClient::OnCreated()
{
    MapMessages();
    // Both end with the connection, which is a member.
    std::ignore =
        _connection.OnNewDataReceived().Subscribe([this](std::string_view bytes) { _responseMapper.Receive(bytes); });
    // Skipping the current value means that the initial unconnected state is not taken for a lost
    // connection.
    std::ignore = _connection.IsSocketConnected().SkipCurrent().Subscribe(
        [this](bool isConnected) { OnSocketChanged(isConnected); });
    // The factory has to exist before `Init` is handed its pointer; this client keeps the
    // ownership.
    _factory = std::make_unique<NetworkObjectFactory>(_networkTemplatePool);
    Init({.IsMy = true, .Factory = _factory.get()});
    CreatePlayer({.RealtimeId = PlaceholderId});
}

void RealtimeClient::OnDestroyed()
{
    // The watchdog stops first, so that it cannot answer the closing of the connection with a new
    // attempt.
    _watchdog.Clear();
    _connection.Dispose();
    NetworkContainerComponent::OnDestroyed();
}

void RealtimeClient::Init()
{
    NetworkContainerComponent::Init();
    _room.SetValue(dynamic_cast<NetworkRoom*>(_factory->SpawnSceneObject(
        Realtime::RoomRootObjectType, {.ID = Realtime::RoomRootId, .IsMy = true, .ParentSender = this},
        &GetSceneObject())));
}

// Takes the client back to its unconnected state, with a placeholder for its own player. `Connect`
// calls it before each attempt, so it has to cope with a client that was never connected.
void RealtimeClient::Dispose()
{
    // Raised before anything is torn down. A join that began at link 3 finds 4 when its answer
    // arrives and gives up.
    ++_link;
    _connection.Dispose();
    _ready.SetValue(false);
    // A placeholder stays, so that the game need not take a new one at every attempt to connect.
    for (const auto& [id, player] : Players(_networkPlayers))
        if (id != PlaceholderId && FindPlayer(id))
            DestroyPlayer(*player);
    // The room may not have been initialised yet, as in the first `Connect`.
    if (_room.Value() && _room.Value()->IsInitialized().Value())
        _room.Value()->Dispose();
    SetId(PlaceholderId);
    CreatePlayer({.RealtimeId = PlaceholderId});
    NetworkContainerComponent::Dispose();
}

// An open socket does not make the client ready; this method just withdraws `_ready` on a loss.
void RealtimeClient::OnSocketChanged(bool isConnected)
{
    Log::Info(isConnected ? "Connected to realtime server" : "Disconnected from realtime server");
    if (isConnected)
        return;
    _ready.SetValue(false);
    // Lines that the server has not confirmed are appended, so those of several losses in a row
    // add up until a join succeeds.
    if (const Ref<NetworkRoom> room = _room.Value())
        std::ranges::move(room->SyncChat().TakeUnheard(), std::back_inserter(_lostChat));
}

/// The room's history tells what had got through.
void RealtimeClient::RepeatLostChat()
{
    SyncChat& chat = _room.Value()->SyncChat();
    const std::vector<ChatMessage>& said = chat.Messages();
    // The list is emptied as it is taken, so a line is repeated by one join and not again by the
    // next.
    for (const ChatMessage& lost : std::exchange(_lostChat, {}))
    {
        // Searches from the newest line back to the one with the lost line's date; just the lines
        // after it are compared. With history at 10:00, 10:01 and 10:02 and a lost line dated
        // 10:01, the last alone is checked. If no date matches, the whole history is.
        const auto lastHeard = std::ranges::find(said.rbegin(), said.rend(), lost.Date, &ChatMessage::Date);
        if (std::none_of(said.rbegin(), lastHeard, [&lost](const ChatMessage& line) { return line.IsLike(lost); }))
            chat.SendMessage(lost.Nickname, lost.Message);
    }
}

const ReadOnlyProperty<bool>& RealtimeClient::PlayerConnectedToRoom() const
{
    return _room.Value()->Connected();
}

// Needs a live link, the room's own word and a player under the current id. The room must have
// been spawned by `Init()` before this is called.
bool RealtimeClient::IsInRoom() const
{
    return _ready.Value() && PlayerConnectedToRoom().Value() && FindPlayer(Id());
}

// The second half covers the gap between a finished `Connect` and the caller's `JoinRoom`, in
// which no operation runs. If the link breaks in that gap, `_ready` falls and the watchdog may
// act.
bool RealtimeClient::IsReconnecting() const
{
    return _operationCount > 0 || (_awaitsJoin && _ready.Value());
}

// Opens the link and waits for the server to give an id, then reports the player's info. It
// returns no result: callers look at `_ready` afterwards. The strings are taken by value because
// the coroutine outlives the call.
Task<> RealtimeClient::Connect(std::string ip, int realtimePort, int wwwPort, std::string userID,
                               bool blockOtherPlayersSpawn)
{
    Dispose();
    // Created after `Dispose`; the other way round it would count as overtaken from the start.
    const Operation operation(*this);
    _awaitsJoin = true;
    _isOtherPlayersSpawnBlocked = blockOtherPlayersSpawn;
    _connectInfo.ConnectedIP = ip;
    _connectInfo.ConnectedRealtimePort = realtimePort;
    _connectInfo.ConnectedWWWPort = wwwPort;
    _connectInfo.MataUserID = userID;
    Init({.IsMy = true, .Factory = _factory.get()});
    _connection.Init(AddressOf(ip, realtimePort), AddressOf(ip, wwwPort));

    // Ends on success, but also when the client is gone, a newer attempt has begun or the
    // connection has given up, so that failure need not wait out the time limit.
    const Task<> settled = WaitUntil([self = Ref(this), link = _link] {
        return !self || self->_link != link || self->_ready.Value() || !self->_connection.IsOpenOrOpening();
    });
    co_await FirstOf(settled, RealDelay(ConnectStepSeconds));
    // If the delay won, the polling would otherwise go on.
    settled.Cancel();
    if (operation.IsOvertaken())
        co_return;
    if (!_ready.Value())
        co_return _connection.Dispose();
    // The outcome is ignored: a late or missing answer does not undo the connection.
    co_await FirstOf(SetPlayerInfo(userID), RealDelay(ConnectStepSeconds));
}

Task<bool> RealtimeClient::SetPlayerInfo(std::string nakamaId)
{
    const Realtime::SetPlayerInfo request{{.RealtimeId = Id(), .NakamaId = nakamaId}};
    const std::optional<std::string> answer = co_await _connection.SendWWWRequest(request);
    // Tells whether an answer came, not what it said.
    co_return answer.has_value();
}

// Asks for a place in the room, then points datagrams and room info at it and creates the players
// already there. Gives none if the link is not ready, is replaced meanwhile, or the server
// refuses.
RealtimeClient::RoomResult RealtimeClient::JoinRoom(std::string roomId)
{
    const Operation operation(*this);
    _awaitsJoin = false;
    _wantedRoomId = roomId;
    // Starts empty for each join; whoever is noted here while the requests are pending is skipped
    // by `SpawnConnectedPlayers`.
    _leftWhileJoining.clear();
    Log::Info("JoinRoom started ID " + roomId);
    if (!_ready.Value())
        co_return std::nullopt;

    _joinedIds.insert(Id());
    const Realtime::ConnectToRoom request{.PlayerId = Id(), .RoomId = roomId};
    const std::optional<Realtime::ConnectToRoomResponse> answer = co_await _connection.Ask(request);
    if (operation.IsOvertaken() || !_ready.Value() || !answer || !answer->RoomInfo)
        co_return std::nullopt;

    const RoomInfo& room = *answer->RoomInfo;
    // Stores the id and compares it with the former one: from "a" to "b" is announced as new, from
    // "a" to "a" is a mere rejoin. A refused room does not get this far.
    const bool isNew = std::exchange(_connectInfo.LastJoinedRoomId, roomId) != roomId;
    _connectInfo.LastJoinedLanguageCode = room.LanguageCode;
    _connection.ConnectToUdp(room.UdpPort);
    // Set before the announcement, so that listeners find the new room's info in place.
    _room.Value()->SetNetworkRoomInfo(room);
    if (isNew)
        _connectedToNewRoom.Execute(_room.Value());
    Log::Info(Format("JoinRoom success {0} {1}", room.SceneName, roomId));

    co_await SpawnConnectedPlayers(roomId);
    if (operation.IsOvertaken())
        co_return std::nullopt;
    // An overtaken join returns before this, which leaves the lost lines for the next one.
    RepeatLostChat();
    co_return room;
}

Task<> RealtimeClient::SpawnConnectedPlayers(std::string roomId)
{
    const Operation operation(*this);
    const Realtime::RoomPlayerList request{roomId};
    const std::optional<Realtime::PlayerInRoomResponse> answer = co_await _connection.Ask(request);
    if (!answer)
        co_return;
    // The list may be older than what the stream has told since, hence the check against those who
    // left. The link is checked again for each entry.
    for (const std::optional<PlayerInfo>& info : answer->Players)
        if (!operation.IsOvertaken() && info && Welcomes(*info) && !_leftWhileJoining.contains(info->RealtimeId))
            CreatePlayer(*info);
    // The client is in the room even if the server is slow to say so.
    if (!operation.IsOvertaken())
        CreatePlayer({.RealtimeId = Id(), .NakamaId = _connectInfo.MataUserID});
}

RealtimeClient::RoomResult RealtimeClient::JoinRoom(const RealtimeRoomInfoConfig& room, std::string userID)
{
    return Reconnect(room.OrleansServerIP, room.OrleansServerPortRealtime, room.OrleansServerPort, std::move(userID),
                     room.RoomId, room.LanguageCode, false);
}

RealtimeClient::RoomResult RealtimeClient::Reconnect(const ConnectInfo& info)
{
    return Reconnect(info.ConnectedIP, info.ConnectedRealtimePort, info.ConnectedWWWPort, info.MataUserID,
                     info.LastJoinedRoomId, info.LastJoinedLanguageCode, _isOtherPlayersSpawnBlocked);
}

RealtimeClient::RoomResult RealtimeClient::Reconnect(std::string ip, int realtimePort, int wwwPort, std::string userID,
                                                     std::string roomId, std::string languageCode,
                                                     bool blockOtherPlayersSpawn)
{
    Log::Info("TryReconnect realtime server");
    // The order relies on `Connect` running up to its first wait when called: its `Dispose` has
    // then raised the link number that `operation` records, and the flag cleared below stays
    // cleared.
    const Task<> connecting = Connect(ip, realtimePort, wwwPort, userID, blockOtherPlayersSpawn);
    const Operation operation(*this);
    // The join is made here, so no caller's join is awaited. If it fails, the watchdog is free to
    // try again.
    _awaitsJoin = false;
    _wantedRoomId = roomId;
    co_await connecting;
    if (operation.IsOvertaken() || !_ready.Value())
    {
        Log::Info("Can't join room while reconnect lastJoinedRoomId empty in realtime server");
        co_return std::nullopt;
    }
    Log::Info("Connected realtime server");

    // Also refills `_rooms`, from which `RoomsToTry` chooses.
    const std::optional<std::vector<RoomInfo>> rooms = co_await GetRoomList();
    if (operation.IsOvertaken() || !rooms)
        co_return std::nullopt;
    const std::vector<std::string> candidates = RoomsToTry(roomId, languageCode);
    if (candidates.empty())
        throw std::runtime_error(NoRoomText);
    for (const std::string& candidate : candidates)
    {
        const std::optional<RoomInfo> room = co_await JoinRoom(candidate);
        // None without being overtaken means that this room failed, and the next candidate gets
        // its turn.
        if (room || operation.IsOvertaken())
            co_return room;
    }
    // Each `JoinRoom` has put its own candidate here; restoring the first choice lets the next
    // attempt begin with it.
    _wantedRoomId = roomId;
    co_return std::nullopt;
}

// The wanted room comes first, even if closed, then open rooms of the language, then other open
// ones. Wanting "b" in German among a (English, open), b (German, closed) and c (German, open)
// gives b, c, a.
std::vector<std::string> RealtimeClient::RoomsToTry(const std::string& roomId, const std::string& languageCode) const
{
    std::vector<std::string> ids;
    const auto addOpenRooms = [&](bool ofThatLanguage) {
        for (const auto& [id, room] : _rooms)
            if (id != roomId && room.RoomStatus == RoomStatus::Open &&
                (room.LanguageCode == languageCode) == ofThatLanguage)
                ids.push_back(id);
    };

    if (_rooms.Contains(roomId))
        ids.push_back(roomId);
    else
        Log::Info("Can't join room while reconnect room to reconnect not exist join first available room");
    addOpenRooms(true);
    if (ids.empty())
        Log::Info("No available room found with that LanguageCode");
    addOpenRooms(false);
    return ids;
}

void RealtimeClient::StartDoReconnect()
{
    // Repeated calls keep the running loop, so two watchdogs do not compete.
    if (!_watchdog.IsActive())
        _watchdog = DoReconnect();
}

Task<> RealtimeClient::DoReconnect()
{
    while (true)
    {
        // An empty address means that no `Connect` has been made yet, so there is nothing to
        // return to.
        while (IsInRoom() || IsReconnecting() || _connectInfo.ConnectedIP.empty())
            co_await NextFrame();

        // A copy, because `LastJoinedRoomId` in the original has to go on naming the room really
        // joined: `JoinRoom` compares against it.
        ConnectInfo wanted = _connectInfo;
        wanted.LastJoinedRoomId = _wantedRoomId;
        try
        {
            co_await Reconnect(wanted);
        }
        catch (const std::exception& error)
        {
            Log::Error(Format("Can't reconnect {0}", error.what()));
        }
        // Another operation may have begun in the meantime, and `Dispose` would tear it down.
        if (IsInRoom() || IsReconnecting())
            continue;
        Dispose();
        // The pause stands outside the handler above, where `co_await` is not allowed.
        co_await RealDelay(RetrySeconds);
    }
}

Task<std::optional<std::vector<RoomInfo>>> RealtimeClient::GetRoomList()
{
    // Compares the link by hand instead of using an `Operation`, so that asking for the list does
    // not hold the watchdog back.
    const int link = _link;
    const std::optional<Realtime::RoomListResponse> answer = co_await _connection.Ask(Realtime::RoomList());
    if (link != _link || !answer || !answer->GameRooms)
        co_return std::nullopt;
    // Replaced after a valid answer; on failure the former list stays.
    _rooms.Clear();
    for (const RoomInfo& room : *answer->GameRooms)
        _rooms.Set(room.RoomId, room);
    co_return answer->GameRooms;
}

RealtimeClient::RoomResult RealtimeClient::CreateRoom(std::string sceneName, std::string roomName,
                                                      std::string languageCode, RoomStatus status, RoomType type)
{
    // The port is derived from the rooms last listed: with realtime port 8033 and two known rooms
    // it is 8036. The room is created but not joined.
    const Realtime::CreateRoom request{.SceneName = sceneName,
                                       .UdpPort = _connectInfo.ConnectedRealtimePort + _rooms.Count() + 1,
                                       .RoomName = roomName,
                                       .LanguageCode = languageCode,
                                       .RoomStatus = status,
                                       .RoomType = type,
                                       .MaxPlayers = Realtime::StandardMaxPlayers,
                                       .MaxChatMessages = Realtime::StandardMaxChatMessages};
    const std::optional<Realtime::CreateRoomResponse> answer = co_await _connection.Ask(request);
    // No answer and a refusal look the same to the caller.
    co_return answer ? answer->RoomInfo : std::nullopt;
}
}
