/*
 * Declares the player's owned garages, filled from the server's sections, and the call that buys
 * another.
 */
#pragma once

#include "Engine/Reactive/ReactiveCollection.h"
#include "Shared/User/Sections/Garage.h"
#include "Shared/User/UserPart.h"

namespace Game
{
class UserGarages final : public UserPart<GaragesDiff>
{
public:
    struct Garage
    {
        std::string Code;
    };

    UserGarages(const UserServices& services, const IUserMoney& money);

    /// Those that the player owns.
    const ReactiveCollection<Garage>& AvailableGarages() const { return _availableGarages; }
    // Held back if the garage is owned, the price set is unknown or the money is short.
    RpcCall BuyGarage(const std::string& garageCode, int garagePriceSetId, const RpcAnalyticsData& analyticsData = {});

private:
    void Apply(const GaragesDiff& section) override;

    // Held by reference, so it must outlive this object.
    const IUserMoney& _money;
    ReactiveCollection<Garage> _availableGarages;
};
}
