/*
 * Joins two sources into one answer: the user's own mission state, and the claims that still wait
 * for the server. A ride's end has one key for victory and one for failure, so the checks here
 * cover both.
 */
#include "Client/BikeDeliveryMissions/BikeDeliveryOffer.h"

#include "Client/Bank/RewardClaim.h"
#include "MetaNetwork/KeptCalls.h"
#include "Shared/User/Calls/Missions.h"
#include "Shared/User/Parts/UserBikeDeliveryMissions.h"
#include "Shared/User/User.h"

namespace Game
{
bool IsBikeDeliveryOffered(const User& user)
{
    return user.BikeDeliveryMissions().CanStartMission() && !RewardClaim::IsUnderWay(EndOfBikeDelivery(true)) &&
           !RewardClaim::IsUnderWay(EndOfBikeDelivery(false));
}

Observable<> BikeDeliveryOfferChanged(const User& user)
{
    // Drops the claims of other things, so followers look again only when a ride's end is
    // concerned.
    const auto isOfRide = [](const std::string& thing) {
        return thing == EndOfBikeDelivery(true) || thing == EndOfBikeDelivery(false);
    };
    return user.BikeDeliveryMissions().Updated().Merge(RewardClaim::UnderWayChanged().Filter(isOfRide).AsUnit());
}

std::string EndOfBikeDelivery(bool isVictory)
{
    return KeptCalls::ThingOf(Calls::BikeDeliveryMissionFinish, {isVictory, 0});
}
}
