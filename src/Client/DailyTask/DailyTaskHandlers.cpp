/*
 * Decides which of the player's daily tasks one deed counts for, and by how much. Each handler's
 * constructor gives the base a task type, an increment and, where needed, a condition that has
 * captured the facts of the deed. `GetValidTaskIds` walks the tasks and runs that condition on the
 * record named by the task's first variant. Handlers only read; sending the reports is left to the
 * caller.
 */
#include "Client/DailyTask/DailyTaskHandlers.h"

#include "Client/Missions/Delivery/DeliveryMission.h"
#include "Engine/Base/Format.h"
#include "Engine/Base/Text.h"
#include "Runtime/Log.h"
#include "Shared/User/Parts/UserDailyTasks.h"
#include "WebContent/Content.h"

namespace Game
{
DESCRIBE_ENUM(RaceDailyTaskHandler::RaceType, RaceAny, RaceInCity, RaceOnTrack)

namespace
{
/// A condition that reads its record from `table`.
template <class Table, class F>
auto IfRecordOf(Table Content::* table, F isMet)
{
    // No value means that the record is missing, which `CountsFor` logs; false means that the
    // record was found and the deed falls short of it.
    return [table, isMet](const Content& content, int id) {
        const auto* record = (content.*table).Find(id);
        return record ? std::optional<bool>(isMet(*record)) : std::nullopt;
    };
}

bool IsPlaceWithin(int place, int worst)
{
    // A limit below 1 accepts every place. With a limit of 3, place 3 passes and place 4 does not.
    return worst < 1 || place <= worst;
}
}

std::vector<DailyTaskHandlerBase::Report> DailyTaskHandlerBase::GetValidTaskIds(const Content& content,
                                                                                const UserDailyTasks& tasks) const
{
    std::vector<Report> reports;
    // The type is tested before the condition, because an id has meaning only in the table of its
    // own kind; a task of another kind would be looked up in the wrong table.
    for (const auto& [id, task] : tasks.Tasks())
        if (!task->Rewarded() && task->IsOfType(_type) && CountsFor(content, *task->Content()))
            reports.push_back({id, _increment});
    return reports;
}

bool DailyTaskHandlerBase::CountsFor(const Content& content, const WebContent::DailyTasks& task) const
{
    // Without a condition the type alone decides, and a task without variants accepts each deed of
    // its type.
    if (!_condition || task.Variants.empty())
        return true;
    const std::string_view item = task.Variants[0].Item;
    const std::optional<int> id = Text::ParseInt(item);
    // An item that is not a number and an id without a record both end up as none, so both are
    // logged and count as not met.
    const std::optional<bool> isMet = id ? _condition(content, *id) : std::nullopt;
    if (!isMet)
        Log::Error(Format("Daily task {0}: the game data has no condition \"{1}\" for a {2}", task.Id, item,
                          std::string_view(task.VariantType)));
    return isMet.value_or(false);
}

DeliveryMissionDailyTaskHandler::DeliveryMissionDailyTaskHandler(const DeliveryMission& won)
    : DailyTaskHandlerBase(TaskType::DeliveryMissionTask, 1,
                           IfRecordOf(&Content::DailyTaskMechanism, [id = won.Terms().MechanismId](const auto& asked) {
                               return asked.MechanismId == id;
                           }))
{
}

StuntMissionDailyTaskHandler::StuntMissionDailyTaskHandler(int bonusRewardCount)
    : DailyTaskHandlerBase(TaskType::StuntMissionTask, 1,
                           IfRecordOf(&Content::DailyTaskStuntMission, [bonusRewardCount](const auto& asked) {
                               return bonusRewardCount >= asked.BonusRewardCount;
                           }))
{
}

JumpDailyTaskHandler::JumpDailyTaskHandler(float seconds)
    : DailyTaskHandlerBase(TaskType::JumpTask, 1, IfRecordOf(&Content::DailyTaskJump, [seconds](const auto& asked) {
                               // The bound is inclusive: a record of 1500 ms is met by a jump of
                               // exactly 1.5 seconds.
                               return seconds >= asked.JumpDurationMs.Seconds();
                           }))
{
}

StuntDailyTaskHandler::StuntDailyTaskHandler(const WebContent::Stunts& stunt)
    : DailyTaskHandlerBase(
          TaskType::StuntTask, 1,
          IfRecordOf(&Content::DailyTaskStunt, [category = std::string(stunt.Category)](const auto& asked) {
              return asked.StuntCategory == category;
          }))
{
}

// The gain itself is the increment, so earning 250 adds 250 to each matching task.
MoneyDailyTaskHandler::MoneyDailyTaskHandler(std::string moneyCode, int gain)
    : DailyTaskHandlerBase(TaskType::MoneyTask, gain,
                           IfRecordOf(&Content::DailyTaskMoney, [code = std::move(moneyCode)](const auto& asked) {
                               return asked.MoneyType == code;
                           }))
{
}

RaceDailyTaskHandler::RaceDailyTaskHandler(int place, RaceType type)
    : DailyTaskHandlerBase(TaskType::RaceTask, 1, IfRecordOf(&Content::DailyTaskRace, [=](const auto& asked) {
                               // `RaceAny` in the record accepts either kind. Otherwise the texts
                               // must be equal, so renaming an enumerator breaks the match with
                               // the game data.
                               const bool isThatRace =
                                   asked.RaceType == EnumText(RaceType::RaceAny) || asked.RaceType == EnumText(type);
                               return isThatRace && IsPlaceWithin(place, asked.RacePlace);
                           }))
{
}

/// Which kind of event a task asks for is told by the table that holds its condition; one that is in neither asks for
/// nothing.
EventDailyTaskHandler::EventDailyTaskHandler(int value, EventType type)
    : DailyTaskHandlerBase(TaskType::EventType, 1, [=](const Content& content, int id) {
          const auto* mastery = content.DailyTaskMastery.Find(id);
          const auto* delivery = content.DailyTaskDelivery.Find(id);
          // A table without the id makes no demand, so the deed's type matters only where a record
          // exists. If a delivery record asks for 10, a delivery of 10 passes, while a mastery
          // result fails whatever its value. The result is a plain bool, so an id found in neither
          // table is not logged.
          return (!mastery || (type == EventType::EventMastery && IsPlaceWithin(value, mastery->EventPlace))) &&
                 (!delivery || (type == EventType::EventDelivery && value >= delivery->DeliveredCount));
      })
{
}
}
