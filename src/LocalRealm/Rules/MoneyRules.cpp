/*
 * Rules that change a player's money: the grant for a new player, exchanges between currencies,
 * rewards for adverts and collectables. A handler looks up its record in the game data, checks the
 * call with `Require` or `Found`, and edits sections in memory. A failed check throws, and
 * `PlayerState::Run` commits only after the rule has returned, so checks may follow edits.
 */
#include "Engine/Base/Math.h"
#include "LocalRealm/Rules/RuleBook.h"
#include "Shared/User/AdvertLimits.h"
#include "Shared/User/Calls/Goals.h"
#include "Shared/User/Calls/Money.h"
#include "Shared/User/Diff.h"

namespace LocalRealm
{
namespace
{
constexpr int StartingSoftMoney = 1500;
constexpr int StartingHardMoney = 50;
/// The game data does not list the places of repeatable collectables, so the number of those that are cooling down
/// is all that can be limited.
constexpr size_t MostRepeatableCollectables = 1024;

void GiveStartingMoney(PlayerState& player)
{
    player.EarnSoft(StartingSoftMoney);
    player.Earn(player.GameData.UiSettings->HardMoneyCode, StartingHardMoney);
    // Starts the day of the advert counts, so a first advert on the same day finds nothing to
    // reset.
    player.Edit(&Diff::videoAds).adCheckTime = player.Now();
}

void Exchange(PlayerState& player, const MoneyExchangeRpcParameters& call)
{
    const auto& rate = Found(PlayerRules::FindExchange(player.GameData, call.targetMoneyCode, call.sourceMoneyCode));
    const std::optional<int> cost = rate.SourceAmountFor(call.targetAmount);
    // `cost` may be empty and is dereferenced only after this check.
    Require(call.targetAmount > 0 && cost, ERR_INVALID_VALUE);
    player.Pay({{call.sourceMoneyCode, *cost}});
    player.Earn(call.targetMoneyCode, call.targetAmount);
}

VideoAdsDiff& TodaysAdvertCounts(PlayerState& player)
{
    VideoAdsDiff& counts = player.Edit(&Diff::videoAds);
    // Counts last checked at 23:59 UTC are dropped by a call at 00:01. The assignment names two
    // fields, so the reward sums return to their defaults, while the time of the last advert
    // outlasts midnight.
    if (counts.adCheckTime < player.DayStart())
        counts = {.adSeenTime = counts.adSeenTime, .adCheckTime = player.Now()};
    return counts;
}

void RefreshAdverts(PlayerState& player, const EmptyRpcParameters&)
{
    TodaysAdvertCounts(player);
}

void PayAdvert(PlayerState& player, const AdvertCustomData& reward)
{
    const Content& content = player.GameData;
    const bool isStyle = reward.currency == content.UiSettings->LikeMoneyCode;
    VideoAdsDiff& counts = TodaysAdvertCounts(player);
    Require(PlayerRules::IsAdvertAllowed(content, counts, player.Now()), ERR_LIMIT_REACHED);
    // Only this currency is refused at its daily limit; other rewards are merely cut: a claim of
    // 50 with 20 left pays 20.
    Require(!isStyle || counts.adStyleCurrencyReward < content.VideoAdSettings->StyleCurrencyRewardDailyLimit,
            ERR_LIMIT_REACHED);

    // The advert of a daily task names a currency that none pays, and promises none of it.
    const int bonus = Capped(reward.baseAmount, AdvertBonusLeft(content, counts, reward.currency));
    counts.adSeenTime = player.Now();
    (isStyle ? counts.adStyleCurrencyReward : counts.adSoftCurrencyReward) += bonus;
    player.Earn(reward.currency, bonus);
    player.Transaction.DeliverByNotification();
}

void TakeCollectable(PlayerState& player, const TakeCollectableRpcParameters& call)
{
    const auto& collectable = Found(player.GameData.Collectables.Find(call.collectableCode));
    auto& taken = player.Edit(&Diff::collectables).availableCollectables;
    // Despite its name, the list holds what was already taken.
    Require(!FindEntry(taken, &CodeEntry::code, call.collectableCode), ERR_ALREADY_DONE);
    ListOf(taken).push_back({call.collectableCode});
    player.Earn(collectable.RewardMoneyCode, collectable.RewardMoneyAmount);
}

void ForgetCooledPlaces(PlayerState& player)
{
    // The longest cooldown of all kinds decides: with 60 and 300 seconds, a place collected at
    // 1000 stays until 1300. Its own cooldown is compared again when it is taken.
    int longestCooldown = 0;
    for (const WebContent::CollectableRepeatableTypes& kind : player.GameData.CollectableRepeatableTypes)
        longestCooldown = std::max(longestCooldown, Math::RoundToInt(kind.Cooldown.Seconds()));
    std::erase_if(ListOf(player.Edit(&Diff::collectables).repeatableCollectables),
                  [&](const auto& place) { return player.Now() >= place.collectedTimestamp + longestCooldown; });
}

void TakeRepeatableCollectable(PlayerState& player, const TakeRepeatableCollectableRpcParameters& call)
{
    const auto& kind = Found(player.GameData.CollectableRepeatableTypes.Find(call.code));
    Require(!kind.Hidden, ERR_NOT_FOUND);
    // Has to come before `place` is taken, since erasing from the list would invalidate that
    // reference.
    ForgetCooledPlaces(player);
    auto& places = player.Edit(&Diff::collectables).repeatableCollectables;
    CollectablesDiff::Repeatable& place = FindOrAdd(places, &CollectablesDiff::Repeatable::id, {call.id});
    // A new place is already counted here, so the list may reach 1024, and a known place can still
    // be collected when it is full.
    Require(places->size() <= MostRepeatableCollectables, ERR_LIMIT_REACHED);
    Require(player.Now() >= place.collectedTimestamp + Math::RoundToInt(kind.Cooldown.Seconds()), ERR_TOO_EARLY);
    place.collectedTimestamp = player.Now();
    player.Earn(kind.MoneyCode, kind.MoneyAmount);
}
}

void AddMoneyRules(RuleBook& rules)
{
    rules.OnNewPlayer(GiveStartingMoney);
    rules.Add(Calls::MoneyExchange, Exchange);
    rules.Add(Calls::VideoAdRefresh, RefreshAdverts);
    rules.Add(Calls::VideoAdReward, PayAdvert);
    rules.Add(Calls::CollectableTake, TakeCollectable);
    rules.Add(Calls::CollectableRepeatableTake, TakeRepeatableCollectable);
}
}
