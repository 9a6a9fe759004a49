/*
 * Copies the player's controls into the current bike's physics in each frame, unless input is
 * blocked or the bike has crashed. Blocking, locking and releasing write an input of their own,
 * and because copying rests while blocked, it is not overwritten by the controls. All three go
 * through SetBlocked, whose counter tells FastBrake after its waits whether another call has come
 * in between.
 */
#include "Client/Player/Bike/BikePhysicsInputHandler.h"

#include "Client/Player/Bike/IBikeControls.h"
#include "Client/Player/Bike/IPlayer.h"
#include "Client/Player/Bike/PlayerBike.h"
#include "Client/Player/Bike/Settings/BikeSlowMotionSettings.h"
#include "Engine/Input/Input.h"
#include "Engine/Physics/RigidBody.h"
#include "Engine/Reactive/ClockStreams.h"
#include "Engine/Scene/Catalogue.h"
#include "Engine/Tasks/Waits.h"

namespace Game
{
BikePhysicsInputHandler::BikePhysicsInputHandler(Ref<IBikeControls> controls, const IPlayer& player,
                                                 Ref<IBikeResetter> resetter)
    : _controls(controls)
{
    controls->ResetButtonClicked()
        .Subscribe([resetter] {
            Input::IsHeld(Key::Shift) ? resetter->ResetBikeToInitialState() : resetter->ResetBikeSamePlace();
        })
        .AddTo(_disposables);
    controls->EnterInGarageButtonPressed().Subscribe([resetter] { resetter->StopBikeResetting(); }).AddTo(_disposables);
    player.Bike().Subscribe([this](Ref<PlayerBike> bike) { _playerBike = bike; }).AddTo(_disposables);
    Streams::EveryFrame().Subscribe([this] { CopyControls(); }).AddTo(_disposables);
}

void BikePhysicsInputHandler::CopyControls()
{
    if (!_playerBike || _isInputBlocked || _playerBike->Physics().IsCrashed().Value())
        return;
    // The remembered direction makes the tween play when the direction flips and not in every
    // frame.
    if (_playerBike->Physics().IsMovingForward() != _isBikeMovingForward)
    {
        _isBikeMovingForward = !_isBikeMovingForward;
        _controls->PlayBikeMovingForwardTween(_isBikeMovingForward);
    }
    SetInput({.DriveAxes = _controls->DriveAxes(), .WheelsAxis = _controls->WheelAxis()});
}

void BikePhysicsInputHandler::SetInput(const BikeInputSnapshot& input) const
{
    if (_playerBike)
        _playerBike->Physics().SetInput(input);
}

void BikePhysicsInputHandler::BlockInput()
{
    SetBlocked(true);
    SetInput({});
}

void BikePhysicsInputHandler::LockBike(Vector2 direction)
{
    SetBlocked(true);
    SetInput({.DriveAxes = direction, .FastBraking = true});
}

void BikePhysicsInputHandler::ReleaseBikeLock()
{
    SetBlocked(false);
    SetInput({});
}

void BikePhysicsInputHandler::SetBlocked(bool isBlocked)
{
    _isInputBlocked = isBlocked;
    ++_blockCalls;
}

Task<> BikePhysicsInputHandler::WaitForBikeToStop()
{
    co_await NextFrame();
    // Tested after the wait, since the bike may have changed or gone during that frame.
    if (_playerBike)
    {
        const BikePhysics& bike = _playerBike->Physics();
        bike.Rigidbody().SetVelocity(Vector3::Zero);
        bike.Rigidbody().SetAngularVelocity(Vector3::Zero);
        bike.FrontWheel().SetRpm(0);
        bike.RearWheel().SetRpm(0);
    }
    co_await NextFrame();
}

Task<> BikePhysicsInputHandler::FastBrake()
{
    const auto settings = Catalogue::Get<BikeSlowMotionSettings>(BikeSlowMotionSettings::DefaultAddress);
    // Without a bike there is nothing to hold, so the delay is 0.
    const float seconds = _playerBike ? settings->CapturedBikeReverseBlockTimeSec : 0;
    LockBike({});
    // Read after LockBike, which has counted itself. If that made it 5 and BlockInput comes during
    // the waits, the counter is 6 at the end; the release is then skipped and the newer block
    // stands. If it is still 5, the lock is this call's own and is lifted.
    const int ownCall = _blockCalls;
    co_await WaitForBikeToStop();
    co_await Delay(seconds);
    if (_blockCalls == ownCall)
        ReleaseBikeLock();
}
}
