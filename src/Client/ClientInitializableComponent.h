#pragma once

#include "Client/ClientDependenciesAsset.h"
#include "Runtime/InitializableComponent.h"

namespace Game
{
/// An `InitializableComponent` that reaches the client's services. Templates need not name the container.
template <class Record = Unit>
class ClientInitializableComponent : public InitializableComponent<Record>
{
public:
    static const ClientDependenciesAsset& Client() { return ClientDependenciesAsset::Instance(); }
};
}
