#pragma once

#include "Client/ServerTime/ClientTimeProvider.h"
#include "Client/World/AssetPreloader.h"
#include "Client/World/WorldEntryPoint.h"

namespace Game
{
/// All that the steps of a world share. A new system gets a member here, or in `WorldScene` if it stands in the scene.
struct WorldServices
{
    const ClientServices& Client;
    const WorldEntryPointParams& Params;
    const WorldScene& Scene;
    /// Takes all that a step starts, and ends it in the same order when the world is unloaded.
    DisposableGroup& Disposables;

    AssetPreloader Preloader;
    /// Counts from the world's start until there is a room.
    ClientTimeProvider TimeProvider{UtcNow()};
};

/// One that fails is reported and skipped; the later ones meet what it left empty.
struct WorldStep
{
    const char* Label;
    void (*Function)(WorldServices&);
    /// With a trigger, the function runs at each of its values instead of once.
    Observable<> (*Trigger)(WorldServices&) = nullptr;
};

/// In the order in which they run.
std::span<const WorldStep> WorldSteps();
}
