#pragma once

#include "Engine/Base/Curve.h"
#include "Runtime/Game.h"

namespace Game
{
/// Calms the engine's revs for the ear: they rise only so fast, and ease in where they turn from falling to rising.
class RpmRatioFilter
{
public:
    /// The ratio to sound: 0..1, and up to 1.5 with nitro. `gearDropSmooth` is the share of the way that an eased step
    /// goes, over the seconds since the turn; easing ends with a second rise in a row, or after as many seconds as the
    /// curve has keys.
    float Step(float ratio, float maxRise, float seconds, const Curve& gearDropSmooth);

private:
    bool _smoothing = false;
    float _smoothTime = 0;
    float _smoothValue = 0;
    float _prevRpmRatio = 0;
    bool _prevDecreaseFlag = false;
    bool _prevIncreaseFlag = false;
};
}
