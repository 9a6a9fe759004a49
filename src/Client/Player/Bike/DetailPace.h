#pragma once

#include "Engine/Base/Vector3.h"
#include "Runtime/Game.h"

namespace Game
{
/// Spaces out the work on details of another player's bike, which nobody can make out from afar.
class DetailPace
{
public:
    /// Near the camera always; farther off a few times a second.
    bool IsDue(Vector3 position);

private:
    double _nextTime = 0;
};
}
