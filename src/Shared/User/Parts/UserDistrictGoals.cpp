#include "Shared/User/Parts/UserDistrictGoals.h"

#include "Engine/Base/Format.h"
#include "Shared/User/Calls/Goals.h"
#include "Shared/User/Diff.h"
#include "Shared/User/ListPolicies.h"
#include "Shared/User/PlayerRules.h"

namespace Game
{
UserDistrictGoals::UserDistrictGoals(const UserServices& services) : UserPart(services, &Diff::districts) {}

void UserDistrictGoals::Apply(const DistrictsDiff& section)
{
    const bool hasProgress = Synchronise(
        _availableDistricts, section.progress, WhenAbsent::Keep,
        [](const auto& district, const auto& entry) { return district->_id == entry.id; },
        [](const auto& entry) { return std::make_shared<District>(entry.id); },
        [](const auto& district, const auto& entry) { district->_goals = entry.goals; });
    if (hasProgress)
        _updated.Execute();
    if (Rebuild(_receivedRewards, section.receivedRewards, WhenAbsent::Keep,
                [](const IdEntry& entry) { return entry.id; }))
        _updated.Execute();
}

RpcCall UserDistrictGoals::SetGoalProgress(int districtId, int goalId, bool completed, int x, int y)
{
    return Call(Calls::DistrictSetGoalProgress, {districtId, goalId, completed, x, y});
}

RpcCall UserDistrictGoals::GetGoalReward(int districtId, std::optional<int> rewardId)
{
    return Call(Calls::DistrictGetGoalReward, {districtId, rewardId},
                {"maptargets_reward", Format("{0}/{1}", districtId, rewardId ? std::to_string(*rewardId) : "")});
}

bool UserDistrictGoals::CanTakeRewardInDistrict(int districtId) const
{
    const WebContent::Districts* district = GetDistrict(districtId);
    if (!district)
        return false;
    const int percent = PlayerRules::DistrictPercent(*district, GoalsOf(districtId));
    return std::ranges::any_of(district->DistrictGoalRewardsResolve, [&](const auto& reward) {
        return reward.Progress <= percent && !CheckReceiveReward(reward.Id);
    });
}

int UserDistrictGoals::GetGoalMaxProgress(int districtId, int goalId) const
{
    const WebContent::Goals* goal = _content.Goals.Find(goalId);
    return goal && goal->DistrictId == districtId && goal->X != 0 ? goal->X : 1;
}

float UserDistrictGoals::GetPercentCompletedGoalsInDistrict(int districtId) const
{
    const WebContent::Districts* district = GetDistrict(districtId);
    return district ? static_cast<float>(PlayerRules::DistrictPercent(*district, GoalsOf(districtId))) : 0;
}

const WebContent::Districts* UserDistrictGoals::GetDistrict(int districtId) const
{
    return _content.Districts.Find(districtId);
}

const WebContent::Districts* UserDistrictGoals::GetCurrentDistrictByTechTitle(std::string_view techTitle) const
{
    for (const WebContent::Districts& district : _content.Districts)
        if (district.TechTitle == techTitle)
            return &district;
    return _content.Districts.First();
}

std::span<const UserDistrictGoals::Goal> UserDistrictGoals::GoalsOf(int districtId) const
{
    const auto district = std::ranges::find(_availableDistricts, districtId, &District::Id);
    return district == _availableDistricts.end() ? std::span<const Goal>() : (*district)->Goals();
}

UserDistrictGoals::Goal UserDistrictGoals::ProgressOf(int districtId, int goalId) const
{
    const std::span<const Goal> goals = GoalsOf(districtId);
    const auto goal = std::ranges::find(goals, goalId, &Goal::id);
    return goal == goals.end() ? Goal() : *goal;
}
}
