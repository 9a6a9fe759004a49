#pragma once

#include "Engine/Base/Vector2.h"
#include "Engine/Reactive/Observable.h"
#include "Runtime/Game.h"

namespace Game
{
/// What the player steers with, as the bike's input handler sees it.
class IBikeControls
{
public:
    /// As in `BikeInputSnapshot`.
    virtual Vector2 DriveAxes() const = 0;
    virtual float WheelAxis() const = 0;

    virtual Observable<> ResetButtonClicked() const = 0;
    virtual Observable<> EnterInGarageButtonPressed() const = 0;
    /// Changes between the looks for a bike that rests and one that moves.
    virtual void PlayBikeMovingForwardTween(bool isMovingForward) const = 0;

protected:
    ~IBikeControls() = default;
};
}
