/*
 * These tests schedule a player's local notifications from a small rule set and read back what the
 * device service holds. The clock is fixed at local noon before anything else exists, so each due
 * time is exact. Events then arrive from changed settings, passing frames or a resumed scene, and
 * the tests compare the service's list or the reported events.
 */
#include "Client/Notifications/NotificationSystem.h"
#include "Engine/Base/SimulatedClock.h"
#include "Engine/Device/LocalServices.h"
#include "Engine/Scene/Scene.h"
#include "Runtime/Extensions/TimeExtensions.h"
#include "Shared/User/Parts/UserNotifications.h"
#include "Shared/UserTest.h"

using namespace Game;
using namespace testing;

namespace
{
constexpr int Hour = 60 * 60;
constexpr int Daily = 1, Return = 2, Minute = 3;
// Ids 4 and 5 must stay unscheduled: one is hidden, and the other spells its type in small
// letters, so the match on TechType heeds case.
constexpr const char* Rules = R"({"notifications": [
    {"Id": 1, "TechType": "DAILY_PUSH", "DisplayIcon": "sun"},
    {"Id": 2, "TechType": "72_HOUR", "DisplayTitlePhrase": "title", "DisplayDescriptionPhrase": "body"},
    {"Id": 3, "TechType": "1_MINUTE"},
    {"Id": 4, "TechType": "24_HOUR", "Hidden": true},
    {"Id": 5, "TechType": "24_hour"}]})";

/// By the device's clock, on a day in June.
int64_t LocalTime(int day, int hour)
{
    // Months count from 0 and years from 1900. The -1 lets mktime decide about summer time, so the
    // hour holds in the time zone of the machine.
    std::tm time{.tm_hour = hour, .tm_mday = day, .tm_mon = 5, .tm_year = 125, .tm_isdst = -1};
    return std::mktime(&time);
}

struct AtNoon
{
    const int64_t Noon = LocalTime(2, 12);
    SimulatedClock TheClock{static_cast<double>(Noon)};
};

// AtNoon stands before UserTest because bases are built in that order, so the simulated clock
// exists before the user and the members are made.
struct NotificationTest : AtNoon, Testing::UserTest
{
    NotificationTest() : UserTest(Rules) {}

    std::vector<int> ScheduledIds() const
    {
        std::vector<int> ids;
        for (const auto& [id, notification] : Service.Scheduled())
            ids.push_back(id);
        return ids;
    }

    // System keeps to this service, so Service is declared first and destroyed last.
    LocalNotificationService Service;
    NotificationSystem System{Service, *GameData, Me().Notifications(),
                              [](std::string_view key) { return "the " + std::string(key); }};
};

TEST_F(NotificationTest, EachKindHasItsTime)
{
    EXPECT_THAT(Service.Scheduled(), ElementsAre(Pair(Daily, FieldsAre(Daily, LocalTime(3, 9), _, _, "sun", "1")),
                                                 Pair(Return, FieldsAre(Return, Noon + 72 * Hour, "the title",
                                                                        "the body", "notify_icon_big", "2")),
                                                 Pair(Minute, Field(&LocalNotification::FireTime, Noon + 60))));
}

TEST_F(NotificationTest, ThePlayersSettingsDecideWhatIsScheduled)
{
    struct Case
    {
        bool IsAllowed;
        bool IsDailyAllowed;
        int From;
        int To;
        std::vector<int> Scheduled;
    };
    // The window includes its start and excludes its end: 9:00 to 12:00 keeps the daily one at
    // 9:00 but drops the one due at 12:00, and a second later it is the reverse. From 22:00 to
    // 13:00 yields nothing, so a window does not wrap round midnight.
    const Case cases[] = {
        {true, true, 9 * Hour, 12 * Hour, {Daily}},
        {true, true, 9 * Hour + 1, 12 * Hour + 1, {Return}},
        {true, true, 22 * Hour, 13 * Hour, {}},
        {true, false, 0, 24 * Hour, {Return, Minute}},
        {false, true, 0, 24 * Hour, {}},
    };
    for (const Case& c : cases)
    {
        Await(Me().Notifications().UpdateBatch(c.IsAllowed, {{Daily, c.IsDailyAllowed}}, c.From, c.To));
        EXPECT_EQ(ScheduledIds(), c.Scheduled) << c.From << " to " << c.To;
    }
}

TEST_F(NotificationTest, OneThatComesDueInTheGameIsWithdrawnAndReportsKeepTheScheduledTime)
{
    std::vector<NotificationEvent> executed, cancelled;
    std::ignore =
        System.ObserveNotificationExecution().Subscribe([&](const auto& event) { executed.push_back(event); });
    std::ignore =
        System.ObserveNotificationCancellation().Subscribe([&](const auto& event) { cancelled.push_back(event); });

    // Frames of one second bring the clock to 12:00:56, then 12:00:58, then 12:01:00. The
    // notification leaves the device between the first two, yet its execution is reported at the
    // third.
    RunFrames(56, 1);
    EXPECT_THAT(ScheduledIds(), Contains(Minute));
    RunFrames(2, 1);
    EXPECT_THAT(ScheduledIds(), Not(Contains(Minute)));
    EXPECT_THAT(executed, IsEmpty());
    RunFrames(2, 1);
    EXPECT_THAT(executed, ElementsAre(NotificationEvent{Minute, Noon + 60}));

    Service.GivenPermission = NotificationPermission::BlockedForChannel;
    Scene::AnnounceResumed();
    EXPECT_THAT(ScheduledIds(), IsEmpty());
    EXPECT_THAT(cancelled, AllOf(SizeIs(4), Contains(NotificationEvent{Return, Noon + 72 * Hour})));
}
}
