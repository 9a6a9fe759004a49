/*
 * Holds the rules for stunts: owning and equipping them, rewards for style and near misses, the
 * stunt, speed and jump checks, and the generated stunt missions. The client reports what happened
 * on the ride; the rules find the prices and rewards of stunts and checks in the game data. Stunt
 * missions differ, as the client proposes them with their rewards, so StuntMissionLimits bounds
 * them when they are added. A mission then goes from available to in progress, and a copy in the
 * ledger carries its terms until it is completed or canceled.
 */
#include "Engine/Base/Math.h"
#include "LocalRealm/Rules/RuleBook.h"
#include "Shared/User/Calls/Stunts.h"
#include "Shared/User/Diff.h"
#include "Shared/User/RewardTiers.h"

namespace LocalRealm
{
namespace
{
using enum StuntMissionState;

constexpr double ShortestJumpSeconds = 1;
/// So many may have waited for a lost link.
constexpr int ReportsAtOnce = 30;
/// The game data's cooldown holds for each car, and a report does not say which was passed.
constexpr int MostCarsPerCooldown = 10;

// Stunts

bool OwnsStunt(PlayerState& player, std::string_view stuntCode)
{
    return FindEntry(player.Read(&Diff::stunts).availableStunts, &CodeEntry::code, stuntCode) != nullptr;
}

/// Who has no stunt on any button gets the first ones of the game data.
void EnsureStuntsOnButtons(PlayerState& player)
{
    std::vector<StuntDiff::EquippedStunt>& buttons = ListOf(player.Edit(&Diff::stunts).equippedStunts);
    if (!buttons.empty())
        return;
    for (const WebContent::Stunts& stunt : player.GameData.Stunts)
    {
        // The next free button is the number of those filled. A hidden stunt uses none up: of A,
        // hidden B and C, A goes to button 0 and C to button 1. Once the number is no longer a
        // button, the remaining stunts are passed over.
        const int button = static_cast<int>(buttons.size());
        if (stunt.Hidden || !PlayerRules::IsStuntButton(button))
            continue;
        // Granted as well, because EquipStunt accepts only stunts that are owned.
        GrantStunt(player, stunt.Code);
        buttons.push_back({stunt.Code, button});
    }
}

void BuyStunt(PlayerState& player, const BuyStuntRpcParameters& call)
{
    const WebContent::Stunts& stunt = Found(player.GameData.Stunts.Find(call.stuntCode));
    Require(!OwnsStunt(player, call.stuntCode), ERR_ALREADY_OWNED);
    // A stunt without a price is not free but not for sale.
    Require(!stunt.Hidden && !stunt.StuntPrices.empty(), ERR_NOT_FOR_SALE);
    player.Pay(PriceOf(stunt.StuntPrices));
    GrantStunt(player, call.stuntCode);
}

/// A stunt sits on one button at most, so it leaves the one it had.
void EquipStunt(PlayerState& player, const EquipStuntRpcParameters& call)
{
    Require(PlayerRules::IsStuntButton(call.buttonCode), ERR_INVALID_VALUE);
    Require(OwnsStunt(player, call.stuntCode), ERR_NOT_OWNED);
    std::vector<StuntDiff::EquippedStunt>& buttons = ListOf(player.Edit(&Diff::stunts).equippedStunts);
    // Removes both what sat on this button and the stunt's former place. With A on 0 and B on 1,
    // putting A on 1 leaves A on 1 and button 0 empty.
    std::erase_if(buttons,
                  [&](const auto& stunt) { return stunt.button == call.buttonCode || stunt.code == call.stuntCode; });
    buttons.push_back({call.stuntCode, call.buttonCode});
}

/// Pays one of the two rewards of the highest tier that `result` reaches.
template <class Tiers>
void PayTier(PlayerState& player, const Tiers& tiers, double result)
{
    // Null means that the result is below the lowest tier, which is refused rather than paid with
    // nothing.
    const auto* reached = HighestTierReached(tiers, result);
    Require(reached, ERR_NOT_EARNED);

    if (player.DrawIndex({reached->MoneyWeight1, reached->MoneyWeight2}) == 0)
        player.Earn(reached->MoneyCode1, reached->MoneyAmount1);
    else
        player.Earn(reached->MoneyCode2, reached->MoneyAmount2);
}

void PayStyleRank(PlayerState& player, const StuntRespectReport& report)
{
    // Paced at one report a second, with room for 30 seconds' worth, so that reports held back by
    // a lost link may come in together.
    player.Pace(&Ledger::StyleRewardTime, ShortestJumpSeconds, ReportsAtOnce * ShortestJumpSeconds);
    PayTier(player, player.GameData.StyleRanks, report.points);
}

void PayDangerousDriving(PlayerState& player, const DangerousSpeedReport& report)
{
    const double cooldown = player.GameData.StuntSettings->DangerousDrivingCooldownMs.Seconds();
    // The cooldown is shared out among the cars: 2 seconds become 0.2 seconds a report, and the
    // room for late reports 30 times that, 6 seconds.
    const double seconds = cooldown / MostCarsPerCooldown;
    player.Pace(&Ledger::NearMissRewardTime, seconds, ReportsAtOnce * seconds);
    PayTier(player, player.GameData.DangerousDrivingRewards, report.speed);
}

// Checks

void CompleteStuntSequence(PlayerState& player, const StuntCheckCompleteRpcParameters& call)
{
    Require(!Found(player.GameData.StuntChecks.Find(call.stuntCheckCode)).Hidden, ERR_NOT_FOUND);
    // The -1 stands for no sequence done, so that a first sequence of order 0 still counts as the
    // next one.
    StuntCheckDTO& check = FindOrAdd(player.Edit(&Diff::stuntChecks).inProgressStuntChecks, &StuntCheckDTO::code,
                                     {.code = call.stuntCheckCode, .completedSequenceOrder = -1});
    const auto sequences = PlayerRules::StuntSequences(player.GameData, call.stuntCheckCode);
    // The call does not say which sequence was done; it is the first whose order is above the
    // stored one. With orders 0, 1, 2 and 0 stored, that is 1. The search needs the sequences
    // sorted by order.
    const auto next =
        std::ranges::upper_bound(sequences, check.completedSequenceOrder, {}, &WebContent::StuntCheckSequences::Order);
    Require(next != sequences.end(), ERR_ALREADY_DONE);

    const WebContent::StuntCheckSequences& sequence = **next;
    // Each stunt of the sequence must be owned before the sequence is marked and paid.
    for (const WebContent::StuntCheckSequenceStunts& stunt : sequence.StuntsResolve)
        Require(OwnsStunt(player, stunt.StuntCode), ERR_NOT_OWNED);
    check.completedSequenceOrder = sequence.Order;
    player.Earn(sequence.RewardMoneyCode, sequence.RewardMoneyAmount);
}

/// One fast pass takes every threshold that it beats.
void TakeSpeedCheck(PlayerState& player, const TakeSpeedCheckRpcParameters& call)
{
    const WebContent::SpeedChecks& ladder = Found(player.GameData.SpeedChecks.Find(call.speedCheckCode));
    auto& check = FindOrAdd(player.Edit(&Diff::speedChecks).availableSpeedChecks, &SpeedChecksDiff::SpeedCheck::code,
                            {.code = call.speedCheckCode, .thresholdIndex = -1});
    const int indexBefore = check.thresholdIndex;
    // Must run in ascending order, since taking a threshold rules out those of lower order. With
    // speeds 100, 150 and 200 and nothing taken, a pass at 160 pays the first two. A speed equal
    // to the threshold does not beat it.
    for (const WebContent::SpeedCheckThresholds* threshold : ladder.OrderedThresholds())
    {
        if (threshold->Order <= check.thresholdIndex || call.speedCheckSpeed <= threshold->Speed)
            continue;
        check.thresholdIndex = threshold->Order;
        player.Earn(threshold->MoneyCode, threshold->MoneyAmount);
    }
    // A pass that takes no new threshold is refused, so the best speed below is raised only
    // together with the index.
    Require(check.thresholdIndex > indexBefore, ERR_NOT_EARNED);
    check.speed = std::max(check.speed, call.speedCheckSpeed);
}

void CompleteJumpArea(PlayerState& player, const JumpCheckAreaCompleteRpcParameters& call)
{
    const auto& area = Found(PlayerRules::FindJumpArea(player.GameData, call.jumpCheckCode, call.jumpAreaOrder));
    Require(!player.GameData.JumpChecks.At(call.jumpCheckCode).Hidden, ERR_NOT_FOUND);
    auto& check = FindOrAdd(player.Edit(&Diff::jumpChecks).inProgressJumpChecks, &JumpChecksDiff::JumpCheck::code,
                            {call.jumpCheckCode});
    // Areas may be done in any order, so the finished ones are kept as a list and not as a highest
    // index.
    Require(std::ranges::count(check.areaOrders, area.Order, &JumpChecksDiff::JumpCheckArea::order) == 0,
            ERR_ALREADY_DONE);
    check.areaOrders.push_back({area.Order});
    player.Earn(area.RewardMoneyCode, area.RewardMoneyAmount);
}

// Stunt missions

/// The most generous values of the settings and of any district: a mission does not tell in which it lies.
struct StuntMissionLimits
{
    explicit StuntMissionLimits(const Content& content)
    {
        Include(*content.StuntMissionSettings);
        for (const WebContent::Districts& district : content.Districts)
            Include(district);
    }

    template <class Bounds>
    void Include(const Bounds& bounds)
    {
        // A minimum of 0 sets no bound and is skipped; otherwise it would pull the floor to 0 for
        // all. If no positive minimum is found, Admit uses 0.
        if (bounds.RespectBaseCountMin > 0)
            FewestPoints = std::min(FewestPoints.value_or(bounds.RespectBaseCountMin), bounds.RespectBaseCountMin);
        MostSoft = std::max(MostSoft, bounds.RewardSoftMax);
        MostLikes = std::max(MostLikes, bounds.RewardLikeMax);
        // CompleteStuntMission adds up the tiers reached, so the bound is the sum of a district's
        // tiers, not its highest tier.
        int extraLikes = 0;
        for (const auto& tier : bounds.AdditionalLikes)
            extraLikes += tier.LikesCount;
        MostExtraLikes = std::max(MostExtraLikes, extraLikes);
    }

    bool Admit(const StuntMissionDTO& mission) const
    {
        int64_t extraLikes = 0;
        // Absolute values keep a negative tier from hiding a large one: with a bound of 5, tiers
        // of 10 and -5 count as 15 and are refused, though their plain sum is 5. The 64 bits also
        // hold the absolute value of the smallest int.
        for (const StuntMissionLikePointDTO& tier : mission.additionalLikes)
            extraLikes += std::abs(int64_t{tier.likesCount});
        return mission.basePoints >= FewestPoints.value_or(0) && extraLikes <= MostExtraLikes &&
               mission.baseRewardSoft >= 0 && mission.baseRewardSoft <= MostSoft && mission.baseRewardLike >= 0 &&
               mission.baseRewardLike <= MostLikes;
    }

    std::optional<int> FewestPoints;
    int MostSoft = 0;
    int MostLikes = 0;
    int MostExtraLikes = 0;
};

void AddStuntMissions(PlayerState& player, const AddStuntMissionsRpcParameters& call)
{
    const WebContent::StuntMissionSettings& settings = *player.GameData.StuntMissionSettings;
    StuntMissionDiff& state = player.Edit(&Diff::stuntMissions);
    // Has to be read before `state` is replaced below, which sets the time of the last generation
    // to now.
    const bool isDue = player.Now() >= state.lastGenerationTime + Math::TruncateToLong(settings.GenerationCooldown);
    Require(isDue || player.Context.AllowsCheats, ERR_TOO_EARLY);
    Require(std::ssize(call.availableMissions) <= settings.GenerationMissionCount, ERR_LIMIT_REACHED);

    // Drops the former list. A mission that is running lives on in the ledger and can still be
    // completed.
    state = {.lastGenerationTime = player.Now()};
    const StuntMissionLimits limits(player.GameData);
    for (const StuntMissionDTO& mission : call.availableMissions)
    {
        // Cheats lift the cooldown and the limits on rewards, but not the number of missions nor
        // the need for an id.
        Require(!mission.missionId.empty() && (limits.Admit(mission) || player.Context.AllowsCheats),
                ERR_INVALID_VALUE);
        // The state that the client sent is overwritten, so a mission cannot arrive as already
        // running.
        FindOrAdd(state.availableMissions, &StuntMissionDTO::missionId, mission).state = EnumText(STATE_AVAILABLE);
    }
}

/// Gives the mission that was running, if any.
std::optional<StuntMissionDTO> EndStuntMission(PlayerState& player, StuntMissionState end)
{
    auto& listed = player.Edit(&Diff::stuntMissions).availableMissions;
    // The entry may be gone, if a new list came during the ride; the ledger alone decides whether
    // a mission was running.
    if (StuntMissionDTO* running = FindEntry(listed, &StuntMissionDTO::state, EnumText(STATE_INPROGRESS)))
        running->state = EnumText(end);
    // Empties the ledger while handing out the mission, so that one start is paid at most once.
    return std::exchange(player.EditLedger().RunningStuntMission, std::nullopt);
}

void CancelStuntMission(PlayerState& player, const EmptyRpcParameters&)
{
    EndStuntMission(player, STATE_CANCELED);
}

void StartStuntMission(PlayerState& player, const MissionIdRpcParameters& call)
{
    StuntMissionDiff& state = player.Edit(&Diff::stuntMissions);
    StuntMissionDTO& mission = Found(FindEntry(state.availableMissions, &StuntMissionDTO::missionId, call.missionId));
    // A mission that was completed or canceled cannot be started again.
    Require(mission.state == EnumText(STATE_AVAILABLE), ERR_ALREADY_DONE);
    Require(player.Now() < PlayerRules::StuntMissionExpiry(player.GameData, state.lastGenerationTime), ERR_NOT_FOUND);
    // One may be left from a client that went away in the middle of it.
    EndStuntMission(player, STATE_CANCELED);
    // Set only after the old mission has ended, or EndStuntMission would find this one in progress
    // and cancel it. The reference is still good, as that call changes states but neither adds nor
    // removes entries.
    mission.state = EnumText(STATE_INPROGRESS);
    player.EditLedger().RunningStuntMission = mission;
}

void CompleteStuntMission(PlayerState& player, const CompleteStuntMissionRpcParameters& call)
{
    // The mission ends before the points are looked at: a ride below the base points uses it up
    // and pays nothing.
    const std::optional<StuntMissionDTO> running = EndStuntMission(player, STATE_COMPLETED);
    Require(running.has_value(), ERR_NOT_FOUND);
    const StuntMissionDTO& mission = *running;
    if (call.points < mission.basePoints)
        return;
    int likes = mission.baseRewardLike;
    // Tiers add up. With base points 100 and tiers of 5 likes at 100, 10 at 150 and 20 at 200, a
    // ride of 160 adds 10: the first tier is not above the base points, and the last is not
    // reached.
    for (const StuntMissionLikePointDTO& tier : mission.additionalLikes)
        if (tier.pointsCount > mission.basePoints && call.points >= tier.pointsCount)
            likes += std::max(tier.likesCount, 0);
    player.EarnSoft(mission.baseRewardSoft);
    player.Earn(player.GameData.UiSettings->LikeMoneyCode, likes);
}
}

void GrantStunt(PlayerState& player, std::string_view stuntCode)
{
    FindOrAdd(player.Edit(&Diff::stunts).availableStunts, &CodeEntry::code, {std::string(stuntCode)});
}

int MostLikesOfARide(const Content& content)
{
    // The campaign's rides are placed by hand, and may pay much more than any that is generated.
    constexpr int CampaignFactor = 10;
    const StuntMissionLimits limits(content);
    // With at most 20 base likes and 5 extra ones, this gives 250.
    return CampaignFactor * (limits.MostLikes + limits.MostExtraLikes);
}

void AddStuntRules(RuleBook& rules)
{
    rules.OnSignIn(EnsureStuntsOnButtons);
    rules.Add(Calls::BuyStunt, BuyStunt);
    rules.Add(Calls::EquipStunt, EquipStunt);
    rules.Add(Calls::StuntPerformed, PayStyleRank);
    rules.Add(Calls::DrivingPerformed, PayDangerousDriving);
    rules.Add(Calls::StuntCheckSequenceComplete, CompleteStuntSequence);
    rules.Add(Calls::SpeedCheckTake, TakeSpeedCheck);
    rules.Add(Calls::JumpCheckAreaComplete, CompleteJumpArea);
    rules.Add(Calls::AddStuntMissions, AddStuntMissions);
    rules.Add(Calls::StartStuntMission, StartStuntMission);
    rules.Add(Calls::CompleteStuntMission, CompleteStuntMission);
    rules.Add(Calls::CancelStuntMission, CancelStuntMission);
}
}
