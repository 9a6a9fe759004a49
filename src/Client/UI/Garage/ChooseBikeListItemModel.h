#pragma once

#include "Engine/Base/EnumDesc.h"
#include "Engine/Base/Ref.h"
#include "Runtime/Game.h"
#include "Shared/User/RewardMoney.h"

namespace Game
{
class Content;
class User;

namespace WebContent
{
struct Bikes;
}

enum class BikeOfferState
{
    Locked, ///< not owned, and the player can pay
    Available,
    Equipped,
    CantBuy,
};
DESCRIBE_ENUM(BikeOfferState, Locked, Available, Equipped, CantBuy)

/// One bike of the garage's list, as the player's state has it at the moment of asking.
class ChooseBikeListItemModel
{
public:
    ChooseBikeListItemModel() = default;
    ChooseBikeListItemModel(Ref<User> user, const WebContent::Bikes& bike) : _user(user), _bike(&bike) {}

    /// All that can be shown, the owned ones first and then by their order. A hidden bike is among them once it is won.
    static std::vector<ChooseBikeListItemModel> Listed(Ref<User> user, const Content& content);
    /// The ids of the bikes that the player lacks and can pay, by the first part of the price, the cheapest first.
    static std::vector<int> Affordable(const std::vector<ChooseBikeListItemModel>& models);

    const WebContent::Bikes& BikeContent() const { return *_bike; }
    int Id() const;
    Price Prices() const;
    bool IsBikeBought() const;
    BikeOfferState GetState() const;

private:
    Ref<User> _user;
    const WebContent::Bikes* _bike = nullptr;
};
}
