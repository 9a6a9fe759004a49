/*
 * Describes the exchange and advert records for JSON.
 */
#include "Shared/User/Calls/Money.h"

namespace Game
{
DESCRIBE(MoneyExchangeRpcParameters, FIELD(sourceMoneyCode), FIELD(targetMoneyCode), FIELD(targetAmount));
DESCRIBE(AdvertCustomData, FIELD(currency), FIELD(baseAmount));
}
