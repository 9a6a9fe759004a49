/*
 * Subtracts what adverts have already paid today from the daily limit of the matching currency.
 */
#include "Shared/User/AdvertLimits.h"

#include "Shared/User/Sections/Money.h"
#include "WebContent/Content.h"

#include <algorithm>

namespace Game
{
int AdvertBonusLeft(const Content& content, const VideoAdsDiff& today, std::string_view moneyCode)
{
    const WebContent::VideoAdSettings& limits = *content.VideoAdSettings;
    // Never negative: with a limit of 500 and 620 already paid, the result is 0 rather than -120.
    if (moneyCode == content.UiSettings->SoftMoneyCode)
        return std::max(limits.SoftCurrencyRewardDailyLimit - today.adSoftCurrencyReward, 0);
    if (moneyCode == content.UiSettings->LikeMoneyCode)
        return std::max(limits.StyleCurrencyRewardDailyLimit - today.adStyleCurrencyReward, 0);
    return 0;
}
}
