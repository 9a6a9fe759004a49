#pragma once

// Balances, and the adverts that add to them.

#include "Shared/User/Sections/Common.h"

namespace Game
{
struct MoneyDiff
{
    RECORD(MoneyDiff)
    struct Money
    {
        RECORD(Money)
        std::string code;
        /// The new balance, not the change.
        int amount = 0;
    };
    OptionalList<Money> money;
};

struct BankDiff
{
    RECORD(BankDiff)
    bool isPayer = false;
};

struct VideoAdsDiff
{
    RECORD(VideoAdsDiff)
    int64_t adSeenTime = 0;
    /// When the two daily sums were last reset.
    int64_t adCheckTime = 0;
    int adSoftCurrencyReward = 0;
    int adStyleCurrencyReward = 0;
};
}
