/*
 * Turns a reward into the phrases and picture that a window shows. `GetRewardInfoData` first picks
 * the alternative of `RewardModelBase` by the text in `RewardType`, and gives none if the record
 * it needs is not found. `Describe` then visits that alternative, and `Describer` fills in the
 * texts; what an alternative does not set stays empty, which windows can read as "not applicable".
 */
#include "Client/Rewards/BonusFactory.h"

#include "Shared/User/PlayerRules.h"
#include "WebContent/Content.h"

namespace Game
{
namespace
{
struct Describer
{
    void operator()(const MoneyRewardModel& money) const
    {
        // An unknown currency just leaves the name empty.
        if (const WebContent::Money* record = Data.Money.Find(money.MoneyCode))
            Info.NameReward = record->Title;
    }

    void operator()(const BikeStuntRewardModel& stunt) const
    {
        const WebContent::Stunts& record = Data.Stunts.At(stunt.StuntCode);
        Info.NameReward = record.Title;
        // A stunt without a category keeps both `Belonging` and the icon empty.
        if (const WebContent::StuntCategories* category = record.CategoryResolve())
        {
            Info.Belonging = category->TitlePhrase;
            Info.StuntCategoryIcon = category->Preset;
        }
    }

    void operator()(const BikeColorRewardModel& color) const
    {
        Info.NameReward = Data.CustomColors.At(color.ColorId).TitlePhrase;
        Info.Belonging = Data.Bikes.At(color.BikeId).Title;
    }

    void operator()(const BikeFlagRewardModel& flag) const
    {
        Info.NameReward = Data.CustomFlags.At(flag.FlagId).TitlePhrase;
    }

    void operator()(const BikeRewardModel& bike) const { Info.NameReward = Data.Bikes.At(bike.BikeId).TitlePhrase; }

    // It fills in nothing, but `std::visit` needs an overload for each alternative in order to
    // compile.
    void operator()(const BikeNitroRewardModel&) const {}

    const Content& Data;
    // Being a reference, it can be written to even by the const operators above.
    RewardInfoData& Info;
};
}

std::string RewardInfoData::MoneyCode() const
{
    const auto* money = std::get_if<MoneyRewardModel>(&Reward);
    return money ? money->MoneyCode : "";
}

std::optional<RewardInfoData> BonusFactory::GetRewardInfoData(const WebContent::DistrictGoalRewards& reward) const
{
    if (reward.RewardType == "color")
    {
        // The reward names only a colour; the offer found for it supplies the bike as well, and
        // both ids are needed to describe it.
        const auto* offer = reward.ColorResolve() ? PlayerRules::FindWonColor(_content, reward.Color) : nullptr;
        return offer ? std::optional(Describe(reward.Id, BikeColorRewardModel{offer->BikeId, offer->CustomColorId}))
                     : std::nullopt;
    }
    if (reward.RewardType == "flag")
        return reward.FlagResolve() ? std::optional(Describe(reward.Id, BikeFlagRewardModel{reward.Flag}))
                                    : std::nullopt;
    if (reward.RewardType == "stunt")
        return reward.StuntResolve() ? std::optional(Describe(reward.Id, BikeStuntRewardModel{reward.Stunt}))
                                     : std::nullopt;
    if (reward.RewardType == "bike")
    {
        // The reward does not say which bike it gives: it is the first hidden one in the content,
        // so with two hidden bikes their order decides.
        const auto hidden = std::ranges::find_if(_content.Bikes, &WebContent::Bikes::IsHidden);
        return hidden != _content.Bikes.end() ? std::optional(Describe(reward.Id, BikeRewardModel{hidden->Id}))
                                              : std::nullopt;
    }
    // Whatever type was not matched above is taken for money, and gives none if its currency does
    // not resolve.
    return reward.Money() ? std::optional(Describe(reward.Id, MoneyRewardModel{reward.MoneyCode, reward.MoneyAmount}))
                          : std::nullopt;
}

RewardInfoData BonusFactory::GetInfoForMoney(const std::string& moneyCode, int moneyAmount) const
{
    // Nothing is checked here: an unknown code still gives a result, with its amount but without a
    // name.
    return Describe(0, MoneyRewardModel{moneyCode, moneyAmount});
}

RewardInfoData BonusFactory::Describe(int id, const RewardModelBase& reward) const
{
    RewardInfoData info{.Id = id, .Reward = reward};
    // The visitor writes into `info` through its reference. For a flag, only `NameReward` is set.
    std::visit(Describer{_content, info}, reward);
    return info;
}
}
