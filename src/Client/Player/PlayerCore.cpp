/*
 * Publishes the present bike and rider and points the player's readings at them. TakeUp lets the
 * relays follow the bike's physics and view before it publishes the objects, and LetGo detaches
 * the relays or gives them resting values before it publishes null. The getters read the objects
 * directly and fall back to a fixed value when one is missing, or to the last known place for the
 * position.
 */
#include "Client/Player/PlayerCore.h"

#include "Client/Player/Bike/PlayerBike.h"
#include "Client/Player/Bike/PlayerBikeView.h"
#include "Client/Player/Character/PlayerCharacter.h"
#include "Client/Player/Character/PlayerCharacterView.h"
#include "Engine/Reactive/ClockStreams.h"
#include "Engine/Reactive/Streams.h"
#include "RealtimeNetwork/Tree/NetworkPlayer.h"

namespace Game
{
bool PlayerCore::CheckIsReady() const
{
    // Being published is not enough: the views of both must be showing as well.
    return _bike.Value() && _bike.Value()->View().IsShowing() && _character.Value() &&
           _character.Value()->View().IsShowing();
}

Observable<> PlayerCore::WhenReady() const
{
    // Polls each frame and completes on the first one that finds the player ready. TakeWhile
    // stands before First, so that the test for a player that is gone comes before `this` is used.
    return Streams::EveryFrame().TakeWhile([self = Ref(this)] { return self != nullptr; }).First([this] {
        return CheckIsReady();
    });
}

Vector3 PlayerCore::WorldPosition() const
{
    return _character.Value() ? _character.Value()->GetTransform().Position() : _lastPosition;
}

Quaternion PlayerCore::WorldRotation() const
{
    // Asks for the rider too, so between the publishing of the bike and of the rider it still
    // gives the default.
    return _character.Value() && _bike.Value() ? _bike.Value()->GetTransform().Rotation() : Quaternion();
}

Vector3 PlayerCore::EulerAnglesDirection() const
{
    return _character.Value() ? _character.Value()->GetTransform().Rotation().ToEuler() : Vector3::Forward;
}

Vector3 PlayerCore::Velocity() const
{
    return _bike.Value() ? _bike.Value()->Physics().Velocity() : Vector3::Zero;
}

Vector3 PlayerCore::VelocityDelta() const
{
    return _bike.Value() ? _bike.Value()->Physics().VelocityDelta() : Vector3::Zero;
}

float PlayerCore::GetTimeInAir() const
{
    return _bike.Value() ? _bike.Value()->View().GetTimeInAir() : 0;
}

int64_t PlayerCore::NetId() const
{
    return _networkPlayer.Value() ? _networkPlayer.Value()->Id() : 0;
}

void PlayerCore::TakeUp(PlayerBike& bike, PlayerCharacter& character)
{
    BikePhysics& physics = bike.Physics();
    // The relays follow the new bike before it is published, so a subscriber to Bike already finds
    // its readings.
    _isAnyWheelGrounded.Follow(physics.IsAnyWheelGrounded());
    _isAllWheelsGrounded.Follow(physics.IsAllWheelsGrounded());
    _isCrashed.Follow(physics.IsCrashed());
    _onCollision.Follow(physics.OnCollision());
    _onTriggerEntered.Follow(physics.OnTriggerEntered());
    _frontWheelSurface.Follow(physics.FrontWheelSurfaceInContact());
    _rearWheelSurface.Follow(physics.RearWheelSurfaceInContact());
    _totalDistance.Follow(physics.TotalDistance());
    _inAirCalculatedTime.Follow(bike.View().InAirCalculatedTime());

    const Ref<PlayerBike> published = &bike;
    _bike.SetValue(published);
    if (_bike.Value() == published) // a subscriber may have taken the player out of the world again
        _bikePhysicsProvider.SetValue(&physics);
    // Asked again, because setting the physics can run subscribers as well, and a rider must not
    // be published for a bike that is gone.
    if (_bike.Value() == published)
        _character.SetValue(&character);
}

void PlayerCore::LetGo()
{
    // Taken while the rider is still there. Without a rider WorldPosition returns this same field,
    // so a second LetGo keeps the place.
    _lastPosition = WorldPosition();
    _onCollision.Unfollow();
    _onTriggerEntered.Unfollow();
    _frontWheelSurface.Unfollow();
    _rearWheelSurface.Unfollow();
    _totalDistance.Unfollow();
    _inAirCalculatedTime.Unfollow();
    // Without a bike the player reads as not crashed and with all wheels on the ground.
    _isCrashed.Follow(Streams::Return(false));
    _isAnyWheelGrounded.Follow(Streams::Return(true));
    _isAllWheelsGrounded.Follow(Streams::Return(true));

    // The reverse of TakeUp, where the rider comes after the bike, so whoever finds a rider here
    // can expect its bike too.
    _character.SetValue(nullptr);
    _bike.SetValue(nullptr);
    _bikePhysicsProvider.SetValue(nullptr);
}

void PlayerCore::ResetBikeAndCharacter(Vector3 position, Quaternion direction) const
{
    // Each is checked by itself, since the bike is published before the rider and this can be
    // called between the two.
    if (_bike.Value())
        _bike.Value()->Physics().ResetState(position, direction);
    if (_character.Value())
        _character.Value()->ResetState();
}

void PlayerCore::SetVisible(bool isVisible) const
{
    if (_character.Value())
        _character.Value()->GetSceneObject().SetActive(isVisible);
    if (_bike.Value())
        _bike.Value()->GetSceneObject().SetActive(isVisible);
}
}
