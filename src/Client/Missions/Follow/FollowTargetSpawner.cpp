#include "Client/Missions/Follow/FollowTargetSpawner.h"

#include "Client/Missions/Follow/FollowTargets.h"
#include "Client/Traffic/CarSpawner.h"
#include "Client/Traffic/PedestrianSpawner.h"
#include "Engine/Base/Format.h"
#include "Runtime/Extensions/CollectionExtensions.h"
#include "Runtime/Log.h"
#include "Runtime/TemplatePool.h"

namespace Game
{
DESCRIBE_TYPE(FollowTargetTemplates, Asset, FIELD(CarTargets), FIELD(BikeTargets), FIELD(PedestrianTargets));

namespace
{
using Cell = CitySpacialMap::Cell;

constexpr int SearchedCells = 3;
constexpr int WithoutOwnCell = 0;
constexpr int WithOwnCell = -1;
/// A free waypoint is worth going so many further, and no more.
constexpr int NearestTried = 3;

std::string TextOf(Vector3 place)
{
    return Format("({0}, {1}, {2})", place.X, place.Y, place.Z);
}

/// Null if those cells have no waypoint of that kind.
template <class Waypoint, class WaypointRef>
const Waypoint* FindNear(ITrafficCityProvider& city, Vector3 player, std::vector<WaypointRef> Cell::*kind, int gap)
{
    std::vector<const Cell*> cells;
    city.SpacialMap().FillWithNeighbourCells(player, SearchedCells, gap, cells);
    std::vector<const Waypoint*> found;
    for (const Cell* cell : cells)
        for (const WaypointRef& reference : cell->*kind)
            found.push_back(&city.TrafficCity().GetWaypoint(reference));
    if (found.empty())
        return nullptr;

    const auto tried = found.begin() + std::min<ptrdiff_t>(NearestTried, std::ssize(found));
    std::ranges::partial_sort(found, tried, {},
                              [player](const Waypoint* waypoint) { return Distance(waypoint->Position, player); });
    const auto free =
        std::find_if(found.begin(), tried, [](const Waypoint* waypoint) { return !waypoint->CounterLock.IsLocked(); });
    return free != tried ? *free : found.front();
}
}

IFollowTarget& FollowTargetSpawner::Spawn(const FollowMissionGeneratedData& mission, Vector3 playerPosition) const
{
    const FollowTargetFxParams fx{mission.DetectionDistance, mission.FollowDistance, mission.IsCarefulTarget};
    if (mission.TargetType == FollowMissionTargetType::Pedestrian)
        return SpawnPedestrian(playerPosition, fx);
    const bool isBike = mission.TargetType == FollowMissionTargetType::Bike;
    return SpawnCar(*GetRandomElement(isBike ? _params.Templates->BikeTargets : _params.Templates->CarTargets),
                    playerPosition, fx);
}

IFollowTarget& FollowTargetSpawner::SpawnCar(const FollowMissionCarTarget& original, Vector3 playerPosition,
                                             const FollowTargetFxParams& fx) const
{
    const CarAiParams car = _params.CarSpawner->CreateCarParams(original.Preset(), TrafficDriverPreset());
    return _params.Pool->Get(original, {car, fx, &FindCarWaypoint(playerPosition), _params.Factories},
                             _params.Parent.Get());
}

IFollowTarget& FollowTargetSpawner::SpawnPedestrian(Vector3 playerPosition, const FollowTargetFxParams& fx) const
{
    const PedestrianAiParams walk = _params.PedestrianSpawner->CreateParams(FindPedestrianWaypoint(playerPosition));
    return _params.Pool->Get(GetRandomElement(_params.Templates->PedestrianTargets), {walk, fx}, _params.Parent.Get());
}

const TrafficWaypoint& FollowTargetSpawner::FindCarWaypoint(Vector3 playerPosition) const
{
    ITrafficCityProvider& city = *_params.TrafficCityProvider;
    if (const auto* near = FindNear<TrafficWaypoint>(city, playerPosition, &Cell::Waypoints, WithoutOwnCell))
        return *near;
    Log::Error(Format("Failed to find any waypoints for follow mission at '{0}'.", TextOf(playerPosition)));
    return city.TrafficCity().GetWaypoint(TrafficWaypointRef{0});
}

const PedestrianWaypoint& FollowTargetSpawner::FindPedestrianWaypoint(Vector3 playerPosition) const
{
    ITrafficCityProvider& city = *_params.TrafficCityProvider;
    if (const auto* near = FindNear<PedestrianWaypoint>(city, playerPosition, &Cell::PedestrianWaypoints, WithOwnCell))
        return *near;
    Log::Error(Format("Failed to find any pedestrian waypoints for follow mission at '{0}'.", TextOf(playerPosition)));
    return city.TrafficCity().Sidewalks.at(0).Waypoints.at(0);
}
}
