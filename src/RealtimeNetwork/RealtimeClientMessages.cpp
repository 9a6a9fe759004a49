// The messages of a room, and the players and objects that they make.

#include "Engine/Base/Format.h"
#include "Engine/Base/Time.h"
#include "Engine/Reactive/ClockStreams.h"
#include "RealtimeNetwork/RealtimeClient.h"
#include "RealtimeNetwork/Tree/NetworkObjectFactory.h"
#include "RealtimeNetwork/Tree/NetworkPlayer.h"
#include "RealtimeNetwork/Tree/NetworkRoom.h"
#include "Runtime/Log.h"

namespace Game
{
using Realtime::MessageType;

namespace
{
/// Real seconds that a newcomer is given to make this client's player, before it is told that player's state.
constexpr float ResendDelaySeconds = 1;
}

// Adapts a member function to the mapper's callback: the message's string is parsed from JSON into
// `Record` and handed over. `Record` is deduced from the handler's parameter, so the two cannot
// disagree.
template <class Record>
void RealtimeClient::MapRecord(MessageType type, void (RealtimeClient::*handler)(const Record&))
{
    _responseMapper.Map(type, [this, handler](NetworkBinaryReader& reader) {
        (this->*handler)(Realtime::FromJsonInMessage<Record>(reader.ReadString()));
    });
}

void RealtimeClient::MapMessages()
{
    _responseMapper.Map(MessageType::Message, [this](NetworkBinaryReader& reader) {
        // The id must be read first, because it leaves the reader at the part that the player
        // takes. A message for a player who is not here is ignored.
        if (NetworkPlayer* player = FindPlayer(reader.Read<int64_t>()))
            player->Receive(reader);
    });
    _responseMapper.Map(MessageType::RoomMessage, [this](NetworkBinaryReader& reader) {
        reader.Read<int64_t>(); // the id of the room's root, of which there is only one
        _room.Value()->Receive(reader);
    });
    MapRecord(MessageType::Id, &RealtimeClient::OnId);
    MapRecord(MessageType::PlayerConnected, &RealtimeClient::OnPlayerConnected);
    MapRecord(MessageType::PlayerDisconnected, &RealtimeClient::OnPlayerDisconnected);
    MapRecord(MessageType::CreateObject, &RealtimeClient::OnCreateObjectMessage);
    MapRecord(MessageType::DestroyObject, &RealtimeClient::OnDestroyObjectMessage);
    MapRecord(MessageType::ObjectList, &RealtimeClient::OnObjectListMessage);
}

void RealtimeClient::OnId(const Realtime::Id& record)
{
    // Checked before anything changes, so a refused id leaves the client, the factory and the link
    // as they were.
    if (_ready.Value() || record.PlayerId == Id())
        throw Realtime::MessageError(
            Format("Expected one id for a link and not the placeholder's, found {0} after {1}", record.PlayerId, Id()));
    Log::Info(Format("Player recive Id {0}", record.PlayerId));
    SetId(record.PlayerId);
    _factory->ClientId = record.PlayerId;
    _connection.SetId(static_cast<int32_t>(record.PlayerId));
    // Set last: whoever waits for `Ready` finds the id in place in the client, the factory and the
    // connection.
    _ready.SetValue(true);
}

void RealtimeClient::OnPlayerConnected(const Realtime::PlayerConnected& record)
{
    if (!record.PlayerInfo || !Welcomes(*record.PlayerInfo))
        return;
    // Null also means that the player is here already, and then the arrival is not announced.
    if (NetworkPlayer* player = CreatePlayer(*record.PlayerInfo))
        _onPlayerConnected.Execute(player);
}

void RealtimeClient::OnPlayerDisconnected(const Realtime::PlayerDisconnected& record)
{
    if (!record.PlayerInfo)
        return;
    const int64_t id = record.PlayerInfo->RealtimeId;
    // Noted before the lookup, since the one who leaves may be in a list that is still on its way
    // and have no player here yet.
    if (_operationCount > 0)
        _leftWhileJoining.insert(id);
    NetworkPlayer* const player = FindPlayer(id);
    if (!player)
        return;
    // Subscribers hear of it while the player is still in the map, and one of them may cause its
    // removal. That is why the id is looked up again before `DestroyPlayer`.
    _onPlayerDisconnected.Execute(player);
    if (player->IsMy())
        Dispose(); // sent away by the server
    else if (FindPlayer(id))
        DestroyPlayer(*player);
}

void RealtimeClient::OnCreateObjectMessage(const Realtime::CreateObject& record)
{
    // An object whose owner is not here is dropped, and nothing is announced unless `SpawnObject`
    // gives an object.
    NetworkPlayer* const owner = FindPlayer(record.OwnerId);
    if (NetworkContainerComponent* object = owner ? owner->SpawnObject(record) : nullptr)
        _onObjectCreated.Execute(object);
}

void RealtimeClient::OnObjectListMessage(const std::vector<Realtime::CreateObject>& records)
{
    for (const Realtime::CreateObject& record : records)
        OnCreateObjectMessage(record);
}

void RealtimeClient::OnDestroyObjectMessage(const Realtime::DestroyObject& record)
{
    NetworkPlayer* const owner = FindPlayer(record.OwnerId);
    if (!owner)
        return;
    owner->DestroySpawnedObject(record);
    _onObjectDestroyed.Execute(record);
}

bool RealtimeClient::Welcomes(const PlayerInfo& info) const
{
    // The own id has to pass first: it can be among the joined ids under the same user, and would
    // then look like a ghost below. A block on other players must not stop it either.
    if (info.RealtimeId == Id())
        return true;
    // After a reconnect the server may still hold an earlier link of this client; or have given its id to another user.
    const bool isOwnGhost = _joinedIds.contains(info.RealtimeId) && info.NakamaId == _connectInfo.MataUserID;
    // Say this user joined as 7 and now has the id 9. A player 7 with the same user id is the
    // ghost and stays out; a player 7 with a different user id is someone else and comes in,
    // unless others are blocked.
    return info.RealtimeId != PlaceholderId && !isOwnGhost && !_isOtherPlayersSpawnBlocked;
}

// Gives null if the id is taken or the spawned object is no player. It does not ask `Welcomes`;
// that is left to the caller.
NetworkPlayer* RealtimeClient::CreatePlayer(const PlayerInfo& info)
{
    const int64_t id = info.RealtimeId;
    if (_networkPlayers.Contains(id))
        return nullptr;
    Log::Info(Format("CreatePlayer {0}", id));
    // `IsMy` is settled here by comparison with the client's own id, so that id must be set before
    // the local player is made.
    auto* const player = dynamic_cast<NetworkPlayer*>(_factory->SpawnSceneObject(
        Realtime::PlayerRootObjectType, {.ID = id, .OwnerId = id, .IsMy = id == Id(), .ParentSender = this},
        &GetSceneObject()));
    if (!player)
    {
        Log::Error(Format("Can't cast to NetworkPlayer what was made for the player {0}", id));
        return nullptr;
    }

    player->PlayerInfo = info;
    // The former local player has to go before the new one is set: `DestroyPlayer` empties
    // `_myNetworkPlayer`, and in the other order would wipe out the newcomer.
    if (player->IsMy() && _myNetworkPlayer.Value())
        DestroyPlayer(*_myNetworkPlayer.Value());
    _networkPlayers.Add(id, player);
    if (player->IsMy())
        _myNetworkPlayer.SetValue(player);
    else
        Greet(info);
    // Announced last, so that subscribers find the player in the map and, if it is the local one,
    // in `MyNetworkPlayer`.
    _onPlayerCreated.Execute(player);
    return player;
}

/// Also one who is known from the list of players: the list can overtake the word of an arrival, which then makes
/// nobody.
void RealtimeClient::Greet(const PlayerInfo& other)
{
    // Each newcomer's endpoint is added, but the resend is timed once per frame: arrivals in
    // frames 50, 50 and 51 start two timers.
    _connection.AddUdpEndpoint(other.Endpoint);
    // One resend serves all who arrive together, as a whole room does when this client is the newcomer.
    if (std::exchange(_lastNewcomerFrame, Time::FrameCount()) != Time::FrameCount())
        Streams::Timer(ResendDelaySeconds, Clock::Real).Subscribe([this] { ResendData(); }).AddTo(Disposables());
}

// The player leaves the map before subscribers are told, so they get the object but no longer find
// it by its id. `Dispose` comes last, as the endpoint and the subscribers still need the player.
void RealtimeClient::DestroyPlayer(NetworkPlayer& player)
{
    _networkPlayers.Remove(player.Id());
    if (player.IsMy())
        _myNetworkPlayer.SetValue(nullptr);
    else
        _connection.RemoveUdpEndpoint(player.PlayerInfo.Endpoint);
    _onPlayerDestroyed.Execute(&player);
    player.Dispose();
}

NetworkPlayer* RealtimeClient::FindPlayer(int64_t id) const
{
    const Ref<NetworkPlayer>* player = _networkPlayers.Find(id);
    return player ? player->Get() : nullptr;
}

void RealtimeClient::CreateObject(const Realtime::CreateObject& record)
{
    SendToRoom(Realtime::ControlMessage(MessageType::CreateObject, record));
}

void RealtimeClient::CreateObject(const std::vector<Realtime::CreateObject>& records)
{
    SendToRoom(Realtime::ControlMessage(MessageType::ObjectList, records));
}

void RealtimeClient::DestroyObject(const Realtime::DestroyObject& record)
{
    SendToRoom(Realtime::ControlMessage(MessageType::DestroyObject, record));
}

void RealtimeClient::ResendData()
{
    const Ref<NetworkPlayer> me = _myNetworkPlayer.Value();
    if (!me)
        return;
    std::vector<Realtime::CreateObject> records;
    for (const auto& [id, object] : me->OwnedObjects())
        if (object)
            records.push_back(object->CreateObjectDto().value());
    // The list of objects is sent ahead of their state, so that a newcomer can make them before
    // the state is applied.
    CreateObject(records);
    me->ResendData();
}

void RealtimeClient::SendToRoom(const std::string& message)
{
    // Outside a room the message is dropped, not kept for later.
    if (PlayerConnectedToRoom().Value())
        _connection.SendData(message);
}

// Unlike `SendToRoom`, this does not ask whether a room is joined.
void RealtimeClient::Forward(NetworkBinaryWriter& writer, MessageType type, Realtime::Protocol protocol)
{
    _connection.SendData(writer.Finish(type), protocol);
}
}
