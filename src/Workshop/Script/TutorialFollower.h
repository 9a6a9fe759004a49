#pragma once

#include "Workshop/Script/SteeringRider.h"

#include <optional>

namespace Game
{
/// Plays as a new player who does only what the tutorial shows: presses what a pointer lies over or else leaves the
/// window, holds the nitro where that is taught, and rides where the arrow leads. Where money is to be earned it takes
/// the nearest delivery.
class TutorialFollower
{
public:
    /// Call it once before every frame.
    void Follow();

private:
    void PressWhatIsShown(bool isInWindow);
    void RideWhereTheArrowLeads();

    int _frame = 0;
    /// The tutorial asks for money.
    bool _isEarning = false;
    std::optional<SteeringRider> _rider;
    bool _stops = true;
    /// True for a run-up to the speed check's gate.
    bool _isGoingBack = false;
};
}
