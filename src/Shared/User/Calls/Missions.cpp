/*
 * Describes the mission records for JSON, including the nested money entries of a campaign reward.
 */
#include "Shared/User/Calls/Missions.h"

namespace Game
{
DESCRIBE(AddDeliveryMissionRpcParameters, FIELD(mission));
DESCRIBE(RewardMissionRpcParameters, FIELD(missionReward), FIELD(mechanismId), FIELD(mechanismProgress));
DESCRIBE(AddFollowMissionRpcParameters, FIELD(mission));
DESCRIBE(SetFollowTimeRpcParameters, FIELD(nextGenerationTime));
DESCRIBE(AddFollowRewardRpcParameters, FIELD(reward));
DESCRIBE(FastTrackMissionFinishRpcParameters, FIELD(missionCode), FIELD(pointsReachedCount));
DESCRIBE(FinishBikeDeliveryMissionRpcParameters, FIELD(isVictory), FIELD(checkpointsCount));
DESCRIBE(CampaignMoney, FIELD(moneyAmount), FIELD(moneyCode));
// `FIELD_AS` gives the JSON name apart from the member name: `doubled` is written as "double", a
// word C++ reserves.
DESCRIBE(CompleteCampaignMissionRpcParameters, FIELD(mission_code), FIELD(reward), FIELD_AS(doubled, "double"));
}
