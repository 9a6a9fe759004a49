/*
 * Applies the head start described by a PreparedPlayer to a player's state, writing through the
 * same `Edit` sections that the rules use. ApplyTo first sets the balances, then grants and equips
 * bikes, and last fills in the tutorial and the campaigns. The campaign part appends to what is
 * stored, so it relies on a player without progress.
 */
#include "LocalRealm/Rules/PreparedPlayer.h"

#include "LocalRealm/Rules/RuleBook.h"
#include "Shared/TutorialSteps.h"

namespace LocalRealm
{
DESCRIBE(PreparedPlayer, FIELD(Soft), FIELD(Hard), FIELD(Likes), FIELD(Bikes), FIELD(IsTutorialDone),
         FIELD(TutorialStep), FIELD(CampaignMission), FIELD(HasChosenNickname));

namespace
{
void SetBalance(PlayerState& player, const std::string& moneyCode, std::optional<int> amount)
{
    // An absent amount leaves the balance alone, while 0 sets it to zero.
    if (amount)
        FindOrAdd(player.Edit(&Diff::money).money, &MoneyDiff::Money::code, {moneyCode}).amount = *amount;
}

void CompleteTutorial(TutorialDiff& tutorial, std::string_view nextStep)
{
    for (const TutorialStepTerms& step : TutorialSteps::InOrder)
    {
        // Tested before the step is recorded, so the next step itself stays open. With steps a, b,
        // c and next c, a and b are recorded and the hints below are left out. A code that matches
        // no step completes them all.
        if (step.Code == nextStep)
            return;
        ListOf(tutorial.hardSteps).push_back({step.Code, step.Total});
    }
    for (const char* code : TutorialHints::All)
        ListOf(tutorial.softSteps).push_back({code, true});
}

void CompleteCampaignsUpTo(PlayerState& player, const WebContent::CampaignMissions& next)
{
    CampaignDiff& campaign = player.Edit(&Diff::campaign);
    // Pairs compare by chain first, then by order: for a next mission at (2, 3), the whole of
    // chain 1 and the orders below 3 of chain 2 are completed.
    for (const WebContent::CampaignMissions& mission : player.GameData.CampaignMissions)
        if (std::tie(mission.Chain, mission.Order) < std::tie(next.Chain, next.Order))
        {
            std::string& completed = FindOrAdd(campaign.chains, &CampaignChain::chainId, {mission.Chain}).missions;
            completed += (completed.empty() ? "" : ",") + std::string(mission.Code);
            ++campaign.num;
        }
}
}

void PreparedPlayer::ApplyTo(PlayerState& player) const
{
    const auto& codes = player.GameData.UiSettings;
    SetBalance(player, codes->SoftMoneyCode, Soft);
    SetBalance(player, codes->HardMoneyCode, Hard);
    SetBalance(player, codes->LikeMoneyCode, Likes);
    for (const int bikeId : Bikes)
    {
        if (!player.OwnsBike(bikeId))
            GrantBike(player, player.GameData.Bikes.At(bikeId));
        // Set on each pass, so the last id in the list wins.
        player.Edit(&Diff::bikes).equippedBikeId = bikeId;
    }
    player.Edit(&Diff::profile).hasNickBeenChanged = HasChosenNickname;
    if (IsTutorialDone || !TutorialStep.empty())
        CompleteTutorial(player.Edit(&Diff::tutorial), TutorialStep);
    if (!CampaignMission.empty())
        CompleteCampaignsUpTo(player, player.GameData.CampaignMissions.At(CampaignMission));
}
}
