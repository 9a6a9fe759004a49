#include "Engine/Base/Math.h"
#include "LocalRealm/Rules/RuleBook.h"
#include "Shared/User/Diff.h"

namespace LocalRealm
{
namespace
{
void NoteCreation(PlayerState& player)
{
    player.EditLedger().CreationTime = player.Now();
}

/// Makes the documents that are missing, and replaces the damaged ones by their copies.
void StoreAllDocuments(PlayerState& player)
{
    player.EditAllSections();
}

/// The realm goes by the machine's clock. One that was a year ahead for a day must not close the game for a year.
void ForgetTheFuture(PlayerState& player)
{
    const auto limit = [](int64_t& time, int64_t latest) { time = std::min(time, latest); };
    const int64_t now = player.Now();

    limit(player.EditLedger().CreationTime, now);
    limit(player.Edit(&Diff::profile).nickModificationTime, now);
    limit(player.Edit(&Diff::videoAds).adSeenTime, now);
    limit(player.Edit(&Diff::videoAds).adCheckTime, now);
    limit(player.Edit(&Diff::stuntMissions).lastGenerationTime, now);
    for (auto& place : ListOf(player.Edit(&Diff::collectables).repeatableCollectables))
        limit(place.collectedTimestamp, now);

    limit(player.Edit(&Diff::dailyTasks).nextGenerationTime, player.NextDayStart());
    limit(player.Edit(&Diff::fastTrackMissions).regenerationTime, player.NextDayStart());
    limit(player.Edit(&Diff::followMissions).nextGenerationTime,
          now + Math::TruncateToLong(player.GameData.FollowMissonsSettings->MaxCooldown));

    BikeDeliveryMissionsDiff& offer = player.Edit(&Diff::bikeDeliveryMissions);
    limit(offer.nextRegenerationTime, now + BikeDeliveryCooldown(player));
    limit(offer.nextExpirationTime, now + LongestBikeDeliveryOffer(player.GameData, offer.missionCode));
}
}

void AddAccountRules(RuleBook& rules)
{
    rules.OnNewPlayer(NoteCreation);
    rules.OnSignIn(StoreAllDocuments);
    rules.OnSignIn(ForgetTheFuture);
}
}
