/*
 * Makes network nodes from templates chosen by object type. A spawn record becomes node
 * parameters, the factory adds itself to them, the pool looks up the template and supplies an
 * instance, and the factory names its scene object. An unknown type comes back as null through all
 * these steps.
 */
#include "RealtimeNetwork/Tree/NetworkObjectFactory.h"

#include "Engine/Base/Format.h"

namespace Game
{
DESCRIBE_TYPE(RealtimeNetworkObjects, Asset, FIELD(_networkObjects));
DESCRIBE_TYPE(NetworkTemplatePool, TemplatePool, FIELD(_objects));

const NetworkContainerComponent* RealtimeNetworkObjects::GetNetworkContainer(int32_t objectType) const
{
    const Ref<NetworkContainerComponent>* original = _networkObjects.Find(objectType);
    return original ? original->Get() : nullptr;
}

NetworkContainerComponent* NetworkTemplatePool::GetObject(int32_t objectType, NetworkContainerParams params,
                                                          SceneObject* parent)
{
    const NetworkContainerComponent* original = _objects->GetNetworkContainer(objectType);
    return original ? &Get(*original, std::move(params), parent) : nullptr;
}

NetworkContainerComponent* NetworkObjectFactory::SpawnSceneObject(int32_t objectType, NetworkContainerParams params,
                                                                  SceneObject* parent)
{
    // Nodes spawn their own objects through this reference, so it is set here for each node,
    // whatever the caller passed.
    params.Factory = this;
    NetworkContainerComponent* node = _pool->GetObject(objectType, std::move(params), parent);
    // The name is built from the node, since `params` has been moved from. Owner 12 and id 3 give
    // a name ending in "_12_3_isMy" on the owning client.
    if (node)
        node->GetSceneObject().SetName(Format("{0}_{1}_{2}_{3}", node->GetType()->Desc.Name, node->OwnerId(),
                                              node->Id(), node->IsMy() ? "isMy" : "notMy"));
    return node;
}

NetworkContainerComponent* NetworkObjectFactory::SpawnSceneObject(const Realtime::CreateObject& record, int64_t ownerId,
                                                                  NetworkContainerComponent& parentSender,
                                                                  SceneObject* parent)
{
    // The record's OwnerId only decides IsMy, by comparison with ClientId, so ClientId must be set
    // before objects are spawned. The node's own OwnerId is the `ownerId` argument, which
    // SpawnObject fills from the parent node.
    return SpawnSceneObject(record.ObjectType,
                            {.ID = record.ObjectId,
                             .OwnerId = ownerId,
                             .IsMy = record.OwnerId == ClientId,
                             .ParentSender = &parentSender,
                             .CreateObject = record},
                            parent);
}
}
