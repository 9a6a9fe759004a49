/*
 * Asks the room for cars and sets up those it announces. A tick sends requests only; the answer,
 * for own and other players' cars alike, arrives in `CreateCarFromNetworking`, which initialises
 * the driver, tracks it and, if the car is this client's, gives it a skin and a start. Removing an
 * own networked car is likewise a request to the room. `_carIdCounter` links the two ways:
 * requests raise it, and announced ids push it up.
 */
#include "Client/Traffic/CarSpawner.h"

#include "Client/Player/Bike/IPlayer.h"
#include "Client/Traffic/CarSpawnSettings.h"
#include "RealtimeNetwork/RealtimeClient.h"
#include "RealtimeNetwork/Tree/NetworkCar.h"
#include "RealtimeNetwork/Tree/NetworkPlayer.h"
#include "Runtime/Extensions/CollectionExtensions.h"
#include "Runtime/TemplatePool.h"

namespace Game
{
namespace
{
constexpr int MaxCarsPerTick = 2;
/// The counter follows nobody beyond this, or a stranger could make it overflow.
constexpr int HighestFollowedId = 1'000'000'000;
}

// The right of way needs the city, which the base class has by then, and must exist before the
// body runs: setting up a car hands it on through `CreateCarParams`.
CarSpawner::CarSpawner(const Params& params)
    : TrafficBaseSpawner(params.LocalPlayer, params.TrafficCityProvider,
                         {params.Settings->MaxCarsAroundPlayer,
                          params.TrafficCityProvider->SpacialMap().Settings().SyncTrafficCellsCount, MaxCarsPerTick}),
      _params(params), _rightOfWay(std::make_unique<RightOfWay>(_city->TrafficCity()))
{
    const auto setUp = [this](Ref<NetworkContainerComponent> object) {
        if (const Ref<NetworkCar> car = object.As<NetworkCar>())
            CreateCarFromNetworking(*car);
    };
    for (const auto& [playerId, player] : params.RealtimeClient->NetworkPlayers())
        for (const auto& [id, object] : player->OwnedObjects())
            setUp(object);
    params.RealtimeClient->OnObjectCreated().Subscribe(setUp).AddTo(_disposables);
}

void CarSpawner::Dispose()
{
    // The loop runs over a copy, so a removal that changes the tracked list cannot disturb it.
    // Cars of other players are left to their owners.
    for (const Ref<IObjectAi>& car : std::vector(SpawnedObjects()))
        if (car && car->IsMy())
            RemoveObject(*car);
    TrafficBaseSpawner::Dispose();
}

CarAi::Params CarSpawner::CreateCarParams(const TrafficCarPreset& carPreset,
                                          const TrafficDriverPreset& driverPreset) const
{
    // The id is only the present counter; `DrawCarParams` puts the car's real one in its place.
    // The right of way stays owned by the spawner.
    return {.ID = _carIdCounter,
            .TrafficCity = &_city->TrafficCity(),
            .StateModel = _params.TrafficStateModel,
            .TemplatePool = _params.TemplatePool,
            .CarPreset = carPreset,
            .DriverPreset = driverPreset,
            .CarSpawnSettings = _params.Settings,
            .RightOfWay = _rightOfWay.get()};
}

// Car and driver are drawn independently of each other. The id is passed in because the counter
// may have moved on by the time the room answers: after requests for 101 and 102 it stands at 102
// while 101 is being set up.
CarAi::Params CarSpawner::DrawCarParams(int carId) const
{
    const TrafficCarPreset& carPreset = GetRandomElement(_city->TrafficCity().CarPresets);
    CarAi::Params params = CreateCarParams(carPreset, GetRandomElement(_city->TrafficCity().DriverPresets));
    params.ID = carId;
    return params;
}

std::vector<const TrafficWaypoint*> CarSpawner::EligibleWaypoints(std::span<const Vector3> avoided) const
{
    const SpacialMapSettings& cells = _city->SpacialMap().Settings();
    auto waypoints = FindCandidates<TrafficWaypoint>(&CitySpacialMap::Cell::Waypoints, cells.SpawnTrafficCellsCount,
                                                     cells.PreventSpawnTrafficCellsCount, avoided);
    // On an intersection a car would start past its light, or inside one that is on another way across. A lane's
    // first waypoint lies on the end of what leads to it, so the cars that arrive pass over it and never hold it.
    std::erase_if(waypoints, [&city = _city->TrafficCity()](const TrafficWaypoint* waypoint) {
        // The next waypoint must be free too, or the new car would start right behind whatever
        // holds it.
        return waypoint->IsIntersectionPath() || waypoint->WaypointIndex == 0 || waypoint->CounterLock.IsLocked() ||
               city.GetNextWaypoint(*waypoint).CounterLock.IsLocked();
    });
    return waypoints;
}

std::vector<const TrafficWaypoint*> CarSpawner::GetFreeWaypoint() const
{
    // Positions are read anew at each call, since players move between the request for a car and
    // its start.
    std::vector<Vector3> players;
    for (const auto& [id, player] : _params.RealtimeClient->NetworkPlayers())
        players.push_back(player->GetTransform().Position());
    return EligibleWaypoints(players);
}

void CarSpawner::SpawnObjects(int countToSpawn)
{
    if (!_params.RealtimeClient->IsInRoom())
        return;
    // Reading the own network player relies on the room check above. The limit covers whatever
    // this client owns, not just cars: one object short of it, a request for two is cut to one.
    const int owned = _params.RealtimeClient->MyNetworkPlayer().Value()->OwnedObjects().Count();
    const int wanted = std::min(countToSpawn, Realtime::MaxOwnedObjects - owned);
    if (wanted <= 0)
        return;
    // Only how many counts: each car chooses its start when the room has answered.
    const int places = static_cast<int>(EligibleWaypoints({}).size());
    // Locked waypoints are filtered out already, so the lock test says no. The draw still limits
    // the number: with one place and two cars wanted, one is requested, and with no place none.
    TakeAtRandom(wanted, places, [](int) { return false; }, [this](int) { SpawnCar(); });
}

// Creates nothing locally. The counter is raised before use, so two requests in a row carry
// different ids even if neither has been answered yet.
void CarSpawner::SpawnCar()
{
    _params.RealtimeClient->CreateObject(Realtime::CreateObject{
        .OwnerId = _localPlayer->NetId(), .ObjectId = ++_carIdCounter, .ObjectType = Realtime::CarObjectType});
}

CarAi& CarSpawner::SpawnObject()
{
    CarAi& car = _params.TemplatePool->Get(_params.Settings->CarBaseTemplate, DrawCarParams(_carIdCounter),
                                           _params.CarsRoot.Get());
    Adopt(car);
    car.Show();
    return car;
}

// Both ways of getting a car end here. The subscription lives in the car's own disposables, so it
// ends with that use of the car and a later adoption does not report twice.
void CarSpawner::Adopt(CarAi& car)
{
    car.DangerousDriving().Subscribe([this](int id) { _dangerousDriving.Execute(id); }).AddTo(car.Disposables());
    Track(car, car);
}

// A car is forgotten when its network car disposes it: at its removal, and when its owner or this client leaves.
void CarSpawner::CreateCarFromNetworking(NetworkCar& car)
{
    const int id = car.CreateObjectDto().value().ObjectId;
    CarAi& driver = *car.CarAi().As<CarAi>();
    // Other players' cars get random presets here as well. Initialising comes before `Adopt`,
    // which subscribes to the driver and tracks it.
    driver.Init(DrawCarParams(id));
    Adopt(driver);
    // Keeps the next own id above those seen: with the counter at 101, an announced 250 makes the
    // next request 251. Ids beyond the limit leave the counter alone.
    if (id <= HighestFollowedId)
        _carIdCounter = std::max(_carIdCounter, id);
    if (!car.IsMy())
        return;

    // The draw gives -1 if the list is empty or its weights are all zero.
    const int skin = RandomUtils::GetRandomWeightedElement(_params.Settings->CarSkins);
    const std::vector<const TrafficWaypoint*> starts = GetFreeWaypoint();
    // The room has already announced this car, so without a skin or a start it has to be taken out
    // again, not just skipped.
    if (skin < 0 || starts.empty())
        return RemoveObject(driver);
    car.SyncCarParams().UpdateCarParams(skin);
    driver.StartDrive(*GetRandomElement(starts));
}

// A car with no network car, or with owner 0, is disposed at once. For an own one the room is
// asked, and the disposal follows from its removal there. Another player's car is left alone. The
// cast relies on this spawner tracking nothing but `CarAi`.
void CarSpawner::RemoveObject(IObjectAi& object)
{
    const Ref<NetworkCar> car = static_cast<CarAi&>(object).GetNetworkCar();
    if (!car || car->OwnerId() == 0)
        object.Dispose();
    else if (car->IsMy() && _params.RealtimeClient)
        _params.RealtimeClient->DestroyObject({.OwnerId = car->OwnerId(), .ObjectId = car->Id()});
}

// A player who is in the room but not in the city keeps no cars around him.
bool CarSpawner::ObjectInAnyPlayerZone(const IObjectAi& object) const
{
    for (const auto& [id, player] : _params.RealtimeClient->NetworkPlayers())
        if (player->SyncActiveState().CurrentState().Value() == UserActiveState::InCity &&
            ObjectInPlayerZone(object, player->GetTransform().Position()))
            return true;
    return false;
}
}
