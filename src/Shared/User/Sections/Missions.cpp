/*
 * Lists the members of the mission records. Three different types are called `Mission`, so each is
 * named with its owner, and their members differ: a delivery carries an `id`, a fast track a
 * `code`.
 */
#include "Shared/User/Sections/Missions.h"

namespace Game
{
DESCRIBE(DeliveryMissionsDiff::Mission, FIELD(id), FIELD(startMissionTime), FIELD(lifeTime), FIELD(packageType),
         FIELD(mechanismId), FIELD(mechanismProgress), FIELD(startPoint), FIELD(endPointsData), FIELD(flags),
         FIELD(title), FIELD(rateTimeIndex), FIELD(requiredTime), FIELD(reward), FIELD(rewardRate), FIELD(cargoHealth));
DESCRIBE(DeliveryMissionsDiff, FIELD(nextGenerationTime), FIELD(generatedMissions));
DESCRIBE(FollowMissionsDiff::Mission, FIELD(id), FIELD(startPoint), FIELD(duration), FIELD(baseReward),
         FIELD(detectionDistance), FIELD(followDistance), FIELD(isCarefulTarget), FIELD(targetType),
         FIELD(generationTime));
DESCRIBE(FollowMissionsDiff, FIELD(nextGenerationTime), FIELD(generatedMissions));
DESCRIBE(FastTrackMissionsDiff::Mission, FIELD(code), FIELD(pointsReachedCount));
DESCRIBE(FastTrackMissionsDiff, FIELD(regenerationTime), FIELD(missions));
// There is no list here, so the section has room for one offer at a time, with its own two times.
DESCRIBE(BikeDeliveryMissionsDiff, FIELD(missionCode), FIELD(isPlayed), FIELD(nextRegenerationTime),
         FIELD(nextExpirationTime));
DESCRIBE(CampaignChain, FIELD(chainId), FIELD(missions));
DESCRIBE(CampaignDiff, FIELD(num), FIELD(chains));
}
