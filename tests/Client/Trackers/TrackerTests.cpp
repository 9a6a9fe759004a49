/*
 * Lets currency exchanges, garage visits, stunts and changes of settings happen under the
 * analytics trackers and checks which events are reported. A test first attaches a tracker, then
 * causes the changes, and reads the reported events by name. The order matters, because a tracker
 * learns of what happens after it is attached.
 */
#include "Analytics/AnalyticsTest.h"
#include "Analytics/AnalyticsWorld.h"
#include "Client/LocalStorage/LocalDataStorage.h"
#include "Client/Trackers/AnalyticsController.h"
#include "Client/Trackers/BikeMissionAnalyticsTracker.h"
#include "Client/Trackers/MoneyAnalytics.h"
#include "Shared/User/Calls/Money.h"

using namespace Game;
using namespace testing;
using Testing::ReportedEvents;
using Testing::Says;

namespace
{
struct TrackerTest : Testing::AnalyticsTest
{
    // Holds the watches that the static methods start; as a member of the derived struct it goes
    // before the base's Analytics.
    DisposableGroup Watching;
};

TEST_F(TrackerTest, MoneyIsReportedForEachCurrencyThatChangedAndEachItem)
{
    const AnalyticsWorld world;
    const MoneyAnalytics tracker(Analytics, Front(), Me().Money(), *GameData, world);
    const MoneyExchangeRpcParameters exchange{
        .sourceMoneyCode = "hard", .targetMoneyCode = "soft", .targetAmount = 200};
    Await(Front().Rpc(Calls::MoneyExchange, exchange));
    // This call names items, and the one before it, which names none, reports nothing. Whole takes
    // the full change of each currency, 200 soft and -2 hard, and part its own -50 in both, which
    // makes four events.
    Await(Front().Rpc(Calls::MoneyExchange, exchange, {"bank", nullptr, {{"whole"}, {"part", -50}}}));

    EXPECT_THAT(ReportedEvents("soft_currency"),
                ElementsAre(Says(R"({"category": "bank", "item_id": "whole", "value": 200})"),
                            Says(R"({"item_id": "part", "value": -50})")));
    EXPECT_THAT(ReportedEvents("hard_currency"), ElementsAre(Says(R"({"value": -2})"), Says(R"({"value": -50})")));
    EXPECT_THAT(ReportedEvents("like_currency"), IsEmpty());
}

TEST_F(TrackerTest, PerformanceIsReportedEveryFiveSecondsFromLeavingTheGarage)
{
    ReactiveProperty<bool> isGarageOpen{true};
    BikeMissionAnalyticsTracker::WatchPerformance(Analytics, isGarageOpen, Watching);
    // Leaving the garage starts the count anew, so the 4 seconds left over from the 9 are not
    // carried on. Setting false twice does not: 4 + 7 = 11 seconds hold two reports, at 5 and 10.
    const std::tuple<bool, int, size_t> stays[] = {
        {true, 6, 0}, {false, 9, 1}, {true, 6, 1}, {false, 4, 1}, {false, 7, 3}};
    for (const auto& [isInGarage, seconds, reportsSoFar] : stays)
    {
        isGarageOpen.SetValue(isInGarage);
        RunFrames(seconds * 4, 0.25f);
        EXPECT_THAT(ReportedEvents("scene_performance"), SizeIs(reportsSoFar));
    }
}

TEST_F(TrackerTest, AStuntSeriesCountsFromOnePoint)
{
    ReactiveCommand<int> points;
    AnalyticsController::WatchStunts(Analytics, {.RespectStuntGained = points}, Watching);
    points.Execute(0);
    points.Execute(1);
    EXPECT_THAT(ReportedEvents("trick_series"), ElementsAre(Says(R"({"points": 1})")));
}

TEST_F(TrackerTest, AVisitToTheSettingsIsOneEventWhoseListsStayAligned)
{
    LocalDataStorage storage;
    LocalDataSettings& settings = storage.Settings;
    settings.ReportChangesTo(&Analytics, Me().Notifications());
    settings.SaveControlSetting(ControlUIElementType::Joystick, 100, 50, 1);

    settings.SetStartAnalyticData();
    // Switched there and back, the setting ends as it began, and the visit reports nothing.
    settings.MusicEnabled.SetValue(!settings.MusicEnabled.Value());
    settings.MusicEnabled.SetValue(!settings.MusicEnabled.Value());
    settings.TrySendSettingsChangedAnalytic(SettingsShowingPlace::FromMainWorldUI);

    settings.SetStartAnalyticData();
    settings.Nickname.SetValue("Rider");
    settings.SaveControlSetting(ControlUIElementType::Joystick, 100, 50, 1.999f);
    settings.TrySendSettingsChangedAnalytic(SettingsShowingPlace::FromGarageUI);

    // The old nickname's place in start_mode is empty but keeps its separator, so both lists have
    // two entries. 1.999 is cut to 199%, not rounded.
    EXPECT_THAT(ReportedEvents("settings_change"), ElementsAre(Says(R"({
        "settings_parameter": "profile_change_nick_controlsize_joystick",
        "start_mode": "_100%", "finish_mode": "rider_199%", "settings_placement": "garage"})")));
}
}
