#pragma once

#include "Client/Player/Bike/BikeInputSnapshot.h"
#include "Engine/Tasks/Task.h"

namespace Game
{
class IBikeControls;
class IPlayer;
class PlayerBike;

/// Puts the local player's bike back on its wheels.
class IBikeResetter
{
public:
    virtual void ResetBikeSamePlace() = 0;
    virtual void ResetBikeToInitialState() = 0;
    /// Puts the bike at the roadside after a countdown, which driving on calls off.
    virtual void ResetBikeRoadSide() = 0;
    /// Calls off a reset that is pending.
    virtual void StopBikeResetting() = 0;

protected:
    ~IBikeResetter() = default;
};

/// Copies the controls into the player's bike in every frame, and lets the game take them away. Blocks do not nest: the
/// last call wins. It works until it is destroyed.
class BikePhysicsInputHandler final : public Object
{
public:
    BikePhysicsInputHandler(Ref<IBikeControls> controls, const IPlayer& player, Ref<IBikeResetter> resetter);

    bool IsInputBlocked() const { return _isInputBlocked; }
    /// The bike gets no input, and coasts.
    void BlockInput();
    void AllowInput() { SetBlocked(false); }
    /// The bike keeps these drive axes, with the stronger brake.
    void LockBike(Vector2 direction);
    void ReleaseBikeLock();
    /// Stops the bike dead in the next frame, and ends in the one after.
    Task<> WaitForBikeToStop();
    /// Locks the bike, stops it and releases it after the pause of the `BikeSlowMotionSettings`, unless someone else
    /// has blocked or allowed the input meanwhile.
    Task<> FastBrake();

private:
    void SetBlocked(bool isBlocked);
    void CopyControls();
    void SetInput(const BikeInputSnapshot& input) const;

    Ref<IBikeControls> _controls;
    Ref<PlayerBike> _playerBike;
    bool _isInputBlocked = false;
    int _blockCalls = 0;
    bool _isBikeMovingForward = false;
    DisposableGroup _disposables;
};
}
