/*
 * Keeps the nitro amount and level of every bike in the game data and offers the calls that change
 * them. The constructor builds all models once; `Apply` then only writes server values into them,
 * so pointers handed out earlier keep showing current data. The call methods write nothing to a
 * model here: they only ask the server. An upgrade is sent only for a bought bike with a next
 * level and enough money.
 */
#include "Shared/User/Parts/UserNitro.h"

#include "Shared/User/Calls/Garage.h"
#include "Shared/User/Diff.h"
#include "Shared/User/Parts/UserBikes.h"
#include "Shared/User/Parts/UserMoney.h"
#include "Shared/User/PlayerRules.h"

namespace Game
{
UserNitro::UserNitro(const UserServices& services, const IUserBikes& bikes, const IUserMoney& money)
    : UserPart(services, &Diff::nitro), _bikes(bikes), _money(money)
{
    for (const WebContent::Bikes& bike : _content.Bikes)
        _nitroModels.push_back(std::make_shared<NitroModel>(_content, bike.Id));
}

void UserNitro::Apply(const NitroDiff& section)
{
    for (const NitroDiff::Amount& entry : EntriesOrNone(section.nitroAmounts))
    {
        // An entry for a bike that the game data lacks is skipped, since no model is ever added
        // after construction.
        if (const std::shared_ptr<NitroModel> model = FindNitroModel(entry.bikeId))
        {
            model->_amount.SetValue(entry.amount);
            model->_level.SetValue(entry.levelNumber);
        }
    }
    _updated.Execute();
}

std::shared_ptr<NitroModel> UserNitro::FindNitroModel(int bikeId) const
{
    const auto found = std::ranges::find(_nitroModels, bikeId, &NitroModel::BikeId);
    return found == _nitroModels.end() ? nullptr : *found;
}

RpcCall UserNitro::SetNitroAmount(int bikeId, int nitroAmount)
{
    return Call(Calls::NitroSetAmount, {bikeId, nitroAmount});
}

RpcCall UserNitro::UpgradeNitroLevel(int bikeId)
{
    // Null for an unknown bike or at the last level, so `next` must be tested before it is
    // dereferenced below.
    const WebContent::NitroProgressionSettings* next = NextLevelContent(bikeId);
    return CallIf(_bikes.IsBikeAlreadyBought(bikeId) && next && HasEnoughMoney(*next), Calls::NitroUpgradeLevel,
                  {bikeId});
}

const WebContent::NitroProgressionSettings* UserNitro::NextLevelContent(int bikeId) const
{
    const std::shared_ptr<NitroModel> model = FindNitroModel(bikeId);
    // A model at level 2 looks up level 3.
    return model ? PlayerRules::FindNitroLevel(_content, bikeId, model->Level().Value() + 1) : nullptr;
}

bool UserNitro::HasEnoughMoney(const WebContent::NitroProgressionSettings& nextLevelContent) const
{
    return _money.CanSpend(PriceOf(nextLevelContent.PricesResolve));
}
}
