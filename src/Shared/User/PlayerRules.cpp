/*
 * Works out what the game's rules allow, cost and yield from the content and the player's data
 * passed in. The functions are free of state and change neither input, so callers can ask as often
 * as they like, before a call as well as for display. Lookups return pointers into the content, or
 * null where no record fits, so the content must outlive the results. Amounts that come from
 * fractions go through one rounding function, which keeps prices, bonuses and percentages
 * consistent.
 */
#include "Shared/User/PlayerRules.h"

#include "Engine/Base/Math.h"
#include "Runtime/Game.h"

#include <set>

namespace Game::PlayerRules
{
namespace
{
constexpr std::string_view VideoTaskKind = "VideoTask";

// The result points into the container, so this must not be given a temporary. If several records
// fit, the first in the container's order wins.
template <class Records, class Accepts>
auto FirstOrNull(const Records& records, Accepts accepts) -> decltype(&*records.begin())
{
    const auto found = std::find_if(records.begin(), records.end(), accepts);
    return found == records.end() ? nullptr : &*found;
}

/// How much of a goal is done; above 1 if the count has overshot.
double GoalShare(const WebContent::Goals& goal, std::span<const DistrictsDiff::Goal> progress)
{
    const auto reported = std::ranges::find(progress, goal.Id, &DistrictsDiff::Goal::id);
    // A goal that the server has not reported counts as not begun.
    if (reported == progress.end())
        return 0;
    if (reported->completed)
        return 1;
    // A bike purchase has no partial progress: it is 0 until completed. A target of 0 would divide
    // by zero. Otherwise 3 of 4 gives 0.75.
    return goal.Kind == BuyBikeGoalKind || goal.X == 0 ? 0 : static_cast<double>(reported->x) / goal.X;
}

bool IsCodeLetter(char letter)
{
    // The cast is needed because isalnum is undefined for negative values, which a plain char can
    // have outside ASCII.
    return std::isalnum(static_cast<unsigned char>(letter)) || letter == '_' || letter == '-' || letter == '.';
}

/// Servers differ in what they put between the codes, so anything that cannot be part of a code separates.
bool ListsCode(std::string_view codes, std::string_view code)
{
    // Looks for whole codes only. In "race_10,race_1" the search for "race_1" first hits position
    // 0, where the following 0 rules it out, and then position 8, which ends the text and counts.
    // An empty code would match an empty list, so callers must exclude it.
    for (size_t start = codes.find(code); start != codes.npos; start = codes.find(code, start + 1))
    {
        const size_t end = start + code.size();
        if ((start == 0 || !IsCodeLetter(codes[start - 1])) && (end == codes.size() || !IsCodeLetter(codes[end])))
            return true;
    }
    return false;
}
}

int RoundUp(double value)
{
    constexpr double Tolerance = 1e-6;
    const double nearest = std::round(value);
    return Math::CeilToInt(std::abs(value - nearest) <= Tolerance * std::abs(value) ? nearest : value);
}

bool CanModify(const Content& content, std::string_view moneyCode, int balance, int64_t change)
{
    // A gain is allowed even if the balance stays below zero, such as +10 at -50. The sum is
    // 64-bit, so a large change does not overflow.
    if (change > 0 || balance + change >= 0)
        return true;
    const WebContent::Money* money = content.Money.Find(moneyCode);
    // An unknown currency may not go below zero.
    return money && money->CanBeNegative;
}

bool CanSpend(const Content& content, const Price& price, const std::function<int(std::string_view)>& balanceOf)
{
    return std::ranges::all_of(price, [&](const RewardMoney& part) {
        int64_t due = 0;
        // Parts in the same currency are added up before the check. With a balance of 100, two
        // parts of 60 would each pass alone, but 120 are due. An empty price passes.
        for (const RewardMoney& other : price)
            due += other.Code == part.Code ? other.Amount : 0;
        return CanModify(content, part.Code, balanceOf(part.Code), -due);
    });
}

const WebContent::MoneyExchanges* FindExchange(const Content& content, std::string_view targetCode,
                                               std::string_view sourceCode)
{
    // A rate holds for one direction only; the reverse exchange needs a record of its own.
    return FirstOrNull(content.MoneyExchanges, [&](const WebContent::MoneyExchanges& rate) {
        return rate.TargetMoneyCode == targetCode && rate.SourceMoneyCode == sourceCode;
    });
}

bool IsAdvertAllowed(const Content& content, const VideoAdsDiff& counts, int64_t now)
{
    const WebContent::VideoAdSettings& limits = *content.VideoAdSettings;
    // With a cooldown of 60, an advert seen at 1000 allows the next from 1060 on. The daily limit
    // is exclusive: reaching it exactly already blocks.
    return counts.adSeenTime <= now - limits.AvailabilityCooldownSec &&
           counts.adSoftCurrencyReward < limits.SoftCurrencyRewardDailyLimit;
}

// With a multiplier of 1.5 and a base of 25, the whole reward of 37.5 becomes 38 and the bonus 13.
int AdvertBonus(const Content& content, int baseAmount)
{
    // The whole reward is rounded, not the bonus: subtracting first would magnify the multiplier's own error.
    return RoundUp(static_cast<double>(content.VideoAdSettings->RewardMultiplier) * baseAmount) - baseAmount;
}

const WebContent::BikeSlotLevels* FindSlotLevel(const Content& content, int bikeId, std::string_view slotCode,
                                                int level)
{
    return FirstOrNull(content.BikeSlotLevels, [&](const WebContent::BikeSlotLevels& row) {
        return row.Bike == bikeId && row.Level == level && row.Slot == slotCode;
    });
}

Price SlotLevelPrice(const WebContent::BikeSlotLevels& level)
{
    Price price;
    // The currency codes are copied into strings, so the price does not depend on the record
    // afterwards.
    for (const WebContent::BikeSlotLevelPrices& part : level.Prices)
        price.push_back({std::string(part.Money), part.Value});
    return price;
}

bool HasSlot(const WebContent::Bikes& bike, std::string_view slotCode)
{
    // Only the nitro slot depends on the bike; any other code counts as present, even one that no
    // table knows.
    return slotCode != NitroSlotCode || bike.IsNitroActive;
}

const WebContent::NitroProgressionSettings* FindNitroLevel(const Content& content, int bikeId, int level)
{
    return FirstOrNull(content.NitroProgressionSettings, [&](const WebContent::NitroProgressionSettings& row) {
        return row.BikeId == bikeId && row.LevelNumber == level;
    });
}

const WebContent::NitroProgressionSettings* NitroBonus(const Content& content, int bikeId, int level)
{
    // The first level has no bonus even if the table has a row for it. FindNitroLevel does return
    // that row, so the two are not interchangeable.
    return level == FirstLevel ? nullptr : FindNitroLevel(content, bikeId, level);
}

int NitroCapacity(const Content& content, int bikeId, int level)
{
    const WebContent::NitroProgressionSettings* bonus = NitroBonus(content, bikeId, level);
    // The level's amount is added to the bike's base and not to the previous levels: 100 and a row
    // of 20 make 120. The bike must exist in the content.
    return content.Bikes.At(bikeId).NitroMaxAmountBase + (bonus ? bonus->NitroMaxAmount : 0);
}

NitroCustomizationDTO::Used DefaultNitroLooks(const Content& content)
{
    const WebContent::NitroSettings& settings = *content.NitroSettings;
    return {.fireColor = settings.DefaultFireColorId,
            .traceShape = settings.DefaultTraceShapeId,
            .traceColor = settings.DefaultTraceColorId};
}

bool IsPaintSlot(int slot)
{
    constexpr int SlotCount = 3;
    // Paint slots count from 1, unlike the stunt buttons, which count from 0.
    return slot >= 1 && slot <= SlotCount;
}

// No value means that the color is not for sale for this bike: either record is unknown, the bike
// does not offer it, or it is the bike's default. That differs from a price without parts.
std::optional<Price> ColorPrice(const Content& content, int bikeId, int colorId)
{
    const WebContent::Bikes* bike = content.Bikes.Find(bikeId);
    const WebContent::CustomColors* color = content.CustomColors.Find(colorId);
    if (!bike || !color || colorId == bike->DefaultColorId)
        return std::nullopt;
    if (!FirstOrNull(bike->BikeAvailableColors, [&](const auto& offer) { return offer.CustomColorId == colorId; }))
        return std::nullopt;
    return PriceOf(color->PricesResolve);
}

// Finds an offer by the color's id or by its title, since colors with different ids can share one.
// Bikes are searched in content order and the first offer that fits either way wins, so an exact
// id further on does not take precedence.
const WebContent::BikeColorsAvailable* FindWonColor(const Content& content, int colorId)
{
    const auto nameOf = [&](int id) {
        const WebContent::CustomColors* color = content.CustomColors.Find(id);
        return color ? color->TechTitle : ContentText();
    };
    const ContentText name = nameOf(colorId);
    for (const WebContent::Bikes& bike : content.Bikes)
        for (const WebContent::BikeColorsAvailable& offer : bike.BikeAvailableColors)
            if (offer.CustomColorId == colorId || (!name.empty() && nameOf(offer.CustomColorId) == name))
                return &offer;
    return nullptr;
}

const WebContent::DailySettings::SettingsStruct* DailyTaskSettings(const Content& content, int taskId)
{
    const WebContent::DailyTasks* task = content.DailyTasks.Find(taskId);
    if (!task)
        return nullptr;
    // A task has no settings of its own; its difficulty links it to them.
    return FirstOrNull(content.DailySettings->Settings,
                       [&](const auto& settings) { return settings.Difficulty == task->Difficulty; });
}

RewardMoney SkipPrice(const Content& content, const TaskProgressDTO& task)
{
    const auto* settings = DailyTaskSettings(content, task.contentId);
    // A task without a positive target counts as done, which also avoids dividing by zero.
    const double done = task.targetCount > 0 ? static_cast<double>(task.currentCount) / task.targetCount : 1;
    // Only the part still missing is paid for: at 3 of 10 and a full price of 50 that is 35.
    // Overshooting cannot make it negative, and the result is at least 1, even without settings.
    const int amount = RoundUp((1 - Math::Clamp(done, 0, 1)) * (settings ? settings->SkipPrice : 0));
    return {std::string(content.UiSettings->HardMoneyCode), std::max(1, amount)};
}

bool IsSkippable(const Content& content, const TaskProgressDTO& task)
{
    const WebContent::DailyTasks* record = content.DailyTasks.Find(task.contentId);
    // The record is needed for its kind, so a task that the content no longer has cannot be
    // skipped.
    return record && record->VariantType != VideoTaskKind && !task.rewarded && task.currentCount <= task.targetCount;
}

std::vector<const WebContent::DailySettings::ProgressStruct*> DailyTiers(const Content& content)
{
    std::vector<const WebContent::DailySettings::ProgressStruct*> tiers;
    for (const auto& tier : content.DailySettings->Progress)
        tiers.push_back(&tier);
    // Tiers of equal order keep their place in the content, so the result is the same each time.
    std::ranges::stable_sort(tiers, {}, &WebContent::DailySettings::ProgressStruct::Order);
    return tiers;
}

// Each goal is worth the same share of what the shortage leaves of 100. With four goals and a
// shortage of 20 that is 20 each, so two done and one half done give 50. Rounding happens once, on
// the sum, so that it does not add up over the goals.
int DistrictPercent(const WebContent::Districts& district, std::span<const DistrictsDiff::Goal> progress)
{
    constexpr int Whole = 100;
    if (district.DistrictGoalsResolve.empty())
        return 0;
    double goalsDone = 0;
    for (const WebContent::Goals& goal : district.DistrictGoalsResolve)
        goalsDone += GoalShare(goal, progress);
    const double percentPerGoal =
        (Whole - district.ProgressShortage) / static_cast<double>(district.DistrictGoalsResolve.size());
    // The upper limit matters because a single goal's share can exceed 1.
    return Math::Clamp(RoundUp(goalsDone * percentPerGoal), 0, Whole);
}

bool IsStuntButton(int button)
{
    constexpr int ButtonCount = 3;
    return button >= 0 && button < ButtonCount;
}

bool IsValidStunt(const Content& content, std::string_view stuntCode)
{
    const WebContent::Stunts* stunt = content.Stunts.Find(stuntCode);
    return stunt && !stunt->Hidden;
}

std::vector<const WebContent::StuntCheckSequences*> StuntSequences(const Content& content, std::string_view checkCode)
{
    std::vector<const WebContent::StuntCheckSequences*> sequences;
    for (const WebContent::StuntCheckSequences& sequence : content.StuntCheckSequences)
        if (sequence.StuntCheckCode == checkCode)
            sequences.push_back(&sequence);
    // UserStuntChecks relies on this order: it takes the last sequence's order as the mark of
    // completion and the next index as the next target.
    std::ranges::stable_sort(sequences, {}, &WebContent::StuntCheckSequences::Order);
    return sequences;
}

const WebContent::JumpCheckAreas* FindJumpArea(const Content& content, std::string_view checkCode, int order)
{
    const WebContent::JumpChecks* check = content.JumpChecks.Find(checkCode);
    return check ? FirstOrNull(check->AreasResolve, [&](const auto& area) { return area.Order == order; }) : nullptr;
}

int64_t StuntMissionExpiry(const Content& content, int64_t generationTime)
{
    // The lifetime is rounded to whole seconds before it is added: generated at 1000 with 600 to
    // live, a mission expires at 1600.
    return generationTime + Math::RoundToLong(content.StuntMissionSettings->MissionTTL);
}

bool IsFastTrackBike(const Content& content, std::string_view missionCode, int bikeId)
{
    const WebContent::FastTrackMissions* mission = content.FastTrackMissions.Find(missionCode);
    const WebContent::Bikes* bike = content.Bikes.Find(bikeId);
    // One matching type is enough. A mission that lists no types accepts no bike.
    return mission && bike && FirstOrNull(mission->RequiredBikeTypesResolve, [&](const auto& type) {
               return type.BikeType == bike->Type;
           });
}

int64_t BikeDeliveryRegenerationTime(const BikeDeliveryMissionsDiff& offer, int64_t now)
{
    if (offer.nextRegenerationTime >= now)
        return offer.nextRegenerationTime;
    // With now at 1000 and the regeneration time past, an unplayed offer that expires at 1200
    // gives 1200. Once it is played or expired the result is 999, a time just gone by, so the
    // regeneration reads as due.
    const bool isDue = offer.nextExpirationTime < now || offer.isPlayed;
    return isDue ? now - 1 : offer.nextExpirationTime;
}

std::vector<const WebContent::BikeDeliveryMissions*> OfferableBikeDeliveries(const Content& content,
                                                                             const std::function<bool(int)>& ownsBike)
{
    std::vector<const WebContent::BikeDeliveryMissions*> missions;
    // Several missions can give the same bike, so the limit is checked against distinct bikes:
    // with a limit of 3, five missions for two bikes offer nothing.
    std::set<int> bikeIds;
    for (const WebContent::BikeDeliveryMissions& mission : content.BikeDeliveryMissions)
    {
        const WebContent::Bikes* bike = content.Bikes.Find(mission.BikeId);
        if (!bike || bike->IsHidden || ownsBike(bike->Id))
            continue;
        missions.push_back(&mission);
        bikeIds.insert(bike->Id);
    }
    const WebContent::BikeDeliveryMissionSettings* settings = content.BikeDeliveryMissionSettings.First();
    // All or nothing: below the limit, or without settings, even the missions that qualified are
    // dropped.
    if (!settings || std::ssize(bikeIds) < settings->BikesCountGenerationLimit)
        return {};
    return missions;
}

bool IsCampaignMissionCompleted(const CampaignDiff& campaign, int chainId, std::string_view missionCode)
{
    // The chain must match as well, so the same code in another chain does not count. The empty
    // code is excluded because ListsCode could find it.
    return campaign.chains && !missionCode.empty() && std::ranges::any_of(*campaign.chains, [&](const auto& chain) {
               return chain.chainId == chainId && ListsCode(chain.missions, missionCode);
           });
}
}
