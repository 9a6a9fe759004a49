#include "Analytics/AnalyticsTest.h"
#include "Client/Missions/Delivery/DeliveryMission.h"
#include "Client/Player/Bike/Physics/BikePhysics.h"
#include "Client/World/Services/MissionServices.h"
#include "Engine/Physics/RigidBody.h"
#include "Journeys/RaceJourney.h"
#include "RealtimeNetwork/RealtimeClient.h"
#include "Shared/User/Parts/UserEvents.h"
#include "Shared/User/Parts/UserMoney.h"
#include "Shared/User/User.h"
#include "Workshop/Script/RideVerbs.h"

#include <regex>

using namespace Game;

namespace
{
class CityRace : public Testing::RaceJourney
{
protected:
    CityRace() : RaceJourney(2, "Races/CityRace") {}
};

TEST_F(CityRace, TheBikeIsLockedRidersAreOvertakenAndThePlaceIsPaid)
{
    WaitAtTheStart();
    const int money = StoredMoney("soft");
    Play("pass 2; shot gathering.png; tap G; wait BackToTheGarageWindow; wait Race/Countdown");
    Play("expect no BackToTheGarageWindow; pass 0.5; shot grid.png");
    // As from a window of the campaign's that was still open.
    Services().Missions.Campaign.StartTutorialMission([] {}, [] {});
    Play("wait 'First finish what you have started.'; expect no CityLoadingWindow");
    const Vector3 grid = OwnBike().Rigidbody().Position();
    Play("press Up; pass 2");
    EXPECT_LT(Distance(OwnBike().Rigidbody().Position(), grid), 0.5f) << "the bike is locked";
    EXPECT_EQ(Race()->GetPlaceInRace(), 5);

    Play("wait Race/Ride; release Up; shot ride.png");
    int place = 0;
    DisposableSlot result;
    result = Events().RaceCity->RaceComplete().Subscribe([&](const auto& end) { place = end.Place; });
    const auto race = Race();
    // A plain ride is the third. A short cut wins.
    Play("ride through Gates/Gate1; ride through Gates/Gate2; put at Gates/Gate3; ride through Gates/Line");
    const int placeAtTheLine = race->GetPlaceInRace();
    Play("wait EventRaceResultPopup; pass 2; shot result.png");
    EXPECT_EQ(race->GetPlaceInRace(), placeAtTheLine) << "though the others have come in";
    EXPECT_LT(OwnBike().SpeedKilometersPerHour(), 5) << "behind a window nobody steers";
    Play("click EventRaceResultPopup/Ok; wait NotificationWindow/'*Golden trail'; pass 0.3; shot look.png");
    EXPECT_EQ(placeAtTheLine, 1);
    EXPECT_EQ(place, 1);
    EXPECT_EQ(StoredMoney("soft"), money + 1200);
    EXPECT_FALSE(Race());
    Play("expect no Race/Ride; hold Up 2");
    EXPECT_GT(OwnBike().SpeedKilometersPerHour(), 20);
    for (const Json& prize : Testing::ReportedEvents("soft_currency"))
        EXPECT_TRUE(prize["level_name"].AsText().starts_with("race_"));
}

TEST_F(CityRace, OnASlowLinkItIsRiddenAndPaidAlike)
{
    TheClock.SetLinkDelay(SlowLink);
    WaitAtTheStart(12);
    const int money = StoredMoney("soft");
    Play("tap M; wait MapWindow; wait Race/Countdown; wait no MapWindow within 1; wait Race/Ride");
    int place = 0;
    DisposableSlot result;
    result = Events().RaceCity->RaceComplete().Subscribe([&](const auto& end) { place = end.Place; });
    const auto race = Race();
    Play("ride through Gates/Gate1; ride through Gates/Gate2; put at Gates/Gate3");
    // Well before the next, as both links' delays may turn a close finish round.
    WaitUntil("two others are through", [&] { return race->GetPlaceInRace() == 3; });
    Play("put at Gates/Line; wait EventRaceResultPopup; pass 1; shot result.png; click EventRaceResultPopup/Ok; "
         "wait no Race/Ride");
    EXPECT_EQ(race->GetPlaceInRace(), 3);
    EXPECT_EQ(place, 3) << "the display and the table agree";
    EXPECT_GT(StoredMoney("soft"), money);
}

TEST_F(CityRace, WhoIsThroughIsFreeWhileAnotherStillRides)
{
    WaitAtTheStart(40);
    Testing::SecondGame& other = Join({.Bikes = {3}});
    other.Play("put at Races/CityRace");
    Play("wait Race/Ride within 60");
    RideALap();
    Play("pass 3; shot through.png; expect 'Waiting for the results'; put at Races/CityRace; pass 2; "
         "expect no '*begun without you.'; tap BackToGarage; wait BackToTheGarageWindow; pass 0.5; "
         "shot garage.png; tap Escape; wait no BackToTheGarageWindow");

    ActiveMissionObserver& missions = *Services().Missions.Observer;
    EXPECT_FALSE(missions.HasActiveMission());
    DisposableSlot errand;
    errand = missions.SetActiveMission(std::make_shared<DeliveryMission>(DeliveryTerms{.Id = "errand"}), [] {});
    Play("pass 1; expect no Race/Ride");
    other.Kill();
    Play("pass 50; expect no EventRaceResultPopup");
    errand.Clear();
    Play("wait EventRaceResultPopup; pass 1; shot result.png; click EventRaceResultPopup/Ok");
    EXPECT_FALSE(Race());
}

TEST_F(CityRace, WhoIsInTheGarageByThenIsToldTheResultThere)
{
    WaitAtTheStart();
    Realm().Meta().AddFault(
        {.What = LocalRealm::Fault::Kind::Delay, .CallName = "race_city_event_rewards", .Seconds = 8});
    Play("wait Race/Ride");
    RideALap();
    Play("click BackToGarage; click BackToTheGarageWindow/Return; wait GarageMainWindow; "
         "expect no EventRaceResultPopup; wait EventRaceResultPopup; pass 1; shot result.png; "
         "click EventRaceResultPopup/Ok");
}

TEST_F(CityRace, WhoLeavesBeforeTheStartIsCountedInNoPlace)
{
    StartBefore(40);
    Testing::SecondGame& other = Join({.Bikes = {3}});
    other.Play("put at Races/CityRace");
    WaitUntil("the other is in the queue", [&] { return other.Ask([] { return Race() != nullptr; }); }, 60);
    Play("put at Races/CityRace; wait Race/Countdown");
    EXPECT_EQ(Race()->GetPlaceInRace(), 6);
    other.Kill();
    Play("wait Race/Ride; pass 0.5; shot ride.png; expect Race/Place/'5/5'");
}

/// Two race alone, and the one who is through first asks for the result while the other's link is down.
class RaceOfTwo : public CityRace
{
protected:
    void FinishWhileTheOtherIsAway(int seconds)
    {
        Options.Rooms.Riders = 0;
        WaitAtTheStart(40);
        Other = &Join({.Bikes = {3}});
        Other->Play("put at Races/CityRace");
        Play("wait Race/Ride within 60");
        Other->Ask([] {
            // A link that has joined no room.
            RealtimeClient& rooms = *Client().RealtimeClient;
            const ConnectInfo info = rooms.GetConnectInfo();
            rooms.Connect(info.ConnectedIP, info.ConnectedRealtimePort, info.ConnectedWWWPort, info.MataUserID, false);
            return 0;
        });
        RideALap();
        Play(Format("pass {0}", seconds));
        Other->Ask([] {
            RealtimeClient& rooms = *Client().RealtimeClient;
            rooms.JoinRoom(rooms.GetConnectInfo().LastJoinedRoomId);
            return 0;
        });
        Other->Play("pass 3");
    }

    /// What the other is paid at the line, where that window opens.
    int LetTheOtherFinish(const std::string& window) const
    {
        const auto money = [this] { return Other->Ask([] { return Client().User->Money().GetAmount("soft"); }); };
        Other->Play("ride through Gates/Gate1; ride through Gates/Gate2; ride through Gates/Gate3");
        const int before = money();
        Other->Play(Format("ride through Gates/Line; wait {0} within 20; pass 1; shot other.png", window));
        return money() - before;
    }

    Testing::SecondGame* Other = nullptr;
};

TEST_F(RaceOfTwo, WhoWasAwayForAMomentIsPaidForHisPlace)
{
    FinishWhileTheOtherIsAway(5);
    Quit();
    EXPECT_EQ(LetTheOtherFinish("EventRaceResultPopup"), 1000);
}

TEST_F(RaceOfTwo, WhoWasAwayForTooLongIsToldTheResultOfTheOthers)
{
    FinishWhileTheOtherIsAway(25);
    Play("expect EventRaceResultPopup; pass 1; shot result.png");
    EXPECT_EQ(LetTheOtherFinish("EventRaceCompletedPopup"), 0);
}

TEST_F(CityRace, WhoStartsTheGameAnewHoldsNobodyUp)
{
    WaitAtTheStart(40);
    Testing::SecondGame& other = Join({.Bikes = {3}});
    other.Play("put at Races/CityRace");
    Play("wait Race/Ride within 60");
    Kill();
    other.Begin("ride through Gates/Gate1; ride through Gates/Gate2; ride through Gates/Gate3; "
                "ride through Gates/Line; wait EventRaceResultPopup within 30; pass 1; shot result.png");
    Start();
    other.Finish();
}

TEST_F(CityRace, ItGoesOnAfterARestartOfTheRealm)
{
    LetTheRealmRestart();
    WaitAtTheStart();
    Play("wait Race/Ride; ride through Gates/Gate1");
    RestartTheRealm();
    Play("ride through Gates/Gate2; ride through Gates/Gate3; ride through Gates/Line");
    Play("wait EventRaceResultPopup; pass 1; shot result.png; expect EventRaceResultPopup/'Rider1'");
}

TEST_F(CityRace, WhatWasPaidAsTheGameWasKilledIsToldByTheNext)
{
    WaitAtTheStart();
    const int money = StoredMoney("soft");
    Realm().Meta().AddFault({.What = LocalRealm::Fault::Kind::Hold, .CallName = "race_city_event_rewards"});
    Play("wait Race/Ride");
    RideALap();
    WaitUntil("the prize is paid", [&] { return StoredMoney("soft") > money; });
    Kill();
    Start();
    Play("wait EventRaceResultPopup; pass 1; shot result.png; expect EventRaceResultPopup/'Rider1'; "
         "click EventRaceResultPopup/Ok");
    Start();
    Play("pass 3; expect no EventRaceResultPopup");
}

TEST_F(CityRace, AResultThatNeverComesIsAskedForAHundredAndOneTimes)
{
    WaitAtTheStart();
    int asked = 0;
    Realm().Meta().WatchCalls(
        [&](const std::string& name, const std::string&) { asked += name == "race_city_event_rewards"; });
    for (int call = 0; call < 110; ++call)
        Realm().Meta().AddFault({.What = LocalRealm::Fault::Kind::Refuse, .CallName = "race_city_event_rewards"});
    Play("wait Race/Ride");
    RideALap();
    Play("wait 'No result yet.*' within 400; pass 1; shot none.png; expect no Race/Ride");
    EXPECT_EQ(asked, 101);
    Realm().Meta().WatchCalls(nullptr);
}

TEST_F(CityRace, ARiderWhoseBikeIsNotAdmittedIsWarnedAndRegisteredAllTheSame)
{
    EditEvents([](std::string& text) {
        text = std::regex_replace(text, std::regex(R"("street", "cross", "sport")"), R"("cross")");
    });
    WaitAtTheStart();
    Play("wait UnsuitableMotoForRacePopup; pass 1; shot refused.png; click UnsuitableMotoForRacePopup/Ok");
    WaitUntil("the player is registered", [] { return Race() != nullptr; });
}

TEST_F(CityRace, WhoComesTooLateIsTold)
{
    WaitAtTheStart(12);
    Play("put at Start");
    const auto races = [] { return Client().User->Events().GetAvailableEvents(EventKind::RaceCity); };
    WaitUntil("the race is announced", [&] { return !races().empty(); });
    const auto race = races().front();
    Services().Missions.Tracker.TryTrackActivity(*race);
    Play("expect Gps/Arrow");
    WaitUntil("it has begun", [&] { return race->State().Value() == EventStates::Started; });
    Play("put at Races/CityRace; wait 'City race: it has begun without you.'; pass 0.5; shot begun.png; put at Start");
    Play("wait 'Too late:*' within 90; expect no Gps/Arrow; pass 0.5; shot late.png");
    EXPECT_FALSE(Race());
}

TEST_F(CityRace, ARaceThatIsCalledOffBeforeItsStartLeavesThePlayerFree)
{
    EditEvents([](std::string& text) {
        text = std::regex_replace(text, std::regex("\"MinPlayers\": 1"), "\"MinPlayers\": 9");
    });
    WaitAtTheStart();
    WaitUntil("the player is registered", [] { return Race() != nullptr; });
    Race()->Event()->Dispose();
    Play("wait EventCancelledPopup; shot cancelled.png; click EventCancelledPopup/Ok");
    EXPECT_FALSE(Race());
    EXPECT_FALSE(Services().Missions.Observer->HasActiveMission());
}
}
