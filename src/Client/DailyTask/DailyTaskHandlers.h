#pragma once

#include "Shared/User/Parts/DailyTask.h"

namespace Game
{
class DeliveryMission;
class UserDailyTasks;
namespace WebContent
{
struct Stunts;
}

/// A deed as daily tasks see it: which kind of task counts it, how much it adds, and which tasks of that kind it meets.
/// Each kind of deed has a class, which only fills this in.
class DailyTaskHandlerBase
{
public:
    struct Report
    {
        int ContentId = 0;
        int Increment = 0;
    };

    /// The player's tasks that it counts for, in their order. A task whose condition the game data lacks is logged and
    /// does not count.
    std::vector<Report> GetValidTaskIds(const Content& content, const UserDailyTasks& tasks) const;

protected:
    /// Whether the record of that id, in the table of the deed's kind, is met; none if there is no such record.
    using Condition = std::function<std::optional<bool>(const Content& content, int id)>;

    DailyTaskHandlerBase(TaskType type, int increment, Condition condition = nullptr)
        : _type(type), _increment(increment), _condition(std::move(condition))
    {
    }

private:
    bool CountsFor(const Content& content, const WebContent::DailyTasks& task) const;

    TaskType _type;
    int _increment;
    Condition _condition;
};

struct DeliveryMissionDailyTaskHandler final : DailyTaskHandlerBase
{
    explicit DeliveryMissionDailyTaskHandler(const DeliveryMission& won);
};

struct StuntMissionDailyTaskHandler final : DailyTaskHandlerBase
{
    explicit StuntMissionDailyTaskHandler(int bonusRewardCount);
};

struct JumpDailyTaskHandler final : DailyTaskHandlerBase
{
    explicit JumpDailyTaskHandler(float seconds);
};

struct StuntDailyTaskHandler final : DailyTaskHandlerBase
{
    explicit StuntDailyTaskHandler(const WebContent::Stunts& stunt);
};

struct MoneyDailyTaskHandler final : DailyTaskHandlerBase
{
    MoneyDailyTaskHandler(std::string moneyCode, int gain);
};

struct RaceDailyTaskHandler final : DailyTaskHandlerBase
{
    /// Named as in the game data.
    enum class RaceType
    {
        RaceAny,
        RaceInCity,
        RaceOnTrack,
    };

    RaceDailyTaskHandler(int place, RaceType type);
};

struct EventDailyTaskHandler final : DailyTaskHandlerBase
{
    enum class EventType
    {
        EventMastery,
        EventDelivery,
    };

    /// The value is the place in a mastery event, and the own points in a mass delivery.
    EventDailyTaskHandler(int value, EventType type);
};

/// Serves the kinds without a condition.
struct SimpleDailyTaskHandler final : DailyTaskHandlerBase
{
    SimpleDailyTaskHandler(TaskType type, int amount) : DailyTaskHandlerBase(type, amount) {}
};
}
