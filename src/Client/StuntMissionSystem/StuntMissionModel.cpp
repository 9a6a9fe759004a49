/*
 * Keeps the score of one mission and derives its rewards and remaining time. The constructor sorts
 * out the paying steps and starts the clock; after that AddPoints is what moves the score and the
 * number of steps reached.
 */
#include "Client/StuntMissionSystem/StuntMissionModel.h"

#include "Engine/Base/Math.h"
#include "Engine/Base/Time.h"

#include <algorithm>

namespace Game
{
StuntMissionModel::StuntMissionModel(StuntMissionDTO missionData)
    : _missionData(std::move(missionData)), _startTime(Time::Now())
{
    // The base must stay at index 0, as the bonus is summed from index 1. With a base of 100 and
    // steps at 80, 150 and 200, the step at 80 is dropped; 160 points then reach two steps, one of
    // them a bonus.
    _rewardPairs.push_back({_missionData.basePoints, _missionData.baseRewardLike});
    for (const StuntMissionLikePointDTO& step : _missionData.additionalLikes)
        if (step.pointsCount > _missionData.basePoints)
            _rewardPairs.push_back({step.pointsCount, step.likesCount});
}

double StuntMissionModel::ActiveTime() const
{
    return Time::Now() - _startTime;
}

float StuntMissionModel::ProgressRatio() const
{
    return Math::InverseLerp(0, _missionData.timer, static_cast<float>(ActiveTime()));
}

int StuntMissionModel::GetBonusReward() const
{
    int likes = 0;
    for (size_t step = 1; step < _rewardPairs.size(); ++step)
        if (_rewardPairs[step].Points <= _respectPoints.Value())
            likes += _rewardPairs[step].Likes;
    return likes;
}

void StuntMissionModel::AddPoints(int points)
{
    _respectPoints.SetValue(_respectPoints.Value() + points);
    const auto isReached = [this](const RewardPair& step) { return step.Points <= _respectPoints.Value(); };
    _rewardRange.SetValue(static_cast<int>(std::ranges::count_if(_rewardPairs, isReached)));
}
}
