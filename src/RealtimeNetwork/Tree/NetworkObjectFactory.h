#pragma once

#include "Engine/Scene/Asset.h"
#include "RealtimeNetwork/Tree/NetworkContainerComponent.h"
#include "Runtime/SerializableDictionary.h"
#include "Runtime/TemplatePool.h"

namespace Game
{
/// The templates of networked objects, by their object type.
class RealtimeNetworkObjects final : public Asset
{
    OBJECT_TYPE(RealtimeNetworkObjects)

    /// Null for an unknown type.
    const NetworkContainerComponent* GetNetworkContainer(int32_t objectType) const;

private:
    SerializableDictionary<int32_t, Ref<NetworkContainerComponent>> _networkObjects;
};

class NetworkTemplatePool final : public TemplatePool
{
    OBJECT_TYPE(NetworkTemplatePool)

    /// Null for an unknown type.
    NetworkContainerComponent* GetObject(int32_t objectType, NetworkContainerParams params, SceneObject* parent);

private:
    Ref<RealtimeNetworkObjects> _objects;
};

/// Makes the nodes that have a scene object of their own. Both operations give null for an unknown type.
class NetworkObjectFactory final : public Object
{
public:
    explicit NetworkObjectFactory(Ref<NetworkTemplatePool> pool) : _pool(pool) {}

    NetworkContainerComponent* SpawnSceneObject(int32_t objectType, NetworkContainerParams params, SceneObject* parent);
    NetworkContainerComponent* SpawnSceneObject(const Realtime::CreateObject& record, int64_t ownerId,
                                                NetworkContainerComponent& parentSender, SceneObject* parent);

    /// The realtime id of the local player.
    int64_t ClientId = 0;

private:
    Ref<NetworkTemplatePool> _pool;
};
}
