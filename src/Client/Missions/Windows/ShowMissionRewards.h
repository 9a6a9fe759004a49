#pragma once

#include "Client/Missions/Windows/MissionRewardsWindow.h"

namespace Game
{
class MoneyViews;

/// Shows what a mission of the city has paid. The first line's balance waits meanwhile, and its money flies there when
/// the player leaves the window. `money` may be none; ending `owner` closes the window without `onClosed`.
void ShowMissionRewards(
    Ref<IWindowManager> windows, Ref<MoneyViews> money, std::string titleCode, std::vector<MissionRewardLine> lines,
    DisposableGroup& owner, std::function<void()> onClosed = [] {});
}
