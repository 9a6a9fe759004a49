#include "Client/Room/RemoteRiders.h"

#include "Client/Room/RemoteRiderView.h"
#include "RealtimeNetwork/RealtimeClient.h"
#include "RealtimeNetwork/Tree/NetworkPlayer.h"
#include "Runtime/TemplatePool.h"

namespace Game
{
DESCRIBE_TYPE(RemoteRiders, Component, FIELD(_viewTemplate));

void RemoteRiders::Init()
{
    const RealtimeClient& client = *InputParams().Client;
    client.OnPlayerCreated().Subscribe([this](Ref<NetworkPlayer> player) { Add(player); }).AddTo(Disposables());
    client.OnPlayerDestroyed()
        .Subscribe([this](Ref<NetworkPlayer> player) { Remove(player->Id()); })
        .AddTo(Disposables());
    for (const auto& [id, player] : client.NetworkPlayers())
        Add(player);
}

void RemoteRiders::Add(Ref<NetworkPlayer> player)
{
    if (player->IsMy())
        return;
    RemoteRiderView& view = InputParams().Pool->Get(_viewTemplate, {.Player = player}, &GetSceneObject());
    _views.Set(player->Id(), &view);
}

void RemoteRiders::Remove(int64_t id)
{
    const Ref<RemoteRiderView> view = _views.Contains(id) ? _views.At(id) : nullptr;
    _views.Remove(id);
    if (view)
        view->Dispose();
}

void RemoteRiders::Dispose()
{
    while (!_views.IsEmpty())
        Remove(_views.EntryAt(0).Key);
    InitializableComponentBase::Dispose();
}
}
