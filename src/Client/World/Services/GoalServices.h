/*
 * Keeps district goals and daily tasks for one world; the daily watcher is destroyed before the
 * tasks.
 */
#pragma once

#include "Client/DailyTask/DailyTaskSystem.h"
#include "Client/DailyTask/DailyTaskWatcher.h"
#include "Client/DistrictGoal/DistrictGoalSystem.h"
#include "Runtime/Made.h"

namespace Game
{
/// What the player's deeds count for.
struct GoalServices
{
    DistrictGoalSystem Districts;
    Made<DailyTaskSystem> DailyTasks;
    Made<DailyTaskWatcher> DailyWatcher;
};
}
