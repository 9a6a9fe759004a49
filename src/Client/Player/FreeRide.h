#pragma once

#include "Client/LocalStorage/ControlSettingsData.h"
#include "Client/Player/Bike/BikePhysicsInputHandler.h"
#include "Client/Player/Bike/IPlayer.h"
#include "Runtime/InitializableComponent.h"

namespace Game
{
class BikeInputUi;
class BikeSpeedometer;
class Content;
class User;
class WorldCamera;

struct FreeRideParams
{
    /// Where the ride starts, on the ground.
    Vector3 Position;
    Quaternion Rotation;
    /// With both, the player rides the bike that is equipped, with its upgrades. Otherwise see `ChangeBike`.
    Ref<Game::User> User;
    const Game::Content* Content = nullptr;
    ControlType ControlsType = ControlType::Buttons;
};

/// All that riding takes, in "templates/FreeRide": the bike, the camera that follows it, controls, a speedometer and a
/// reset after a crash. It needs only ground to ride on.
class FreeRide final : public InitializableComponent<FreeRideParams>, public IPlayer, public IBikeResetter
{
    GAME_COMPONENT(FreeRide, FreeRideParams)

    const ReadOnlyProperty<Ref<PlayerBike>>& Bike() const override { return _bike; }
    /// Puts a copy of the template where the bike is now, or at the start.
    void ChangeBike(const PlayerBike& bikeTemplate, int bikeId = 0);

    // While it is initialised.
    BikePhysicsInputHandler& PhysicsInputHandler() const { return *Ref(_inputHandler.get()); }
    BikeInputUi& Controls() const { return *_controls; }
    WorldCamera& GetWorldCamera() const { return *_worldCamera; }

    /// At the last place where the bike rode with room ahead.
    void ResetBikeSamePlace() override;
    void ResetBikeToInitialState() override;
    void StopBikeResetting() override { _pendingReset.Clear(); }

    void Dispose() override;

protected:
    void Init() override;

private:
    struct Place
    {
        Vector3 Position;
        Quaternion Rotation;
    };

    void Equip(int bikeId);
    void RemoveBike();
    void OnCrashedChanged(bool isCrashed);
    void WatchBike();
    void ResetTo(Place place);
    Place Start() const;

    Ref<WorldCamera> _worldCamera;
    Ref<BikeInputUi> _controls;
    Ref<BikeSpeedometer> _speedometer;
    /// From a crash to its reset.
    float _crashCooldownSec = 2;

    ReactiveProperty<Ref<PlayerBike>> _bike;
    std::unique_ptr<BikePhysicsInputHandler> _inputHandler;
    Place _safePlace;
    DisposableSlot _pendingReset;
};
}
