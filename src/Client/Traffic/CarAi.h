#pragma once

#include "Client/Traffic/CarRoute.h"
#include "Client/Traffic/DriverPatience.h"
#include "Client/Traffic/IObjectAi.h"
#include "Client/Traffic/TrafficCarBehaviour.h"
#include "Engine/Reactive/ReactiveCommand.h"
#include "Runtime/InitializableComponent.h"

namespace Engine
{
class Collider;
class RigidBody;
}

namespace Game
{
class CarSpawnSettings;
class CarView;
class NetworkCar;
class RightOfWay;
class TemplatePool;
class TrafficStateModel;
class TriggerEventDetector;

struct CarAiParams
{
    int ID = 0;
    const Game::TrafficCity* TrafficCity = nullptr;
    const TrafficStateModel* StateModel = nullptr;
    Ref<Game::TemplatePool> TemplatePool;
    TrafficCarPreset CarPreset;
    TrafficDriverPreset DriverPreset;
    Ref<Game::CarSpawnSettings> CarSpawnSettings;
    /// Without it the car gives way to nobody where there is no light.
    Ref<Game::RightOfWay> RightOfWay;
    /// Seconds that it stands at a red light before it drives on all the same, as do those that it waits behind.
    float RedLightPatience = Math::Infinity;
};

/// The driver of a car. Once started, it follows the lanes and stops for red lights, for its turn at a sign and for
/// what is ahead. On another player's car it only wears the skin and holds the waypoints that the owner tells. A
/// template without a `NetworkCar` makes a car that only this client sees; one without a view brings looks of its own.
class CarAi final : public InitializableComponent<CarAiParams>, public IObjectAi
{
    GAME_COMPONENT(CarAi, CarAiParams)

    /// Puts the car on the road. Not for another player's.
    void StartDrive(const TrafficWaypoint& startWaypoint);
    /// An index of the settings' `CarSkins`; any other number gives the first.
    void ChangeCarSkin(int id);
    void Show();
    void Hide();

    /// The car's id, whenever the own bike has come dangerously close and got past without a touch.
    Observable<int> DangerousDriving() const { return _dangerousDriving; }

    Vector3 Position() const override { return GetTransform().Position(); }
    bool IsMy() const override;
    bool IsVisible() const override { return GetSceneObject().IsActive(); }
    /// Metres a second; 0 for another player's car.
    float Speed() const { return _currentSpeed; }
    /// Null until it drives, or its owner has told them.
    const CarWaypoints* Waypoints() const;
    Ref<NetworkCar> GetNetworkCar() const { return _networkCar; }
    RigidBody& Rigidbody() const { return *_rigidbody; }

    void Dispose() override;

private:
    void Init() override;
    void HoldToldWaypoints();
    void TellWaypoints() const;
    void UpdatePosition();
    /// At a sign, a yes also takes the intersection.
    bool AskToPass(const TrafficWaypoint& stopLine);
    void OnSomethingAhead(const Collider& other);
    bool QueuesBehind(const CarAi& other) const;
    /// Whether that one's way does not cross this car's.
    bool KeepsToAnotherLane(const CarAi& other) const;

    Ref<CarView> _view;
    Ref<NetworkCar> _networkCar;
    Ref<RigidBody> _rigidbody;
    /// Begins at the car's nose, and is longer than the way that the car needs to stop.
    Ref<TriggerEventDetector> _aheadTrigger;
    /// Seconds from the last contact ahead until the car moves again.
    float _timeToStartMove = 1;
    /// Metres of height to the next waypoint above which the skin follows the ground.
    float _threshold = 0.1f;

    /// The route of a car that is driven here, or else what the owner has told.
    std::optional<CarRoute> _route;
    std::optional<CarWaypoints> _toldWaypoints;
    /// Its right of way, while it is on an intersection without lights.
    DisposableSlot _crossing;
    float _currentSpeed = 0;
    /// Until this game time it stands, because something was ahead a moment ago.
    double _heldUntil = 0;
    DriverPatience _withRedLights;
    /// His patience with cars that stand across the way, and may be waiting for him in turn.
    DriverPatience _withOthers;
    ReactiveCommand<int> _dangerousDriving;
};
}
