/*
 * Ties the calls on collectables, daily tasks and district goals to their parameter records.
 * Generating the daily tasks and taking their reward need no parameters, while reporting or
 * skipping one names it by `contentId`.
 */
#pragma once

// Collectables, daily tasks and district goals.

#include "Shared/User/Calls/RemoteCall.h"

namespace Game
{
struct TakeCollectableRpcParameters
{
    RECORD(TakeCollectableRpcParameters)
    std::string collectableCode;
};

struct TakeRepeatableCollectableRpcParameters
{
    RECORD(TakeRepeatableCollectableRpcParameters)
    int id = 0;
    std::string code;
};

struct ReportDailyTaskRpcParameters
{
    RECORD(ReportDailyTaskRpcParameters)
    int contentId = 0;
    int increment = 0;
};

struct SkipDailyTaskRpcParameters
{
    RECORD(SkipDailyTaskRpcParameters)
    int contentId = 0;
};

// `completed` is sent beside the other values and starts as false, so a finished goal has to be
// marked by the sender.
struct DistrictSetGoalProgressRpcParameters
{
    RECORD(DistrictSetGoalProgressRpcParameters)
    int districtId = 0;
    int goalId = 0;
    bool completed = false;
    int x = 0;
    int y = 0;
};

// To ask for one reward, set `rewardId`, even when the id is 0. Left empty, the record for
// district 3 asks for all the ready rewards of district 3.
struct DistrictGetGoalRewardRpcParameters
{
    RECORD(DistrictGetGoalRewardRpcParameters)
    int districtId = 0;
    /// None asks for every reward that is ready.
    std::optional<int> rewardId;
};

namespace Calls
{
inline constexpr RemoteCall<TakeCollectableRpcParameters> CollectableTake{"collectable_take"};
inline constexpr RemoteCall<TakeRepeatableCollectableRpcParameters> CollectableRepeatableTake{
    "collectable_repeatable_take"};
inline constexpr RemoteCall<EmptyRpcParameters> DailyGenerateTasks{"daily_generate_tasks"};
inline constexpr RemoteCall<ReportDailyTaskRpcParameters> DailyReportTask{"daily_report_task"};
inline constexpr RemoteCall<SkipDailyTaskRpcParameters> DailySkipTask{"daily_skip_task"};
inline constexpr RemoteCall<EmptyRpcParameters> DailyTakeReward{"daily_take_reward"};
inline constexpr RemoteCall<DistrictSetGoalProgressRpcParameters> DistrictSetGoalProgress{"district_set_goal_progress"};
inline constexpr RemoteCall<DistrictGetGoalRewardRpcParameters> DistrictGetGoalReward{"district_get_goal_reward"};
}
}
