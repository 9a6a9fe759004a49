#include "Client/Player/Bike/Sounds/RpmRatioFilter.h"

#include "Engine/Base/Math.h"

namespace Game
{
namespace
{
/// Above 1, as nitro lifts the revs beyond their usual limit: on every bike by less than a half.
constexpr float HighestRatio = 1.5f;
}

float RpmRatioFilter::Step(float ratio, float maxRise, float seconds, const Curve& gearDropSmooth)
{
    // Of two values fmin and fmax take the one that is a number.
    const float limit = std::fmin(_prevRpmRatio + maxRise, HighestRatio);
    ratio = std::fmax(std::fmin(ratio, limit), 0.0f);
    const bool isRising = ratio > _prevRpmRatio;

    _smoothTime += seconds;
    if (isRising && _prevDecreaseFlag)
    {
        _smoothing = true;
        _smoothTime = 0;
    }
    else if (isRising && _prevIncreaseFlag)
        _smoothing = false;

    _smoothValue = _smoothing ? Math::LerpUnclamped(_smoothValue, ratio, gearDropSmooth.Evaluate(_smoothTime)) : ratio;
    if (_smoothTime >= gearDropSmooth.Keys().size())
        _smoothing = false;
    _prevDecreaseFlag = ratio < _prevRpmRatio;
    _prevIncreaseFlag = isRising;
    _prevRpmRatio = ratio;
    return _smoothValue;
}
}
