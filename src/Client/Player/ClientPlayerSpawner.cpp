#include "Client/Player/ClientPlayerSpawner.h"

#include "Client/Player/LocalPlayer.h"
#include "Client/Player/RemotePlayer.h"
#include "RealtimeNetwork/RealtimeClient.h"
#include "RealtimeNetwork/Tree/NetworkPlayer.h"

namespace Game
{
ClientPlayerSpawner::ClientPlayerSpawner(const RealtimeClient& realtimeClient, Ref<PlayerFactories> factories,
                                         Ref<LocalPlayer> localPlayer)
    : _factories(factories), _localPlayer(localPlayer)
{
    realtimeClient.OnPlayerCreated()
        .Subscribe([this](Ref<NetworkPlayer> player) { Instantiate(*player); })
        .AddTo(_subscriptions);
    realtimeClient.OnPlayerDestroyed()
        .Subscribe([this](Ref<NetworkPlayer> player) { Destroy(*player); })
        .AddTo(_subscriptions);
    for (const auto& [id, player] : realtimeClient.NetworkPlayers())
        Instantiate(*player);
}

ClientPlayerSpawner::~ClientPlayerSpawner() = default;

void ClientPlayerSpawner::Instantiate(NetworkPlayer& networkPlayer)
{
    PlayerBase& player = networkPlayer.IsMy() ? BindLocalPlayer(networkPlayer) : CreateRemotePlayer(networkPlayer);
    _playersByNetId.Set(networkPlayer.Id(), &player);
    _update.Execute(networkPlayer.Id());
}

PlayerBase& ClientPlayerSpawner::BindLocalPlayer(NetworkPlayer& networkPlayer)
{
    _localPlayer->SetNetworkData(networkPlayer);
    // In another room, someone else may have that id by now.
    if (const std::optional<int64_t> before = _ownNetId.Value(); before && !_remotePlayers.Contains(*before))
        _playersByNetId.Remove(*before);
    _ownNetId.SetValue(networkPlayer.Id());
    return *_localPlayer;
}

PlayerBase& ClientPlayerSpawner::CreateRemotePlayer(NetworkPlayer& networkPlayer)
{
    const auto player = std::make_shared<RemotePlayer>(_factories);
    _remotePlayers.Set(networkPlayer.Id(), player);
    player->SetNetworkData(networkPlayer);
    return *player;
}

void ClientPlayerSpawner::Destroy(const NetworkPlayer& networkPlayer)
{
    const int64_t id = networkPlayer.Id();
    if (networkPlayer.IsMy())
        return _localPlayer->DisposeNetwork();
    if (!_remotePlayers.Contains(id))
        return;
    const std::shared_ptr<RemotePlayer> player = _remotePlayers.At(id);
    _remotePlayers.Remove(id);
    player->Dispose();
    _playersByNetId.Remove(id);
    _update.Execute(id);
}

void ClientPlayerSpawner::Dispose()
{
    _subscriptions.Clear();
    for (const auto& [id, player] : _playersByNetId)
        if (player)
            player->Dispose();
    _playersByNetId.Clear();
    _remotePlayers = {};
}
}
