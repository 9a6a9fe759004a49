#pragma once

#include "Client/Missions/Windows/MissionRewardsWindow.h"

namespace Game
{
class MoneyViews;

/// Shows what a mission pays. The first line's balance waits meanwhile, and its money flies there when the player has
/// left the window and the pay has come. `money` may be none. The caller keeps the window.
WindowLease<MissionRewardsWindow> ShowMissionRewards(Ref<IWindowManager> windows, Ref<MoneyViews> money,
                                                     MissionRewardsWindowParams params, DisposableGroup& owner);

/// Shows what a mission of the city has paid. Ending `owner` closes the window without `onClosed`.
void ShowMissionRewards(
    Ref<IWindowManager> windows, Ref<MoneyViews> money, std::string titleCode, std::vector<MissionRewardLine> lines,
    std::shared_ptr<RewardClaim> claim, DisposableGroup& owner, std::function<void()> onClosed = [] {});
}
