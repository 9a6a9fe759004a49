#pragma once

#include "Engine/Base/Quaternion.h"
#include "Engine/Reactive/ReactiveProperty.h"
#include "Runtime/Game.h"
#include "Shared/UserActiveState.h"

namespace Engine
{
class Collider;
}

namespace Game
{
class BikePhysics;
class ISyncEventParams;
class NetworkPlayer;
class NetworkPlayerCustomizationParams;
class PlayerBike;
class PlayerCharacter;
struct BikeCollision;

/// What rules need of a player: where it is, and whether it has fallen.
class IServerPlayer
{
public:
    virtual const ReadOnlyProperty<bool>& IsCrashed() const = 0;
    /// Fires after each `Reset`, with its reason.
    virtual Observable<std::string> Respawned() const = 0;
    /// The rider's; while there is none, where the last one was.
    virtual Vector3 WorldPosition() const = 0;
    /// The bike's.
    virtual Quaternion WorldRotation() const = 0;

protected:
    ~IServerPlayer() = default;
};

/// A bike and its rider, as the rest of the game holds them. Both come and go; a subscription to anything here goes on
/// with the next ones. Without a bike a player stands on the ground and has not crashed.
class IPlayer : public IServerPlayer
{
public:
    // None while the player has no bike. They are published initialised, and in this order.
    virtual const ReadOnlyProperty<Ref<PlayerBike>>& Bike() const = 0;
    virtual const ReadOnlyProperty<Ref<BikePhysics>>& BikePhysicsProvider() const = 0;
    virtual const ReadOnlyProperty<Ref<PlayerCharacter>>& Character() const = 0;
    /// Whether bike and rider are there and both have their skins.
    virtual bool CheckIsReady() const = 0;
    /// Delivers once and completes.
    virtual Observable<> WaitUntilBikeAndCharacterReady() const = 0;

    /// The rider's.
    virtual Vector3 EulerAnglesDirection() const = 0;
    // Those of the bike's physics.
    virtual Vector3 Velocity() const = 0;
    virtual Vector3 VelocityDelta() const = 0;
    virtual const ReadOnlyProperty<bool>& IsAnyWheelGrounded() const = 0;
    virtual const ReadOnlyProperty<bool>& IsAllWheelsGrounded() const = 0;
    virtual const ReadOnlyProperty<Ref<Collider>>& FrontWheelSurfaceInContact() const = 0;
    virtual Observable<Ref<Collider>> OnTriggerEntered() const = 0;
    virtual Observable<BikeCollision> OnCollision() const = 0;
    /// The seconds that a jump will take, whenever they were worked out.
    virtual Observable<float> InAirCalculatedTime() const = 0;

    /// Stands the bike there with the rider on it; without a bike, the next one.
    virtual void Reset(Vector3 position, Quaternion direction, const std::string& reason) = 0;
    /// Takes bike and rider out of the world, or brings them back.
    virtual void SetActive(bool isActive) = 0;
    virtual const ReadOnlyProperty<Game::UserActiveState>& UserActiveState() const = 0;
    virtual void SetUserActiveState(Game::UserActiveState activeState) = 0;
    /// One of `UserEmoticons::Codes`.
    virtual void ShowEmoticon(const std::string& emoticonAddress) = 0;

    /// The player as the room knows it. It is replaced at a reconnect, and none in between and for an offline player.
    virtual const ReadOnlyProperty<Ref<NetworkPlayer>>& GetNetworkPlayer() const = 0;
    // These are the network player's; 0 and none without one.
    virtual int64_t NetId() const = 0;
    virtual Ref<NetworkPlayerCustomizationParams> CustomizationParams() const = 0;
    virtual Ref<ISyncEventParams> EventParams() const = 0;
    /// Tells the room how the own bike looks.
    virtual void SyncCustomizationParams(int bikeId, int frontColorId, int middleColorId, int rearColorId,
                                         int flagId) = 0;

protected:
    ~IPlayer() = default;
};
}
