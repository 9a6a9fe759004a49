/*
 * Answers questions about one upgradable slot by asking the user's state and the content anew each
 * time, so a model holds no level or price that could go stale. Nearly every answer branches on
 * IsNitro, because nitro keeps its levels, prices and upgrade call apart from the other slots.
 * GetState and MaxLevel both rest on HasLevel, which tells whether the content has a record for a
 * level.
 */
#include "Client/UI/Garage/BikeSlotModel.h"

#include "Shared/User/Parts/NitroModel.h"
#include "Shared/User/Parts/UserBikes.h"
#include "Shared/User/Parts/UserMoney.h"
#include "Shared/User/Parts/UserNitro.h"
#include "Shared/User/PlayerRules.h"
#include "Shared/User/User.h"
#include "WebContent/Content.h"

namespace Game
{
BikeSlotModel::BikeSlotModel(Ref<User> user, const Content& content, int bikeId, std::string slotCode)
    : _user(user), _content(&content), _bikeId(bikeId), _slotCode(std::move(slotCode))
{
}

std::vector<BikeSlotModel> BikeSlotModel::AllOf(Ref<User> user, const Content& content, int bikeId)
{
    std::vector<BikeSlotModel> models;
    if (content.Bikes.At(bikeId).IsNitroActive)
        models.emplace_back(user, content, bikeId, std::string(PlayerRules::NitroSlotCode));
    for (const WebContent::BikeSlots& slot : content.BikeSlots)
    {
        const bool hasLevels = std::ranges::any_of(
            content.BikeSlotLevels, [&](const auto& level) { return level.Bike == bikeId && level.Slot == slot.Code; });
        // Nitro is left out here because the bike's own flag has already decided on it above;
        // otherwise it could be listed twice.
        if (hasLevels && !slot.Hidden && slot.Code != PlayerRules::NitroSlotCode)
            models.emplace_back(user, content, bikeId, std::string(slot.Code));
    }
    return models;
}

bool BikeSlotModel::IsNitro() const
{
    return _slotCode == PlayerRules::NitroSlotCode;
}

std::string BikeSlotModel::TitlePhrase() const
{
    const WebContent::BikeSlots* slot = _content->BikeSlots.Find(_slotCode);
    return slot ? std::string(slot->TitlePhrase) : _slotCode;
}

int BikeSlotModel::Level() const
{
    return IsNitro() ? _user->Nitro().FindNitroModel(_bikeId)->Level().Value()
                     : _user->Bikes().GetBikeSlotLevelNumber(_bikeId, _slotCode);
}

bool BikeSlotModel::HasLevel(int level) const
{
    return IsNitro() ? PlayerRules::FindNitroLevel(*_content, _bikeId, level) != nullptr
                     : PlayerRules::FindSlotLevel(*_content, _bikeId, _slotCode, level) != nullptr;
}

int BikeSlotModel::MaxLevel() const
{
    // Climbs from the current level to the first one without a record. At level 3, with records
    // for 4 and 5 but not 6, the result is 5.
    int level = Level();
    while (HasLevel(level + 1))
        ++level;
    return level;
}

UpgradeState BikeSlotModel::GetState() const
{
    // Comes before the money, because at the last level there is no next price to compare with.
    if (!HasLevel(Level() + 1))
        return UpgradeState::MaxLevelReached;
    const bool isAllowed = _user->Bikes().IsBikeAlreadyBought(_bikeId) && _user->Money().CanSpend(GetPrices());
    return isAllowed ? UpgradeState::UpgradeAllowed : UpgradeState::NotEnoughMoney;
}

Price BikeSlotModel::GetPrices() const
{
    if (!IsNitro())
        return _user->Bikes().GetBikeSlotLevelUpgradePrices(_bikeId, _slotCode);
    const WebContent::NitroProgressionSettings* next = _user->Nitro().NextLevelContent(_bikeId);
    // Without a next level the price is empty, not an error.
    return next ? PriceOf(next->PricesResolve) : Price();
}

RpcCall BikeSlotModel::Upgrade() const
{
    return IsNitro() ? _user->Nitro().UpgradeNitroLevel(_bikeId) : _user->Bikes().UpgradeBikeSlot(_bikeId, _slotCode);
}
}
