#pragma once

#include "Engine/Base/EnumDesc.h"

namespace Engine
{
/// How progress follows time. "In" sets off gently, "Out" arrives gently. Files may give the numbers.
enum class Ease
{
    Unset, ///< like `OutQuad`
    Linear,
    InSine,
    OutSine,
    InOutSine,
    InQuad,
    OutQuad,
    InOutQuad,
    InCubic,
    OutCubic,
    InOutCubic,
    InQuart,
    OutQuart,
    InOutQuart,
    InQuint,
    OutQuint,
    InOutQuint,
    InExpo,
    OutExpo,
    InOutExpo,
    InCirc,
    OutCirc,
    InOutCirc,
    InElastic,
    OutElastic,
    InOutElastic,
    InBack,
    OutBack,
    InOutBack,
    InBounce,
    OutBounce,
    InOutBounce,
    Flash, ///< to the goal, back, and to the goal again
    InFlash,
    OutFlash,
    InOutFlash,
    Zero,        ///< at the goal from the first moment on
    CustomCurve, ///< says that a curve is given instead; by itself it is linear
};
DESCRIBE_ENUM(Ease, Unset, Linear, InSine, OutSine, InOutSine, InQuad, OutQuad, InOutQuad, InCubic, OutCubic,
              InOutCubic, InQuart, OutQuart, InOutQuart, InQuint, OutQuint, InOutQuint, InExpo, OutExpo, InOutExpo,
              InCirc, OutCirc, InOutCirc, InElastic, OutElastic, InOutElastic, InBack, OutBack, InOutBack, InBounce,
              OutBounce, InOutBounce, Flash, InFlash, OutFlash, InOutFlash, Zero, CustomCurve)

/// Maps 0 to 0 and 1 to 1; between them the result may overshoot.
using EaseFunction = float (*)(float t);

/// An unknown number is taken as `Unset`.
EaseFunction FunctionOf(Ease ease);
}
