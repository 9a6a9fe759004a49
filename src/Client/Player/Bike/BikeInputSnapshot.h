#pragma once

#include "Engine/Base/Vector2.h"
#include "Runtime/Game.h"

namespace Game
{
/// What the rider asks of the bike. `{}` asks nothing.
struct BikeInputSnapshot
{
    /// x steers, -1 left to 1 right; y above 0 is throttle, below 0 the brake.
    Vector2 DriveAxes;
    /// Below 0 asks for a wheelie, above 0 for a stoppie; in the air it pitches the bike the same way.
    float WheelsAxis = 0;
    /// Set only while the game has locked the bike.
    bool FastBraking = false;

    bool IsSteeringLeft() const { return DriveAxes.X < -Math::Epsilon; }
    bool IsSteeringRight() const { return DriveAxes.X > Math::Epsilon; }
    bool IsBraking() const { return DriveAxes.Y < -Math::Epsilon; }

    bool operator==(const BikeInputSnapshot&) const = default;
};
}
