/*
 * Works out how far the day's points have come towards one tier and whether its reward can be
 * taken. The tier and the shared progress are held by reference, so both must outlive the item.
 */
#include "Shared/User/Parts/DailyProgressItem.h"

namespace Game
{
DailyProgressItem::DailyProgressItem(int index, const Tier& tier, int previousPointsRequired,
                                     const DailyProgress& progress)
    : _index(index), _tier(tier), _previousPointsRequired(previousPointsRequired), _progress(progress)
{
}

RewardState DailyProgressItem::State() const
{
    if (_index < _progress.NextRewardIndex)
        return RewardState::RewardTaken;
    return PointsShortage() <= 0 ? RewardState::CanTakeReward : RewardState::CantTakeReward;
}

float DailyProgressItem::Ratio() const
{
    const int span = _tier.PointsRequired - _previousPointsRequired;
    if (span == 0)
        return PointsShortage() <= 0 ? 1 : 0;
    // With 100 points at the tier before, 300 here and 150 earned, this is 0.25.
    return static_cast<float>(_progress.DailyPoints - _previousPointsRequired) / static_cast<float>(span);
}
}
