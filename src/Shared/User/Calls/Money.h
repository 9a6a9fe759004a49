/*
 * Ties the money exchange and video advert calls to their parameter records.
 */
#pragma once

// The bank and adverts.

#include "Shared/User/Calls/RemoteCall.h"

namespace Game
{
// Asking for 500 of the target money means `targetAmount` is 500; the cost in source money is not
// part of the request.
struct MoneyExchangeRpcParameters
{
    RECORD(MoneyExchangeRpcParameters)
    std::string sourceMoneyCode;
    std::string targetMoneyCode;
    int targetAmount = 0;
};

struct AdvertCustomData
{
    RECORD(AdvertCustomData)
    std::string currency;
    /// What the advert adds to the reward.
    int baseAmount = 0;
};

namespace Calls
{
inline constexpr RemoteCall<MoneyExchangeRpcParameters> MoneyExchange{"money_exchange"};
inline constexpr RemoteCall<EmptyRpcParameters> VideoAdRefresh{"video_ad_refresh"};
inline constexpr RemoteCall<AdvertCustomData> VideoAdReward{"video_ad_reward"};
}
}
