/*
 * Lists the stored fields of daily tasks, of the condition tables for their kinds, of the daily
 * settings and of the daily gifts. A task reaches its condition through a variant row, not through
 * a field of its own.
 */
#include "WebContent/Records/DailyRecords.h"

namespace Game::WebContent
{
DESCRIBE(DailyTasks, FIELD(Id), FIELD(MinCount), FIELD(MaxCount), FIELD(GenerateWeight), FIELD(GenerateGroup),
         FIELD(VariantType), FIELD(Difficulty), FIELD(Preset), FIELD(Title));
// `Item` is text although the condition tables have numeric ids: for a "JumpTask", an `Item` of
// "7" means the `DailyTaskJump` with `Id` 7.
DESCRIBE(DailyTasksVariantIds, FIELD(Id), FIELD(DailyTaskId), FIELD(Item), FIELD(Collection));
DESCRIBE(DailyTaskDelivery, FIELD(Id), FIELD(DeliveredCount));
DESCRIBE(DailyTaskJump, FIELD(Id), FIELD(JumpDurationMs));
DESCRIBE(DailyTaskMastery, FIELD(Id), FIELD(EventPlace));
DESCRIBE(DailyTaskMechanism, FIELD(Id), FIELD(MechanismId));
DESCRIBE(DailyTaskMoney, FIELD(Id), FIELD(MoneyType));
DESCRIBE(DailyTaskRace, FIELD(Id), FIELD(RaceType), FIELD(RacePlace));
DESCRIBE(DailyTaskStunt, FIELD(Id), FIELD(StuntCategory));
DESCRIBE(DailyTaskStuntMission, FIELD(Id), FIELD(BonusRewardCount));
DESCRIBE(DailySettings::SettingsStruct, FIELD(Difficulty), FIELD(GenerateCount), FIELD(RewardPoints), FIELD(SkipPrice));
DESCRIBE(DailySettings::ProgressStruct, FIELD(Order), FIELD(PointsRequired), FIELD(MoneyType), FIELD(MoneyAmount));
// `Settings` and `Progress` are listed as fields because their entries are part of this record,
// unlike child lists such as `DailyTasks::Variants`.
DESCRIBE(DailySettings, FIELD(Id), FIELD(Settings), FIELD(Progress), FIELD(VideoTaskId), FIELD(VideoTaskPoints),
         FIELD(IsVideoTaskAvailable));
DESCRIBE(DailyRewards, FIELD(Id), FIELD(Day), FIELD(RewardType), FIELD(MoneyCode), FIELD(MoneyAmount));
DESCRIBE(DailyRewardCustomEntry, FIELD(Id), FIELD(DailyRewardId), FIELD(CustomType), FIELD(CustomColor),
         FIELD(CustomFlag), FIELD(CustomStunt));
}
