/*
 * Holds the records for collected items, the day's tasks and district goals. Times are 64-bit, and
 * counts are plain integers that start at 0.
 */
#pragma once

// Collectables, daily tasks and district goals.

#include "Shared/User/Sections/Common.h"

namespace Game
{
struct CollectablesDiff
{
    RECORD(CollectablesDiff)
    struct Repeatable
    {
        RECORD(Repeatable)
        int id = 0;
        int64_t collectedTimestamp = 0;
    };
    /// The unique collectables already taken.
    OptionalList<CodeEntry> availableCollectables;
    OptionalList<Repeatable> repeatableCollectables;
};

struct DailyProgressDTO
{
    RECORD(DailyProgressDTO)
    /// The first tier whose reward was not taken.
    int nextRewardIndex = 0;
    int dailyPoints = 0;
};

struct TaskProgressDTO
{
    RECORD(TaskProgressDTO)
    int contentId = 0;
    int targetCount = 0;
    int currentCount = 0;
    // Kept apart from the counts, so a task at 5 of 5 can still be unrewarded.
    bool rewarded = false;
};

struct DailyTasksDiff
{
    RECORD(DailyTasksDiff)
    int64_t nextGenerationTime = 0;
    std::optional<DailyProgressDTO> dailyProgress;
    /// Absent means none.
    OptionalList<TaskProgressDTO> tasksProgress;
};

struct DistrictsDiff
{
    RECORD(DistrictsDiff)
    struct Goal
    {
        RECORD(Goal)
        int id = 0;
        bool completed = false;
        int x = 0;
        int y = 0;
    };
    struct District
    {
        RECORD(District)
        int id = 0;
        // Not optional, unlike `progress`: a district entry has no way to leave its goals out as
        // unchanged.
        std::vector<Goal> goals;
    };
    OptionalList<District> progress;
    OptionalList<IdEntry> receivedRewards;
};
}
