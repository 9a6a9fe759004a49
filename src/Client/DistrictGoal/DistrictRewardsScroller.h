#pragma once

#include "Client/Rewards/BonusFactory.h"
#include "Client/UI/Lists/GenericScroller.h"
#include "Client/UI/TweenKit/StateLooks.h"
#include "Shared/User/Parts/DailyProgressItem.h"

namespace Engine
{
class Button;
class Label;
}

namespace Game
{
class BaseProgressBar;
class UserDistrictGoals;
namespace WebContent
{
struct Districts;
}

struct DistrictReward
{
    RewardInfoData Info;
    /// How much of the district's goals it takes, in percent.
    int Threshold = 0;
    /// The way from the reward before, 0..1; none for the first.
    std::optional<float> Bar;
    RewardState State = RewardState::CantTakeReward;
};

/// Leaves out those that the game data does not fully describe.
std::vector<DistrictReward> RewardsOf(const WebContent::Districts& district, const UserDistrictGoals& goals,
                                      const Content& content);

/// A reward of a district. A click takes it, if it is ready.
class DistrictRewardListItem final : public GenericScrollerView<DistrictReward, DistrictReward>
{
    OBJECT_TYPE(DistrictRewardListItem)

    Observable<DistrictReward> OnClicked() override;

private:
    void Init() override;

    Ref<SceneObject> _mountRootPoint;
    Ref<Label> _nameLabel;
    Ref<Label> _percentLabel;
    Ref<BaseProgressBar> _progressBar;
    Ref<Button> _collectButton;
    StateLooks<RewardState> _looks;
    Ref<TweenAnimation> _notCanTakeRewardAudio;
};

using DistrictRewardsScroller = GenericScroller<DistrictRewardListItem>;
}
