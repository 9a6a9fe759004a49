#pragma once

#include "Client/City/CitySpacialMap.h"
#include "Client/City/ITrafficCityProvider.h"
#include "Client/Traffic/IObjectAi.h"
#include "Client/Traffic/SpawnRules.h"
#include "Engine/Base/Disposable.h"

namespace Game
{
class IPlayer;
class LifeCycle;

/// Keeps a population around the local rider. Once a second, while he is in the city, it removes what nobody is near
/// and asks for what is missing.
class TrafficBaseSpawner : public Object
{
public:
    /// In the order in which they came; each leaves the list when it is disposed.
    const std::vector<Ref<IObjectAi>>& SpawnedObjects() const { return _spawnedObjects; }
    /// Those that are too many stay until the rider has left them behind.
    void SetMaxObjectsAroundPlayer(int count) { _limits.MaxObjectsAroundPlayer = count; }

    /// Also disposes all that it has spawned.
    virtual void Dispose();

protected:
    struct Limits
    {
        int MaxObjectsAroundPlayer = 0;
        /// Within fewer cells than this, an object is near a player.
        int DespawnCellsDistance = 0;
        int MaxObjectsPerTick = 0;
    };

    TrafficBaseSpawner(Ref<IPlayer> localPlayer, Ref<ITrafficCityProvider> city, Limits limits);

    virtual void SpawnObjects(int countToSpawn) = 0;
    virtual void RemoveObject(IObjectAi& object) = 0;
    virtual bool ObjectInAnyPlayerZone(const IObjectAi& object) const { return ObjectInPlayerZone(object); }

    /// Lists an initialised object until `use`, its own life cycle, ends.
    void Track(IObjectAi& object, LifeCycle& use);
    bool ObjectInPlayerZone(const IObjectAi& object) const;
    bool ObjectInPlayerZone(const IObjectAi& object, Vector3 playerPosition) const;

    /// The waypoints of one kind on which something may appear now: those of the cells around the rider, without the
    /// cells of `avoided`. None while there is no rider.
    template <class Waypoint, class WaypointRef>
    std::vector<const Waypoint*> FindCandidates(std::vector<WaypointRef> CitySpacialMap::Cell::* kind, int border,
                                                int gap, std::span<const Vector3> avoided = {}) const
    {
        std::vector<const Waypoint*> candidates;
        if (const std::optional<SpawnViewer> viewer = Viewer())
        {
            std::vector<const CitySpacialMap::Cell*> cells;
            _city->SpacialMap().FillWithNeighbourCells(viewer->Position, avoided, border, gap, cells);
            for (const CitySpacialMap::Cell* cell : cells)
                for (const WaypointRef& reference : cell->*kind)
                    if (const Waypoint& waypoint = Resolve(reference); viewer->Allows(waypoint.Position))
                        candidates.push_back(&waypoint);
        }
        return candidates;
    }

    const Ref<IPlayer> _localPlayer;
    const Ref<ITrafficCityProvider> _city;
    DisposableGroup _disposables;

private:
    void Tick();
    std::optional<SpawnViewer> Viewer() const;
    const TrafficWaypoint& Resolve(TrafficWaypointRef reference) const;
    const PedestrianWaypoint& Resolve(PedestrianWaypointRef reference) const;

    Limits _limits;
    std::vector<Ref<IObjectAi>> _spawnedObjects;
    DisposableSlot _ticks;
};
}
