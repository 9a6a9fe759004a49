#include "Analytics/AnalyticsTest.h"
#include "Client/Missions/Campaign/CampaignPlaces.h"
#include "Client/Missions/Delivery/DeliveryRun.h"
#include "Client/Missions/Follow/FollowMission.h"
#include "Client/Player/Bike/Physics/BikePhysics.h"
#include "Client/StuntMissionSystem/StuntMissionModel.h"
#include "Client/World/Services/MissionServices.h"
#include "Client/World/Services/StuntServices.h"
#include "Client/World/WorldServices.h"
#include "Engine/Base/Time.h"
#include "Journeys/Fixture/Journey.h"
#include "Journeys/Fixture/TailingRider.h"
#include "LocalRealm/Meta/MetaServer.h"
#include "LocalRealm/Realm.h"
#include "Shared/User/Parts/UserBikes.h"
#include "Shared/User/User.h"
#include "Workshop/Script/RideVerbs.h"

using namespace Game;
using namespace testing;
using Testing::Says;

namespace
{
class Campaign : public Testing::Journey
{
protected:
    static MissionServices& Missions() { return Services().Missions; }

    /// From the garage's menu.
    void Choose(const std::string& campaign, const std::string& mission)
    {
        Play("click MenuButton; click Menu/Campaign; click " + campaign + "/Open; pass 1; shot missions.png");
        Play("click " + mission + "/Open; wait no CampaignMainWindow");
    }

    void Accept(const std::string& mission)
    {
        Play("wait AcceptMissionWindow within 30; pass 1; shot " + mission +
             ".png; click Accept; wait no AcceptMissionWindow");
        EXPECT_EQ(Missions().Observer->CurrentActiveMission()->ID(), mission);
    }

    /// Rides what is running to its end, as its kind asks.
    void Ride()
    {
        if (Missions().CampaignDeliveries->IsMissionActive())
            Deliver();
        else if (const auto pursuit = Missions().CampaignPursuits->ActiveMission())
            Tail(*pursuit);
        else
            Perform(*Missions().CampaignStunts->ActiveMission().Value());
    }

    void Deliver()
    {
        while (Missions().CampaignDeliveries->IsMissionActive())
        {
            const Vector3 end = Missions().CampaignDeliveries->Mission()->GpsArrowTargetPosition();
            const std::string failure =
                FailureOf(Format("ride to {0} {1} {2} within 180; pass 1", end.X, end.Y, end.Z));
            // Who is late is stopped by the window that tells him.
            ASSERT_TRUE(failure.empty() || !Missions().CampaignDeliveries->IsMissionActive()) << failure;
        }
    }

    void Tail(const ActiveFollowMission& pursuit)
    {
        Testing::TailingRider rider;
        const auto isOver = [&] {
            rider.Ride(OwnBike(), pursuit.GpsArrowTargetPosition());
            return !Missions().CampaignPursuits->IsMissionActive();
        };
        WaitUntil("the pursuit is over", isOver, 120);
    }

    /// Jumps from where the mission has begun, until the points suffice.
    void Perform(const StuntMissionModel& show)
    {
        const auto place = Missions().CampaignStunts->CurrentCampaignMissionData()->Place;
        while (!show.HasBasePoints() && show.TimeLeft() > 10)
        {
            OwnBike().ResetState(place->StartPosition(), place->GetTransform().Rotation());
            Jump({"StuntOne", "StuntTwo"});
        }
        EXPECT_TRUE(show.HasBasePoints()) << show.RespectPoint().Value() << " points";
        Play("hold Down 1; expect StuntMission/AllWon; shot won.png");
        WaitUntil("the time is up", [] { return !Missions().CampaignStunts->IsMissionActive(); }, 120);
    }
};

TEST_F(Campaign, ItsKindsAreChainedByNextRepeatAndGarageAndTheSecondOpensWhenItsHintSays)
{
    constexpr int Deliveries = 2;
    World = "Varnholt";
    AlsoPrepare = [](LocalRealm::PlayerState& player) {
        player.Edit(&Diff::dailyTasks) = {player.NextDayStart(), DailyProgressDTO(), {{{Deliveries, 9}}}};
    };
    StartInGarage();
    Play("click MenuButton; click Menu/Campaign; pass 1; shot campaigns.png; click campaign_2_title/Locked; pass 0.3");
    Play("expect 'Missions to complete first: 3'; shot locked.png; wait no 'Missions to complete first: 3'");
    Play("tap Escape; wait no CampaignMainWindow; click Resume; wait no Resume; expect GarageMainWindow");

    Choose("campaign_1_title", "first_order");
    Play("wait AcceptMissionWindow within 30; tap Escape; wait GarageMainWindow");
    EXPECT_FALSE(Missions().Observer->HasActiveMission());

    const int before = StoredMoney("soft");
    Choose("campaign_1_title", "first_order");
    Accept("first_order");
    Play("hold Up 2; shot riding.png");
    Ride();
    Play("wait MissionRewardsWindow; pass 2; shot reward.png");
    EXPECT_GT(StoredMoney("soft"), before + 325);
    Play("click Next; wait no MissionRewardsWindow");

    Accept("rival");
    Play("pass 3; shot pursuit.png");
    Ride();
    Play("wait MissionRewardsWindow; pass 1; click Garage; wait GarageMainWindow; pass 1; shot garage.png");

    Choose("campaign_1_title", "show_off");
    Play("wait AcceptMissionWindow within 30; expect Rewards/'500'; expect Facts/List/'10'");
    Accept("show_off");
    Play("wait MissionFailureWindow within 120; pass 1; shot lost.png; click Repeat");
    Accept("show_off");
    Ride();
    Play("wait MissionRewardsWindow; click Garage; wait GarageMainWindow");
    Choose("campaign_2_title", "glassware");
    Play("wait AcceptMissionWindow within 30; click Reject; wait GarageMainWindow");

    EXPECT_EQ(Stored(&Diff::campaign).num, 3);
    EXPECT_EQ(Stored(&Diff::dailyTasks).tasksProgress->front().currentCount, 0) << "only the city's deliveries count";
    EXPECT_THAT(
        Testing::ReportedEvents("stage_finish"),
        ElementsAre(
            Says(
                R"({"stage_type": "delivery", "stage_number": 1, "level_name": "campaign_first_order_title", "result": "win"})"),
            Says(R"({"stage_number": 2, "result": "win"})"), Says(R"({"stage_number": 3, "result": "failure"})"),
            Says(R"({"stage_number": 3, "result": "success"})")));
}

TEST_F(Campaign, AWinThatTheServerRefusesCanBeRepeatedAndOneAnsweredLateIsPaid)
{
    World = "Village";
    Start();
    bool hasArrived = false;
    bool isOffered = false;
    Missions().Campaign.StartTutorialMission([&] { hasArrived = true; }, [&] { isOffered = true; });
    Accept("first_order");
    EXPECT_TRUE(hasArrived && isOffered);
    Play("tap Map; click 'Your mission'; wait 'Give up'; expect no '0s'; tap Escape; wait no MapWindow");

    Realm().Meta().AddFault({.What = LocalRealm::Fault::Kind::Refuse, .CallName = "campaign_mission_complete"});
    Ride();
    Play("wait Repeat; expect no MissionRewardsWindow; shot refused.png; click Repeat");
    Accept("first_order");
    TakeErrors();

    Realm().Meta().AddFault({.What = LocalRealm::Fault::Kind::Hold, .CallName = "campaign_mission_complete"});
    Ride();
    Play("wait MissionRewardsWindow within 15; expect 'First-time bonus'; tap Escape; wait no MissionRewardsWindow");
    Missions().Campaign.StartTutorialMission([] {}, [] {});
    Accept("first_order");
    Ride();
    Play("wait MissionRewardsWindow within 15; expect no 'First-time bonus'");
}

TEST_F(Campaign, APreparedPlayerMayTakeUpAnyMission)
{
    StartInGarage({.CampaignMission = "glassware"});
    Choose("campaign_2_title", "glassware");
    Play("wait AcceptMissionWindow within 30");
}

TEST_F(Campaign, WhoLosesOneBehindTheMapOrTheMenuFindsAFreeStreetWhateverFollows)
{
    StartInGarage({.CampaignMission = "glassware"});
    for (const auto& [key, cover] : {std::pair("Map", "MapWindow"), std::pair("Escape", "Resume")})
    {
        Choose("campaign_2_title", "glassware");
        Accept("glassware");
        Play(Format("tap {0}; wait {1}; wait MissionFailureWindow within 60; pass 1; click Repeat", key, cover));
        Play("wait AcceptMissionWindow within 30; click Reject; wait no AcceptMissionWindow");
        Play(Format("pass 1; shot declined.png; expect no {0}; tap G; click Return; wait GarageMainWindow", cover));
    }

    Choose("campaign_2_title", "glassware");
    Accept("glassware");
    Play("tap Map; wait MapWindow; wait MissionFailureWindow within 60; pass 1; click Garage; wait GarageMainWindow");
    Play("ride out; expect no MapWindow");
}

TEST_F(Campaign, TheLastMissionTellsHowTheStoryEnds)
{
    World = "Varnholt";
    StartInGarage({.CampaignMission = "last_ferry"});
    for (const char* bonus : {"expect 'First-time bonus'", "expect no 'First-time bonus'"})
    {
        Choose("campaign_3_title", "last_ferry");
        Accept("last_ferry");
        Play("put at " + At(Missions().CampaignDeliveries->Mission()->GpsArrowTargetPosition()));
        Play("wait MissionRewardsWindow; pass 2; shot end.png; expect '*That was the story.*'");
        Play(Format("{0}; click Garage; wait GarageMainWindow", bonus));
    }
}

TEST_F(Campaign, SoakEveryMissionOfVarnholtCanBeWonInTraffic)
{
    World = "Varnholt";
    HasTraffic = true;
    // The bike that a player has by then, in the order of the chains.
    constexpr int Bikes[] = {1, 2, 4};
    constexpr double Luck = 0.15;
    Start({.Bikes = {Bikes[0], Bikes[1], Bikes[2]}});
    Missions().Campaign.StartMission(NextMissionAfter(Missions().Campaign.Campaigns(), 1), false);
    for (int missions = SoakOr(12, 3); missions > 0; --missions)
    {
        const CampaignMission mission = NextMissionAfter(Missions().Campaign.Campaigns(), 1);
        Accept(mission->Id);
        Client().User->Bikes().EquipBike(Bikes[mission->Terms->Chain - 1]);
        Play("pass 2; shot " + mission->Id + "_start.png");
        const bool hasLimit = std::string_view(mission->Terms->Kind) == "delivery" && mission->Terms->Timer > 0;
        const double start = Time::Now();
        Ride();
        const double seconds = Time::Now() - start + 2;
        const bool isLate = hasLimit && seconds > mission->Terms->Timer;
        EXPECT_TRUE(!hasLimit || isLate || std::abs(seconds / mission->Terms->Timer - 0.8) < Luck)
            << mission->Id << " took " << seconds << " s, and a fifth of its time shall be to spare";
        // In traffic a mission may be lost by one accident.
        for (int tries = 2; tries > 0 && !FailureOf("wait MissionRewardsWindow within 5").empty(); --tries)
        {
            Play("click Repeat");
            Accept(mission->Id);
            Ride();
        }
        Play("wait MissionRewardsWindow; pass 1; click " + std::string(missions > 1 ? "Next" : "Garage"));
    }
}
}
