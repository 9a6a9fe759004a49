#pragma once

#include "Client/Traffic/CarAi.h"
#include "Client/Traffic/RightOfWay.h"
#include "Client/Traffic/TrafficBaseSpawner.h"

namespace Game
{
class RealtimeClient;

/// The cars of the room. It asks the room for new ones near the rider, and sets up every car that the room announces:
/// its own it dresses and drives, the others only follow their owners. Outside a room there are no cars.
class CarSpawner final : public TrafficBaseSpawner
{
public:
    struct Params
    {
        Ref<Game::RealtimeClient> RealtimeClient;
        Ref<CarSpawnSettings> Settings;
        Ref<ITrafficCityProvider> TrafficCityProvider;
        /// The parent of the cars that the room does not know.
        Ref<SceneObject> CarsRoot;
        Ref<Game::TemplatePool> TemplatePool;
        Ref<IPlayer> LocalPlayer;
        const Game::TrafficStateModel* TrafficStateModel = nullptr;
    };

    /// Adopts the cars that are in the room already.
    explicit CarSpawner(const Params& params);

    /// The id of a car that the own bike has come dangerously close to, once for each approach.
    Observable<int> DangerousDriving() const { return _dangerousDriving; }

    // Whoever drives a car of his own by the same rules calls these.
    CarAi::Params CreateCarParams(const TrafficCarPreset& carPreset, const TrafficDriverPreset& driverPreset) const;
    /// Where a car may start now: not near the rider, and in no cell that a player is in.
    std::vector<const TrafficWaypoint*> GetFreeWaypoint() const;
    /// A car that only this client sees; it stands until `StartDrive`.
    CarAi& SpawnObject();

    /// Also takes the own cars out of the room.
    void Dispose() override;

private:
    void SpawnObjects(int countToSpawn) override;
    void RemoveObject(IObjectAi& object) override;
    bool ObjectInAnyPlayerZone(const IObjectAi& object) const override;

    void SpawnCar();
    void CreateCarFromNetworking(NetworkCar& car);
    CarAi::Params DrawCarParams(int carId) const;
    void Adopt(CarAi& car);
    std::vector<const TrafficWaypoint*> EligibleWaypoints(std::span<const Vector3> avoided) const;

    const Params _params;
    const std::unique_ptr<RightOfWay> _rightOfWay;
    /// The highest id that was seen or used.
    int _carIdCounter = 100;
    ReactiveCommand<int> _dangerousDriving;
};
}
