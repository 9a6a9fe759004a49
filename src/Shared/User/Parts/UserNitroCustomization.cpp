/*
 * Tracks which nitro looks are owned and which three each bike wears. The constructor gives every
 * bike the default looks and counts those as owned, so both lists are usable before any server
 * data arrives. `Apply` then overwrites the worn looks of the bikes named and adds newly owned
 * ones. Buying and setting only send calls, each after a local ownership check.
 */
#include "Shared/User/Parts/UserNitroCustomization.h"

#include "Shared/User/Calls/Garage.h"
#include "Shared/User/ListPolicies.h"
#include "Shared/User/Parts/UserMoney.h"
#include "Shared/User/PlayerRules.h"
#include "Shared/User/Sections/Common.h"

namespace Game
{
void UserNitroCustomization::NitroEquipped::Set(const NitroCustomizationDTO::Used& looks)
{
    _fireColorId.SetValue(looks.fireColor);
    _traceShapeId.SetValue(looks.traceShape);
    _traceColorId.SetValue(looks.traceColor);
}

UserNitroCustomization::UserNitroCustomization(const UserServices& services, const IUserMoney& money)
    : IUserModel(services), _money(money)
{
    const NitroCustomizationDTO::Used defaults = PlayerRules::DefaultNitroLooks(_content);
    for (const WebContent::Bikes& bike : _content.Bikes)
        _nitroEquippedModels.emplace_back(bike.Id).Set(defaults);
    for (const int id : {defaults.fireColor, defaults.traceShape, defaults.traceColor})
        _nitroAvailableModels.Add({id});
}

void UserNitroCustomization::Apply(const NitroCustomizationDTO& looks)
{
    for (const NitroCustomizationDTO::Used& entry : EntriesOrNone(looks.usedNitro))
    {
        // Entries for bikes outside the game data are dropped; bikes that the section doesn't name
        // keep their looks.
        const auto equipped = std::ranges::find(_nitroEquippedModels, entry.bikeId, &NitroEquipped::BikeId);
        if (equipped != _nitroEquippedModels.end())
            equipped->Set(entry);
    }
    // Matched by id, so a default look that the server also lists isn't added twice.
    AppendMissing(
        _nitroAvailableModels, looks.availableNitro,
        [](const NitroAvailable& look, const IdEntry& entry) { return look.Id == entry.id; },
        [](const IdEntry& entry) { return NitroAvailable{entry.id}; });
    _updated.Execute();
}

RpcCall UserNitroCustomization::BuyNitroCustomization(int nitroCustomId)
{
    const WebContent::CustomNitro* look = _content.CustomNitro.Find(nitroCustomId);
    // `look` is null for an id that the game data lacks, so it must be tested before its price is
    // read.
    return CallIf(!IsOwned(nitroCustomId) && look && _money.CanSpend(PriceOf(look->PricesResolve)),
                  Calls::NitroBuyCustomization, {nitroCustomId});
}

RpcCall UserNitroCustomization::SetNitroCustomization(int bikeId, int nitroCustomId)
{
    // The default looks pass this test from the start, because the constructor put them among the
    // owned ones.
    return CallIf(IsOwned(nitroCustomId), Calls::NitroSetCustomization, {bikeId, nitroCustomId});
}

bool UserNitroCustomization::IsOwned(int nitroCustomId) const
{
    return std::ranges::count(_nitroAvailableModels, nitroCustomId, &NitroAvailable::Id) > 0;
}
}
