#pragma once

#include "Shared/User/RewardMoney.h"

namespace Game
{
/// One part of what a mission pays, such as its time bonus.
struct MissionRewardLine
{
    /// A phrase key.
    std::string TitleCode;
    std::string MoneyCode;
    int MoneyAmount = 0;

    bool operator==(const MissionRewardLine&) const = default;
};

/// One sum for each currency, in the order in which they first occur.
std::vector<RewardMoney> TotalsOf(const std::vector<MissionRewardLine>& lines);

/// An advert pays in one currency, that of the first line. Those lines are multiplied, and their fractions cut off.
std::vector<MissionRewardLine> AfterAdvert(std::vector<MissionRewardLine> lines, float multiplier);
}
