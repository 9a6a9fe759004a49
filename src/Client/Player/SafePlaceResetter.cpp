/*
 * Watches a player's bike and remembers where it can be put back. Ten times a second WatchBike
 * either moves `_safePlace` along with the bike or, after a fall, sends the bike to the start. A
 * crash puts a delayed reset into `_pendingReset`. Crashes, falls and requests all end in ResetTo,
 * which clears that slot first so that an older timer cannot move the bike again.
 */
#include "Client/Player/SafePlaceResetter.h"

#include "Client/Player/Bike/IPlayer.h"
#include "Client/Player/Bike/PlayerBike.h"
#include "Engine/Physics/Physics.h"
#include "Engine/Physics/RigidBody.h"
#include "Engine/Reactive/ClockStreams.h"

namespace Game
{
namespace
{
constexpr float CrashCooldownSeconds = 2;
constexpr float WatchSeconds = 0.1f;
/// A bike this many metres below the start has fallen off the world.
constexpr float FallDepth = 50;

// A safe place has ground no steeper than this cosine, and room for a ball that rolls this far ahead of it.
constexpr float FlatCosine = 0.99f;
constexpr float RoomAhead = 12;
constexpr float RoomRadius = 0.5f;
constexpr float RoomHeight = 0.9f;

bool IsAtSafePlace(const BikePhysics& bike, Vector3 heading)
{
    // The Y of a unit normal is the cosine of the slope, so 0.99 allows about 8 degrees.
    if (bike.IsCrashed().Value() || !bike.IsAllWheelsGrounded().Value() || bike.GetGroundNormal().Y < FlatCosine)
        return false;
    const RigidBody& body = bike.Rigidbody();
    const CastFilter obstacles{.Layers = Physics::LayersMetBy(body.GetSceneObject().Layer()), .Ignored = &body};
    // The ball's centre is 0.9 up and its radius is 0.5, so it passes 0.4 above the body's
    // position and misses anything lower.
    return !Physics::CastSphere({body.Position() + Vector3::Up * RoomHeight, heading}, RoomRadius, RoomAhead,
                                obstacles);
}
}

SafePlaceResetter::SafePlaceResetter(Ref<IPlayer> player, Vector3 startPosition, Quaternion startRotation)
    : _player(player), _start{startPosition, startRotation}, _safePlace(_start)
{
    player->Bike()
        .Subscribe([this](Ref<PlayerBike> bike) {
            if (bike)
                bike->Physics().ResetState(_safePlace.Position, _safePlace.Rotation);
        })
        .AddTo(_disposables);
    player->IsCrashed()
        .Subscribe([this](bool isCrashed) {
            // The safe place is read when the timer fires, not when the bike crashes.
            const auto reset = [this] { ResetTo(_safePlace, "bike_crashed"); };
            // A crash that ends within the cooldown empties the slot, and with it goes the reset.
            _pendingReset = isCrashed ? Streams::Timer(CrashCooldownSeconds).Subscribe(reset) : Disposable();
        })
        .AddTo(_disposables);
    Streams::Interval(WatchSeconds).Subscribe([this] { WatchBike(); }).AddTo(_disposables);
}

void SafePlaceResetter::Dispose()
{
    StopBikeResetting();
    _disposables.Clear();
}

void SafePlaceResetter::WatchBike()
{
    const Ref<BikePhysics> bike = _player ? _player->BikePhysicsProvider().Value() : nullptr;
    if (!bike)
        return;
    const Vector3 position = bike->Rigidbody().Position();
    // Without its Y the heading is level, so the stored rotation holds no pitch or roll.
    const Vector3 heading = (bike->Rigidbody().Rotation() * Vector3::Forward).WithY(0).Normalized();
    // With a start at height 10, the bike is sent back once it is below -40.
    if (position.Y < _start.Position.Y - FallDepth)
        ResetTo(_start, "restricted_area_reached");
    else if (IsAtSafePlace(*bike, heading))
        _safePlace = {position, Quaternion::LookRotation(heading)};
}

void SafePlaceResetter::ResetTo(Place place, const char* reason)
{
    StopBikeResetting();
    // After a return to the start, a later crash must not lead back to the place before the fall.
    _safePlace = place;
    _player->Reset(place.Position, place.Rotation, reason);
}
}
