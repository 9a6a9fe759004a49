#pragma once

#include "Engine/Base/OrderedMap.h"
#include "Runtime/InitializableComponent.h"

namespace Game
{
class NetworkPlayer;
class RealtimeClient;
class RemoteRiderView;
class TemplatePool;

struct RemoteRidersParams
{
    Ref<RealtimeClient> Client;
    Ref<TemplatePool> Pool;
};

/// Shows every other player of the room as a bike of shapes under a name. Make it from "templates/room/RemoteRiders".
class RemoteRiders final : public InitializableComponent<RemoteRidersParams>
{
    GAME_COMPONENT(RemoteRiders, RemoteRidersParams)

    /// By realtime id.
    const OrderedMap<int64_t, Ref<RemoteRiderView>>& Views() const { return _views; }

    void Dispose() override;

private:
    void Init() override;
    void OnLateFrame() override;
    void Add(Ref<NetworkPlayer> player);
    void Remove(int64_t id);

    Ref<RemoteRiderView> _viewTemplate;
    OrderedMap<int64_t, Ref<RemoteRiderView>> _views;
};
}
