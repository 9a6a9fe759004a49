/*
 * Chooses a waypoint near the player and takes a target from the pool to start there. Spawn turns
 * the mission into ring distances and splits by kind: cars and bikes go one way, pedestrians
 * another. Both search through FindNear, which grades the waypoints of the surrounding map cells
 * with FaultOf, ranks them by fault and then by distance, and prefers an unlocked one among the
 * first few. If the cells hold none of that kind, an error is logged and a fixed waypoint of the
 * city serves instead.
 */
#include "Client/Missions/Follow/FollowTargetSpawner.h"

#include "Client/Missions/Follow/FollowTargets.h"
#include "Client/Player/Bike/IPlayer.h"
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
constexpr int WithOwnCell = -1;
/// A free waypoint is worth going so many further, and no more.
constexpr int NearestTried = 3;

/// Metres beyond the distance at which the target notices who follows it.
constexpr float HeadStart = 8;
/// The cosine of the widest angle to the player's direction that counts as ahead.
constexpr float Ahead = 0.7f;
/// Metres of the lane after the target, so that it does not first wait at the next corner.
constexpr float ClearWay = 40;
/// Seconds. A red light may last for half of a pursuit.
constexpr float RedLightPatience = 3;

std::string TextOf(Vector3 place)
{
    return Format("({0}, {1}, {2})", place.X, place.Y, place.Z);
}

/// The way from a waypoint to the end of its lane.
Vector3 WayOf(const TrafficWaypoint& waypoint, const TrafficCity& city)
{
    // This is the straight line to the lane's last waypoint, so on a bent lane it is shorter than
    // the drive.
    return city.GetWaypoint(city.PathOf(waypoint).Waypoints.back()).Position - waypoint.Position;
}

/// What speaks against a start there; the lowest is best.
template <class Waypoint>
int FaultOf(const Waypoint& waypoint, const TrafficCity& city, const IServerPlayer& player,
            const FollowTargetFxParams& distances)
{
    const Vector3 fromPlayer = waypoint.Position - player.WorldPosition();
    const float distance = fromPlayer.Length();
    // The checks go from the worst fault to the mildest, and the first that applies decides. With
    // a detection distance of 10, a waypoint 17 m away gets 5, since 17 < 18; with a follow
    // distance of 40, one at 45 m gets 4.
    if (distance < distances.DetectionDistance + HeadStart)
        return 5;
    if (distance > distances.FollowDistance)
        return 4;
    // The dot product with a unit vector is the distance times the cosine, so nothing needs
    // normalising. At 20 m, at least 14 m must lie straight ahead, which is about 45 degrees to
    // either side.
    if (Dot(fromPlayer, player.WorldRotation() * Vector3::Forward) < Ahead * distance)
        return 3;
    // Only a lane has a way to judge. The branch must be settled at compile time, as WayOf does
    // not accept a pedestrian waypoint; for those, 0 follows at once.
    if constexpr (std::is_same_v<Waypoint, TrafficWaypoint>)
    {
        const Vector3 way = WayOf(waypoint, city);
        // A negative product means that the lane leads back towards the player. One that leads
        // away but ends within 40 m is only a mild fault.
        if (Dot(way, fromPlayer) < 0)
            return 2;
        return way.Length() < ClearWay ? 1 : 0;
    }
    return 0;
}

/// Null if those cells have no waypoint of that kind.
template <class Waypoint, class WaypointRef>
const Waypoint* FindNear(ITrafficCityProvider& city, const IServerPlayer& player, const FollowTargetFxParams& distances,
                         std::vector<WaypointRef> Cell::* kind)
{
    struct Candidate
    {
        const Waypoint* Place;
        int Fault;
        float Distance;
        auto operator<=>(const Candidate& other) const
        {
            // Fault goes before distance: a waypoint with fault 0 at 30 m ranks ahead of one with
            // fault 1 at 20 m.
            return std::tie(Fault, Distance) <=> std::tie(other.Fault, other.Distance);
        }
    };
    const Vector3 start = player.WorldPosition();
    std::vector<const Cell*> cells;
    city.SpacialMap().FillWithNeighbourCells(start, SearchedCells, WithOwnCell, cells);
    std::vector<Candidate> found;
    for (const Cell* cell : cells)
        for (const WaypointRef& reference : cell->*kind)
        {
            const Waypoint& place = city.TrafficCity().GetWaypoint(reference);
            const int fault = FaultOf(place, city.TrafficCity(), player, distances);
            found.push_back({&place, fault, Engine::Distance(place.Position, start)});
        }
    if (found.empty())
        return nullptr;

    // Sorting may not run past the end, so with two candidates the range is two long. What lies
    // beyond it stays in no particular order and must not be read as ranked.
    const auto tried = found.begin() + std::min<ptrdiff_t>(NearestTried, std::ssize(found));
    std::ranges::partial_sort(found, tried, std::less());
    const auto free =
        std::find_if(found.begin(), tried, [](const Candidate& other) { return !other.Place->CounterLock.IsLocked(); });
    // Among those tried, being unlocked outweighs the fault: if the best is locked, the second is
    // taken even if it is worse. If all are locked, the best is used regardless, so the result is
    // null only when nothing was found.
    return free != tried ? free->Place : found.front().Place;
}
}

IFollowTarget& FollowTargetSpawner::Spawn(const FollowMissionGeneratedData& mission, const IServerPlayer& player) const
{
    // The same distances size the rings and grade the waypoints, so a start with a fault below 4
    // lies between the two rings.
    const FollowTargetFxParams fx{mission.DetectionDistance, mission.FollowDistance, mission.IsCarefulTarget};
    if (mission.TargetType == FollowMissionTargetType::Pedestrian)
        return SpawnPedestrian(player, fx);
    const bool isBike = mission.TargetType == FollowMissionTargetType::Bike;
    // A bike template is a car target too, so both lists can go through SpawnCar. The chosen list
    // must not be empty.
    return SpawnCar(*GetRandomElement(isBike ? _params.Templates->BikeTargets : _params.Templates->CarTargets), player,
                    fx);
}

IFollowTarget& FollowTargetSpawner::SpawnCar(const FollowMissionCarTarget& original, const IServerPlayer& player,
                                             const FollowTargetFxParams& fx) const
{
    CarAiParams car = _params.CarSpawner->CreateCarParams(original.Preset(), TrafficDriverPreset());
    // This is set on the local parameters, before the pool hands them to the target.
    car.RedLightPatience = RedLightPatience;
    return _params.Pool->Get(original, {car, fx, &FindCarWaypoint(player, fx), _params.Factories},
                             _params.Parent.Get());
}

IFollowTarget& FollowTargetSpawner::SpawnPedestrian(const IServerPlayer& player, const FollowTargetFxParams& fx) const
{
    const PedestrianAiParams walk = _params.PedestrianSpawner->CreateParams(FindPedestrianWaypoint(player, fx));
    return _params.Pool->Get(GetRandomElement(_params.Templates->PedestrianTargets), {walk, fx}, _params.Parent.Get());
}

const TrafficWaypoint& FollowTargetSpawner::FindCarWaypoint(const IServerPlayer& player,
                                                            const FollowTargetFxParams& fx) const
{
    ITrafficCityProvider& city = *_params.TrafficCityProvider;
    if (const auto* near = FindNear<TrafficWaypoint>(city, player, fx, &Cell::Waypoints))
        return *near;
    Log::Error(Format("Failed to find any waypoints for follow mission at '{0}'.", TextOf(player.WorldPosition())));
    // This start ignores every fault and any lock, and may be far from the player.
    return city.TrafficCity().GetWaypoint(TrafficWaypointRef{0});
}

const PedestrianWaypoint& FollowTargetSpawner::FindPedestrianWaypoint(const IServerPlayer& player,
                                                                      const FollowTargetFxParams& fx) const
{
    ITrafficCityProvider& city = *_params.TrafficCityProvider;
    if (const auto* near = FindNear<PedestrianWaypoint>(city, player, fx, &Cell::PedestrianWaypoints))
        return *near;
    Log::Error(
        Format("Failed to find any pedestrian waypoints for follow mission at '{0}'.", TextOf(player.WorldPosition())));
    return city.TrafficCity().Sidewalks.at(0).Waypoints.at(0);
}
}
