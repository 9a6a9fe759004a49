/*
 * Fills the sidewalks near the rider with pedestrians from the pool. `SpawnObjects` collects
 * waypoints, draws among them and passes each one drawn to `SpawnObject`, which creates and tracks
 * the walker. No room is involved, so removal is a plain disposal.
 */
#include "Client/Traffic/PedestrianSpawner.h"

#include "Runtime/Extensions/CollectionExtensions.h"
#include "Runtime/TemplatePool.h"

namespace Game
{
namespace
{
constexpr int MaxPedestriansPerTick = 10;
}

PedestrianSpawner::PedestrianSpawner(const Params& params)
    : TrafficBaseSpawner(params.LocalPlayer, params.TrafficCityProvider,
                         {params.Settings->MaxPedestriansAroundPlayer,
                          params.TrafficCityProvider->SpacialMap().Settings().SpawnPedestriansCellsCount + 1,
                          MaxPedestriansPerTick}),
      _params(params)
{
}

PedestrianAi::Params PedestrianSpawner::CreateParams(const PedestrianWaypoint& spawnWaypoint) const
{
    // The walking values are copied, so a later change to the settings does not reach those
    // already walking.
    return {&_city->TrafficCity(), &spawnWaypoint, _params.Settings->Walking};
}

PedestrianAi& PedestrianSpawner::SpawnObject(const PedestrianWaypoint& spawnWaypoint)
{
    PedestrianAi& pedestrian = _params.TemplatePool->Get(GetRandomElement(_params.Settings->PedestrianTemplates),
                                                         CreateParams(spawnWaypoint), _params.PedestriansRoot.Get());
    Track(pedestrian, pedestrian);
    return pedestrian;
}

void PedestrianSpawner::SpawnObjects(int countToSpawn)
{
    const SpacialMapSettings& cells = _city->SpacialMap().Settings();
    const auto candidates =
        FindCandidates<PedestrianWaypoint>(&CitySpacialMap::Cell::PedestrianWaypoints, cells.SpawnPedestriansCellsCount,
                                           cells.PreventSpawnPedestriansCellsCount);
    // Locks are asked during the draw, not before it, because each new pedestrian locks the
    // waypoint he heads for, and that may be a later candidate.
    TakeAtRandom(
        countToSpawn, static_cast<int>(candidates.size()),
        [&](int index) { return candidates[index]->CounterLock.IsLocked(); },
        [&](int index) { SpawnObject(*candidates[index]); });
}
}
