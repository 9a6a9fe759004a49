#pragma once

#include "Engine/Reactive/ReactiveCommand.h"
#include "RealtimeNetwork/Tree/NetworkContainerComponent.h"

namespace Game
{
/// The node of a whole scene object; its children are the synchronised components beside it.
class RootNetworkContainerComponent : public NetworkContainerComponent
{
    GAME_COMPONENT(RootNetworkContainerComponent, NetworkContainerParams)

    /// True once the components are initialised, false before they are disposed.
    Observable<bool> Ready() const { return _ready; }

    void ResendData() override;
    void Dispose() override;

protected:
    void Init() override;

    /// Calls `Attach` for each component. The ids are the protocol's, so the order in a template's file does not count.
    virtual void AttachComponents() = 0;

    template <class T, class ComponentId>
    void Attach(Ref<T>& field, ComponentId id)
    {
        if (!field)
            field = GetSceneObject().Find<T>();
        AttachNode(field.Get(), static_cast<int64_t>(id));
    }

private:
    void AttachNode(NetworkContainerComponent* component, int64_t id);

    ReactiveCommand<bool> _ready;
};
}
