#pragma once

#include "Engine/Reactive/ReactiveCollection.h"
#include "Shared/User/Sections/Goals.h"
#include "Shared/User/UserPart.h"

namespace Game
{
namespace WebContent
{
struct Districts;
}

/// The player's progress on the goals of each district, and the rewards received for it.
class UserDistrictGoals final : public UserPart<DistrictsDiff>
{
public:
    /// `x` is the count towards the goal; `y` is a second value that some kinds of goal use.
    using Goal = DistrictsDiff::Goal;

    class District
    {
    public:
        explicit District(int id) : _id(id) {}

        int Id() const { return _id; }
        /// Replaced by every diff that names the district: read them again after `Updated`.
        const std::vector<Goal>& Goals() const { return _goals; }

    private:
        friend UserDistrictGoals;

        int _id;
        std::vector<Goal> _goals;
    };

    explicit UserDistrictGoals(const UserServices& services);

    /// Those with any progress.
    const ReactiveCollection<std::shared_ptr<District>>& AvailableDistricts() const { return _availableDistricts; }
    const ReactiveCollection<int>& ReceivedRewards() const { return _receivedRewards; }

    RpcCall SetGoalProgress(int districtId, int goalId, bool completed, int x, int y);
    /// Takes every reward that is ready if there is no id.
    RpcCall GetGoalReward(int districtId, std::optional<int> rewardId);
    bool CheckReceiveReward(int rewardId) const { return _receivedRewards.Contains(rewardId); }
    bool CanTakeRewardInDistrict(int districtId) const;

    int GetGoalCurrentProgress(int districtId, int goalId) const { return ProgressOf(districtId, goalId).x; }
    /// At least 1, so that it can be divided by.
    int GetGoalMaxProgress(int districtId, int goalId) const;
    bool CheckGoalCompleted(int districtId, int goalId) const { return ProgressOf(districtId, goalId).completed; }
    /// A whole number from 0 to 100.
    float GetPercentCompletedGoalsInDistrict(int districtId) const;

    /// Null for an unknown id.
    const WebContent::Districts* GetDistrict(int districtId) const;
    /// The first district stands in for an unknown title.
    const WebContent::Districts* GetCurrentDistrictByTechTitle(std::string_view techTitle) const;

private:
    void Apply(const DistrictsDiff& section) override;
    std::span<const Goal> GoalsOf(int districtId) const;
    Goal ProgressOf(int districtId, int goalId) const;

    ReactiveCollection<std::shared_ptr<District>> _availableDistricts;
    ReactiveCollection<int> _receivedRewards;
};
}
