#include "Client/Missions/Windows/MissionRewardLine.h"

#include <algorithm>

namespace Game
{
std::vector<RewardMoney> TotalsOf(const std::vector<MissionRewardLine>& lines)
{
    std::vector<RewardMoney> totals;
    for (const MissionRewardLine& line : lines)
    {
        const auto total = std::ranges::find(totals, line.MoneyCode, &RewardMoney::Code);
        if (total == totals.end())
            totals.push_back({line.MoneyCode, line.MoneyAmount});
        else
            total->Amount += line.MoneyAmount;
    }
    return totals;
}

std::vector<MissionRewardLine> AfterAdvert(std::vector<MissionRewardLine> lines, float multiplier)
{
    for (MissionRewardLine& line : lines)
        if (line.MoneyCode == lines.front().MoneyCode)
            line.MoneyAmount = static_cast<int>(multiplier * static_cast<float>(line.MoneyAmount));
    return lines;
}
}
