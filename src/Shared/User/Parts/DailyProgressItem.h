#pragma once

#include "Engine/Base/EnumDesc.h"
#include "WebContent/Records/DailyRecords.h"

namespace Game
{
struct DailyProgress
{
    /// The first tier whose reward was not taken.
    int NextRewardIndex = 0;
    int DailyPoints = 0;
    /// What all of the current tasks are worth.
    int TotalPoints = 0;
};

enum class RewardState
{
    CantTakeReward,
    CanTakeReward,
    RewardTaken,
};
DESCRIBE_ENUM(RewardState, CantTakeReward, CanTakeReward, RewardTaken)

/// One tier of the day's rewards.
class DailyProgressItem
{
public:
    using Tier = WebContent::DailySettings::ProgressStruct;

    DailyProgressItem(int index, const Tier& tier, int previousPointsRequired, const DailyProgress& progress);

    int Index() const { return _index; }
    const Tier& Content() const { return _tier; }
    RewardState State() const;
    /// 0 at the tier before and 1 at this one; not clamped.
    float Ratio() const;
    /// Negative once the tier is passed.
    int PointsShortage() const { return _tier.PointsRequired - _progress.DailyPoints; }

private:
    int _index;
    const Tier& _tier;
    int _previousPointsRequired;
    const DailyProgress& _progress;
};
}
