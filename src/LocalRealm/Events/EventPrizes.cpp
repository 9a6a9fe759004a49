/*
 * Works out what each ranked place of a heat earns and credits the player with their own share.
 * PayOutHeat walks the ranking from the top, and PrizeOf picks the rule for the kind of event. The
 * resulting Prize carries both what Grant hands out and the wording for the reply, so the two stem
 * from one calculation. All ranked entrants get a line on the leaderboard, but only the owner of
 * the player's transaction is granted anything. The heat is not marked as paid here; that is left
 * to the caller.
 */
#include "LocalRealm/Events/EventPrizes.h"

#include "Engine/Base/Math.h"
#include "LocalRealm/Events/Heat.h"
#include "LocalRealm/Rules/RuleBook.h"

namespace LocalRealm
{
namespace
{
/// What one place of a heat is worth.
struct Prize
{
    Price Money;
    // Points into the race table of the game data, so a Prize must not outlive it.
    std::vector<const WebContent::RaceReward*> Goods;
    /// The "reward" of the reply, whose shape depends on the kind.
    Json Wording;
};

struct Standing
{
    const Content& GameData;
    const WebContent::EventEntries& Row;
    const std::vector<const Entrant*>& Ranking;
    /// From 1; 0 for one who is not ranked.
    int Place = 0;
    int Score = 0;
};

// The wording is a bare number here, not an object. One minimum score holds for all places: if it
// is 100, a second place with 90 points gets 0 even though there is a reward for that place.
template <class Settings, class Rewards>
Prize PlacePrize(const Standing& standing, const Settings& settings, const Rewards& rewards, std::string_view moneyCode)
{
    for (const auto& reward : rewards)
        if (reward.Place == standing.Place && standing.Score >= settings.MinScorePermit)
            return {.Money = {{std::string(moneyCode), reward.Reward}}, .Wording = reward.Reward};
    return {.Wording = 0};
}

// One place may have several rows, of money and of goods, and all of them are granted. The score
// plays no part.
Prize RacePrize(const Standing& standing)
{
    Prize prize{.Wording = Json::Object()};
    for (const WebContent::RaceReward& reward : standing.GameData.Races.At(standing.Row.Race).RaceRewardResolve)
    {
        if (reward.Place != standing.Place)
            continue;
        if (reward.RewardType == "money")
            prize.Money.push_back({reward.MoneyCode, reward.MoneyAmount});
        else
            prize.Goods.push_back(&reward);
    }
    // Goods do not show in the wording; a place without money is worded as an empty object.
    if (!prize.Money.empty())
        prize.Wording = Json::Object(
            {{"moneyAmount", prize.Money[0].Amount}, {"moneyCode", prize.Money[0].Code}, {"rewardType", "money"}});
    return prize;
}

/// The base reward is earned in full at `BaseRewardScore`, and in part below it. The riders who have delivered raise it
/// by their number, in percent, and by the highest tier that their scores reach together.
Prize DeliveryPrize(const Standing& standing)
{
    const auto& settings = standing.GameData.SettingsDeliveryEvent.At(standing.Row.Delivery);
    int64_t total = 0;
    int riders = 0;
    // Scripted riders are in the ranking too, so their scores and their number count towards the
    // bonuses.
    for (const Entrant* entrant : standing.Ranking)
    {
        total += entrant->Score;
        riders += entrant->Score > 0;
    }
    // Starting from 1 and 0 means no bonus until a tier is reached. Taking the maximum makes the
    // order of the tiers irrelevant.
    float rate = 1;
    for (const auto& tier : settings.CoopBonus)
        if (total >= tier.Amount)
            rate = std::max(rate, tier.Rate);
    int percent = 0;
    for (const auto& tier : settings.PlayerNumberBonus)
        if (riders >= tier.N)
            percent = std::max(percent, tier.Bonus);
    // The divisor is at least 1, so a base score of 0 does not divide by zero.
    const float share = std::min(1.f, static_cast<float>(standing.Score) / std::max(settings.BaseRewardScore, 1));

    Prize prize{.Wording = Json::List()};
    for (const WebContent::DeliveryEventBaseRewards& base : settings.BaseRewardResolve)
    {
        // With 200 money, a share of 0.5, a rate of 1.5 and 20 percent, `own` is 100 and `coop` is
        // 100 * (0.5 + 0.2) = 70, which pays 170. Both are rounded before they are added, so the
        // amounts in the reply sum up exactly.
        const int own = Math::RoundToInt(base.MoneyAmount * share);
        const int coop = Math::RoundToInt(own * (rate - 1 + percent / 100.f));
        prize.Money.push_back({base.MoneyCode, own + coop});
        prize.Wording.Add(Json::Object({{"moneyAmount", own + coop},
                                        {"playerAmount", own},
                                        {"coopAmount", coop},
                                        {"moneyCode", std::string(base.MoneyCode)}}));
    }
    return prize;
}

Prize PrizeOf(const EventKind& kind, const Standing& standing)
{
    const Content& content = standing.GameData;
    if (kind == EventKind::Tournament)
    {
        const auto& settings = content.SettingsTournamentEvent.At(standing.Row.Tournament);
        return PlacePrize(standing, settings, settings.RewardValues, settings.RewardMoneyCode);
    }
    if (kind == EventKind::Mastery)
    {
        const auto& settings = content.SettingsMasteryEvent.At(standing.Row.Mastery);
        return PlacePrize(standing, settings, settings.RewardLikesResolve, content.UiSettings->LikeMoneyCode);
    }
    return kind.IsRace ? RacePrize(standing) : DeliveryPrize(standing);
}

// A colour is granted for the bike ridden in the heat. Goods of another custom type are passed
// over.
void Grant(PlayerState& player, const Prize& prize, int bikeId)
{
    for (const RewardMoney& money : prize.Money)
        player.Earn(money.Code, money.Amount);
    for (const WebContent::RaceReward* good : prize.Goods)
    {
        if (good->CustomType == "flag")
            GrantFlag(player, good->CustomFlag);
        else if (good->CustomType == "color")
            GrantColor(player, bikeId, good->CustomColor);
        else if (good->CustomType == "nitro")
            GrantNitroLook(player, good->CustomNitro);
    }
}
}

Json PayOutHeat(PlayerState& player, const Heat& heat)
{
    // These lookups come before the first grant, so an event that is gone pays nothing.
    const WebContent::EventEntries* row = player.GameData.EventEntries.Find(heat.EventId);
    const EventKind* kind = row ? EventKind::Of(*row) : nullptr;
    if (!kind || !kind->TermsOf(player.GameData, *row))
        return {};

    const std::vector<const Entrant*> ranking = heat.Ranking();
    // This stands for a player who is not in the ranking; it has no "reward", but still gets the
    // leaderboard.
    Json result = Json::Object({{"place", 0}, {"score", 0}});
    Json leaderboard = Json::List();
    int place = 0;
    for (const Entrant* entrant : ranking)
    {
        // Places simply count up, so equal scores get different places, in the order that Ranking
        // gives them.
        const Prize prize = PrizeOf(*kind, {player.GameData, *row, ranking, ++place, entrant->Score});
        Json line = Json::Object({{"place", place}, {"score", entrant->Score}, {"reward", prize.Wording}});
        if (entrant->UserId == player.Transaction.UserId())
        {
            Grant(player, prize, entrant->BikeId);
            // Copied before the line gets its user fields, which belong to the leaderboard alone.
            result = line;
        }
        line.Add("userId", entrant->UserId);
        line.Add("userNick", entrant->Nick);
        line.Add("bikeId", entrant->BikeId);
        leaderboard.Add(std::move(line));
    }
    result.Add("leaderboard", std::move(leaderboard));
    return result;
}
}
