#pragma once

#include "Client/Player/IRemotePlayersCollection.h"
#include "Engine/Reactive/ReactiveCommand.h"
#include "Engine/Reactive/ReactiveProperty.h"

namespace Game
{
class LocalPlayer;
class NetworkPlayer;
class PlayerFactories;
class RealtimeClient;
class RemotePlayer;

/// Keeps a player for every network player of the room: the world's local player for the own one, and a new remote
/// player for each other.
class ClientPlayerSpawner final : public Object, public IRemotePlayersCollection
{
public:
    ClientPlayerSpawner(const RealtimeClient& realtimeClient, Ref<PlayerFactories> factories,
                        Ref<LocalPlayer> localPlayer);
    ~ClientPlayerSpawner() override;

    const Players& RemotePlayersByNetId() const override { return _playersByNetId; }
    /// Fires with its id, after a player was added or a remote one was removed.
    Observable<int64_t> Update() const { return _update; }
    /// The id under which the local player stands; it keeps it while it is not bound.
    const ReadOnlyProperty<std::optional<int64_t>>& OwnNetId() const { return _ownNetId; }

    /// Disposes all players, the local one too.
    void Dispose();

private:
    void Instantiate(NetworkPlayer& networkPlayer);
    void Destroy(const NetworkPlayer& networkPlayer);
    PlayerBase& BindLocalPlayer(NetworkPlayer& networkPlayer);
    PlayerBase& CreateRemotePlayer(NetworkPlayer& networkPlayer);

    Ref<PlayerFactories> _factories;
    Ref<LocalPlayer> _localPlayer;
    OrderedMap<int64_t, std::shared_ptr<RemotePlayer>> _remotePlayers;
    Players _playersByNetId;
    ReactiveCommand<int64_t> _update;
    ReactiveProperty<std::optional<int64_t>> _ownNetId;
    DisposableGroup _subscriptions;
};
}
