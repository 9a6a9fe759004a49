#pragma once

#include "WebContent/ContentValues.h"

namespace Game::WebContent
{
struct DailyRewardCustomEntry;
struct DailyTasksVariantIds;

/// A task that the server may draw for a day.
struct DailyTasks : ContentRecord
{
    RECORD(DailyTasks)
    int32_t Id = 0;
    int32_t MinCount = 0;
    int32_t MaxCount = 0;
    int32_t GenerateWeight = 0;
    ContentText GenerateGroup;
    ContentText VariantType; ///< the kind, such as "JumpTask"
    ContentText Difficulty;  ///< "easy", "medium" or "hard"
    ContentText Preset;
    ContentText Title; ///< phrase

    ChildList<DailyTasksVariantIds> Variants;
};

/// Names the condition of a task, in the table of the task's kind. The first counts.
struct DailyTasksVariantIds : ContentRecord
{
    RECORD(DailyTasksVariantIds)
    int32_t Id = 0;
    int32_t DailyTaskId = 0;
    ContentText Item; ///< an id as decimal text
    ContentText Collection;
};

/// Condition of an "EventType" task on a mass delivery.
struct DailyTaskDelivery : ContentRecord
{
    RECORD(DailyTaskDelivery)
    int32_t Id = 0;
    int32_t DeliveredCount = 0;
};

/// Condition of a "JumpTask".
struct DailyTaskJump : ContentRecord
{
    RECORD(DailyTaskJump)
    int32_t Id = 0;
    Milliseconds JumpDurationMs;
};

/// Condition of an "EventType" task on a mastery event.
struct DailyTaskMastery : ContentRecord
{
    RECORD(DailyTaskMastery)
    int32_t Id = 0;
    int32_t EventPlace = 0; ///< worst place that counts, 0 for any
};

/// Condition of a "DeliveryMissionTask".
struct DailyTaskMechanism : ContentRecord
{
    RECORD(DailyTaskMechanism)
    int32_t Id = 0;
    int32_t MechanismId = 0;
};

/// Condition of a "MoneyTask".
struct DailyTaskMoney : ContentRecord
{
    RECORD(DailyTaskMoney)
    int32_t Id = 0;
    ContentText MoneyType;
};

/// Condition of a "RaceTask".
struct DailyTaskRace : ContentRecord
{
    RECORD(DailyTaskRace)
    int32_t Id = 0;
    ContentText RaceType;  ///< "RaceAny", "RaceInCity" or "RaceOnTrack"
    int32_t RacePlace = 0; ///< worst place that counts, 0 for any
};

/// Condition of a "StuntTask".
struct DailyTaskStunt : ContentRecord
{
    RECORD(DailyTaskStunt)
    int32_t Id = 0;
    ContentText StuntCategory;
};

/// Condition of a "StuntMissionTask".
struct DailyTaskStuntMission : ContentRecord
{
    RECORD(DailyTaskStuntMission)
    int32_t Id = 0;
    int32_t BonusRewardCount = 0;
};

/// What daily tasks are worth, and what their points earn.
struct DailySettings : ContentRecord
{
    struct SettingsStruct
    {
        RECORD(SettingsStruct)
        ContentText Difficulty;
        int32_t GenerateCount = 0;
        int32_t RewardPoints = 0;
        int32_t SkipPrice = 0; ///< hard currency, for a task without progress
    };

    struct ProgressStruct
    {
        RECORD(ProgressStruct)
        int32_t Order = 0;
        int32_t PointsRequired = 0;
        ContentText MoneyType;
        int32_t MoneyAmount = 0;
    };

    RECORD(DailySettings)
    int32_t Id = 0;
    ContentList<SettingsStruct> Settings; ///< one per difficulty
    ContentList<ProgressStruct> Progress; ///< reward tiers, to be taken by ascending `Order`
    int32_t VideoTaskId = 0;
    int32_t VideoTaskPoints = 0;
    bool IsVideoTaskAvailable = false;
};

/// The gift of one day.
struct DailyRewards : ContentRecord
{
    RECORD(DailyRewards)
    int32_t Id = 0;
    int32_t Day = 0;
    ContentText RewardType;
    ContentText MoneyCode;
    int32_t MoneyAmount = 0;

    ChildList<DailyRewardCustomEntry> CustomEntries;
};

/// A look or a stunt in the gift of a day.
struct DailyRewardCustomEntry : ContentRecord
{
    RECORD(DailyRewardCustomEntry)
    int32_t Id = 0;
    int32_t DailyRewardId = 0;
    ContentText CustomType;
    int32_t CustomColor = 0;
    int32_t CustomFlag = 0;
    ContentText CustomStunt;
};
}
