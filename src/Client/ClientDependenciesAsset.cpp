/*
 * Registers the service container as a built-in asset and hands out the shared instance.
 */
#include "Client/ClientDependenciesAsset.h"

#include "Engine/Scene/Catalogue.h"

namespace Game
{
DESCRIBE_TYPE(ClientDependenciesAsset, Asset);

namespace
{
const Catalogue::BuiltIn container(ClientDependenciesAsset::AssetPath,
                                   [] { return std::make_unique<ClientDependenciesAsset>(); });
}

ClientDependenciesAsset& ClientDependenciesAsset::Instance()
{
    static Ref<ClientDependenciesAsset> instance;
    // Tested at each call, because a static is initialised once but the container ends with
    // `Loop::Reset`.
    if (!instance)
        instance = Catalogue::Get<ClientDependenciesAsset>(AssetPath);
    return *instance;
}
}
