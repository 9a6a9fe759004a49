#pragma once

#include "Client/Rewards/RewardModel.h"

#include <optional>

namespace Game
{
class Content;
namespace WebContent
{
struct DistrictGoalRewards;
}

/// What a window tells of a reward.
struct RewardInfoData
{
    /// The currency; empty for what is no money.
    std::string MoneyCode() const;

    /// The id of the district's reward; 0 for plain money.
    int Id = 0;
    RewardModelBase Reward;
    /// A phrase.
    std::string NameReward;
    /// The bike that a colour is for, or the phrase of a stunt's category; empty for the others.
    std::string Belonging;
    /// The address of that category's picture; empty for what is no stunt.
    std::string StuntCategoryIcon;
};

/// Describes rewards by the game data.
class BonusFactory
{
public:
    /// `content` must outlive it.
    explicit BonusFactory(const Content& content) : _content(content) {}

    /// None, and a line in the log, if the game data lacks what the reward names.
    std::optional<RewardInfoData> GetRewardInfoData(const WebContent::DistrictGoalRewards& reward) const;
    RewardInfoData GetInfoForMoney(const std::string& moneyCode, int moneyAmount) const;

private:
    RewardInfoData Describe(int id, const RewardModelBase& reward) const;

    const Content& _content;
};
}
