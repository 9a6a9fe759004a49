/*
 * Describes the records of collectables, daily tasks and district goals for JSON; a new member
 * needs its own `FIELD` here to be part of the description.
 */
#include "Shared/User/Calls/Goals.h"

namespace Game
{
DESCRIBE(TakeCollectableRpcParameters, FIELD(collectableCode));
DESCRIBE(TakeRepeatableCollectableRpcParameters, FIELD(id), FIELD(code));
DESCRIBE(ReportDailyTaskRpcParameters, FIELD(contentId), FIELD(increment));
DESCRIBE(SkipDailyTaskRpcParameters, FIELD(contentId));
DESCRIBE(DistrictSetGoalProgressRpcParameters, FIELD(districtId), FIELD(goalId), FIELD(completed), FIELD(x), FIELD(y));
DESCRIBE(DistrictGetGoalRewardRpcParameters, FIELD(districtId), FIELD(rewardId));
}
