#include "Client/Missions/Windows/ShowMissionRewards.h"

#include "Client/UI/Currency/MetaMoneyView.h"
#include "Client/UI/Currency/MoneyViews.h"
#include "Client/UI/Rewards/CoinsFlyImageEffectWindow.h"

namespace Game
{
void ShowMissionRewards(Ref<IWindowManager> windows, Ref<MoneyViews> money, std::string titleCode,
                        std::vector<MissionRewardLine> lines, DisposableGroup& owner, std::function<void()> onClosed)
{
    const std::string code = lines.at(0).MoneyCode;
    const auto window =
        windows->Show<MissionRewardsWindow>({.MissionTitleCode = std::move(titleCode),
                                             .Rewards = std::move(lines),
                                             .SoftMoneyView = money ? money->GetMoneyViewOfCode(code) : nullptr});
    const auto flyCoins = [windows, money, code] {
        if (money)
            windows->Show<CoinsFlyImageEffectWindow>({money, {code}, WindowCoinsFlyEffectType::HUD});
    };
    window->OnAddReward().Subscribe(flyCoins).AddTo(owner);
    window.OnClosed().Subscribe(std::move(onClosed)).AddTo(owner);
    window.AddTo(owner);
}
}
