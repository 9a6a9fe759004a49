/*
 * Lists the members of the goal records. `DistrictsDiff` nests two levels, so `progress` leads to
 * `District`, whose `goals` lead to `Goal`, each with its own list here.
 */
#include "Shared/User/Sections/Goals.h"

namespace Game
{
DESCRIBE(CollectablesDiff::Repeatable, FIELD(id), FIELD(collectedTimestamp));
DESCRIBE(CollectablesDiff, FIELD(availableCollectables), FIELD(repeatableCollectables));
DESCRIBE(DailyProgressDTO, FIELD(nextRewardIndex), FIELD(dailyPoints));
DESCRIBE(TaskProgressDTO, FIELD(contentId), FIELD(targetCount), FIELD(currentCount), FIELD(rewarded));
DESCRIBE(DailyTasksDiff, FIELD(nextGenerationTime), FIELD(dailyProgress), FIELD(tasksProgress));
DESCRIBE(DistrictsDiff::Goal, FIELD(id), FIELD(completed), FIELD(x), FIELD(y));
DESCRIBE(DistrictsDiff::District, FIELD(id), FIELD(goals));
DESCRIBE(DistrictsDiff, FIELD(progress), FIELD(receivedRewards));
}
