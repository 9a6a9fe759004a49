/*
 * Turns the reward tables of the game data into models that can be displayed. `GetEventRewards`
 * picks the settings by the kind of the event and passes their ID to the function for that kind,
 * which looks up the record and builds the models. The bike plays a part for colours alone.
 */
#include "Client/Events/Board/EventRewardUtils.h"

#include "Client/Looks/CustomizationItem.h"
#include "Shared/Events/EventModel.h"
#include "WebContent/Content.h"

namespace Game::EventRewardUtils
{
namespace
{
// Money is told by `RewardType`, the rest by `CustomType`. A reward that fits no case gives none,
// and the caller skips it.
std::optional<RewardModelBase> ModelOf(const Content& content, const RewardModelFactory& models,
                                       const WebContent::RaceReward& reward, int bikeId)
{
    if (reward.RewardType == "money")
        return models.CreateRewardFromMoney(reward.MoneyCode, reward.MoneyAmount);
    if (reward.CustomType == "flag")
        return models.CreateRewardFromFlag(reward.CustomFlag);
    if (reward.CustomType == "color")
        return models.CreateRewardFromColor(bikeId, reward.CustomColor);
    // The record is needed for the slot, so a nitro that the content does not list gives no model
    // either.
    if (const auto* look = content.CustomNitro.Find(reward.CustomNitro); look && reward.CustomType == "nitro")
        return models.CreateRewardFromNitro(reward.CustomNitro, SlotOf(*look));
    return std::nullopt;
}
}

Rewards GetMasteryEventRewards(const Content& content, const RewardModelFactory& models, int settingsId)
{
    const auto* settings = content.SettingsMasteryEvent.Find(settingsId);
    if (!settings)
        return {};
    // Places that give 30, 20 and 10 likes are shown as a single reward of 60.
    int likes = 0;
    for (const auto& place : settings->RewardLikesResolve)
        likes += place.Reward;
    return {models.CreateRewardFromMoney(content.UiSettings->LikeMoneyCode, likes)};
}

// Keeps the order of the record, but may be shorter than it, as rewards without a model are
// dropped.
Rewards GetRaceEventRewards(const Content& content, const RewardModelFactory& models, int raceId, int bikeId)
{
    Rewards rewards;
    if (const auto* race = content.Races.Find(raceId))
        for (const WebContent::RaceReward& reward : race->RaceRewardResolve)
            if (const std::optional<RewardModelBase> model = ModelOf(content, models, reward, bikeId))
                rewards.push_back(*model);
    return rewards;
}

// Two rewards in the same currency stay two entries here; merging them is left to the display.
Rewards GetDeliveryEventRewards(const Content& content, const RewardModelFactory& models, int settingsId)
{
    Rewards rewards;
    if (const auto* settings = content.SettingsDeliveryEvent.Find(settingsId))
        for (const auto& reward : settings->BaseRewardResolve)
            rewards.push_back(models.CreateRewardFromMoney(reward.MoneyCode, reward.MoneyAmount));
    return rewards;
}

Rewards GetEventRewards(const Content& content, const RewardModelFactory& models, const EventModel& event, int bikeId)
{
    const WebContent::EventEntries& row = event.EventDto();
    // Asks for a trait of the kind and not for one value, so that races on the track and in the
    // city share this branch.
    if (event.Kind().IsRace)
        return GetRaceEventRewards(content, models, row.Race, bikeId);
    if (event.Kind() == EventKind::Mastery)
        return GetMasteryEventRewards(content, models, row.Mastery);
    return event.Kind() == EventKind::MassDelivery ? GetDeliveryEventRewards(content, models, row.Delivery) : Rewards();
}
}
