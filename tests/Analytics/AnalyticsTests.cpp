#include "Analytics/AnalyticsTest.h"
#include "Analytics/AnalyticsWorld.h"
#include "Shared/User/IMissionAnalytics.h"
#include "Shared/User/Parts/UserSettings.h"

using namespace Game;
using namespace testing;
using Testing::ReportedEvents;
using Testing::Says;

namespace
{
struct Delivery : IMissionAnalytics
{
    std::string AnalyticsStageCoords() const override { return AnalyticConsts::ToAnalyticsCoords({12.6f, 3, -40.4f}); }
    std::string AnalyticsStageType() const override { return "delivery"; }
    std::string AnalyticsStageMode() const override { return "fragile"; }
    std::string AnalyticsMode() const override { return "campaign"; }
    std::string AnalyticsDifficulty() const override { return {}; }
    int AnalyticsBaseTime() const override { return 90; }
    int AnalyticsActiveTime() const override { return 61; }
    int AnalyticsStageNumber() const override { return 2; }
    std::string AnalyticsLevelName() const override { return "first_chain"; }
};

struct EventsTest : Testing::AnalyticsTest
{
    EventsTest()
    {
        World.Player = [] { return AnalyticsPlayer{{1.5f, 2, 3.5f}, 1}; };
        Watching = Analytics.Watch(World);
    }

    AnalyticsWorld World;
    DisposableSlot Watching;
    std::shared_ptr<Delivery> Mission = std::make_shared<Delivery>();
};

TEST_F(EventsTest, TextsAreConvertedButTheCommonFieldsAreNot)
{
    Await(Me().Settings().UpdateShardLanguageFilter("en-US"));
    Analytics.SendTutorial(" Foo Bar/Baz ", 12, "No");
    EXPECT_EQ(ReportedEvents("tutorial").at(0).ToText(),
              R"({"step":"foo_bar_baz","stepNumber":12,"is_skipped":"no",)"
              R"("soft_balance":1500,"hard_balance":50,"server_id":"en-US","payer":false})");
    EXPECT_EQ(LocalServices::Instance().Analytics.Requests().back(), Json::List({"Flush"}));
}

TEST_F(EventsTest, TheTermsOfUseAreReportedOnceForAnInstallation)
{
    Analytics.Dispose();
    Analytics.Init({});
    EXPECT_THAT(ReportedEvents("pop_up"), ElementsAre(Says(R"({"pop_up_id": "terms_of_use", "result": "accept"})")));
}

TEST_F(EventsTest, AStageIsDescribedByTheWorldsCurrentMission)
{
    Analytics.SendMapAction();
    World.Stage = [&] { return AnalyticsStage{Mission, {10.5f, 2, -3.25f}, "no_crash", 40, 85}; };
    Analytics.SendStageStart();
    Analytics.SendStageFinish(*Mission, "win");

    EXPECT_THAT(ReportedEvents("map"), ElementsAre(Says(R"({"stage_name": "n_a", "stage_type": "open_world",
        "stage_mode": "n_a", "district_name": "marina", "moto_name": "courier", "x": 1.5, "y": 3.5})")));
    EXPECT_THAT(ReportedEvents("stage_start"), ElementsAre(Says(R"({"stage_name": "10.5_-3.25",
        "stage_type": "delivery", "stage_mode": "campaign", "stage_number": 2, "level_name": "first_chain",
        "time_limit": 90, "difficulty": "n_a", "additional_tasks": "no_crash"})")));
    EXPECT_THAT(ReportedEvents("stage_finish"),
                ElementsAre(Says(R"({"additional_tasks_progress": 40, "result": "win", "time": 61, "progress": 85})")));
}

TEST_F(EventsTest, EachLooksUpWhatItsCallerDoesNotSay)
{
    SetSection("bikes", R"({"equippedBikeId": 1, "availableBikes": [{"id": 1}, {"id": 2}], "slots": [
        {"bikeId": 1, "slotCode": "engine", "level": 3}, {"bikeId": 2, "slotCode": "engine", "level": 2}]})");
    std::tm nineInTheMorning{.tm_hour = 9, .tm_mday = 9, .tm_year = 127, .tm_isdst = -1};

    Analytics.SendRespawn("water");
    Analytics.SendSoftChange("mission", "reward", 120, Mission.get());
    Analytics.SendLikeChange("stunt", "series", 3, nullptr);
    Analytics.SendGarageInteraction(GarageInteractionType::Purchase, GarageContextType::Bike, 2, {});
    Analytics.SendCollectableTake("oldtown_badge_1");
    Analytics.SendStuntCheckCompleted("oldtown_square", false);
    Analytics.SendDailyTaskAction(1, 20, AnalyticsDailyTaskActionType::Progress);
    Analytics.SendLoginAction(AuthCode::GooglePlay, false);
    Analytics.SendNotificationAction(4, std::mktime(&nineInTheMorning), AnalyticsNotificationState::Executed);

    const std::pair<const char*, const char*> expected[] = {
        {"respawn", R"({"reason": "water", "slots": "engine:3\nengine:3"})"},
        {"soft_currency", R"({"value": 120, "level_name": "first_chain", "stage_name": "13_-40",
                              "stage_mode": "fragile"})"},
        {"like_currency", R"({"stage_name": "", "stage_type": "open_world", "stage_mode": ""})"},
        {"garage", R"({"action": "purchase", "moto_name": "wasp"})"},
        {"collect_item", R"({"collection_id": "badge"})"},
        {"trick_check", R"({"result": "failure", "reward_id": "like_3"})"},
        {"daily_quest", R"({"quest_id": "1", "quest_diff": "easy", "reward_type": "points"})"},
        {"login", R"({"result": false, "error": "unable_to_create_link_for_googleplay_platform"})"},
        {"push", R"({"push_id": 4, "action": "executed", "scheduled_datetime": "01_09_2027_09:00:00"})"},
    };
    for (const auto& [name, parameters] : expected)
        EXPECT_THAT(ReportedEvents(name), ElementsAre(Says(parameters))) << name;
}

TEST_F(EventsTest, FrameRatesAreKeptApartForRideAndMission)
{
    Analytics.SendLevelStart("oldtown");
    RunFrames(16, 1 / 64.f);
    RunFrames(15, 1 / 32.f); // the last one takes the sample of the 30 before it
    Analytics.SendStageStart();
    RunFrames(1, 1 / 4.f);
    RunFrames(29, 1 / 16.f);
    Analytics.SendStageFinish(*Mission, "win");
    Analytics.SendLevelFinish("oldtown");

    EXPECT_THAT(ReportedEvents("stage_finish"), ElementsAre(Says(R"({"min_fps": 4.0, "median_fps": 16.0})")));
    const Json ride = ReportedEvents("level_finish").at(0);
    EXPECT_NEAR(ride["avg_fps"].AsNumber(), (16 * 64 + 14 * 32) / 30.0, 0.001);
    EXPECT_EQ(ride["median_fps"].AsNumber(), 64);
    EXPECT_NEAR(ride["time"].AsNumber(), 2.78, 0.01);
}

TEST_F(EventsTest, AFrameRateThatWasNeverMeasuredIsLeftOut)
{
    Analytics.SendLevelStart("oldtown");
    Analytics.SendStageStart();
    Analytics.SendStageFinish(*Mission, "reject");
    Analytics.SendLevelFinish("oldtown");
    for (const char* name : {"stage_finish", "level_finish"})
        EXPECT_THAT(ReportedEvents(name).at(0).ToText(), Not(HasSubstr("_fps")));
}
}
