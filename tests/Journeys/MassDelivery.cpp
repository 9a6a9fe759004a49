#include "Client/Missions/Delivery/Cargo/Cargo.h"
#include "Client/Missions/Event/MassDelivery/EventMassDeliveryCheckPointsRoute.h"
#include "Client/Missions/Event/MassDelivery/EventMassDeliveryMission.h"
#include "Client/UI/Map/BigMap.h"
#include "Client/World/Services/EventServices.h"
#include "Client/World/Services/MissionServices.h"
#include "Client/World/WorldServices.h"
#include "Journeys/Fixture/Journey.h"
#include "LocalRealm/Events/Heat.h"
#include "Shared/User/Parts/UserEvents.h"
#include "Shared/User/User.h"
#include "WebContent/TestContent.h"

#include <limits>

using namespace Game;
using testing::IsEmpty;

namespace
{
constexpr int DeliveryRow = 5;
constexpr int Rivals = 3;

class MassDelivery : public Testing::Journey
{
protected:
    MassDelivery()
    {
        World = "Village";
        Options.HasEvents = true;
        Options.Rooms.Riders = Rivals;
    }

    /// The first bike is a street bike, and another type earns the bonus.
    void BeginBeforeTheStart(int seconds)
    {
        auto start = static_cast<int64_t>(TheClock.Date());
        const auto suits = [this](int64_t time) {
            const auto run = LocalRealm::FindEventRun(*GameData, DeliveryRow, time);
            return LocalRealm::GenerateEventData(*GameData, *run, time).BikeType != "street";
        };
        do
            start = LocalRealm::NextEventStart(*GameData, DeliveryRow, start);
        while (!suits(start));
        TheClock.SetDate(static_cast<double>(start - seconds));
        Start();
    }

    static std::shared_ptr<EventMassDeliveryMission> Running()
    {
        return std::static_pointer_cast<EventMassDeliveryMission>(Services().Events.MassDelivery->Mission());
    }
    static size_t LitStops() { return Running()->CheckPointsRoute().CurrentActiveCheckPoints().size(); }

    void WaitForTheStart()
    {
        WaitUntil("the event runs", [] { return Running() && Running()->SecondsLeft().Value() > 0; }, 70);
    }

    void DeliverALoad()
    {
        for (int stop = 0; stop < Settings.AmountDeliveryActivePoints; ++stop)
            Play("ride through EventMassDeliveryPoint within 120");
    }

    std::unique_ptr<Content> GameData = Testing::ContentWith("{}");
    const WebContent::SettingsDeliveryEvent& Settings = GameData->SettingsDeliveryEvent.At(1);
};
}

TEST_F(MassDelivery, AllRidersOfTheRoomAddUpAndEachIsPaidOnce)
{
    BeginBeforeTheStart(12);
    Play("put at MassDeliveryStart; pass 1; shot gathering.png");
    Testing::SecondGame& mate = Join();
    mate.Play("put at MassDeliveryStart");
    Play("tap Enter; wait ChatWindow; type Good lu");
    WaitForTheStart();
    Play("pass 1; expect ChatWindow; tap Escape; wait no ChatWindow");
    Play("shot started.png; expect EventStarted; expect MassDelivery/Card");
    ASSERT_EQ(LitStops(), 3u);

    Play("tap M; wait MapWindow; click ReturnToMission; wait MapWindow/EventInfoView; pass 0.5; shot map.png;"
         "click MapWindow/MassDeliveryStop; pass 0.3; shot chosen.png");
    EXPECT_EQ(Services().Missions.Tracker.TrackedPosition().Value(),
              The<BigMap>().GetMarksOfType({MapMarkType::EventMassDeliveryCheckPoint}).at(0)->Position());
    Play("tap Escape; wait no MapWindow");

    DeliverALoad();
    EXPECT_EQ(Running()->OwnScore(), 3 * 100 + Settings.PackBonusScore);
    Play("expect LoadDelivered; pass 0.5; shot delivered.png; ride through Load; expect LoadTaken; pass 0.5; shot "
         "loaded.png");
    EXPECT_EQ(Running()->OwnScore(), 3 * 100 + 2 * Settings.PackBonusScore);
    EXPECT_EQ(LitStops(), 3u);

    WaitUntil(
        "the others have delivered too", [] { return Running()->AllPlayersScores() > Running()->OwnScore(); }, 90);
    EXPECT_EQ(mate.Ask([] { return Running()->AllPlayersScores(); }), Running()->AllPlayersScores());
    constexpr int Most = std::numeric_limits<int>::max();
    mate.Ask([] {
        Running()->SetOwnScore(Most);
        return true;
    });
    Play("pass 0.5");
    EXPECT_EQ(Running()->AllPlayersScores(), Most);

    Play("put at MassDeliveryStart; pass 1"); // off any coin
    const int money = StoredMoney("soft");
    Play("wait EventMassDeliveryResultPopup within 240; pass 1; shot result.png");
    EXPECT_GT(StoredMoney("soft"), money);
    Play(Format("expect EventMassDeliveryResultPopup/Sum/'{0:N0}'; expect no EventMassDeliveryResultPopup/Coop/'0'",
                StoredMoney("soft") - money));
    Play("click EventMassDeliveryResultPopup/Ok; pass 2; expect no EventMassDeliveryResultPopup; expect no "
         "MassDelivery/Card");
    EXPECT_FALSE(Services().Missions.Observer->HasActiveMission());
    EXPECT_THAT(*Stored(&Diff::deliveryEvent).notRewarded, IsEmpty());
}

TEST_F(MassDelivery, ItsNoticeTellsInWhichDistrictTheRidersGather)
{
    BeginBeforeTheStart(75);
    Play("wait EventComing/'Coming up: Mass delivery · Harbour'; pass 0.5; shot notice.png");
}

TEST_F(MassDelivery, ARuinedLoadIsReplacedAndACancelledEventLetsThePlayerGo)
{
    BeginBeforeTheStart(12);
    Play("put at MassDeliveryStart");
    WaitForTheStart();
    const Ref<Cargo> cargo = Services().Missions.Cargo->ActiveCargo().Value();
    ASSERT_TRUE(cargo);
    cargo->ApplyDamage(99.5f);
    Play("expect MassDelivery/'1%'; put at Start");
    cargo->ApplyDamage(1);
    Play("wait LoadLost; pass 1; shot lost.png; expect LoadLost; expect MassDelivery/'–'");
    Play("put at MassDeliveryStart; wait LoadTaken; expect no LoadLost; expect MassDelivery/'100%'");
    EXPECT_EQ(LitStops(), 3u);

    Running()->Event()->CancelEvent();
    EXPECT_FALSE(Running());
    Play("wait NotificationWindow; pass 0.3; shot cancelled.png; expect no MassDelivery/Card; expect no "
         "EventMassDeliveryPoint");
    EXPECT_FALSE(Services().Missions.Cargo->ActiveCargo().Value());
    EXPECT_FALSE(Services().Missions.Observer->HasActiveMission());
}

TEST_F(MassDelivery, WhoLeavesHasStillDeliveredAndTheGarageEndsNothing)
{
    Options.Rooms.Riders = 0;
    BeginBeforeTheStart(12);
    Play("put at MassDeliveryStart");
    Testing::SecondGame& mate = Join();
    mate.Play("put at MassDeliveryStart");
    WaitForTheStart();
    mate.Play("ride through EventMassDeliveryPoint within 120");
    mate.Kill();
    Play("pass 30; ride through EventMassDeliveryPoint within 120");
    EXPECT_EQ(Running()->AllPlayersScores(), 200);

    const std::string_view backToTheGarage = "tap G; wait BackToTheGarageWindow; expect no "
                                             "BackToTheGarageWindow/Warning; click Return; wait GarageMainWindow";
    Play(backToTheGarage);
    Play("ride out; pass 1; expect no 'First finish what*'; shot door.png");
    EXPECT_EQ(Services().Missions.Tracker.TrackedPointCode().Value(), Running()->ID());
    Play(backToTheGarage);
    Play("wait EventMassDeliveryResultPopup within 240; pass 0.5; shot garage.png; click "
         "EventMassDeliveryResultPopup/Ok");
}

TEST_F(MassDelivery, WhoWaitsInTheRingAndIsNeverLetInIsTold)
{
    BeginBeforeTheStart(12);
    for (int call = 0; call < 20; ++call)
        Realm().Meta().AddFault({.What = LocalRealm::Fault::Kind::Refuse, .CallName = "delivery_event_start"});
    Play("put at MassDeliveryStart; wait 'Mass delivery: it has begun without you.' within 90; shot closed.png");
}

TEST_F(MassDelivery, NobodyIsAskedToWaitForOneThatIsCalledOff)
{
    BeginBeforeTheStart(60);
    Play("wait EventComing; put at MassDeliveryStart; wait 'Mass delivery: wait here'; wait no NotificationWindow");
    Client().User->Events().GetAvailableEvents(EventKind::MassDelivery).front()->CancelEvent();
    Play("pass 0.5; expect no NotificationWindow");
}

TEST_F(MassDelivery, TheRewardOfAGameThatWasKilledIsToldThoughItsAnswerIsLate)
{
    BeginBeforeTheStart(12);
    Play("put at MassDeliveryStart");
    WaitForTheStart();
    Play("ride through EventMassDeliveryPoint within 120; pass 1");
    const double end = TheClock.Date() + Running()->TimeLeft();
    Kill();
    TheClock.SetDate(end + 10);

    StartInGarage();
    const int money = StoredMoney("soft");
    Realm().Meta().AddFault(
        {.What = LocalRealm::Fault::Kind::Delay, .CallName = "delivery_event_rewards", .Seconds = 12});
    Play("ride out; wait EventMassDeliveryResultPopup; shot late.png");
    EXPECT_GT(StoredMoney("soft"), money);
}

TEST_F(MassDelivery, ItGoesOnAfterAnOrderlyRestartAndIsOverForWhoComesLate)
{
    BeginBeforeTheStart(12);
    Play("put at MassDeliveryStart");
    Testing::SecondGame& idler = Join();
    WaitForTheStart();
    Play("ride through EventMassDeliveryPoint within 120");
    Quit();
    Start();
    WaitForTheStart();
    EXPECT_EQ(LitStops(), 3u);
    Play("expect MassDelivery/'100'; ride through EventMassDeliveryPoint within 120; expect MassDelivery/'200'");

    Play("pass 75");
    EXPECT_TRUE(idler.Ask([] { return Client().User->Events().GetAvailableEvents(EventKind::MassDelivery).empty(); }));
    Play("wait EventMassDeliveryResultPopup within 200; click EventMassDeliveryResultPopup/Ok");
    Start();
    Play("pass 3; expect no EventMassDeliveryResultPopup; expect no MassDelivery/Card");
}
