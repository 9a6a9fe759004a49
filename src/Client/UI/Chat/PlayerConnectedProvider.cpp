#include "Client/UI/Chat/PlayerConnectedProvider.h"

#include "RealtimeNetwork/RealtimeClient.h"
#include "RealtimeNetwork/Tree/NetworkPlayer.h"

namespace Game
{
void PlayerConnectedProvider::Init()
{
    const RealtimeClient& client = *InputParams().RealtimeClient;
    client.OnPlayerConnectedToRoom()
        .Subscribe([this](Ref<NetworkPlayer> player) { SubscribeToFirstComeInCity(player); })
        .AddTo(Disposables());
    // Not only at a goodbye: a player's object also goes back to its pool when the link is lost.
    client.OnPlayerDestroyed()
        .Subscribe([this](Ref<NetworkPlayer> player) {
            if (const auto wait = _connectedPlayers.find(player->Id()); wait != _connectedPlayers.end())
                wait->second.Clear();
        })
        .AddTo(Disposables());
    AtDispose([this] { _connectedPlayers.clear(); });
}

void PlayerConnectedProvider::SubscribeToFirstComeInCity(Ref<NetworkPlayer> player)
{
    const auto [wait, isNew] = _connectedPlayers.try_emplace(player->Id());
    if (!isNew)
        return;
    // At the end of the frame, because the name may come just behind the state.
    wait->second = player->SyncActiveState()
                       .CurrentState()
                       .When(UserActiveState::InCity)
                       .SampleAtEndOfFrame()
                       .First()
                       .Subscribe([this, player] { Announce(player); });
}

void PlayerConnectedProvider::Announce(Ref<NetworkPlayer> player)
{
    const std::string& nickname = player->PlayerCustomization().CustomizationParams().Username().Value();
    if (player != InputParams().RealtimeClient->MyNetworkPlayer().Value() && !nickname.empty())
        _newPlayerConnected.Execute(nickname);
}
}
