#include "Client/LocalStorage/LocalDataStorage.h"
#include "Client/Missions/Event/Mastery/EventMasteryMission.h"
#include "Client/UI/Windows/IWindowManager.h"
#include "Client/World/Services/EventServices.h"
#include "Client/World/Services/MissionServices.h"
#include "Client/World/Services/StuntServices.h"
#include "Client/World/WorldServices.h"
#include "Engine/Base/Time.h"
#include "Journeys/Fixture/Journey.h"
#include "LocalRealm/Events/Heat.h"
#include "Shared/User/Parts/UserEvents.h"
#include "Shared/User/User.h"
#include "WebContent/TestContent.h"

using namespace Game;
using testing::IsEmpty;
using testing::SizeIs;

namespace
{
constexpr int MasteryRow = 3;
constexpr int Rivals = 3;
/// In least scores.
constexpr int MostOfARival = 4;

class Mastery : public Testing::Journey
{
protected:
    Mastery()
    {
        World = "Village";
        Options.HasEvents = true;
        Options.Rooms.Riders = Rivals;
    }

    void BeginBeforeTheStart(int seconds)
    {
        const int64_t start = LocalRealm::NextEventStart(*GameData, MasteryRow, static_cast<int64_t>(TheClock.Date()));
        TheClock.SetDate(static_cast<double>(start - seconds));
        Start();
    }

    static std::shared_ptr<EventMasteryMission> Running()
    {
        return std::static_pointer_cast<EventMasteryMission>(Services().Events.Mastery->Mission());
    }

    void WaitForTheStart()
    {
        WaitUntil("the event runs", [] { return Running() && Running()->SecondsLeft().Value() > 0; }, 70);
    }

    void JumpTheHoop()
    {
        Play("put at HoopJump/Approach");
        Jump({"StuntOne", "StuntTwo"});
    }

    void JumpBeyond(int score)
    {
        while (Running()->OwnScore() <= score)
        {
            const int before = Running()->OwnScore();
            JumpTheHoop();
            ASSERT_GT(Running()->OwnScore(), before);
        }
        Play("put at Start");
    }

    std::unique_ptr<Content> GameData = Testing::ContentWith("{}");
    const WebContent::SettingsMasteryEvent& Settings = GameData->SettingsMasteryEvent.At(1);
};
}

TEST_F(Mastery, TheBestStuntsTakeTheLikesOnce)
{
    BeginBeforeTheStart(66);
    Play("put at HoopJump/Approach; wait EventStartAttentionInHUDView; pass 1; shot notice.png; put at Start");
    Testing::SecondGame& other = Join();
    WaitForTheStart();
    Play("pass 1; shot started.png");

    JumpBeyond(MostOfARival * Settings.MinScorePermit);
    Play("pass 7; shot list.png"); // by then the jumps themselves are paid
    const auto standings = Running()->Standings();
    ASSERT_THAT(standings, SizeIs(Rivals + 2));
    EXPECT_TRUE(standings[0].IsMy);
    EXPECT_GT(standings[1].Score, 0) << "the scripted riders score";
    EXPECT_EQ(other.Ask([] { return Running()->Standings().at(0).Score; }), standings[0].Score);

    const int likes = StoredMoney("like");
    Play("wait MasteryEventCompletePopupView within 190; pass 1; shot result.png; click "
         "MasteryEventCompletePopupView/Ok");
    other.Play("pass 2; expect no MasteryEventCompletePopupView");
    EXPECT_FALSE(Running());
    EXPECT_EQ(StoredMoney("like"), likes + 30);

    Start();
    Play("pass 3; expect no MasteryEventCompletePopupView");
    EXPECT_EQ(StoredMoney("like"), likes + 30);
}

TEST_F(Mastery, TheRewardOfAGameThatWasKilledWaitsAtTheNextRideOut)
{
    BeginBeforeTheStart(12);
    WaitForTheStart();
    JumpBeyond(MostOfARival * Settings.MinScorePermit);
    Play("pass 1");
    const int likes = StoredMoney("like");
    const double end = TheClock.Date() + Running()->TimeLeft();
    Kill();
    TheClock.SetDate(end + 10);

    StartInGarage();
    Play("pass 2; expect no MasteryEventCompletePopupView; ride out; wait MasteryEventCompletePopupView");
    EXPECT_EQ(StoredMoney("like"), likes + 30);
    EXPECT_THAT(*Stored(&Diff::masteryEvent).notRewarded, IsEmpty());
}

TEST_F(Mastery, TheDrawnBikeAndCategoryEachRaiseTheSameJump)
{
    const auto pointsWith = [&](bool isOwnBike, bool isOwnCategory) {
        // The first bike is a street bike, and the first button's stunt is done with the hands.
        const auto suits = [&](int64_t time) {
            const auto run = LocalRealm::FindEventRun(*GameData, MasteryRow, time);
            const GeneratedMissionInfoData drawn = LocalRealm::GenerateEventData(*GameData, *run, time);
            return (drawn.BikeType == "street") == isOwnBike && drawn.StuntCategory2.empty() &&
                   drawn.StuntCategory == (isOwnCategory ? "hands" : "body");
        };
        auto start = static_cast<int64_t>(TheClock.Date());
        do
            start = LocalRealm::NextEventStart(*GameData, MasteryRow, start);
        while (!suits(start));
        TheClock.SetDate(static_cast<double>(start - 8));
        Start();
        WaitForTheStart();
        JumpTheHoop();
        const int points = Running()->OwnScore();
        Quit();
        return points;
    };
    const int plain = pointsWith(false, false);
    EXPECT_GE(pointsWith(true, false), plain + Settings.BikeTypeBonus);
    EXPECT_GT(pointsWith(false, true), plain * 1.3);
}

TEST_F(Mastery, OnlyMoreThanTheLeastScoreOpensTheResultAndOnlyAfterAMission)
{
    for (const int margin : {0, 1})
    {
        BeginBeforeTheStart(12);
        WaitForTheStart();
        const EventModel& event = *Running()->Event();
        event.Requests().SendProgress(event.Run(), Settings.MinScorePermit + margin);
        DisposableSlot errand;
        errand = Services().Missions.Observer->SetActiveMission(
            std::make_shared<DeliveryMission>(DeliveryTerms{.Id = "errand"}), [] {});
        WaitUntil("the result is in", [] { return !Running(); }, Settings.Duration + 10.f);
        EXPECT_FALSE(Client().WindowManager->IsAnyWindowOpened().Value());
        errand.Clear();
        Play(margin > 0 ? "wait MasteryEventCompletePopupView" : "pass 1; expect no MasteryEventCompletePopupView");
        Quit();
    }
}

TEST_F(Mastery, AResultThatStillWaitsForAMissionAsTheGameIsKilledIsShownByTheNext)
{
    BeginBeforeTheStart(12);
    WaitForTheStart();
    Running()->ReportScore(Settings.MinScorePermit + 1);
    DisposableSlot errand;
    errand = Services().Missions.Observer->SetActiveMission(
        std::make_shared<DeliveryMission>(DeliveryTerms{.Id = "errand"}), [] {});
    WaitUntil("the result is in", [] { return !Running(); }, Settings.Duration + 10.f);
    // Nor is it forgotten over that of another event.
    Client().LocalDataStorage->Runtime.ClaimEvent({Client().User->UserId(), MasteryRow, "another"});
    Play("pass 0.1");
    Kill();

    StartInGarage();
    Play("ride out; wait MasteryEventCompletePopupView; click MasteryEventCompletePopupView/Ok; "
         "wait no MasteryEventCompletePopupView; pass 30; expect no MasteryEventCompletePopupView");
    StartInGarage();
    Play("ride out; pass 3; expect no MasteryEventCompletePopupView");
}

TEST_F(Mastery, AResultThatWaitsIsShownOnceThoughAnEarlierOneIsStillAskedFor)
{
    constexpr int CityRaceRow = 2;
    static std::atomic<bool> isRaceOver;
    isRaceOver = false;
    Realm().Meta().EditRules([](LocalRealm::CallTable& calls) {
        calls.Add(RemoteCall<EventRunId>{"race_city_event_rewards"}, [](LocalRealm::PlayerTransaction&, const auto&) {
            if (isRaceOver)
                throw LocalRealm::Refusal(RefusalReason::ERR_NOT_FOUND);
        });
    });
    const int64_t start = LocalRealm::NextEventStart(*GameData, MasteryRow, static_cast<int64_t>(TheClock.Date()));
    TheClock.SetDate(static_cast<double>(start - 15));
    StartInGarage();
    Client().LocalDataStorage->Runtime.ClaimEvent({Client().User->UserId(), CityRaceRow, "race"});
    Play("ride out");
    WaitForTheStart();
    Running()->ReportScore(Settings.MinScorePermit + 1);
    WaitUntil("the end is near", [] { return Running()->SecondsLeft().Value() < 2; }, Settings.Duration + 10.f);
    Play("tap M; wait MapWindow");
    WaitUntil("the result is in", [] { return !Running(); }, 40);
    isRaceOver = true;
    Play("pass 10; tap M; wait MasteryEventCompletePopupView; click MasteryEventCompletePopupView/Ok");
    Play("wait no MasteryEventCompletePopupView; pass 3; expect no MasteryEventCompletePopupView");
}

TEST_F(Mastery, OneWhoseStartIsRefusedToTheEndDoesNotRun)
{
    BeginBeforeTheStart(12);
    for (int call = 0; call < 101; ++call)
        Realm().Meta().AddFault({.What = LocalRealm::Fault::Kind::Refuse, .CallName = "mastery_event_start"});
    Play("wait 'This event could not start.' within 120; expect no ScoreEventDisplay; shot refused.png");
    EXPECT_FALSE(Running());
}

TEST_F(Mastery, ARunningEventOutlastsARebuildOfTheCycle)
{
    BeginBeforeTheStart(12);
    WaitForTheStart();
    const std::shared_ptr<EventModel> old = Running()->Event();
    Client().User->Events().GetEventCycleData();
    WaitUntil("the cycle is there again", [&] { return !Running() || Running()->Event() != old; });
    EXPECT_TRUE(old->IsDisposed());
    ASSERT_TRUE(Running());
    EXPECT_TRUE(Running()->Event()->IsAvailable());

    Running()->Event()->CancelEvent();
    EXPECT_FALSE(Running());
    Play("wait no ScoreEventDisplay");
}

TEST_F(Mastery, SoakCyclesPassWithoutDriftOrGrowth)
{
    const int64_t period = LocalRealm::EventCycleDuration(*GameData) + PlayerRules::SecondsBetweenEventCycles;
    int64_t start = LocalRealm::EventCycleStart(*GameData, static_cast<int64_t>(TheClock.Date())) + period;
    TheClock.SetDate(static_cast<double>(start - 15));
    Start();
    std::vector<int> liveObjects;
    for (int cycle = 0; cycle <= SoakOr(12, 0); ++cycle, start += period)
    {
        Play(Format("pass {0}", start + 5 - static_cast<int64_t>(TheClock.Date())));
        EXPECT_EQ(Client().User->Events().CycleStartTime(), start);
        EXPECT_THAT(Client().User->Events().GetAvailableEvents(EventKind::Mastery), SizeIs(1));
        EXPECT_THAT(EntriesOrNone(Stored(&Diff::masteryEvent).notRewarded).size(), 0u);
        EXPECT_THAT(EntriesOrNone(Stored(&Diff::tournamentEvent).notRewarded).size(), 0u);
        liveObjects.push_back(Object::LiveCount());
    }
    // The first cycles fill the pools, and offers in the city come and go.
    if (liveObjects.size() > 2)
    {
        EXPECT_LT(liveObjects.back(), liveObjects[liveObjects.size() / 2] * 1.01)
            << testing::PrintToString(liveObjects);
    }
}
