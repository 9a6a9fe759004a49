#include "Client/DistrictGoal/DistrictRewardsScroller.h"

#include "Client/Rewards/RewardsController.h"
#include "Client/UI/Localization/LocalizationSystem.h"
#include "Client/UI/Widgets/ProgressBars.h"
#include "Engine/Canvas/Button.h"
#include "Engine/Canvas/Label.h"
#include "Shared/User/Parts/UserDistrictGoals.h"
#include "WebContent/Records/DistrictRecords.h"

namespace Game
{
DESCRIBE_TYPE(DistrictRewardListItem, ListCell, FIELD(_mountRootPoint), FIELD(_nameLabel), FIELD(_percentLabel),
              FIELD(_progressBar), FIELD(_collectButton), FIELD(_looks), FIELD(_notCanTakeRewardAudio));

std::vector<DistrictReward> RewardsOf(const WebContent::Districts& district, const UserDistrictGoals& goals,
                                      const Content& content)
{
    const float percent = goals.GetPercentCompletedGoalsInDistrict(district.Id);
    std::vector<DistrictReward> rewards;
    std::optional<int> previous;
    for (const WebContent::DistrictGoalRewards& reward : district.DistrictGoalRewardsResolve)
    {
        const std::optional<int> from = std::exchange(previous, reward.Progress);
        const std::optional<RewardInfoData> info = BonusFactory(content).GetRewardInfoData(reward);
        if (!info)
            continue;
        DistrictReward& shown = rewards.emplace_back(DistrictReward{*info, reward.Progress});
        const auto threshold = static_cast<float>(reward.Progress);
        if (from)
            shown.Bar = *from == reward.Progress ? 0 : std::clamp((percent - *from) / (threshold - *from), 0.f, 1.f);
        shown.State = goals.CheckReceiveReward(reward.Id) ? RewardState::RewardTaken
                      : percent >= threshold              ? RewardState::CanTakeReward
                                                          : RewardState::CantTakeReward;
    }
    return rewards;
}

void DistrictRewardListItem::Init()
{
    const DistrictReward& reward = InputParams();
    Client().RewardsController->HandleRewards({reward.Info.Reward}, *_mountRootPoint, true).AddTo(Disposables());
    Client().LocalizationSystem->Localize(_nameLabel, reward.Info.NameReward).AddTo(Disposables());
    _percentLabel->SetText(Format("{0}%", reward.Threshold));
    _progressBar->SetVisible(reward.Bar.has_value());
    _progressBar->SetPercent(reward.Bar.value_or(0));
    _looks.ShowAtOnce(reward.State);
}

Observable<DistrictReward> DistrictRewardListItem::OnClicked()
{
    return _collectButton->Clicked()
        .Filter([this] {
            const bool isReady = InputParams().State == RewardState::CanTakeReward;
            if (!isReady)
                RestartSafe(_notCanTakeRewardAudio);
            return isReady;
        })
        .Map([reward = InputParams()] { return reward; });
}
}
