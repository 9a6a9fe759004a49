#include "Client/DistrictGoal/DistrictProgressWindow.h"

#include "Client/Bank/RewardClaim.h"
#include "Client/Rewards/ReceivedRewardWindow.h"
#include "Client/UI/Buttons/ButtonAnimation.h"
#include "Client/UI/Currency/MoneyViews.h"
#include "MetaNetwork/KeptCalls.h"
#include "Shared/User/Calls/Goals.h"
#include "Shared/User/Parts/UserDistrictGoals.h"
#include "Shared/User/User.h"
#include "WebContent/Content.h"

namespace Game
{
DESCRIBE_TYPE(DistrictProgressWindow, Window, FIELD(_titleDistrictLabel), FIELD(_countPercentLabel), FIELD(_moneyViews),
              FIELD(_districtRewardsScroller), FIELD(_districtGoalScroller));

void DistrictProgressWindow::Init()
{
    AtDispose([this] {
        _claim.Clear();
        _districtGoalScroller.Dispose();
        _districtRewardsScroller.Dispose();
    });
    _nextReward = -1;
    Localize(_titleDistrictLabel, InputParams().District->TitlePhrase);
    _moneyViews->Init({{std::string(Client().Content->UiSettings->SoftMoneyCode)}}).AddTo(Disposables());
    _districtRewardsScroller.Clicked()
        .Subscribe([this](const DistrictReward& reward) { Take(reward); })
        .AddTo(Disposables());
    const Observable<> changed = Client().User->DistrictGoals().Updated();
    BetweenClicks(changed.SampleAtEndOfFrame(), GetSceneObject())
        .StartWith()
        .Subscribe([this] { Refresh(); })
        .AddTo(Disposables());
}

void DistrictProgressWindow::Refresh()
{
    const WebContent::Districts& district = *InputParams().District;
    const UserDistrictGoals& goals = Client().User->DistrictGoals();
    _countPercentLabel->SetText(Format("{0}%", goals.GetPercentCompletedGoalsInDistrict(district.Id)));

    std::vector<const WebContent::Goals*> listed;
    for (const WebContent::Goals& goal : district.DistrictGoalsResolve)
        listed.push_back(&goal);
    _districtGoalScroller.Init(std::move(listed));
    _districtRewardsScroller.Init(RewardsOf(district, goals, *Client().Content));
    const std::vector<DistrictReward>& rewards = _districtRewardsScroller.Models();
    const auto taken = std::ranges::count(rewards, RewardState::RewardTaken, &DistrictReward::State);
    if (std::exchange(_nextReward, static_cast<int>(taken)) != taken && taken < std::ssize(rewards))
        _districtRewardsScroller.SnapTo(_nextReward);
}

void DistrictProgressWindow::Take(const DistrictReward& reward)
{
    const int district = InputParams().District->Id;
    const std::string thing = KeptCalls::ThingOf(Calls::DistrictGetGoalReward, {district, reward.Info.Id});
    const auto claim = [district, id = reward.Info.Id] {
        return Client().User->DistrictGoals().GetGoalReward(district, id);
    };
    if (!RewardClaim::TellIfUnderWay(thing) && !_claim.IsActive())
        _claim = ClaimReward(reward.Info, _moneyViews, WindowCoinsFlyEffectType::DistrictGoals, claim, thing);
}
}
