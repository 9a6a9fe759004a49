/*
 * Lists the data fields of currencies, exchange rates and garage prices, and computes what a
 * shortfall costs.
 */
#include "WebContent/Records/MoneyRecords.h"

#include <utility>

namespace Game::WebContent
{
DESCRIBE(Money, FIELD(Code), FIELD(Title), FIELD(Description), FIELD(CanBeNegative), FIELD(Preset),
         FIELD(MiningDescriptionCode));
DESCRIBE(MoneyExchanges, FIELD(Id), FIELD(SourceAmount), FIELD(TargetMoneyCode), FIELD(SourceMoneyCode),
         FIELD(TargetAmount));
DESCRIBE(Garages, FIELD(Code), FIELD(Title), FIELD(Description), FIELD(TitlePhrase), FIELD(DescriptionPhrase));
DESCRIBE(GaragePriceSets, FIELD(Id), FIELD(GarageCode));
DESCRIBE(GaragePrices, FIELD(Id), FIELD(MoneyAmount), FIELD(GaragePriceSetId), FIELD(MoneyCode));

const MoneyExchanges* Money::Exchange() const
{
    return Exchanges.First();
}

// The text "null" counts as no phrase, just like an empty code.
bool Money::HasMiningHint() const
{
    return !MiningDescriptionCode.empty() && MiningDescriptionCode != "null";
}

std::optional<int32_t> MoneyExchanges::SourceAmountFor(int32_t wanted) const
{
    // Keeps the division below from dividing by zero.
    if (TargetAmount <= 0 || SourceAmount < 0)
        return std::nullopt;
    // Adding `TargetAmount - 1` rounds up: if 10 buy 3, then 7 wanted cost (70 + 2) / 3 = 24. The
    // product needs 64 bits.
    const int64_t cost = (int64_t{std::max(wanted, 1)} * SourceAmount + TargetAmount - 1) / TargetAmount;
    if (!std::in_range<int32_t>(cost))
        return std::nullopt;
    return static_cast<int32_t>(cost);
}
}
