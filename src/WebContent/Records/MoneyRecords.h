#pragma once

#include "WebContent/ContentValues.h"

#include <optional>

namespace Game::WebContent
{
struct GaragePriceSets;
struct GaragePrices;
struct MoneyExchanges;

/// A currency.
struct Money : ContentRecord
{
    RECORD(Money)
    ContentText Code;
    ContentText Title;
    ContentText Description;
    bool CanBeNegative = false;        ///< spending is never refused
    ContentText Preset;                ///< address
    ContentText MiningDescriptionCode; ///< phrase on how to earn it

    ChildList<MoneyExchanges> Exchanges;

    /// The rate at which a shortfall of this currency is covered; null if it cannot be bought.
    const MoneyExchanges* Exchange() const;
    /// Whether `MiningDescriptionCode` names a phrase.
    bool HasMiningHint() const;
};

/// `SourceAmount` of one currency buy `TargetAmount` of another.
struct MoneyExchanges : ContentRecord
{
    RECORD(MoneyExchanges)
    int32_t Id = 0;
    int32_t SourceAmount = 0;
    ContentText TargetMoneyCode;
    ContentText SourceMoneyCode;
    int32_t TargetAmount = 0;

    /// What `wanted` units of the target currency cost (at least one unit is bought), rounded up.
    /// None if this rate sells nothing or the cost is beyond any balance.
    std::optional<int32_t> SourceAmountFor(int32_t wanted) const;
};

/// A garage in the city, which its building names by code.
struct Garages : ContentRecord
{
    RECORD(Garages)
    ContentText Code;
    ContentText Title;
    ContentText Description;
    ContentText TitlePhrase;
    ContentText DescriptionPhrase;

    ChildList<WebContent::GaragePriceSets> GaragePriceSets;
};

/// One way to pay for a garage. A purchase names the first.
struct GaragePriceSets : ContentRecord
{
    RECORD(GaragePriceSets)
    int32_t Id = 0;
    ContentText GarageCode;

    ChildList<WebContent::GaragePrices> GaragePrices;
};

/// One currency of a garage's price.
struct GaragePrices : ContentRecord
{
    RECORD(GaragePrices)
    int32_t Id = 0;
    int32_t MoneyAmount = 0;
    int32_t GaragePriceSetId = 0;
    ContentText MoneyCode;
};
}
