/*
 * Slows a jump by scaling the velocity of the bike's body, not the engine's clock. After each
 * physics step it moves through its states: on the ground, waiting out a delay, slowing, and
 * restoring once a collision is near. _velocity is the flight at full speed, and the body gets
 * that times the time scale. Landing gives the full speed back.
 */
#include "Client/Player/Bike/Physics/BikeSlowMotionInAir.h"

#include "Client/Player/Bike/Physics/CollisionPredictionHelper.h"
#include "Client/Player/Bike/Physics/LocalBikePhysics.h"
#include "Engine/Base/Time.h"
#include "Engine/Physics/Physics.h"
#include "Engine/Physics/RigidBody.h"

namespace Game
{
BikeSlowMotionInAir::BikeSlowMotionInAir(LocalBikePhysics& bike) : _bike(bike)
{
    bike.OnPhysicsUpdated().Subscribe([this] { Step(); }).AddTo(_disposables);
    // A crash or reset drops the slow motion at once, without the velocity that Land would set.
    bike.OnCrash().AsUnit().Merge(bike.OnReset()).Subscribe([this] { Enter(State::BikeOnGround); }).AddTo(_disposables);
}

void BikeSlowMotionInAir::Step()
{
    _timeInCurrentState += Time::PhysicsStep;
    const bool isGrounded = _bike.IsAnyWheelGrounded().Value();
    if (_currentState != State::BikeOnGround)
        return isGrounded ? Land() : Fly();
    // A crashed bike that is thrown into the air must not start a slowed flight.
    if (isGrounded || _bike.IsCrashed().Value())
        return;
    _takeOffVelocity = _bike.Velocity();
    // What the body should have after the next step if nothing but gravity acts; Fly takes any
    // difference as a push from outside.
    _velocity = _expectedVelocity = _takeOffVelocity + Physics::Gravity() * Time::PhysicsStep;
    Enter(State::WaitingDelay);
}

void BikeSlowMotionInAir::Fly()
{
    const BikeSettings& settings = _bike.Settings();
    if (_currentState == State::WaitingDelay && _timeInCurrentState > settings.Delay)
        Enter(State::SlowingTime);
    MoveTimeScaleTowards(_currentState == State::SlowingTime ? settings.MinTimeScale : 1);

    // Nitro and walls have pushed the body. Without this the flight would press on into whatever it has met.
    _velocity += _bike.Velocity() - _expectedVelocity;
    _velocity += (Physics::Gravity() + _bike.GetAdditionalGravity()) * (Time::PhysicsStep * _currentTimeScale);
    // A flight of 20 m/s at a time scale of 0.5 moves the body at 10 m/s.
    _expectedVelocity = _velocity * _currentTimeScale;
    RigidBody& body = _bike.Rigidbody();
    body.SetVelocity(_expectedVelocity - Physics::Gravity() * Time::PhysicsStep); // which the engine adds again

    // RestoringTime lasts until the ground, a crash or a reset, so a jump is slowed only once.
    if (_currentState == State::SlowingTime && settings.TimeToCollision > 0 &&
        CollisionPredictionHelper::WillCollide(body, settings.TimeToCollision, _currentTimeScale))
        Enter(State::RestoringTime);
}

void BikeSlowMotionInAir::MoveTimeScaleTowards(float target)
{
    const BikeSettings& settings = _bike.Settings();
    // From 1 to 0.4 in 0.3 s, with steps of 0.02 s, is 0.04 a step; without a duration the scale
    // jumps to its target.
    const float step = settings.TimeChangeDuration > 0
                           ? (1 - settings.MinTimeScale) / settings.TimeChangeDuration * Time::PhysicsStep
                           : Math::Infinity;
    _currentTimeScale = Math::MoveTowards(_currentTimeScale, target, step);
}

void BikeSlowMotionInAir::Land()
{
    // What a wall has taken on the way is not given back.
    const bool wasHeldUp = _velocity.XZ().Length() < _takeOffVelocity.XZ().Length();
    // A bike that took off at 20 m/s and was held to 12 by a wall lands with 12. The vertical part
    // is the body's own, as the landing left it.
    const Vector3 velocity = (wasHeldUp ? _velocity : _takeOffVelocity).WithY(_bike.Velocity().Y);
    _bike.Rigidbody().SetVelocity(velocity);
    if (_currentTimeScale < 1) // the tyre has just taken on the slowed speed, and would brake the bike to it
        _bike.SyncRearWheelRpmWith(velocity);
    Enter(State::BikeOnGround);
}

void BikeSlowMotionInAir::Enter(State state)
{
    _currentState = state;
    _timeInCurrentState = 0;
    if (state == State::BikeOnGround)
        _currentTimeScale = 1;
}
}
