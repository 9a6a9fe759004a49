/*
 * Lists the members of the balance, payer and advert records; only the balances form a list.
 */
#include "Shared/User/Sections/Money.h"

namespace Game
{
DESCRIBE(MoneyDiff::Money, FIELD(code), FIELD(amount));
DESCRIBE(MoneyDiff, FIELD(money));
DESCRIBE(BankDiff, FIELD(isPayer));
DESCRIBE(VideoAdsDiff, FIELD(adSeenTime), FIELD(adCheckTime), FIELD(adSoftCurrencyReward),
         FIELD(adStyleCurrencyReward));
}
