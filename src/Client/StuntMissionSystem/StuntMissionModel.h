#pragma once

#include "Engine/Reactive/ReactiveProperty.h"
#include "Runtime/Game.h"
#include "Shared/User/Sections/Stunts.h"

namespace Game
{
/// The points, the reward and the time of one stunt mission. It runs on game time from the moment at which it is made,
/// and knows no scene.
class StuntMissionModel
{
public:
    struct RewardPair
    {
        int Points = 0;
        int Likes = 0;
    };

    explicit StuntMissionModel(StuntMissionDTO missionData);

    const StuntMissionDTO& MissionData() const { return _missionData; }
    const ReadOnlyProperty<bool>& IsInZone() const { return _isInZone; }
    const ReadOnlyProperty<int>& RespectPoint() const { return _respectPoints; }
    bool HasBasePoints() const { return _respectPoints.Value() >= _missionData.basePoints; }

    // Seconds.
    double ActiveTime() const;
    double TimeLeft() const { return std::max(0.0, _missionData.timer - ActiveTime()); }
    /// The share of its time that has passed, 0..1.
    float ProgressRatio() const;

    /// The steps that pay: the base, and after it those that ask for more.
    const std::vector<RewardPair>& GetRewardPairs() const { return _rewardPairs; }
    /// How many of them are reached.
    const ReadOnlyProperty<int>& RewardRange() const { return _rewardRange; }
    // Likes: of the first step, reached or not; of the others that are reached; of all that are reached.
    int GetMainReward() const { return _missionData.baseRewardLike; }
    int GetBonusReward() const;
    int GetCurrentReward() const { return (HasBasePoints() ? GetMainReward() : 0) + GetBonusReward(); }
    /// -1 until the base is reached.
    int GetBonusRewardCount() const { return _rewardRange.Value() - 1; }

    // Its controller calls these.
    void AddPoints(int points);
    void SetInZone(bool isInZone) { _isInZone.SetValue(isInZone); }

private:
    StuntMissionDTO _missionData;
    std::vector<RewardPair> _rewardPairs;
    double _startTime;
    ReactiveProperty<bool> _isInZone{true};
    ReactiveProperty<int> _respectPoints;
    ReactiveProperty<int> _rewardRange;
};
}
