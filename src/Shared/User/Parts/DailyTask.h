#pragma once

#include "Shared/User/RewardMoney.h"
#include "Shared/User/Sections/Goals.h"
#include "Shared/User/UserParts.h"
#include "WebContent/Records/DailyRecords.h"

namespace Game
{
/// The kinds of daily task, by the names that the game data's `VariantType` holds.
enum class TaskType
{
    DeliveryMissionTask,
    StuntMissionTask,
    FastTrackMissionTask,
    EmoticonTask,
    NitroTask,
    JumpTask,
    DistanceTask,
    DangerousDriveTask,
    StuntTask,
    MoneyTask,
    VideoTask,
    RaceTask,
    EventType,
};
DESCRIBE_ENUM(TaskType, DeliveryMissionTask, StuntMissionTask, FastTrackMissionTask, EmoticonTask, NitroTask, JumpTask,
              DistanceTask, DangerousDriveTask, StuntTask, MoneyTask, VideoTask, RaceTask, EventType)

class DailyTask
{
public:
    DailyTask(const Game::Content& content, const IUserMoney& money, int contentId, int targetCount);

    int ContentId() const { return _progress.contentId; }
    int TargetCount() const { return _progress.targetCount; }
    /// The server's count.
    int CurrentCount() const { return _progress.currentCount; }
    /// Includes what was reported since the last diff.
    int PredictCurrentCount() const;
    /// Whether its points were awarded.
    bool Rewarded() const { return _progress.rewarded; }

    // Null if the game data lacks them.
    const WebContent::DailyTasks* Content() const;
    const WebContent::DailySettings::SettingsStruct* Settings() const;
    bool IsOfType(TaskType type) const;

    /// It shrinks with the progress, down to 1.
    RewardMoney SkipPrice() const;
    bool CanSkip() const;

private:
    friend UserDailyTasks;

    const Game::Content& _content;
    const IUserMoney& _money;
    TaskProgressDTO _progress;
    int64_t _reportedCount = 0;
};
}
