/*
 * Keeps the offers of deliveries, pursuits, fast tracks, bike deliveries and campaign missions,
 * and pays for the rides that a client reports. The server does not see a ride, so each claim is
 * held against limits from the game data, and most payments also against a pace or the ledger,
 * which remembers what is still open. A delivery must be added before it can be paid, a pursuit
 * likewise, and a bike delivery must be started before a victory counts unless cheats are allowed.
 * AddMissionRules ties the functions to their calls.
 */
#include "Engine/Base/Math.h"
#include "LocalRealm/Rules/RuleBook.h"
#include "Shared/Missions/DeliveryMissionGenerator.h"
#include "Shared/Missions/DeliveryRewards.h"
#include "Shared/TutorialSteps.h"
#include "Shared/User/Calls/Missions.h"
#include "Shared/User/Diff.h"
#include "Shared/User/MissionData.h"

namespace LocalRealm
{
namespace
{
/// The game data does not count a ride's control points, but nobody passes more than one a second.
constexpr int MostPointsPerSecond = 1;
/// So many rides of one kind may be claimed ahead of their time.
constexpr int RidesAtOnce = 10;

/// What is stored goes back to the client at every start, so it must be something that the client can read.
template <class Data, class Mission>
void RequireReadable(const Mission& mission)
{
    // An empty id is kept for "no delivery", as RemoveDelivery stores it.
    Require(!mission.id.empty(), ERR_INVALID_VALUE);
    try
    {
        // The result is dropped; what matters is whether the conversion throws. Its exception
        // becomes an ordinary refusal of the call.
        Data::FromDiff(mission);
    }
    catch (const std::invalid_argument&)
    {
        Require(false, ERR_INVALID_VALUE);
    }
}

// Deliveries

/// No bike gets nearer to a door by more metres a second.
constexpr float FastestApproach = 60;

/// What a delivery with these points and flags pays when all goes well. It may have been drawn in any district.
int MostRewardOf(const DeliveryTerms& delivery, PlayerState& player)
{
    const Content& content = player.GameData;
    const WebContent::MissionGeneratorSettings& settings = DeliverySettings(content);
    const DeliveryMissionGenerator generator({}, content, nullptr, player.Context.Random);
    // The tutorial's delivery pays a fixed reward, so the bound must not fall below that.
    int most = content.NewTutorialSettings->TutorialDeliveryReward;
    for (const WebContent::Districts& district : content.Districts)
    {
        DeliveryTerms drawn = delivery;
        // A district draws no more than its own number of points, and at least one. The inner
        // minimum keeps `resize` from adding empty points: with a maximum of 3, five points become
        // 3 and two stay 2.
        drawn.EndPointsData.resize(std::min<size_t>(drawn.EndPointsData.size(), std::max(district.MaxPoints, 1)));
        drawn.Reward = generator.GetMissionBaseReward(drawn, district);
        drawn.RewardRate = generator.GetMissionAdditionalReward(drawn);
        // The best case is undamaged cargo and no time used, which gives an upper bound for this
        // district.
        most = std::max(most, DeliveryRewards::GetMissionBaseReward(settings, drawn, /*cargoHealth*/ 100) +
                                  DeliveryRewards::GetMissionTimeReward(settings, drawn, /*secondsTaken*/ 0));
    }
    return most;
}

// A lower bound for the ride: the straight line to the farthest end point at the highest speed. If
// that is 1200 metres, the ride takes at least 20 seconds, whatever the order of the ends. Without
// end points it is 0.
double LeastSecondsOf(const DeliveryTerms& delivery)
{
    float farthest = 0;
    for (const MissionPointData& end : delivery.EndPointsData)
        farthest = std::max(farthest, Distance(delivery.StartPointData.Point, end.Point));
    return farthest / FastestApproach;
}

// Replaces the whole list, so no more than one delivery is stored.
void StoreDelivery(PlayerState& player, const DeliveryMissionsDiff::Mission& mission)
{
    player.Edit(&Diff::deliveryMission).generatedMissions = std::vector{mission};
}

void AddDelivery(PlayerState& player, const AddDeliveryMissionRpcParameters& call)
{
    const DeliveryMissionsDiff::Mission& mission = call.mission;
    RequireReadable<DeliveryMissionGeneratedData>(mission);

    // The ledger tells three cases apart: a late copy of a paid ride is ignored, a copy of the
    // running ride is stored with the old limits, and anything else opens a new ride with new
    // limits.
    Ledger& ledger = player.EditLedger();
    // A client saves its delivery at every end point, and at the last one after it has claimed the reward. With end
    // points left it is a new ride under an id that was used before.
    if (ledger.DeliveryId == mission.id && ledger.IsDeliveryPaid && mission.endPointsData.empty())
        return;
    // Later copies of the same ride lack the end points that it has served.
    if (ledger.DeliveryId != mission.id || ledger.IsDeliveryPaid)
    {
        const auto stored = StoredDelivery::FromRecord(DeliveryMissionGeneratedData::FromDiff(mission));
        // If no terms can be made from the record, empty ones are used, and without end points the
        // least time is 0.
        const DeliveryTerms terms = stored ? stored->Terms : DeliveryTerms();
        ledger.MostDeliveryReward = MostRewardOf(terms, player);
        ledger.LeastDeliverySeconds = LeastSecondsOf(terms);
    }
    // From here on PayDelivery accepts one claim, for this id and this mechanism.
    ledger.DeliveryId = mission.id;
    ledger.DeliveryMechanismId = mission.mechanismId;
    ledger.IsDeliveryPaid = false;
    StoreDelivery(player, mission);
}

/// An empty list would mean "unchanged" to the client, so a record without an id stands for "none".
void RemoveDelivery(PlayerState& player, const MissionIdRpcParameters& call)
{
    // A removal that names another ride than the stored one changes nothing, so a late call cannot
    // drop the delivery that has followed.
    const auto stored = EntriesOrNone(player.Read(&Diff::deliveryMission).generatedMissions);
    if (stored.empty() || stored.back().id == call.missionId)
        StoreDelivery(player, {});
}

void PayDelivery(PlayerState& player, const RewardMissionRpcParameters& call)
{
    const WebContent::AnticheatSettings& limits = *player.GameData.AnticheatSettings;
    Ledger& ledger = player.EditLedger();
    Require(!ledger.DeliveryId.empty() && !ledger.IsDeliveryPaid, ERR_NOT_EARNED);
    const int most = limits.DeliveryMissionMaxRewardValue;
    // The lower of two bounds counts: what this delivery can pay at best and what the game data
    // allows for any. A ledger without the first falls back to the second. With 500 and 2000 the
    // bound is 500.
    const int reward = Capped(call.missionReward, std::min(ledger.MostDeliveryReward.value_or(most), most));
    // An id of 0 names no mechanism; any other must be the one that AddDelivery has noted.
    Require(call.mechanismId == 0 || call.mechanismId == ledger.DeliveryMechanismId, ERR_INVALID_VALUE);
    const double cooldown = limits.DeliveryMissionRewardCooldown;
    // The longer of the cooldown and the least time of this ride sets the pace. With a cooldown of
    // 30 and a ride of 45 seconds that is 45, while the room for early claims stays at 10 times
    // 30.
    player.Pace(&Ledger::DeliveryRewardTime, std::max(cooldown, ledger.LeastDeliverySeconds), RidesAtOnce * cooldown);

    const WebContent::Mechanisms* mechanism = player.GameData.Mechanisms.Find(call.mechanismId);
    player.EarnSoft(reward + (mechanism ? mechanism->CalcMechanismReward(call.mechanismProgress) : 0));
    // Closes the claim, so a second one for the same ride fails at the first check. The list for
    // the client is emptied with it.
    ledger.IsDeliveryPaid = true;
    StoreDelivery(player, {});
}

// Follow missions

/// The client makes the offers, but only when it is told a new time that has come; one that merely passes makes none.
void AskForFollowMission(PlayerState& player)
{
    FollowMissionsDiff& state = player.Edit(&Diff::followMissions);
    // A time still ahead is left alone, or a running cooldown would be cut short. At 1000, a
    // stored 900 becomes 1000 and 1200 stays.
    if (state.nextGenerationTime < player.Now())
        state.nextGenerationTime = player.Now();
}

/// Otherwise a player who loses the last pursuit would be offered no other.
void EndFollowCooldownIfNoneIsOffered(PlayerState& player)
{
    FollowMissionsDiff& state = player.Edit(&Diff::followMissions);
    // The counterpart of AskForFollowMission: it pulls back a time that lies ahead, but only when
    // the list is empty.
    if (EntriesOrNone(state.generatedMissions).empty() && state.nextGenerationTime > player.Now())
        state.nextGenerationTime = player.Now();
}

void RemoveFollowMission(PlayerState& player, const MissionIdRpcParameters& call)
{
    // An id that is not in the list removes nothing and is no fault.
    std::erase_if(ListOf(player.Edit(&Diff::followMissions).generatedMissions),
                  [&](const FollowMissionsDiff::Mission& mission) { return mission.id == call.missionId; });
    AskForFollowMission(player);
    // Must come after the removal, as it depends on whether any offer is left.
    EndFollowCooldownIfNoneIsOffered(player);
}

void AddFollowMission(PlayerState& player, const AddFollowMissionRpcParameters& call)
{
    RequireReadable<FollowMissionGeneratedData>(call.mission);
    auto& missions = player.Edit(&Diff::followMissions).generatedMissions;
    // An offer with a known id is overwritten and not added a second time.
    FindOrAdd(missions, &FollowMissionsDiff::Mission::id, call.mission) = call.mission;
    const int mostOnOffer = player.GameData.FollowMissonsSettings->MaxMissionsCount;
    // Counted after the change, so that replacing an offer in a full list still passes, while one
    // more is refused.
    Require(std::ssize(*missions) <= mostOnOffer || player.Context.AllowsCheats, ERR_LIMIT_REACHED);
    // No more than those on offer and the one being ridden: a lost ride must not leave a claim behind for ever.
    int& unpaid = player.EditLedger().UnpaidFollowMissions;
    // With 3 on offer at most, 3 becomes 4 and 4 stays 4, since min(4, 3) + 1 is 4.
    unpaid = std::min(unpaid, mostOnOffer) + 1;
}

void SetFollowTime(PlayerState& player, const SetFollowTimeRpcParameters& call)
{
    const WebContent::FollowMissonsSettings& settings = *player.GameData.FollowMissonsSettings;
    // The client proposes the time and the game data bounds it. At 1000 with cooldowns from 60 to
    // 300, a proposal of 5000 becomes 1300 and one of 0 becomes 1060.
    player.Edit(&Diff::followMissions).nextGenerationTime =
        Math::Clamp(call.nextGenerationTime, player.Now() + Math::TruncateToLong(settings.MinCooldown),
                    player.Now() + Math::TruncateToLong(settings.MaxCooldown));
}

void PayFollowMission(PlayerState& player, const AddFollowRewardRpcParameters& call)
{
    const WebContent::AnticheatSettings& limits = *player.GameData.AnticheatSettings;
    // The value before the decrement is tested, so each paid claim uses up one that
    // AddFollowMission has opened.
    Require(player.EditLedger().UnpaidFollowMissions-- > 0, ERR_NOT_EARNED);
    // The pace is the longer of the reward's cooldown and the shortest timer of a pursuit.
    const double least =
        std::max<double>(limits.FollowMissionRewardCooldown, player.GameData.FollowMissonsSettings->MinTimer);
    player.Pace(&Ledger::FollowRewardTime, least, RidesAtOnce * least);
    player.EarnSoft(Capped(call.reward, limits.FollowMissionMaxRewardValue));
    AskForFollowMission(player);
}

// Fast-track missions

/// Each day every district offers some of its missions, with no result yet.
void OfferFastTracks(PlayerState& player)
{
    FastTrackMissionsDiff& state = player.Edit(&Diff::fastTrackMissions);
    // Assigning the whole state also drops the old day's missions and their results.
    state = {.regenerationTime = player.NextDayStart()};
    for (const WebContent::Districts& district : player.GameData.Districts)
    {
        std::vector<std::string> codes;
        for (const WebContent::FastTrackMissions& mission : player.GameData.FastTrackMissions)
            if (mission.DistrictSecondaryKey == district.DistrictCode)
                codes.push_back(mission.Code);
        // Taking the first few of a shuffled list gives a random choice without repeats. If a
        // district has fewer missions than it should offer, all of them are offered.
        player.Context.Random.Shuffle(codes);
        for (int i = 0; i < district.FastTrackMissionsCount && i < std::ssize(codes); ++i)
            ListOf(state.missions).push_back({codes[i]});
    }
}

void RefreshFastTracks(PlayerState& player, const EmptyRpcParameters&)
{
    Require(player.Now() >= player.Read(&Diff::fastTrackMissions).regenerationTime, ERR_TOO_EARLY);
    OfferFastTracks(player);
}

void FinishFastTrack(PlayerState& player, const FastTrackMissionFinishRpcParameters& call)
{
    const WebContent::FastTrackMissions& mission = Found(player.GameData.FastTrackMissions.Find(call.missionCode));
    auto& offered = player.Edit(&Diff::fastTrackMissions).missions;
    // Refers to the stored result itself, so the assignment at the end saves the new record. The
    // mission must be among today's offers.
    int& best = Found(FindEntry(offered, &FastTrackMissionsDiff::Mission::code, call.missionCode)).pointsReachedCount;
    const int points = Capped(call.pointsReachedCount, mission.DurationSec * MostPointsPerSecond);
    // Just an improvement pays; a result equal to the best one earns nothing.
    Require(points > best, ERR_NOT_EARNED);
    // A claim may come late, when the player is on another bike again.
    const auto isAdmitted = [&](const auto& bike) {
        return PlayerRules::IsFastTrackBike(player.GameData, call.missionCode, bike.id);
    };
    Require(std::ranges::any_of(EntriesOrNone(player.Read(&Diff::bikes).availableBikes), isAdmitted), ERR_NOT_ALLOWED);

    // A best of 0 means that no result has been paid yet. With 5 a point and a base of 100, a
    // first result of 10 pays 150, and going from 4 to 10 later pays 30.
    const int firstAttemptReward = best == 0 ? mission.BaseRewardAmount : 0;
    player.EarnSoft(int64_t{points - best} * mission.PointRewardAmount + firstAttemptReward);
    best = points;
}

// Bike deliveries

/// The delivery that the tutorial has the player ride, whatever is on offer; null unless it is at that step.
const WebContent::BikeDeliveryMissions* TutorialBikeDelivery(PlayerState& player)
{
    const auto& steps = player.Read(&Diff::tutorial).hardSteps;
    // A step without an entry counts as not done, and one with an entry is done when its progress
    // reaches the step's total.
    const auto isDone = [&steps](const TutorialStepTerms& step) {
        const auto* entry = FindEntry(steps, &TutorialDiff::HardStep::step, step.Code);
        return entry && entry->progress >= step.Total;
    };
    const Content& content = player.GameData;
    // The tutorial is at this ride between two steps: the first must be done and the second not
    // yet.
    return isDone(TutorialSteps::GarageBack) && !isDone(TutorialSteps::MissionBike)
               ? content.BikeDeliveryMissions.Find(content.NewTutorialSettings->TutorialBikeDeliveryCode)
               : nullptr;
}

void OfferBikeDelivery(PlayerState& player, const WebContent::BikeDeliveryMissions& mission)
{
    // The whole state is replaced, so nothing of the last offer remains, such as its mark of
    // having been played.
    player.Edit(&Diff::bikeDeliveryMissions) = {
        .missionCode = mission.Code,
        .nextRegenerationTime = player.Now() + BikeDeliveryCooldown(player),
        .nextExpirationTime =
            player.Now() + player.GameData.BikeDeliveryMissionSettings.First()->MissionLifeDurationSec};
    // The start belongs to the old offer. A victory on the new one needs a StartBikeDelivery of
    // its own.
    player.EditLedger().IsBikeDeliveryStarted = false;
}

void RegenerateBikeDelivery(PlayerState& player, const EmptyRpcParameters&)
{
    const BikeDeliveryMissionsDiff& offer = player.Read(&Diff::bikeDeliveryMissions);
    const bool isDue = PlayerRules::BikeDeliveryRegenerationTime(offer, player.Now()) <= player.Now();
    // The tutorial and cheats may ask for a new offer before its time.
    Require(isDue || TutorialBikeDelivery(player) || player.Context.AllowsCheats, ERR_TOO_EARLY);

    // Which deliveries can be offered depends on the bikes that the player owns; among those the
    // weight decides.
    const auto choices =
        PlayerRules::OfferableBikeDeliveries(player.GameData, [&](int bikeId) { return player.OwnsBike(bikeId); });
    OfferBikeDelivery(player, Found(player.Draw(choices, &WebContent::BikeDeliveryMissions::GenerationWeight)));
}

// Shared by the start and the finish: an offer that has been played admits neither.
const WebContent::BikeDeliveryMissions& OpenBikeDelivery(PlayerState& player)
{
    const BikeDeliveryMissionsDiff& offer = player.Read(&Diff::bikeDeliveryMissions);
    Require(!offer.isPlayed, ERR_ALREADY_DONE);
    return Found(player.GameData.BikeDeliveryMissions.Find(offer.missionCode));
}

void StartBikeDelivery(PlayerState& player, const EmptyRpcParameters&)
{
    // Comes before OpenBikeDelivery, so that the tutorial's ride replaces whatever was on offer,
    // even an offer that was already played.
    if (const WebContent::BikeDeliveryMissions* ofTutorial = TutorialBikeDelivery(player))
        OfferBikeDelivery(player, *ofTutorial);
    const WebContent::BikeDeliveryMissions& mission = OpenBikeDelivery(player);
    // The offer must not give way to the next in the middle of the ride.
    int64_t& expiration = player.Edit(&Diff::bikeDeliveryMissions).nextExpirationTime;
    // The time is only ever moved later. At 1000, with a ride of 300 and an offer life of 600
    // seconds, an expiration of 1200 becomes 1900, and one of 2500 would stay.
    expiration = std::max(expiration, player.Now() + LongestBikeDeliveryOffer(player.GameData, mission.Code));
    player.EditLedger().IsBikeDeliveryStarted = true;
}

void FinishBikeDelivery(PlayerState& player, const FinishBikeDeliveryMissionRpcParameters& call)
{
    const WebContent::BikeDeliveryMissions& mission = OpenBikeDelivery(player);
    // A defeat pays nothing, but closes the offer and starts the cooldown just as a victory does.
    if (call.isVictory)
    {
        Ledger& ledger = player.EditLedger();
        Require(ledger.IsBikeDeliveryStarted || player.Context.AllowsCheats, ERR_NOT_EARNED);
        const int64_t checkpoints = Capped(call.checkpointsCount, mission.DurationSec * MostPointsPerSecond);
        // Away from the tutorial's step the first test is true and the flag is not touched. At
        // that step `exchange` returns the old flag and sets it, so the first victory pays and
        // repeats do not.
        if (!TutorialBikeDelivery(player) || !std::exchange(ledger.IsTutorialRidePaid, true))
        {
            player.Earn(mission.BaseRewardMoneyCode, mission.BaseRewardMoneyAmount);
            player.Earn(mission.BonusRewardMoneyCode, checkpoints * mission.BonusRewardMoneyAmount);
        }
    }
    BikeDeliveryMissionsDiff& offer = player.Edit(&Diff::bikeDeliveryMissions);
    offer.isPlayed = true;
    // The cooldown now runs from the end of the ride and replaces the time that was set with the
    // offer.
    offer.nextRegenerationTime = player.Now() + BikeDeliveryCooldown(player);
}

// The campaign

/// Whether every mission of the chain with an `Order` below `endOrder` is completed.
bool IsChainCompletedUpTo(PlayerState& player, int chainId, int endOrder)
{
    // Missions of other chains and those from `endOrder` on pass unseen, so the first of a chain
    // has nothing to wait for. Withdrawn missions are not in this list and block nobody.
    return std::ranges::all_of(player.GameData.CampaignMissions, [&](const WebContent::CampaignMissions& mission) {
        return mission.Chain != chainId || mission.Order >= endOrder ||
               PlayerRules::IsCampaignMissionCompleted(player.Read(&Diff::campaign), chainId, mission.Code);
    });
}

/// Chains open by this count. A mission that the game data has withdrawn since still counts.
void CountCompletedMissions(PlayerState& player)
{
    CampaignDiff& campaign = player.Edit(&Diff::campaign);
    // Counted anew from the stored lists, so running it again gives the same number. Codes are
    // joined by commas: "a,b,c" has two and counts as 3. An empty list is skipped, or it would
    // count as 1.
    campaign.num = 0;
    for (const CampaignChain& chain : EntriesOrNone(campaign.chains))
        if (!chain.missions.empty())
            campaign.num += static_cast<int>(std::ranges::count(chain.missions, ',')) + 1;
}

void PayCampaignRide(PlayerState& player, std::span<const CampaignMoney> claims)
{
    const Content& content = player.GameData;
    // One allowance per currency for the whole ride, however many claims it is split into.
    std::map<std::string_view, int64_t> allowances = {
        {content.UiSettings->SoftMoneyCode, content.AnticheatSettings->DeliveryMissionMaxRewardValue},
        {content.UiSettings->LikeMoneyCode, MostLikesOfARide(content)}};
    for (const CampaignMoney& claim : claims)
    {
        // A currency that is not listed above gets a new entry of 0 here, so nothing can be
        // claimed in it. Being a reference, the entry shrinks with each claim: against 100, a
        // claim of 70 leaves a bound of 30 for the next.
        int64_t& allowance = allowances[claim.moneyCode];
        const int amount = Capped(claim.moneyAmount, allowance);
        allowance -= amount;
        if (amount > 0)
            player.Earn(claim.moneyCode, amount);
    }
}

void CompleteCampaignMission(PlayerState& player, const CompleteCampaignMissionRpcParameters& call)
{
    const WebContent::CampaignMissions& mission = Found(player.GameData.CampaignMissions.Find(call.mission_code));
    const WebContent::CampaignMissionChains& chain = Found(player.GameData.CampaignMissionChains.Find(mission.Chain));
    CampaignDiff& campaign = player.Edit(&Diff::campaign);
    // Two conditions open a mission: enough missions completed over all chains for this chain, and
    // all earlier ones within it.
    Require(chain.AccessNum <= campaign.num && IsChainCompletedUpTo(player, chain.Id, mission.Order), ERR_NOT_EARNED);
    // Only an advert multiplies a reward, and that is paid by a call of its own.
    Require(!call.doubled, ERR_NOT_ALLOWED);
    const double cooldown = player.GameData.AnticheatSettings->DeliveryMissionRewardCooldown;
    player.Pace(&Ledger::CampaignRewardTime, cooldown, RidesAtOnce * cooldown);
    PayCampaignRide(player, call.reward);
    // A repeated ride is paid as a ride, but brings no bonus and is not counted again.
    if (PlayerRules::IsCampaignMissionCompleted(campaign, chain.Id, mission.Code))
        return;

    for (const WebContent::CampaignMissionRewards& bonus : mission.RewardResolve)
        player.Earn(bonus.MoneyCode, bonus.MoneyAmount);
    std::string& completed = FindOrAdd(campaign.chains, &CampaignChain::chainId, {chain.Id}).missions;
    // The comma goes before each code but the first, as CountCompletedMissions relies on it.
    completed += (completed.empty() ? "" : ",") + call.mission_code;
    // Counted at once, so that a chain opened by this mission need not wait for the next sign-in.
    CountCompletedMissions(player);
}
}

int BikeDeliveryCooldown(PlayerState& player)
{
    const WebContent::BikeDeliveryMissionSettings* settings = player.GameData.BikeDeliveryMissionSettings.First();
    if (!settings)
        return 0;
    const int64_t age = player.Now() - player.EditLedger().CreationTime;
    const WebContent::BikeDeliveryMissionCooldownSettings* reached = nullptr;
    // Finds the step with the longest duration that the player's age has reached, in whatever
    // order the steps come. With steps at 0, 3600 and 86400 seconds, an age of 7200 picks the one
    // at 3600. If none is reached, there is no cooldown.
    for (const auto& step : settings->CooldownSettings)
        if (step.UserGameTimeDurationSec <= age &&
            (!reached || step.UserGameTimeDurationSec > reached->UserGameTimeDurationSec))
            reached = &step;
    return reached ? reached->CooldownSec : 0;
}

// An offer may be started at the last moment of its life, so its longest span is that life plus
// the ride. It is 0 if the mission or the settings are not in the game data.
int LongestBikeDeliveryOffer(const Content& content, std::string_view missionCode)
{
    const WebContent::BikeDeliveryMissions* mission = content.BikeDeliveryMissions.Find(missionCode);
    const WebContent::BikeDeliveryMissionSettings* settings = content.BikeDeliveryMissionSettings.First();
    return mission && settings ? mission->DurationSec + settings->MissionLifeDurationSec : 0;
}

void AddMissionRules(RuleBook& rules)
{
    // Only a new player gets fast tracks unasked; afterwards the client asks for them through
    // RefreshFastTracks.
    rules.OnNewPlayer(OfferFastTracks);
    rules.OnSignIn(EndFollowCooldownIfNoneIsOffered);
    rules.OnSignIn(CountCompletedMissions);
    rules.Add(Calls::DeliveryMissionAdd, AddDelivery);
    rules.Add(Calls::DeliveryMissionRemove, RemoveDelivery);
    rules.Add(Calls::MissionComplete, PayDelivery);
    rules.Add(Calls::FollowMissionAdd, AddFollowMission);
    rules.Add(Calls::FollowMissionSetTime, SetFollowTime);
    rules.Add(Calls::FollowMissionAddReward, PayFollowMission);
    rules.Add(Calls::FollowMissionRemove, RemoveFollowMission);
    rules.Add(Calls::FastTrackMissionRefresh, RefreshFastTracks);
    rules.Add(Calls::FastTrackMissionFinish, FinishFastTrack);
    rules.Add(Calls::BikeDeliveryMissionRegenerate, RegenerateBikeDelivery);
    rules.Add(Calls::BikeDeliveryMissionStart, StartBikeDelivery);
    rules.Add(Calls::BikeDeliveryMissionFinish, FinishBikeDelivery);
    rules.Add(Calls::CampaignMissionComplete, CompleteCampaignMission);
}
}
