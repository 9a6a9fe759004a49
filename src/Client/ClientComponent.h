#pragma once

#include "Client/ClientDependenciesAsset.h"
#include "Engine/Scene/SceneObject.h"

namespace Game
{
/// A component without a record that reaches the client's services, and drops its subscriptions when it is disabled.
class ClientComponent : public Component
{
public:
    static const ClientDependenciesAsset& Client() { return ClientDependenciesAsset::Instance(); }

    DisposableGroup& Disposables() { return _disposables; }
    /// Drops all subscriptions. The group can be filled again.
    virtual void Dispose() { _disposables.Clear(); }

protected:
    /// An override calls this one.
    void OnDisabled() override { Dispose(); }

private:
    DisposableGroup _disposables;
};
}
