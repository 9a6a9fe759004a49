#pragma once

#include "Client/DailyTask/DailyTaskSystem.h"
#include "Client/DailyTask/DailyTaskWatcher.h"
#include "Client/DistrictGoal/DistrictGoalSystem.h"

namespace Game
{
/// What the player's deeds count for.
struct GoalServices
{
    DistrictGoalSystem Districts;
    std::optional<DailyTaskSystem> DailyTasks;
    std::optional<DailyTaskWatcher> DailyWatcher;
};
}
