#include "Client/Missions/Windows/ShowMissionRewards.h"

#include "Client/Bank/RewardClaim.h"
#include "Client/UI/Currency/MoneyViews.h"
#include "Client/UI/Rewards/CoinsFlyImageEffectWindow.h"

namespace Game
{
WindowLease<MissionRewardsWindow> ShowMissionRewards(Ref<IWindowManager> windows, Ref<MoneyViews> money,
                                                     MissionRewardsWindowParams params, DisposableGroup& owner)
{
    const std::string code = params.Rewards.at(0).MoneyCode;
    params.SoftMoneyView = money ? money->GetMoneyViewOfCode(code) : nullptr;
    const std::shared_ptr<RewardClaim> claim = params.Claim;
    const auto window = windows->Show<MissionRewardsWindow>(std::move(params));
    const auto celebrate = [windows, money, code] {
        if (money && money->GetSceneObject().IsActiveInScene())
            windows->Show<CoinsFlyImageEffectWindow>({money, {code}, WindowCoinsFlyEffectType::HUD});
        else
            RewardClaim::TellArrival();
    };
    // A late one is celebrated wherever the player is by then, so that outlasts the owner.
    const auto onLeft = [claim, celebrate] { std::ignore = claim->Celebrate(celebrate); };
    window->OnAddReward().Subscribe(onLeft).AddTo(owner);
    return window;
}

void ShowMissionRewards(Ref<IWindowManager> windows, Ref<MoneyViews> money, std::string titleCode,
                        std::vector<MissionRewardLine> lines, std::shared_ptr<RewardClaim> claim,
                        DisposableGroup& owner, std::function<void()> onClosed)
{
    const auto window = ShowMissionRewards(
        windows, money,
        {.MissionTitleCode = std::move(titleCode), .Rewards = std::move(lines), .Claim = std::move(claim)}, owner);
    window.OnClosed().Subscribe(std::move(onClosed)).AddTo(owner);
    window.AddTo(owner);
}
}
