/*
 * Brings up the children of a scene object's network node: the base set-up runs first, then each
 * component is registered under its id and initialised with this node as its parent sender, and
 * last of all readiness is announced. Disposal withdraws readiness before the base class ends its
 * part.
 */
#include "RealtimeNetwork/Tree/RootNetworkContainerComponent.h"

#include "Engine/Base/Format.h"
#include "Engine/Scene/Asset.h"

namespace Game
{
DESCRIBE_TYPE(RootNetworkContainerComponent, NetworkContainerComponent);

void RootNetworkContainerComponent::Init()
{
    NetworkContainerComponent::Init();
    AttachComponents();
    _ready.Execute(true);
}

void RootNetworkContainerComponent::AttachNode(NetworkContainerComponent* component, int64_t id)
{
    if (!component)
        throw AssetError(Format("The template of {0} lacks the component with id {1}", GetType()->Desc.Name, id));
    // A refused registration also skips the initialisation, so no child runs under an id it did
    // not get.
    if (!AddNetworkReceiver(id, *component))
        return;
    component
        ->Init({.ID = id, .OwnerId = OwnerId(), .IsMy = IsMy(), .ParentSender = this, .Factory = InputParams().Factory})
        .AddTo(Disposables());
}

void RootNetworkContainerComponent::ResendData()
{
    for (const auto& [id, child] : NetworkReceivers())
        if (child)
            child->ResendData();
}

void RootNetworkContainerComponent::Dispose()
{
    _ready.Execute(false);
    NetworkContainerComponent::Dispose();
}
}
