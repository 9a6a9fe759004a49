#pragma once

#include "Engine/Scene/Asset.h"
#include "Runtime/Game.h"

namespace Game
{
/// What all bikes share: the slow motion that the foresight of a jump reckons with, and the pause of the fast brake.
/// The slow motion that a bike really has is in its `BikeSettings`, under the same names.
class BikeSlowMotionSettings final : public Asset
{
    OBJECT_TYPE(BikeSlowMotionSettings)

    static constexpr const char* DefaultAddress = "settings/BikeSlowMotionSettings";

    float Delay = 0.2f;
    float TimeChangeDuration = 0.2f;
    float MinTimeScale = 0.5f;
    float TimeToCollision = 0.3f;
    /// For so long a bike stays locked after a fast brake, or the brake that is still held would drive it backwards.
    float CapturedBikeReverseBlockTimeSec = 1;
};
}
