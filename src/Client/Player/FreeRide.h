#pragma once

#include "Client/Player/Bike/BikePhysicsInputHandler.h"
#include "Client/Player/Bike/IPlayer.h"
#include "Client/Player/Bike/PlayerBike.h"
#include "Engine/Reactive/Relay.h"
#include "Runtime/InitializableComponent.h"

namespace Game
{
class BikeInputUi;
class BikeUiProvider;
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
};

/// All that riding takes, in "templates/FreeRide": the bike, the camera that follows it, controls, a speedometer and a
/// reset after a crash. It needs only ground to ride on.
class FreeRide final : public InitializableComponent<FreeRideParams>, public IPlayer, public IBikeResetter
{
    GAME_COMPONENT(FreeRide, FreeRideParams)

    const ReadOnlyProperty<Ref<PlayerBike>>& Bike() const override { return _bike; }
    const ReadOnlyProperty<Ref<BikePhysics>>& BikePhysicsProvider() const override { return _physics; }
    const ReadOnlyProperty<Ref<PlayerCharacter>>& Character() const override { return _character; }
    bool CheckIsReady() const override { return _bike.Value() != nullptr; }
    Observable<> WaitUntilBikeAndCharacterReady() const override;
    Vector3 WorldPosition() const override;
    Quaternion WorldRotation() const override;
    Vector3 EulerAnglesDirection() const override { return WorldRotation().ToEuler(); }
    Vector3 Velocity() const override { return _physics.Value() ? _physics.Value()->Velocity() : Vector3(); }
    Vector3 VelocityDelta() const override { return _physics.Value() ? _physics.Value()->VelocityDelta() : Vector3(); }
    const ReadOnlyProperty<bool>& IsCrashed() const override { return _isCrashed; }
    const ReadOnlyProperty<bool>& IsAnyWheelGrounded() const override { return _isAnyWheelGrounded; }
    const ReadOnlyProperty<bool>& IsAllWheelsGrounded() const override { return _isAllWheelsGrounded; }
    const ReadOnlyProperty<Ref<Collider>>& FrontWheelSurfaceInContact() const override { return _frontSurface; }
    Observable<Ref<Collider>> OnTriggerEntered() const override { return _onTriggerEntered; }
    Observable<BikeCollision> OnCollision() const override { return _onCollision; }
    Observable<std::string> Respawned() const override { return _respawned; }
    void Reset(Vector3 position, Quaternion direction, const std::string& reason) override;
    void SetActive(bool isActive) override { _bike.Value()->GetSceneObject().SetActive(isActive); }
    const ReadOnlyProperty<Game::UserActiveState>& UserActiveState() const override { return _activeState; }
    void SetUserActiveState(Game::UserActiveState activeState) override { _activeState.SetValue(activeState); }

    // It has no skins and no network player.
    Observable<float> InAirCalculatedTime() const override { return {}; }
    void ShowEmoticon(const std::string&) override {}
    const ReadOnlyProperty<Ref<NetworkPlayer>>& GetNetworkPlayer() const override { return _networkPlayer; }
    int64_t NetId() const override { return 0; }
    Ref<NetworkPlayerCustomizationParams> CustomizationParams() const override { return nullptr; }
    Ref<ISyncEventParams> EventParams() const override { return nullptr; }
    void SyncCustomizationParams(int, int, int, int, int) override {}

    /// Puts a copy of the template where the bike is now, or at the start.
    void ChangeBike(const PlayerBike& bikeTemplate, int bikeId = 0);

    // While it is initialised.
    BikePhysicsInputHandler& PhysicsInputHandler() const;
    BikeInputUi& Controls() const;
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
    /// None in a world, whose display has the controls.
    Ref<BikeUiProvider> _controls;
    /// From a crash to its reset.
    float _crashCooldownSec = 2;

    ReactiveProperty<Ref<PlayerBike>> _bike;
    ReactiveProperty<Ref<BikePhysics>> _physics;
    ReactiveProperty<Ref<PlayerCharacter>> _character;
    ReactiveProperty<Ref<NetworkPlayer>> _networkPlayer;
    ReactiveProperty<Game::UserActiveState> _activeState{Game::UserActiveState::InCity};
    ReactiveCommand<std::string> _respawned;
    Relay<bool> _isCrashed;
    Relay<bool> _isAnyWheelGrounded;
    Relay<bool> _isAllWheelsGrounded;
    Relay<Ref<Collider>> _frontSurface;
    Relay<Ref<Collider>, ReactiveCommand> _onTriggerEntered;
    Relay<BikeCollision, ReactiveCommand> _onCollision;
    Place _safePlace;
    DisposableSlot _pendingReset;
};
}
