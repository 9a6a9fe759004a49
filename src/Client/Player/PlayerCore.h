/*
 * Holds the reactive state that players expose through IPlayer, and leaves to subclasses where the
 * bike and rider come from. A subclass hands over an initialised pair with TakeUp and withdraws it
 * with LetGo. Because the relays stay while their sources change, a subscriber subscribes once and
 * keeps its subscription from bike to bike. The bike, its physics and the rider are private, so
 * that subclasses publish them only through those two methods.
 */
#pragma once

#include "Client/Player/Bike/IPlayer.h"
#include "Client/Player/Bike/Physics/BikePhysics.h"
#include "Engine/Reactive/Relay.h"

namespace Game
{
/// What all players share: the present bike and rider, and readings that follow whichever bike there is.
class PlayerCore : public Object, public IPlayer
{
public:
    // Null from LetGo until the next TakeUp.
    const ReadOnlyProperty<Ref<PlayerBike>>& Bike() const final { return _bike; }
    // Changes just after Bike in both directions: while the subscribers of Bike run, this still
    // has its former value.
    const ReadOnlyProperty<Ref<BikePhysics>>& BikePhysicsProvider() const final { return _bikePhysicsProvider; }
    // The last of the three to be set, so its subscribers can read the bike and the physics too.
    const ReadOnlyProperty<Ref<PlayerCharacter>>& Character() const final { return _character; }
    bool CheckIsReady() const final;

    Vector3 WorldPosition() const final;
    Quaternion WorldRotation() const final;
    Vector3 EulerAnglesDirection() const final;
    Vector3 Velocity() const final;
    Vector3 VelocityDelta() const final;
    /// Seconds; 0 without a bike.
    float GetTimeInAir() const;

    // False once LetGo has run, even if the bike was crashed when it went.
    const ReadOnlyProperty<bool>& IsCrashed() const final { return _isCrashed; }
    // True once LetGo has run, as for all wheels below, so a player without a bike does not count
    // as being in the air.
    const ReadOnlyProperty<bool>& IsAnyWheelGrounded() const final { return _isAnyWheelGrounded; }
    const ReadOnlyProperty<bool>& IsAllWheelsGrounded() const final { return _isAllWheelsGrounded; }
    const ReadOnlyProperty<Ref<Collider>>& FrontWheelSurfaceInContact() const final { return _frontWheelSurface; }
    const ReadOnlyProperty<Ref<Collider>>& RearWheelSurfaceInContact() const { return _rearWheelSurface; }
    /// Metres since the bike's last reset.
    const ReadOnlyProperty<float>& TotalDistance() const { return _totalDistance; }
    Observable<Ref<Collider>> OnTriggerEntered() const final { return _onTriggerEntered; }
    Observable<BikeCollision> OnCollision() const final { return _onCollision; }
    Observable<float> InAirCalculatedTime() const final { return _inAirCalculatedTime; }
    Observable<std::string> Respawned() const final { return _respawned; }

    const ReadOnlyProperty<Game::UserActiveState>& UserActiveState() const final { return _userActiveState; }
    // Sets only the local property; PlayerBase overrides it to tell the room as well.
    void SetUserActiveState(Game::UserActiveState activeState) override { _userActiveState.SetValue(activeState); }
    const ReadOnlyProperty<Ref<NetworkPlayer>>& GetNetworkPlayer() const final { return _networkPlayer; }
    // 0 while no network player is bound.
    int64_t NetId() const final;

protected:
    /// Publishes the two, which are initialised.
    void TakeUp(PlayerBike& bike, PlayerCharacter& character);
    /// Publishes that there are none. Disposing them is left to the caller.
    void LetGo();
    /// Each of the two, if it is there.
    void ResetBikeAndCharacter(Vector3 position, Quaternion direction) const;
    void SetVisible(bool isVisible) const;
    /// Asks from the next frame on.
    Observable<> WhenReady() const;

    // Executed by subclasses with the reason of the reset. PlayerBase does so after bike and rider
    // are put back, so subscribers find the new position.
    ReactiveCommand<std::string> _respawned;
    // Set by subclasses and untouched by TakeUp and LetGo, so it can change while the bike stays,
    // and the other way round.
    ReactiveProperty<Ref<NetworkPlayer>> _networkPlayer;

private:
    ReactiveProperty<Ref<PlayerBike>> _bike;
    ReactiveProperty<Ref<BikePhysics>> _bikePhysicsProvider;
    ReactiveProperty<Ref<PlayerCharacter>> _character;
    ReactiveProperty<Game::UserActiveState> _userActiveState;
    // Where the rider was at the last LetGo. WorldPosition answers with it until there is a rider
    // again.
    Vector3 _lastPosition;

    Relay<bool> _isCrashed;
    Relay<bool> _isAnyWheelGrounded;
    Relay<bool> _isAllWheelsGrounded;
    Relay<Ref<Collider>> _frontWheelSurface;
    Relay<Ref<Collider>> _rearWheelSurface;
    Relay<float> _totalDistance;
    // These three pass events on and are exposed as plain streams, so there is no current value to
    // read as there is with the relays above.
    Relay<Ref<Collider>, ReactiveCommand> _onTriggerEntered;
    Relay<BikeCollision, ReactiveCommand> _onCollision;
    Relay<float, ReactiveCommand> _inAirCalculatedTime;
};
}
