/*
 * Checks daily tasks at three levels: which tasks a deed counts for, how the system changes from
 * one day to the next, and how ridden distance is gathered into reports. The tests feed sections
 * of the player's data through Apply and read the requests that wait in Link.Calls. Answering with
 * nullopt makes a request fail, while a text or the default answer lets it succeed. Time moves on
 * just when a test runs frames or seconds, so the order of answers and waits is part of what is
 * checked.
 */
#include "Analytics/AnalyticsTest.h"
#include "Client/DailyTask/DailyTaskHandlers.h"
#include "Client/DailyTask/DailyTaskSystem.h"
#include "Client/DailyTask/DailyTaskWatcher.h"
#include "Client/Missions/Delivery/DeliveryMission.h"
#include "Shared/PartsTest.h"

using namespace Game;
using namespace testing;
using Testing::Says;

namespace
{
/// The task with the id of a condition has that condition. Those from 20 on have none.
constexpr std::string_view TwoOfEachKind = R"({
  "dailySettings": {"Settings": [{"Difficulty": "easy", "RewardPoints": 10}],
    "Progress": [{"Order": 1, "PointsRequired": 10, "MoneyType": "soft"}, {"Order": 2, "PointsRequired": 20, "MoneyType": "soft"},
                 {"Order": 3, "PointsRequired": 30, "MoneyType": "soft"}]},
  "dailyTasks": [
    {"Id": 1, "VariantType": "DeliveryMissionTask", "Variants": [{"Item": "1"}]}, {"Id": 2, "VariantType": "StuntMissionTask", "Variants": [{"Item": "1"}]},
    {"Id": 3, "VariantType": "JumpTask", "Variants": [{"Item": "1"}]}, {"Id": 4, "VariantType": "StuntTask", "Variants": [{"Item": "1"}]},
    {"Id": 5, "VariantType": "MoneyTask", "Variants": [{"Item": "1"}]}, {"Id": 6, "VariantType": "RaceTask", "Variants": [{"Item": "1"}]},
    {"Id": 7, "VariantType": "EventType", "Variants": [{"Item": "1"}]}, {"Id": 8, "VariantType": "EventType", "Variants": [{"Item": "2"}]},
    {"Id": 9, "VariantType": "jumptask"}, {"Id": 10, "VariantType": "JumpTask"},
    {"Id": 20, "VariantType": "DeliveryMissionTask"}, {"Id": 21, "VariantType": "RaceTask"}, {"Id": 22, "VariantType": "DistanceTask", "Difficulty": "easy"},
    {"Id": 23, "VariantType": "JumpTask", "Variants": [{"Item": "7"}]}],
  "dailyTaskMechanism": [{"Id": 1, "MechanismId": 4}], "dailyTaskStuntMission": [{"Id": 1, "BonusRewardCount": 2}],
  "dailyTaskJump": [{"Id": 1, "JumpDurationMs": 1500}], "dailyTaskStunt": [{"Id": 1, "StuntCategory": "hands"}],
  "dailyTaskMoney": [{"Id": 1, "MoneyType": "soft"}], "dailyTaskRace": [{"Id": 1, "RaceType": "RaceInCity", "RacePlace": 3}],
  "dailyTaskMastery": [{"Id": 1, "EventPlace": 2}], "dailyTaskDelivery": [{"Id": 2, "DeliveredCount": 10}],
  "stunts": [{"Code": "wave", "Category": "hands"}, {"Code": "kick", "Category": "legs"}]
})";

// A player on the small content above. Analytics is a member initializer, so the component exists
// before the constructor body sets it up.
class DailyTasks : public Testing::PartsTest
{
protected:
    DailyTasks() : PartsTest(nullptr, TwoOfEachKind)
    {
        Analytics.Init({});
        Analytics.SetUser(Me, *GameData);
    }

    /// The section, with new tasks due in so many seconds.
    std::string Daily(int64_t dueIn, const DailyProgressDTO& progress, const std::vector<TaskProgressDTO>& tasks = {})
    {
        // Gives a bare section without outer braces, so that it can go to Apply or into a reply's
        // diff. A negative dueIn puts the time for new tasks in the past.
        return "\"dailyTasks\":" + Records::ToText(DailyTasksDiff{ServerTime.GetTimeSec() + dueIn, progress, tasks});
    }
    // The next draw is 1000 seconds away, which keeps it out of tests about counting.
    void Have(const std::vector<TaskProgressDTO>& tasks) { Apply(Daily(1000, {}, tasks)); }

    // Keeps the ids in the order in which the handler gives them and drops the increments, so the
    // expected lists depend on that order.
    std::vector<int> CountedBy(const DailyTaskHandlerBase& deed)
    {
        std::vector<int> ids;
        for (const auto& [id, increment] : deed.GetValidTaskIds(*GameData, Me.DailyTasks()))
            ids.push_back(id);
        return ids;
    }

    AppMetricaAnalytics& Analytics = SceneObject::Create("Analytics").AddComponent<AppMetricaAnalytics>();
};

TEST_F(DailyTasks, CountOnlyTheDeedsThatTheyAskFor)
{
    constexpr int Broken = 23;
    // Content has no task 99, so it stands for progress on a task that is gone and must not turn
    // up in any result.
    std::vector<TaskProgressDTO> tasks{{.contentId = 99, .targetCount = 9}};
    for (const WebContent::DailyTasks& task : GameData->DailyTasks)
        if (task.Id != Broken)
            tasks.push_back({.contentId = task.Id, .targetCount = 9});
    Have(tasks);

    using Race = RaceDailyTaskHandler::RaceType;
    using Event = EventDailyTaskHandler::EventType;
    const WebContent::Stunts& wave = GameData->Stunts.At("wave");
    const WebContent::Stunts& kick = GameData->Stunts.At("kick");
    const struct
    {
        // Held by value as the base, so whatever a handler class adds is cut off. All that
        // GetValidTaskIds needs has to be in the base.
        DailyTaskHandlerBase Deed;
        std::vector<int> Tasks;
    } cases[] = {
        {DeliveryMissionDailyTaskHandler(DeliveryMission({.MechanismId = 4})), {1, 20}},
        {DeliveryMissionDailyTaskHandler(DeliveryMission({.MechanismId = 5})), {20}},
        {StuntMissionDailyTaskHandler(2), {2}},
        {StuntMissionDailyTaskHandler(1), {}},
        {JumpDailyTaskHandler(1.5f), {3, 10}},
        {JumpDailyTaskHandler(1.49f), {10}},
        {StuntDailyTaskHandler(wave), {4}},
        {StuntDailyTaskHandler(kick), {}},
        {MoneyDailyTaskHandler("soft", 5), {5}},
        {MoneyDailyTaskHandler("hard", 5), {}},
        {RaceDailyTaskHandler(3, Race::RaceInCity), {6, 21}},
        {RaceDailyTaskHandler(4, Race::RaceInCity), {21}},
        {RaceDailyTaskHandler(1, Race::RaceOnTrack), {21}},
        {EventDailyTaskHandler(2, Event::EventMastery), {7}},
        {EventDailyTaskHandler(3, Event::EventMastery), {}},
        {EventDailyTaskHandler(10, Event::EventDelivery), {8}},
        {EventDailyTaskHandler(9, Event::EventDelivery), {}},
        {SimpleDailyTaskHandler(TaskType::DistanceTask, 5), {22}},
    };
    // Limits are met at equality: 1.5 s is the 1500 ms of task 3, and 1.49 s falls short, leaving
    // just task 10, which has no condition. A place has to be as good or better, so fourth in the
    // city misses task 6 but still counts for 21. Task 9 is absent from the jump rows because its
    // type is written in lower case.
    for (const auto& [deed, expected] : cases)
        EXPECT_EQ(CountedBy(deed), expected) << &deed - &cases[0].Deed;

    // Task 10 would take any jump, but its reward has been taken. Task 23 names condition 7, which
    // the content lacks, so it is logged and doesn't count.
    Have({{.contentId = 10, .targetCount = 9, .rewarded = true}, {.contentId = Broken, .targetCount = 9}});
    EXPECT_THAT(CountedBy(JumpDailyTaskHandler(9)), IsEmpty());
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("no condition \"7\" for a JumpTask")));
}

TEST_F(DailyTasks, TheRewardsOfTheOldDayAreTakenInTurnBeforeTheNewTasksAreDrawn)
{
    // With 20 points the steps at 10 and 20 are reached and the one at 30 is not, so two rewards
    // are to be taken. The index in the reply tells the system which one is next.
    const auto due = [&](int taken) { return Daily(-1, {.nextRewardIndex = taken, .dailyPoints = 20}); };
    Apply(due(0));
    DailyTaskSystem system(Me.DailyTasks(), Front, *GameData, Analytics);
    // Lets the system send, insists on exactly one waiting request and answers it. A second
    // request sent before the reply would fail here.
    const auto answer = [&](const std::string& section) {
        RunFrames(2);
        EXPECT_THAT(Link.Calls, SizeIs(1));
        return Link.Answer("{\"diff\":{" + section + "}}");
    };
    EXPECT_EQ(answer(due(1)), "daily_take_reward {}");
    EXPECT_EQ(answer(due(2)), "daily_take_reward {}");

    RunFrames(2);
    // This draw fails, and within five seconds the system asks again.
    EXPECT_EQ(Link.Answer(std::nullopt), "daily_generate_tasks {}");
    RunSeconds(5);
    // The reply succeeds but leaves the due time in the past. Asking again at once would go round
    // without end, so the next request comes only after a wait.
    EXPECT_EQ(answer(due(2)), "daily_generate_tasks {}");
    EXPECT_THAT(Link.Calls, IsEmpty()) << "a server that draws none is left alone for a while";
    RunSeconds(11);
    // A due time 900 seconds ahead ends the requests, as the quiet minute below shows.
    EXPECT_EQ(answer(Daily(900, {})), "daily_generate_tasks {}");
    RunSeconds(60);
    EXPECT_THAT(Link.Calls, IsEmpty());
}

TEST_F(DailyTasks, TheRiddenWayIsReportedInOneSum)
{
    Have({{.contentId = 22, .targetCount = 1000, .currentCount = 960}});
    DailyTaskSystem system(Me.DailyTasks(), Front, *GameData, Analytics);
    ReactiveCommand<float> ridden;
    ReactiveProperty<bool> isGarageOpen;
    ReactiveCommand<> leaving;
    DailyTaskWatcher watcher({.Ridden = ridden, .IsGarageOpen = isGarageOpen, .Leaving = leaving}, system,
                             Me.DailyTasks(), *GameData);
    // Rides step by step, then makes a waiting report fail and returns its text, or returns
    // nothing if there is none.
    const auto ride = [&](int steps) {
        for (int step = 0; step < steps; ++step)
            ridden.Execute(DailyTaskWatcher::DistanceStep);
        return Link.Calls.empty() ? "" : Link.Answer(std::nullopt);
    };

    EXPECT_EQ(ride(7), "");
    // A step is 5, so seven make 35 and the eighth makes the 40 that are missing from 960 to 1000.
    // Reaching the target sends the report.
    EXPECT_EQ(ride(1), R"(daily_report_task {"contentId":22,"increment":40})");
    EXPECT_THAT(Testing::ReportedEvents("daily_quest"), IsEmpty()) << "it has failed";
    EXPECT_EQ(ride(3), "");
    // Opening the garage sends what has gathered, here 3 * 5 = 15. The failed 40 is not added to
    // it.
    isGarageOpen.SetValue(true);
    ASSERT_THAT(Link.Calls, SizeIs(1));
    EXPECT_EQ(Link.Answer(), R"(daily_report_task {"contentId":22,"increment":15})");
    EXPECT_THAT(Testing::ReportedEvents("daily_quest"),
                ElementsAre(Says(R"({"quest_id": "22", "action": "progress"})")));

    ride(1);
    isGarageOpen.SetValue(false);
    ride(1);
    isGarageOpen.SetValue(true);
    EXPECT_THAT(Link.Calls, IsEmpty()) << "so little is dropped";

    // Whatever was left has to be gone by now: 99 steps make 495, and a leftover 5 would bring the
    // report one step early.
    isGarageOpen.SetValue(false);
    Have({{.contentId = 22, .targetCount = 1000}});
    EXPECT_EQ(ride(99), "");
    // A report goes out at 500 although the target of 1000 is not reached.
    EXPECT_EQ(ride(1), R"(daily_report_task {"contentId":22,"increment":500})") << "not all is lost with the game";
    EXPECT_EQ(ride(3), "");
    // Leaving sends the rest, as the garage does.
    leaving.Execute();
    EXPECT_EQ(Link.Answer(), R"(daily_report_task {"contentId":22,"increment":15})");
}
}
