#include "Shared/User/Parts/UserBikes.h"

#include "Engine/Base/Format.h"
#include "Shared/User/Calls/Garage.h"
#include "Shared/User/Diff.h"
#include "Shared/User/ListPolicies.h"
#include "Shared/User/Parts/UserMoney.h"
#include "Shared/User/PlayerRules.h"

namespace Game
{
UserBikes::UserBikes(const UserServices& services, const IUserMoney& money)
    : UserPart(services, &Diff::bikes), _money(money)

{
}

void UserBikes::Apply(const BikesDiff& section)
{
    _ownBikeId = section.equippedBikeId;
    _equippedBikeId.SetValue(_lentBikeId.value_or(_ownBikeId));
    Rebuild(_availableBikes, section.availableBikes, WhenAbsent::Keep,
            [](const IdEntry& entry) { return Bike{entry.id}; });
    Synchronise(
        _slots, section.slots, WhenAbsent::Keep,
        [](const auto& slot, const auto& entry) {
            return slot->_bikeId == entry.bikeId && slot->_slotCode == entry.slotCode;
        },
        [](const auto& entry) { return std::make_shared<BikeSlot>(entry.bikeId, entry.slotCode, entry.level); },
        [](const auto& slot, const auto& entry) { slot->_level.SetValue(entry.level); });
    _updated.Execute();
}

void UserBikes::SetLentBikeId(std::optional<int> bikeId)
{
    _lentBikeId = bikeId;
    _equippedBikeId.SetValue(bikeId.value_or(_ownBikeId));
}

RpcCall UserBikes::EquipBike(int bikeId)
{
    return CallIf(bikeId != _equippedBikeId.Value(), Calls::BikeEquip, {bikeId});
}

RpcCall UserBikes::BuyBike(int bikeId, const RpcAnalyticsData& analyticsData, bool force)
{
    return CallIf(force || CanBuyBike(bikeId), Calls::BikeBuy, {bikeId, force}, analyticsData);
}

bool UserBikes::IsBikeAlreadyBought(int bikeId) const
{
    return std::ranges::count(_availableBikes, bikeId, &Bike::Id) > 0;
}

bool UserBikes::CanBuyBike(int bikeId) const
{
    const WebContent::Bikes* bike = _content.Bikes.Find(bikeId);
    return bike && !IsBikeAlreadyBought(bikeId) && _money.CanSpend(PriceOf(bike->BikePrices));
}

RpcCall UserBikes::UpgradeBikeSlot(int bikeId, const std::string& slotCode)
{
    const int nextLevel = GetBikeSlotLevelNumber(bikeId, slotCode) + 1;
    return CallIf(CanUpgradeBikeSlot(bikeId, slotCode), Calls::BikeUpgrade, {bikeId, slotCode},
                  {"bike_upgrade", Format("{0}_{1}_{2}", bikeId, slotCode, nextLevel)});
}

int UserBikes::GetBikeSlotLevelNumber(int bikeId, std::string_view slotCode) const
{
    for (const auto& slot : _slots)
        if (slot->BikeId() == bikeId && slot->SlotCode() == slotCode)
            return slot->Level().Value();
    return PlayerRules::FirstLevel;
}

Price UserBikes::GetBikeSlotLevelUpgradePrices(int bikeId, std::string_view slotCode) const
{
    const auto* next =
        PlayerRules::FindSlotLevel(_content, bikeId, slotCode, GetBikeSlotLevelNumber(bikeId, slotCode) + 1);
    return next ? PlayerRules::SlotLevelPrice(*next) : Price();
}

bool UserBikes::CanUpgradeBikeSlot(int bikeId, std::string_view slotCode) const
{
    return GetUpgradeBikeSlotError(bikeId, slotCode) == UpgradeBikeSlotError::Available;
}

UpgradeBikeSlotError UserBikes::GetUpgradeBikeSlotError(int bikeId, std::string_view slotCode) const
{
    const WebContent::Bikes* bike = _content.Bikes.Find(bikeId);
    if (!bike || !IsBikeAlreadyBought(bikeId))
        return UpgradeBikeSlotError::Internal;
    const auto* next =
        PlayerRules::FindSlotLevel(_content, bikeId, slotCode, GetBikeSlotLevelNumber(bikeId, slotCode) + 1);
    if (!next)
        return UpgradeBikeSlotError::Maximum;
    if (!_money.CanSpend(PlayerRules::SlotLevelPrice(*next)))
        return UpgradeBikeSlotError::NotAffordable;
    return PlayerRules::HasSlot(*bike, slotCode) ? UpgradeBikeSlotError::Available : UpgradeBikeSlotError::Internal;
}
}
