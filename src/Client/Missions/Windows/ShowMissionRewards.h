#pragma once

#include "Client/Missions/Windows/MissionRewardsWindow.h"

namespace Game
{
class MoneyViews;

/// Shows what a mission has paid. The first line's balance waits meanwhile, and its money flies there when the player
/// leaves the window, unless `owner` has ended. `money` may be none. The caller keeps the window.
WindowLease<MissionRewardsWindow> ShowMissionRewards(Ref<IWindowManager> windows, Ref<MoneyViews> money,
                                                     MissionRewardsWindowParams params, DisposableGroup& owner);

/// The same for a mission of the city. Ending `owner` closes the window without `onClosed`.
void ShowMissionRewards(
    Ref<IWindowManager> windows, Ref<MoneyViews> money, std::string titleCode, std::vector<MissionRewardLine> lines,
    DisposableGroup& owner, std::function<void()> onClosed = [] {});
}
