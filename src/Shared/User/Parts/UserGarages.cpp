/*
 * Keeps the list of owned garages and checks a purchase before sending it.
 */
#include "Shared/User/Parts/UserGarages.h"

#include "Shared/User/Calls/Garage.h"
#include "Shared/User/Diff.h"
#include "Shared/User/ListPolicies.h"
#include "Shared/User/Parts/UserMoney.h"
#include "WebContent/Content.h"

namespace Game
{
UserGarages::UserGarages(const UserServices& services, const IUserMoney& money)
    : UserPart(services, &Diff::garages), _money(money)

{
}

void UserGarages::Apply(const GaragesDiff& section)
{
    // A section without the list keeps the garages already known, and `Updated` is raised only if
    // `Rebuild` reports true.
    if (Rebuild(_availableGarages, section.availableGarages, WhenAbsent::Keep,
                [](const CodeEntry& entry) { return Garage{entry.code}; }))
        _updated.Execute();
}

RpcCall UserGarages::BuyGarage(const std::string& garageCode, int garagePriceSetId,
                               const RpcAnalyticsData& analyticsData)
{
    const bool isOwned = std::ranges::count(_availableGarages, garageCode, &Garage::Code) > 0;
    const WebContent::GaragePriceSets* priceSet = _content.GaragePriceSets.Find(garagePriceSetId);
    // The order matters: the price set is tested for null before its prices are read. A garage
    // already owned or a price beyond the player's money stops the purchase.
    return CallIf(!isOwned && priceSet && _money.CanSpend(PriceOf(priceSet->GaragePrices)), Calls::GarageBuy,
                  {garageCode, garagePriceSetId}, analyticsData);
}
}
