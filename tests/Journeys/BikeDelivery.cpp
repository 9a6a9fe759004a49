#include "Analytics/AnalyticsTest.h"
#include "Client/BikeDeliveryMissions/BikeDeliveryPoints.h"
#include "Client/City/ZeltGraph.h"
#include "Client/Player/Bike/PlayerBike.h"
#include "Client/UI/Windows/IWindowManager.h"
#include "Client/World/Services/MissionServices.h"
#include "Client/World/Services/RidingServices.h"
#include "Client/World/WorldServices.h"
#include "Engine/Physics/Collider.h"
#include "Engine/Physics/RigidBody.h"
#include "Journeys/Fixture/Journey.h"
#include "LocalRealm/Rules/PlayerState.h"
#include "Shared/User/Parts/UserBikeDeliveryMissions.h"
#include "Shared/User/Parts/UserBikes.h"
#include "Shared/User/User.h"
#include "WebContent/Content.h"
#include "WebContent/Records/SideMissionRecords.h"
#include "Workshop/Script/RideVerbs.h"
#include "Workshop/Script/SteeringRider.h"

using namespace Game;
using namespace testing;
using Testing::Says;

namespace
{
constexpr int Courier = 1;
constexpr int Thunderhead = 3;

class BikeDelivery : public Testing::Journey
{
protected:
    static std::shared_ptr<BikeDeliveryMission> Ride()
    {
        return Services().Missions.BikeDeliveries.RuntimeMission().Value();
    }
    static PlayerBike& Bike() { return *Services().Riding.LocalPlayer->Bike().Value(); }

    void StartWithOffer(const std::string& code = "oldtown_dealer")
    {
        AlsoPrepare = [code](LocalRealm::PlayerState& player) {
            player.Edit(&Diff::bikeDeliveryMissions) = {code, false, player.Now() + 300, player.Now() + 600};
        };
        Start();
    }

    void Accept()
    {
        Play("put at BeforeDealer; pass 1; shot dealer.png; ride to DealerStart");
        Play("wait AcceptMissionWindow; pass 1; shot offer.png; click Accept; wait BikeDelivery/'100%'");
    }
};

TEST_F(BikeDelivery, TheLentBikeIsRiddenDamagedAndHandedOverAndTheOwnOneIsBackOnTheSpot)
{
    StartWithOffer();
    const int before = StoredMoney("soft");
    Accept();
    Play("pass 1.5; shot lent.png; expect no DealerStart; expect Gps/Arrow");
    EXPECT_EQ(Bike().Id(), Thunderhead);
    EXPECT_THAT(Client().User->Bikes().EmulatedSlots().Value().value(), Not(IsEmpty()));
    EXPECT_GT(Services().Riding.Nitro.CurrentFuel().Value(), 80);

    SceneObject& wall = SceneObject::Create("Wall");
    wall.AddComponent<BoxCollider>(Vector3{20, 6, 1}, Bike().GetTransform().Position() + Vector3::Back * 3);
    Play("press Up");
    WaitUntil("the bike is dented", [] { return Ride()->Durability().Value() < 100; });
    Play("release Up; pass 1");
    wall.Destroy();

    // News of the own bikes does not take the lent one away, nor does another offer hide the gates.
    Diff news;
    news.bikes = Stored(&Diff::bikes);
    Client().User->Bikes().ApplyDiff(news);
    Services().Missions.BikeDealers.RestartSystem();
    Play("ride through Dealer/Gate1; ride through Dealer/Gate2; shot riding.png; expect no Dealer/Gate1");
    EXPECT_EQ(Bike().Id(), Thunderhead);

    const Vector3 finish = Ride()->Route().Finish;
    Play("ride to Dealer/Finish; wait MissionRewardsWindow; pass 2; shot reward.png; expect Total/'390'");
    EXPECT_EQ(StoredMoney("soft"), before + 390);
    Play("click Ok; pass 2; expect no Dealer/Gate3; expect no DealerStart; expect no Gps/Arrow; shot own.png");
    EXPECT_EQ(Bike().Id(), Courier);
    EXPECT_LT(Distance(Bike().GetTransform().Position(), finish), 6);
    EXPECT_EQ(Services().Riding.Nitro.CurrentFuel().Value(), 50);
    EXPECT_THAT(Testing::ReportedEvents("stage_finish"),
                ElementsAre(Says(R"({"stage_type": "mission_promomotodelivery", "result": "completed"})")));
}

TEST_F(BikeDelivery, AHitCostsHalfItsSpeedButNothingInTheFirstSecondAndACrashEndsTheRide)
{
    StartWithOffer();
    const auto& settings = *Client().Content->BikeDeliveryMissionSettings.First();
    EXPECT_EQ(BikeDeliveryHit{.Speed = 40.9f}.DamageBy(settings), 20);
    EXPECT_EQ((BikeDeliveryHit{.Speed = 40, .IsSingle = false}.DamageBy(settings)), 2);

    Accept();
    WaitUntil("the lent bike is there", [] { return Services().Riding.LocalPlayer->CheckIsReady(); });
    int hits = 0;
    DisposableSlot counting;
    counting = Bike().Physics().OnCollision().Subscribe([&hits] { ++hits; });
    const Vector3 here = Bike().GetTransform().Position();
    SceneObject& post = SceneObject::Create("Post");
    post.AddComponent<BoxCollider>(Vector3{4, 6, 1}, here + Vector3::Back * 3);
    Bike().GetSceneObject().Find<RigidBody>()->SetVelocity(Vector3::Back * 5);
    Play("press Up; pass 0.7; release Up");
    EXPECT_GT(hits, 0);
    EXPECT_EQ(Ride()->Durability().Value(), 100);
    post.Destroy();

    SceneObject::Create("Wall").AddComponent<BoxCollider>(Vector3{30, 6, 1}, here + Vector3::Back * 60);
    Play("press Up; wait MissionFailureWindow; release Up; expect 'The bike is wrecked.'; pass 1; shot wrecked.png");
    EXPECT_EQ(Bike().Id(), Courier);
    EXPECT_FALSE(Bike().Physics().IsCrashed().Value());
    EXPECT_TRUE(Stored(&Diff::bikeDeliveryMissions).isPlayed);
    Play("click Ok; wait no MissionFailureWindow; hold Up 2");
    EXPECT_GT(Bike().Physics().SpeedKilometersPerHour(), 10) << "it stands against the wall";
}

TEST_F(BikeDelivery, AfterAPowerCutThePlayerHasTheOwnBikeAndTheOfferStillAndTheGarageGivesItUp)
{
    StartWithOffer();
    Accept();
    Play("hold Up 2");
    Kill();
    Start();
    EXPECT_EQ(Bike().Id(), Courier);

    Accept();
    TheClock.SetLinkDelay(SlowLink);
    Play("pass 1; tap G; click Return; ride out; pass 1; expect no MissionFailureWindow; expect no DealerStart");
    EXPECT_EQ(Bike().Id(), Courier);
    EXPECT_TRUE(Stored(&Diff::bikeDeliveryMissions).isPlayed);
}

TEST_F(BikeDelivery, AWorldThatEndsInMidRunUndoesTheLoanAndMakesNoBike)
{
    StartWithOffer();
    Accept();
    Play("hold Up 2");
    std::vector<int> equipped;
    int bikesMade = 0;
    DisposableGroup watching;
    Client().User->Bikes().EquippedBikeId().Subscribe([&](int id) { equipped.push_back(id); }).AddTo(watching);
    const auto count = [&bikesMade](const Engine::Ref<PlayerBike>& bike) { bikesMade += bike ? 1 : 0; };
    Services().Riding.LocalPlayer->Bike().SkipCurrent().Subscribe(count).AddTo(watching);

    Restart();
    Play("wait LoadingScreen; wait no LoadingScreen within 60; skip garage; wait DealerStart");
    EXPECT_THAT(equipped, ElementsAre(Thunderhead, Courier));
    EXPECT_EQ(bikesMade, 0);
    EXPECT_EQ(Bike().Id(), Courier);
}

TEST_F(BikeDelivery, WaterWrecksTheBikeAndTheNewsWaitsForTheQuestionAboutTheGarage)
{
    StartWithOffer();
    Accept();
    Play("pass 1; tap G; wait BackToTheGarageWindow; put at 88 1 -90; pass 4; expect no MissionFailureWindow");
    Play("click Cancel; wait MissionFailureWindow; expect 'The bike is wrecked.'");
    EXPECT_EQ(Bike().Id(), Courier);
    EXPECT_GT(Bike().GetTransform().Position().Y, -5) << "it is not on the bridge, but in the pond 6 m below";
}

TEST_F(BikeDelivery, AFailureIsToldThoughTheServerIsLate)
{
    StartWithOffer();
    Accept();
    Realm().Meta().AddFault(
        {.What = LocalRealm::Fault::Kind::Delay, .CallName = "bike_delivery_mission_finish", .Seconds = 8});
    Play("put at 88 1 -90; wait MissionFailureWindow within 5");
}

TEST_F(BikeDelivery, TheTutorialShowsItsDealerWhateverIsOnOffer)
{
    StartWithOffer("harbour_import");
    BikeDeliveryMissionsSceneController& dealers = Services().Missions.BikeDealers;
    dealers.SetSinglePoint("oldtown_dealer");
    Play("expect no DealerStart");
    dealers.TutorialForceStateUpdate(true);
    Play("expect DealerStart");
    dealers.SetSinglePoint(std::nullopt);
    dealers.TutorialForceStateUpdate(false);
    Play("expect no DealerStart");
}

TEST_F(BikeDelivery, ARideWhoseEndIsRefusedLeavesTheOfferStanding)
{
    StartWithOffer();
    Accept();
    Realm().Meta().AddFault({.What = LocalRealm::Fault::Kind::Refuse, .CallName = "bike_delivery_mission_finish"});
    Services().Missions.BikeDeliveries.DropCurrentMission();
    Play("pass 2; expect DealerStart; expect MiniMap/BikeDelivery");
}

TEST_F(BikeDelivery, ARideWhosePayIsStillAwaitedIsNotOfferedAgain)
{
    StartWithOffer();
    Accept();
    constexpr int Silences = 7;
    for (int i = 0; i < Silences; ++i)
        Realm().Meta().AddFault({.What = LocalRealm::Fault::Kind::Drop, .CallName = "bike_delivery_mission_finish"});
    Play("pass 1; put at Dealer/Finish; wait MissionRewardsWindow; click Ok; pass 90; expect no DealerStart");
    Play("wait CoinsFlyImageEffectWindow within 90; pass 1; expect no DealerStart");
    TakeErrors();
}

TEST_F(BikeDelivery, NorDoesTheNextGameOfferItAndOnlyAVictoryIsAnnounced)
{
    StartWithOffer();
    for (const bool isVictory : {true, false})
    {
        Realm().Visit(Client().User->UserId(), AlsoPrepare);
        Accept();
        constexpr int Silences = 3;
        for (int i = 0; i < Silences; ++i)
            Realm().Meta().AddFault(
                {.What = LocalRealm::Fault::Kind::Drop, .CallName = "bike_delivery_mission_finish"});
        Play("pass 1");
        if (isVictory)
            Play("put at Dealer/Finish; wait MissionRewardsWindow");
        else
            Services().Missions.BikeDeliveries.DropCurrentMission();
        Play("pass 1");
        Kill();

        StartInGarage();
        Play(isVictory ? "wait 'Your reward is on its way.'" : "pass 1.5; expect no 'Your reward is on its way.'");
        Play("skip garage; pass 1; expect no DealerStart; expect no MiniMap/BikeDelivery; pass 90; "
             "expect no DealerStart");
        EXPECT_TRUE(Stored(&Diff::bikeDeliveryMissions).isPlayed);
        TakeErrors();
    }
}

TEST_F(BikeDelivery, ARideThatIsTooSlowFailsAndTheNextOfferComesAfterTheCooldown)
{
    StartWithOffer();
    Accept();
    Play("pass 145; expect no MissionFailureWindow; wait MissionFailureWindow within 6; expect 'Time is up.'");
    Play("click Ok; wait no MissionFailureWindow; tap G; click Return; pass 290");
    EXPECT_TRUE(Stored(&Diff::bikeDeliveryMissions).isPlayed);
    WaitUntil("there is a new offer", [&] { return !Stored(&Diff::bikeDeliveryMissions).isPlayed; });
}

TEST_F(BikeDelivery, SoakANewPlayerHasAnOfferInVarnholtAndEachIsRiddenWithAFifthToSpare)
{
    World = "Varnholt";
    Start();
    UserBikeDeliveryMissions& offer = Client().User->BikeDeliveryMissions();
    for (int ride = 0; ride < SoakOr(8, 1); ++ride)
    {
        WaitUntil("one is on offer", [&] { return offer.CanStartMission(); });
        const auto start = GetBikeDeliveryMissionPoint(*Client().User, *Client().Content, The<ZeltGraph>());
        const std::string dealer = start->GetSceneObject().Parent()->Name();
        Play(Format("put at {0}Start; click AcceptMissionWindow/Accept; pass 1; shot {0}.png", dealer));
        const auto mission = Ride();
        for (int gate = 1; gate <= mission->Route().CheckPointsCount; ++gate)
            Play(Format("ride through {0}/Gate{1} within 60", dealer, gate));
        {
            // The hand-over takes the bike wherever in the finish it stops, which may be short of the middle.
            SteeringRider rider({start->GetSceneObject().Parent()->FindChild("Finish")->GetTransform().Position()});
            const auto isHandedOver = [&] {
                if (Client().WindowManager->IsWindowOpened("MissionRewardsWindow"))
                    return true;
                if (Services().Riding.LocalPlayer->Bike().Value())
                    rider.Ride(OwnBike());
                return false;
            };
            WaitUntil("the bike is handed over", isHandedOver, 60);
        }
        EXPECT_EQ(mission->Checkpoints().Value(), mission->Route().CheckPointsCount) << mission->ID();
        EXPECT_GT(mission->TimeLeft(), 0.2 * mission->Record().DurationSec) << mission->ID();
        Play(Format("click Ok; put at Start; pass {0}", SoakOr(300, 0)));
    }
}
}
