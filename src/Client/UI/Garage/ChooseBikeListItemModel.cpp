/*
 * Decides which bikes the garage lists, in what order, and what state each is in. A model keeps
 * only references to the user and the bike's record, so ownership and state are worked out on each
 * call, and the record must outlive the model.
 */
#include "Client/UI/Garage/ChooseBikeListItemModel.h"

#include "Client/Player/BikePreset.h"
#include "Engine/Scene/Catalogue.h"
#include "Shared/User/Parts/UserBikes.h"
#include "Shared/User/Parts/UserMoney.h"
#include "Shared/User/User.h"
#include "WebContent/Content.h"

namespace Game
{
namespace
{
bool CanBeShown(const WebContent::Bikes& bike)
{
    if (std::string_view(bike.Preset).empty())
        return false;
    // Waits until the preset has loaded, so Listed blocks for each bike that gets this far.
    const std::shared_ptr<AssetLoad> load = Catalogue::Load(bike.Preset);
    load->Wait();
    const Ref<BikePreset> preset = load->Get<BikePreset>();
    return preset && preset->IsFitForGarage();
}
}

std::vector<ChooseBikeListItemModel> ChooseBikeListItemModel::Listed(Ref<User> user, const Content& content)
{
    std::vector<ChooseBikeListItemModel> models;
    for (const WebContent::Bikes& bike : content.Bikes)
        if ((!bike.IsHidden || user->Bikes().IsBikeAlreadyBought(bike.Id)) && CanBeShown(bike))
            models.emplace_back(user, bike);
    // False sorts before true, so owned bikes lead: owned ones of order 5 and 2 and an unowned one
    // of order 1 come out as 2, 5, 1.
    std::ranges::stable_sort(
        models, {}, [](const auto& model) { return std::pair(!model.IsBikeBought(), model.BikeContent().Order); });
    return models;
}

std::vector<int> ChooseBikeListItemModel::Affordable(const std::vector<ChooseBikeListItemModel>& models)
{
    std::multimap<int, int> idsByAmount;
    // Locked means not owned but payable. The map sorts by amount and keeps equal amounts in list
    // order.
    for (const ChooseBikeListItemModel& model : models)
        if (const Price price = model.Prices(); model.GetState() == BikeOfferState::Locked)
            idsByAmount.emplace(price.empty() ? 0 : price.front().Amount, model.Id());
    std::vector<int> ids;
    for (const auto& [amount, id] : idsByAmount)
        ids.push_back(id);
    return ids;
}

int ChooseBikeListItemModel::Id() const
{
    return _bike->Id;
}

Price ChooseBikeListItemModel::Prices() const
{
    return PriceOf(_bike->BikePrices);
}

bool ChooseBikeListItemModel::IsBikeBought() const
{
    return _user->Bikes().IsBikeAlreadyBought(Id());
}

BikeOfferState ChooseBikeListItemModel::GetState() const
{
    // Equipped is tested first, as an equipped bike that is owned would otherwise count as
    // Available.
    if (_user->Bikes().EquippedBikeId().Value() == Id())
        return BikeOfferState::Equipped;
    if (IsBikeBought())
        return BikeOfferState::Available;
    return _user->Money().CanSpend(Prices()) ? BikeOfferState::Locked : BikeOfferState::CantBuy;
}
}
