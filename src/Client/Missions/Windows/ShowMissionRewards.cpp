#include "Client/Missions/Windows/ShowMissionRewards.h"

#include "Client/UI/Currency/MetaMoneyView.h"
#include "Client/UI/Currency/MoneyViews.h"
#include "Client/UI/Rewards/CoinsFlyImageEffectWindow.h"

namespace Game
{
WindowLease<MissionRewardsWindow> ShowMissionRewards(Ref<IWindowManager> windows, Ref<MoneyViews> money,
                                                     MissionRewardsWindowParams params, DisposableGroup& owner)
{
    const std::string code = params.Rewards.at(0).MoneyCode;
    params.SoftMoneyView = money ? money->GetMoneyViewOfCode(code) : nullptr;
    const auto window = windows->Show<MissionRewardsWindow>(std::move(params));
    const auto flyCoins = [windows, money, code] {
        if (money)
            windows->Show<CoinsFlyImageEffectWindow>({money, {code}, WindowCoinsFlyEffectType::HUD});
    };
    window->OnAddReward().Subscribe(flyCoins).AddTo(owner);
    return window;
}

void ShowMissionRewards(Ref<IWindowManager> windows, Ref<MoneyViews> money, std::string titleCode,
                        std::vector<MissionRewardLine> lines, DisposableGroup& owner, std::function<void()> onClosed)
{
    const auto window = ShowMissionRewards(
        windows, money, {.MissionTitleCode = std::move(titleCode), .Rewards = std::move(lines)}, owner);
    window.OnClosed().Subscribe(std::move(onClosed)).AddTo(owner);
    window.AddTo(owner);
}
}
