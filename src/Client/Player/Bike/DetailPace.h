#pragma once

#include "Engine/Base/Vector3.h"
#include "Runtime/Game.h"

namespace Game
{
/// Spaces out the work on details of a car or of another player's bike, which nobody can make out from afar.
class DetailPace
{
public:
    /// True always near the camera, and farther off a few times a second.
    bool IsDue(Vector3 position);

private:
    double _nextTime = 0;
};
}
