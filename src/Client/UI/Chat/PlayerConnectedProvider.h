#pragma once

#include "Engine/Reactive/ReactiveCommand.h"
#include "Runtime/Initializable.h"

#include <unordered_map>

namespace Game
{
class NetworkPlayer;
class RealtimeClient;

struct PlayerConnectedProviderParams
{
    Ref<Game::RealtimeClient> RealtimeClient;
};

/// Tells of each other rider who joins the room, once, when they first come into the city.
class PlayerConnectedProvider final : public Initializable<PlayerConnectedProviderParams>
{
    INITIALIZABLE(PlayerConnectedProvider, PlayerConnectedProviderParams)

    /// The nickname, which is never empty.
    Observable<std::string> NewPlayerConnected() const { return _newPlayerConnected; }

private:
    void Init() override;
    void SubscribeToFirstComeInCity(Ref<NetworkPlayer> player);
    void Announce(Ref<NetworkPlayer> player);

    /// Keyed by network id, also of those who have left: the wait for their arrival.
    std::unordered_map<int64_t, DisposableSlot> _connectedPlayers;
    ReactiveCommand<std::string> _newPlayerConnected;
};
}
