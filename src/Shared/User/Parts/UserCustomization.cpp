#include "Shared/User/Parts/UserCustomization.h"

#include "Engine/Base/Format.h"
#include "Shared/User/Calls/Garage.h"
#include "Shared/User/Diff.h"
#include "Shared/User/ListPolicies.h"
#include "Shared/User/Parts/UserMoney.h"
#include "Shared/User/PlayerRules.h"

namespace Game
{
namespace
{
UserCustomization::Bike ToBike(const CustomizationDiff::Bike& entry)
{
    if (!entry.colors || !entry.slotsColors)
        throw std::invalid_argument(
            Format("expected \"colors\" and \"slotsColors\" in the entry of bike {0}", entry.id));
    UserCustomization::Bike bike{
        .Id = entry.id,
        .SlotsColors = {entry.slotsColors->slot1, entry.slotsColors->slot2, entry.slotsColors->slot3},
        .FlagId = entry.flagId,
        .FlagDisabled = entry.flagDisabled};
    for (const IdEntry& color : *entry.colors)
        bike.Colors.push_back({color.id});
    return bike;
}
}

UserCustomization::UserCustomization(const UserServices& services, const IUserMoney& money)
    : UserPart(services, &Diff::customization), _money(money), _nitro(services, money)
{
}

void UserCustomization::Apply(const CustomizationDiff& section)
{
    Rebuild(_bikes, section.bikes, WhenAbsent::Keep, ToBike);
    Rebuild(_availableFlags, section.flags, WhenAbsent::Keep, [](const IdEntry& entry) { return Flag{entry.id}; });
    if (section.nitro)
        _nitro.Apply(*section.nitro);
    if (section.bikes || section.flags || section.nitro)
        _updated.Execute();
}

const UserCustomization::Bike* UserCustomization::FindBike(int bikeId) const
{
    const auto found = std::ranges::find(_bikes, bikeId, &Bike::Id);
    return found == _bikes.end() ? nullptr : &*found;
}

RpcCall UserCustomization::BuyBikeCustomizationColor(int bikeId, int colorId)
{
    const std::optional<Price> price = PlayerRules::ColorPrice(_content, bikeId, colorId);
    return CallIf(!OwnsColor(bikeId, colorId) && price && _money.CanSpend(*price), Calls::CustomColorBuy,
                  {bikeId, colorId}, {"motopaint_purchase", Format("moto_{0}/paint_{1}", bikeId, colorId)});
}

RpcCall UserCustomization::SetBikeCustomizationColor(int bikeId, int bikeSlotId, int colorId)
{
    return CallIf(
        OwnsColor(bikeId, colorId), Calls::CustomColorSet, {bikeId, colorId, bikeSlotId},
        {"custom_color_set", Format("BikeId[{0}] BikeSlotId[{1}] ColorId[{2}]", bikeId, bikeSlotId, colorId)});
}

RpcCall UserCustomization::BuyBikeCustomizationFlag(int flagId)
{
    const WebContent::CustomFlags* flag = _content.CustomFlags.Find(flagId);
    return CallIf(flag && !OwnsFlag(flagId) && _money.CanSpend(PriceOf(flag->PricesResolve)), Calls::CustomFlagBuy,
                  {flagId}, {"motoflag_purchase", std::to_string(flagId)});
}

RpcCall UserCustomization::SetBikeCustomizationFlag(int bikeId, int flagId)
{
    return CallIf(OwnsFlag(flagId), Calls::CustomFlagSet, {bikeId, flagId},
                  {"custom_flag_set", Format("BikeId[{0}] FlagId[{1}]", bikeId, flagId)});
}

RpcCall UserCustomization::DisableBikeCustomizationFlag(int bikeId)
{
    return Call(Calls::CustomFlagDisable, {bikeId}, {"custom_flag_set", Format("BikeId[{0}] FlagId[null]", bikeId)});
}

bool UserCustomization::OwnsColor(int bikeId, int colorId) const
{
    const Bike* bike = FindBike(bikeId);
    return bike && std::ranges::count(bike->Colors, colorId, &Color::Id) > 0;
}

bool UserCustomization::OwnsFlag(int flagId) const
{
    return std::ranges::count(_availableFlags, flagId, &Flag::Id) > 0;
}
}
