#pragma once

#include "Engine/Base/OrderedMap.h"
#include "Engine/Base/Vector2.h"
#include "Engine/Scene/Asset.h"
#include "Runtime/Game.h"

namespace Game
{
/// The place that a reward is shown from.
enum class WindowCoinsFlyEffectType
{
    HUD,
    DailyTasks,
    DistrictGoals,
    StuntMissionUiMainReward,
    StuntMissionUiBonusReward,
    StuntMultiplier,
    StuntDrive,
    StuntRank,
    StuntResult,
};
DESCRIBE_ENUM(WindowCoinsFlyEffectType, HUD, DailyTasks, DistrictGoals, StuntMissionUiMainReward,
              StuntMissionUiBonusReward, StuntMultiplier, StuntDrive, StuntRank, StuntResult)

/// One flight; times are seconds.
struct DataCoinsFlyEffect
{
    RECORD(DataCoinsFlyEffect)

    /// The image's local position and size.
    Vector2 StartPosition;
    Vector2 StartSize;
    float DurationScaleAppearances = 0;
    float DelayBeforeMovement = 0;
    /// The flight's length, and also the time from the very start at which the image begins to shrink.
    float DurationMove = 0;
    float DurationScaleDisappearances = 0;
};

class CoinsFlyEffectPreset final : public Asset
{
    OBJECT_TYPE(CoinsFlyEffectPreset)

    /// For a type that is missing it logs an error and gives a flight that takes no time.
    DataCoinsFlyEffect GetDataEffect(WindowCoinsFlyEffectType type) const;

private:
    OrderedMap<WindowCoinsFlyEffectType, DataCoinsFlyEffect> _animationParameters;
};
}
