/*
 * Takes delivery missions from their offer to their pay or failure, in both worlds and under bad
 * conditions: a slow or cut link, calls that the server never hears, a killed game, a limit that
 * runs out. Most tests place an offer of their own on the starting avenue, accept it by riding
 * there or force its start, and let a steering rider follow the arrow. They then compare three
 * things that must agree: what the windows show, what the realm has stored and which events were
 * reported. The last two tests judge the generator's offers instead of a single ride.
 */
#include "Analytics/AnalyticsTest.h"
#include "Client/City/ZeltGraph.h"
#include "Client/Districts/DistrictsConfig.h"
#include "Client/Missions/Delivery/Cargo/Cargo.h"
#include "Client/Missions/Delivery/Cargo/CargoSystem.h"
#include "Client/Missions/Delivery/DeliveryRun.h"
#include "Client/Missions/Delivery/Mechanisms/MechanismModel.h"
#include "Client/Missions/Windows/MissionRewardsWindow.h"
#include "Client/Player/Bike/Physics/BikePhysics.h"
#include "Client/World/Services/CityServices.h"
#include "Client/World/Services/MissionServices.h"
#include "Client/World/Services/RidingServices.h"
#include "Client/World/Services/StuntServices.h"
#include "Client/World/Services/TrafficServices.h"
#include "Client/World/WorldServices.h"
#include "Engine/Base/Files.h"
#include "Engine/Base/Paths.h"
#include "Engine/Base/Random.h"
#include "Engine/Base/Text.h"
#include "Engine/Base/Time.h"
#include "Engine/Navigation/NavigationArea.h"
#include "Engine/Physics/Collider.h"
#include "Engine/Physics/RigidBody.h"
#include "Journeys/Fixture/AtSpeed.h"
#include "Journeys/Fixture/Journey.h"
#include "Shared/Missions/DeliveryRewards.h"
#include "Shared/User/Parts/UserBikes.h"
#include "Shared/User/User.h"
#include "WebContent/Content.h"
#include "Workshop/Script/RideVerbs.h"
#include "Workshop/Script/SteeringRider.h"

using namespace Game;
using namespace testing;
using Testing::Says;

namespace
{
using Mission = std::shared_ptr<DeliveryMission>;
using Fault = LocalRealm::Fault;

class Delivery : public Testing::Journey
{
protected:
    static DeliveryMissionsSystem& Deliveries() { return Services().Missions.Deliveries; }
    // Valid only while a mission is being ridden or its reward is shown; without a run there is
    // nothing to dereference.
    static const DeliveryRun& Run() { return *Services().Missions.Runner->CurrentRun().Value(); }
    static Vector3 ArrowTarget() { return Services().Missions.Tracker.GpsTarget().Value()->GpsArrowTargetPosition(); }
    static std::string Arrow() { return At(ArrowTarget()); }

    /// On the avenue that the Village's ride begins on, so many metres further east.
    static Vector3 Ahead(float metres) { return Services().Scene.Start->Position() + Vector3::Right * metres; }

    /// Unless it says otherwise a box, for 100 coins, from 20 m ahead of the start to the given ends.
    static Mission Offer(DeliveryTerms terms, std::vector<float> ends = {70})
    {
        // The frame number keeps ids apart, provided that two offers aren't made in the same
        // frame.
        terms.Id = Format("offer at {0}", Time::FrameCount());
        terms.StartPointData = {MissionPointType::Start, Ahead(20)};
        for (const float end : ends)
            terms.EndPointsData.push_back({MissionPointType::Finish, Ahead(end)});
        if (terms.PackageType == DeliveryMissionPackageTypes::Unknown)
            terms.PackageType = DeliveryMissionPackageTypes::Box;
        terms.Reward = 100;
        // A lifetime of 0, which is what terms have if none is given, becomes 600, so the offer
        // doesn't expire during the test.
        terms.LifeTime = terms.LifeTime > 0 ? terms.LifeTime : 600;
        const auto mission = std::make_shared<DeliveryMission>(terms);
        // The offer is filed under the district that its start lies in, which is where the game
        // looks for it.
        Deliveries().AddCustomMission(mission, Deliveries().DistrictIdAt(mission->Position()));
        return mission;
    }

    // Rides there for real, so the bike needs a free way from where it stands. The offer must
    // still be open, as the window is awaited.
    void Accept(const Mission& mission)
    {
        Play("ride to " + At(mission->Position()) + " within 90; wait AcceptMissionWindow; pass 1; shot offer.png");
        Play("click Accept; wait no AcceptMissionWindow");
    }

    void RideByTheArrow()
    {
        Play("pass 1");
        SteeringRider rider({});
        const auto isOver = [&] {
            // The state is checked before the arrow is read, because a mission that is over
            // needn't have a target any more. Failure ends the ride just as success does, so
            // callers have to check which it was.
            if (Run().Mission()->State().Value() != MissionStates::Taken)
                return true;
            // Set anew each time, since the arrow moves on to the next end once one is served.
            rider.SetGoal(ArrowTarget());
            rider.Ride(OwnBike());
            return false;
        };
        WaitUntil("the ride is over", isOver, 400);
    }

    /// What the reward window adds up to.
    int DeliverByTheArrow()
    {
        RideByTheArrow();
        Play("wait MissionRewardsWindow; pass 2; shot reward.png");
        const SceneObject& sums = *The<MissionRewardsWindow>().GetSceneObject().FindChild("Panel/Body/Total/Sums");
        // The label groups its digits, so "1,240" is read as 1240. Text that isn't a number throws
        // and fails the test.
        return Text::ParseInt(Text::Replace(sums.FindBelow<Label>()->GetText(), ",", "")).value();
    }

    /// One of those that the generator has put into the city, from its offer to its pay.
    void RideTheNearestOffer()
    {
        const Vector3 here = Services().Missions.Points->Position();
        const std::vector<Mission> offers = Deliveries().MissionsOnClient().At(Deliveries().DistrictIdAt(here));
        // There has to be at least one offer in the player's district, as the minimum of an empty
        // list is undefined.
        const Mission mission =
            std::ranges::min(offers, {}, [here](const Mission& offer) { return Distance(offer->Position(), here); });
        const int before = StoredMoney("soft");

        Accept(mission);
        Play("expect Cargo/Cargo; expect Gps/Arrow; hold Up 1.5; shot riding.png");
        // By now the realm must have the mission too, not just the client.
        EXPECT_EQ(StoredId(), mission->ID());
        const int shown = DeliverByTheArrow();
        Play("click Ok; wait no MissionRewardsWindow; pass 2; expect no Cargo/Cargo; expect no Gps/Arrow");

        // The bonus depends on the ride, so the sum is only bounded here. The money stored must
        // then match the shown sum exactly.
        EXPECT_GE(shown, mission->Reward());
        EXPECT_LE(shown, mission->Reward() + DeliveryRewards::GetMostBonus(*Client().Content, mission->Terms()))
            << "its offer has told less";
        EXPECT_EQ(StoredMoney("soft"), before + shown);
        EXPECT_EQ(StoredId(), "");
        EXPECT_FALSE(Services().Missions.Observer->HasActiveMission());
    }

    DeliveryMissionGenerator Generator()
    {
        // The bound pointer belongs to the current world: make the generator after the start and
        // don't use it beyond that world.
        return {Services().City.Graph->DeliveryMissionBuildings(), *Client().Content,
                std::bind_front(&DistrictsConfig::IsPointInDistrict, Services().Scene.DistrictsConfig.Get()), Draws};
    }

    DeliveryMissionsDiff::Mission StoredRecord()
    {
        // Missing and empty lists both give an empty record, whose id is "". The tests take that
        // id to mean that no mission is stored.
        const auto missions = Stored(&Diff::deliveryMission).generatedMissions;
        return missions && !missions->empty() ? missions->back() : DeliveryMissionsDiff::Mission();
    }
    std::string StoredId() { return StoredRecord().id; }

    static Matcher<std::vector<Json>> AreTheResults(const std::string& result)
    {
        // Matches a list of exactly one event, so a mission that is reported as finished twice
        // fails as well.
        return ElementsAre(Says(R"({"stage_type": "delivery", "result": ")" + result + R"("})"));
    }

    // A fixed seed, so that each run of a test draws the same missions.
    Random Draws{7};
};

TEST_F(Delivery, AnOfferOfTheVillageIsRiddenPaidAndReplaced)
{
    Start();
    RideTheNearestOffer();
    // The finished offer has to be made up for: at least three are open in the district again.
    EXPECT_THAT(Deliveries().MissionsOnClient().At(1), SizeIs(Ge(3)));
    EXPECT_THAT(Testing::ReportedEvents("stage_start"), SizeIs(1));
    EXPECT_THAT(Testing::ReportedEvents("stage_finish"), AreTheResults("win"));
}

TEST_F(Delivery, SoIsOneOfVarnholt)
{
    World = "Varnholt";
    Start();
    RideTheNearestOffer();
}

TEST_F(Delivery, OnASlowLinkOneIsRiddenAndPaidAlike)
{
    // Set before the start, so that signing in and loading go over the slow link too.
    TheClock.SetLinkDelay(SlowLink);
    Start();
    RideTheNearestOffer();
}

TEST_F(Delivery, TwoThatEndWhileTheServerIsSilentAreBothPaid)
{
    Start();
    const int before = StoredMoney("soft");
    // One call is lost, the one that would tell the realm of the first mission. Its completion
    // therefore concerns a mission that the realm hasn't heard of yet.
    Realm().Meta().AddFault({.What = Fault::Kind::Drop, .CallName = "delivery_mission_add"});
    for (int count = 0; count < 2; ++count)
    {
        const Mission mission = Offer({}, {150, 400});
        Deliveries().ForceMissionStart(mission);
        Play("pass 0.5");
        // Serves the ends without riding. The target is read again in each round: first the end at
        // 150 m, then the one at 400 m, after which the state changes and the loop ends.
        while (mission->State().Value() == MissionStates::Taken)
            mission->PassCheckpoint(mission->GpsArrowTargetPosition());
        Play("click MissionRewardsWindow/Ok; wait no MissionRewardsWindow");
    }
    Play("pass 28");
    // Both rewards of 100 have to arrive, the first in spite of the lost call.
    EXPECT_EQ(StoredMoney("soft"), before + 200);
    TakeErrors();
}

TEST_F(Delivery, ADeclinedOfferStaysAndOneThatExpiresTakesOnlyItsOwnWindowAlong)
{
    Start();
    const Mission mission =
        Offer({.Flags = MissionFlags::Time | MissionFlags::Fragile, .MechanismId = 5, .LifeTime = 30});
    Play("pass 0.5; shot point.png; ride to " + At(mission->Position()));
    // Staying at the point after declining mustn't bring the window back. Below, leaving and
    // returning does.
    Play("wait AcceptMissionWindow; tap Escape; wait no AcceptMissionWindow; pass 2; expect no AcceptMissionWindow");

    Play("put at Start; pass 0.5");
    EXPECT_FALSE(Services().Missions.Controller.IsAnyMissionActive());
    Play("ride to " + At(mission->Position()) + "; wait AcceptMissionWindow");
    // This one lives for a second and so expires during the next two, while the window of the
    // first is open. That window may go only with its own offer, which lives for 30.
    const auto other = std::make_shared<DeliveryMission>(DeliveryTerms{.Id = "other", .LifeTime = 1});
    Deliveries().AddCustomMission(other, 1);
    Play("pass 2; expect AcceptMissionWindow; wait no AcceptMissionWindow within 30");
    EXPECT_EQ(mission->TimeLeft(), 0);
    EXPECT_FALSE(Services().Missions.Controller.IsAnyMissionActive());
}

TEST_F(Delivery, EachEndStopsTheBikeAndIsStoredAndNoOtherOfferIsMadeMeanwhile)
{
    Start();
    Accept(Offer({}, {60, 200}));
    Play("put at Start");
    // This offer starts 20 m ahead, so the way to the first end at 60 m leads right through its
    // point while the other mission is running.
    Offer({});
    Play("press Up; wait '*have started*'; shot busy.png");
    WaitUntil("the first end is served", [] { return Run().Mission()->Terms().EndPointsData[0].IsDelivered(); });
    Play("release Up; pass 0.5; expect no AcceptMissionWindow");
    // One end has been served, so one is stored, and the arrow has gone on to the other.
    EXPECT_THAT(StoredRecord().endPointsData, SizeIs(1));
    EXPECT_EQ(Arrow(), At(Ahead(200)));
}

TEST_F(Delivery, ArrowAndRouteLeadToTheSameEndWhicheverWayThePlayerTurns)
{
    Start();
    Accept(Offer({}, {60, 200}));
    // The bike is put 20 m before an end without serving it. At 40 m the end at 60 is 20 m away
    // and the one at 200 is 160; at 180 m it is 120 against 20. Going back to the first shows that
    // the choice isn't made once and for all.
    for (const float end : {60.f, 200.f, 60.f})
    {
        Play("put at " + At(Ahead(end - 20)) + "; pass 1.5");
        EXPECT_EQ(Arrow(), At(Ahead(end)));
        EXPECT_EQ(Services().Missions.Tracker.TrackedPosition().Value(), Ahead(end));
    }
}

TEST_F(Delivery, OtherRidersSeeEachKindOfCargoWhileItIsCarried)
{
    using enum DeliveryMissionPackageTypes;
    Start();
    Testing::SecondGame& other = Join();
    // Close to the first rider's start but beside his line, so that he is near enough to be seen.
    other.Play("put at " + At(Ahead(5) + Vector3::Forward * 2));
    for (const DeliveryMissionPackageTypes kind : {Food, Box, Documents, Special})
    {
        const std::string cargo = "Cargo/Cargo" + EnumText(kind);
        Deliveries().ForceMissionStart(Offer({.PackageType = kind}));
        other.Play("wait " + cargo);
        Play("expect " + cargo + "; shot " + EnumText(kind) + ".png");
        // The mission is dropped before the next kind, so that one cargo has to vanish before
        // another can appear.
        Deliveries().DropCurrentMission();
        other.Play("wait no " + cargo);
    }
}

TEST_F(Delivery, StuntsFlightAndNearMissesEarnTheirBonusAndAnAdvertDoublesIt)
{
    HasTraffic = true;
    Start();
    Services().Missions.Cargo->SetCargoProtectionState(100);
    const auto begin = [](int sideTask) {
        // A run that is still going would stand in the way of the forced start, so it is dropped
        // first.
        Deliveries().DropCurrentMission();
        Deliveries().ForceMissionStart(Offer({.MechanismId = sideTask}));
    };
    const auto progress = [] { return Run().MechanismModel()->Progress().Value(); };
    const auto jump = [&] {
        Play("put at Ramps/RunUp");
        Testing::SetSpeed(OwnBike(), 10); // from a standstill the flight is hardly as long as a stunt
        Jump({"StuntTwo"});
        Play("hold Down 1");
    };

    begin(3);
    WaitUntil("there is a car", [] { return !Services().Traffic.Cars->SpawnedObjects().empty(); });
    const Transform& car = Services().Traffic.Cars->SpawnedObjects().front().As<CarAi>()->GetTransform();
    // The point is given in the car's own axes: 1.9 m to its side and facing the same way, so the
    // bike is close but doesn't touch.
    OwnBike().ResetState(car.PointToWorld({1.9f, 0, 0}), car.Rotation());
    WaitUntil("the near miss counts", [&] { return progress() >= 1; });

    begin(4);
    jump();
    EXPECT_GT(progress(), 0) << "stunts";

    begin(6);
    jump();
    Play("wait SideTask; shot flight.png; put at Start");
    // Read before the delivery, as the sum in the window is checked against it.
    const int bonus = Run().Reward().Mechanism;
    ASSERT_GT(bonus, 0) << "flight";
    EXPECT_EQ(DeliverByTheArrow(), 100 + bonus);
    const int paid = StoredMoney("soft");
    const std::string doubled = Format("Total/'{0:N0}'", 2 * (100 + bonus));
    // The advert pays the whole sum once more. With a bonus of 20 the delivery has already paid
    // 120, the window then shows 240, and the money grows by another 120.
    Play("click Advert; wait AdvertCardWindow; wait no AdvertCardWindow; wait " + doubled + "; click Ok; pass 3");
    EXPECT_EQ(StoredMoney("soft"), paid + 100 + bonus);
}

TEST_F(Delivery, ABrushAlongARowOfHousesIsOneHit)
{
    constexpr Vector3 BeforeTheNextHouse{-98, 0.1f, 11.5f};
    Start();
    Accept(Offer({.Flags = MissionFlags::Fragile}, {200}));
    // The heading is turned slightly towards the houses, so the bike grazes them instead of
    // hitting one head-on.
    Services().Riding.LocalPlayer->Reset(BeforeTheNextHouse, Quaternion::LookRotation({1, 0, 0.15f}), "test");
    Play("pass 0.3; press Up");
    int touches = 0;
    int hits = 0;
    // Declared after the two counters, so the subscriptions end before the numbers they count into
    // are gone.
    DisposableGroup counts;
    OwnBike().Rigidbody().OnContactBegun().Subscribe([&] { ++touches; }).AddTo(counts);
    Services().Missions.Cargo->CargoApplyDamage().Subscribe([&] { ++hits; }).AddTo(counts);
    // 60 km/h, given in metres per second.
    Testing::SetSpeed(OwnBike(), 60 / 3.6f);
    Play("hold Left 1; release Up; shot brushed.png");
    // Several contacts must have begun, or a single hit would prove nothing about how they are
    // counted together.
    EXPECT_GT(touches, 3);
    EXPECT_EQ(hits, 1);
}

TEST_F(Delivery, AFragileCargoBreaks)
{
    Start();
    const int before = StoredMoney("soft");
    Accept(Offer({.Flags = MissionFlags::Fragile}, {200}));
    // The wall stands between the start and the end at 200 m and is 30 m wide, so each run ends in
    // a crash and the mission can't be won.
    SceneObject::Create("Wall").AddComponent<BoxCollider>(Vector3{1, 6, 30}, Ahead(90));
    for (float health = 100;;)
    {
        Play("put at Start; press Up");
        // The last crash ends the mission, and then there is no run to ask for its health. That is
        // why the mission is checked first, here and before the stored health below.
        WaitUntil("the cargo is hit",
                  [&] { return !Deliveries().CurrentMission() || Run().CargoHealth().Value() < health; });
        Play(Format("release Up; pass 0.3; shot hit{0:F0}.png; pass 3", health));
        if (!Deliveries().CurrentMission())
            break;
        // `exchange` hands over the old health and keeps the new one for the next round. If a
        // crash takes it from 100 to 70, the stored value must be under 100 and the next crash has
        // to bring it under 70.
        EXPECT_LT(StoredRecord().cargoHealth, std::exchange(health, Run().CargoHealth().Value()));
    }
    Play("wait MissionFailureWindow; expect 'The cargo is ruined.'; expect no Cargo/Cargo; shot broken.png");
    // T mustn't open the daily tasks behind the failure window, and the Enter that closes the
    // window mustn't reach the chat.
    Play("tap T; tap Enter; wait no MissionFailureWindow; expect no DailyTaskWindow");
    Play("tap Enter; pass 0.2; expect no ChatWindow"); // pressed twice
    EXPECT_THAT(Testing::ReportedEvents("stage_finish"), AreTheResults("lose_durability"));
    EXPECT_EQ(StoredId(), "");
    EXPECT_EQ(StoredMoney("soft"), before);
}

TEST_F(Delivery, KilledAtSixtySecondsAndBackAtNinetyItFailsAtItsLimitOfThreeMinutes)
{
    Start();
    Accept(Offer({.Flags = MissionFlags::Time, .MechanismId = 1, .RequiredTime = 180}));
    const double start = Run().Mission()->StartTime();
    // Counts from the start of the mission instead of from the last step, so the time that other
    // steps take doesn't add up.
    const auto passUntil = [&](double seconds) { Play(Format("pass {0}", start + seconds - TheClock.Date())); };
    passUntil(20);
    Play("shot heating.png");
    passUntil(58);
    Run().MechanismModel()->SetProgress(40);
    Services().Missions.Cargo->ActiveCargo().Value()->ApplyDamage(25);
    passUntil(58.5);
    // So it is killed in the middle of a save.
    Realm().Meta().AddFault({.What = Fault::Kind::Hold});
    passUntil(60);
    // Read before the kill, as the measure for what the next game restores.
    const DeliveryMissionsDiff::Mission stored = StoredRecord();
    Kill();
    // The clock runs for 30 seconds without a game, and these have to count against the limit.
    passUntil(90);

    Start();
    Play("wait Cargo/Cargo");
    // About 90 of the 180 seconds are left. Had the clock stood still between the games, it would
    // be about 120.
    EXPECT_NEAR(Run().Mission()->RequiredTimeLeft(), start + 180 - TheClock.Date(), 1);
    EXPECT_EQ(Run().CargoHealth().Value(), 75);
    // The mechanism may have lost some of the 40 it was set to, but mustn't have gained on what
    // was stored.
    EXPECT_THAT(Run().MechanismModel()->Progress().Value(), AllOf(Gt(30), Le(stored.mechanismProgress)));
    // The limit is 180, so nothing may have failed at 178.5, and the window has to come within the
    // 2 seconds after that.
    passUntil(178.5);
    Play("expect Cargo/Cargo; expect Gps/Arrow; expect no MissionFailureWindow");
    Play("wait MissionFailureWindow within 2; expect 'Time is up.'; shot late.png; pass 1");
    EXPECT_EQ(StoredId(), "");
}

TEST_F(Delivery, OneWhoseTimeRanOutBetweenTwoGamesIsForgotten)
{
    Start();
    Accept(Offer({.Flags = MissionFlags::Time, .RequiredTime = 30}));
    Quit();
    // Quitting reports the mission as left but keeps it stored, since the player could still come
    // back in time.
    EXPECT_THAT(Files::Read(Paths::UserData() + "/analytics.jsonl").value(), HasSubstr("lose_leave"));
    EXPECT_NE(StoredId(), "");
    // As long as the whole limit, so it has run out by the next start, whatever was left on
    // quitting.
    Play("pass 30");
    Start();
    Play("pass 1; expect no Cargo/Cargo; expect no MissionFailureWindow");
    EXPECT_EQ(StoredId(), "");
}

TEST_F(Delivery, ADroppedOneNeverReturnsEvenIfTheServerHasNotHeardOfIt)
{
    Start();
    Accept(Offer({}));
    // The realm doesn't hear of the removal. The game is then killed, so it has no chance to tidy
    // up on leaving either.
    Realm().Meta().AddFault({.What = Fault::Kind::Drop, .CallName = "delivery_mission_remove"});
    Play("tap G; pass 1; shot return.png; click Return; ride out; expect no Cargo/Cargo; expect no "
         "MissionFailureWindow");
    EXPECT_THAT(Testing::ReportedEvents("stage_finish"), AreTheResults("lose_cancel"));
    Kill();
    Start();
    Play("pass 1; expect no Cargo/Cargo");
}

TEST_F(Delivery, WithTheLinkCutAtTheDoorItIsPaidOnce)
{
    Start();
    const int before = StoredMoney("soft");
    Accept(Offer({.Flags = MissionFlags::Time, .RequiredTime = 100}));
    Realm().Meta().AddFault({.What = Fault::Kind::CutSocket, .CallName = "mission_complete"});
    // 100 for the mission and 40 for the time to spare. The two are reported as separate items, as
    // checked below.
    EXPECT_EQ(DeliverByTheArrow(), 140);
    const double secondsToSpare = Run().Mission()->RequiredTimeLeft();
    Play("pass 5");
    EXPECT_EQ(Run().Mission()->RequiredTimeLeft(), secondsToSpare) << "the clock runs on behind the window";
    Play("click Ok; pass 3; expect Money/'" + Format("{0:N0}", before + 140) + "'");
    EXPECT_THAT(Testing::ReportedEvents("soft_currency"),
                IsSupersetOf({Says(R"({"item_id": "base_reward", "value": 100})"),
                              Says(R"({"item_id": "time_reward", "value": 40})")}));
    // Another start is the moment at which a claim that is still kept would be made again, so the
    // money must stay the same.
    Start();
    Play("pass 1; expect no Cargo/Cargo");
    EXPECT_EQ(StoredMoney("soft"), before + 140);
}

TEST_F(Delivery, AClaimThatIsNotAnsweredIsMadeAgainByTheNextGame)
{
    // The second lasts until other calls no longer wait for it.
    for (const auto& [silences, seconds] : {std::pair(1, 2), std::pair(6, 75)})
    {
        Start();
        const int before = StoredMoney("soft");
        Accept(Offer({}));
        // One fault swallows one call, so repeated attempts need as many faults.
        for (int sending = 0; sending < silences; ++sending)
            Realm().Meta().AddFault({.What = Fault::Kind::Drop, .CallName = "mission_complete"});
        DeliverByTheArrow();
        Play(Format("expect 'Your reward is on its way.'; click Ok; pass {0}", seconds));
        // The window has promised the reward, but nothing may be paid before the realm has
        // answered the claim.
        EXPECT_EQ(StoredMoney("soft"), before);

        Kill();
        // Starting in the garage shows that the claim is made without entering the city.
        StartInGarage();
        Play("wait 'Your reward has arrived.'; shot arrived.png; ride out; pass 1; expect no Cargo/Cargo");
        EXPECT_EQ(StoredMoney("soft"), before + 100);
        Quit();
    }
}

TEST_F(Delivery, OneThatWasTakenInAnotherWorldWaitsThere)
{
    // Both starts use the same database file, so what is stored while in Varnholt can be found
    // from the Village.
    Options.DatabasePath = Folder() + "/realm.sqlite";
    World = "Varnholt";
    Start();
    const Mission mission = Offer({});
    Deliveries().ForceMissionStart(mission);
    Play("pass 1; expect Cargo/Cargo");
    Kill();

    World = "Village";
    Start();
    Play("pass 1; expect no Cargo/Cargo");
    EXPECT_FALSE(Services().Missions.Observer->HasActiveMission());
    // The mission is inactive here but not removed, or it couldn't wait for the player's return.
    EXPECT_EQ(StoredId(), mission->ID());
}

TEST_F(Delivery, SoakTheEasyLimitsOfEachDistrictSuitTheBikeThatAPlayerHasByThen)
{
    constexpr int Bikes[] = {1, 2, 4};
    // The share of the limit that a ride may use. Of 100 seconds, bikes 1 and 2 have to leave more
    // than 15 and bike 4 more than 5.
    constexpr double MostOfTheLimit[] = {0.85, 0.85, 0.95};
    World = "Varnholt";
    HasTraffic = true;
    Start({.Bikes = {Bikes[2], Bikes[1], Bikes[0]}});
    Services().Missions.Cargo->SetCargoProtectionState(1);
    DeliveryMissionGenerator generator = Generator();
    for (int ride = 0; ride < SoakOr(30, 1); ++ride)
    {
        Client().User->Bikes().EquipBike(Bikes[ride % 3]);
        Play("pass 1");
        std::optional<DeliveryTerms> terms;
        // Draws until there is a mission with a timer and a rate index of 0. Ride number, bike and
        // district go together: rides 0, 3 and 6 use bike 1 in district 1.
        while (!terms || !terms->HasTimer() || terms->RateTimeIndex > 0)
            terms = generator.CreateMission({}, {}, Client().Content->Districts.At(ride % 3 + 1));
        // Without flags the mission can't end early by its limit, so a ride that is too slow still
        // gives a time to compare. `RequiredTime` itself stays in the terms.
        terms->Flags = MissionFlags::None;
        const auto mission = std::make_shared<DeliveryMission>(*terms);
        Deliveries().ForceMissionStart(mission);
        Play("put at " + At(mission->Position()));
        RideByTheArrow();
        EXPECT_LT(mission->SinceStartMissionTime(), MostOfTheLimit[ride % 3] * terms->RequiredTime)
            << "from " << At(mission->Position());
        Play("click MissionRewardsWindow/Ok; wait no MissionRewardsWindow; pass 2");
    }
}

// Both points have to be within 3 m of a road. A path that leads only part of the way, or that
// isn't found, counts as none.
bool IsThereAWay(Vector3 from, Vector3 to)
{
    constexpr float Kerb = 3;
    const NavigationMesh& roads = *NavigationArea::CurrentMesh();
    const std::optional<Vector3> start = roads.NearestPoint(from, Kerb);
    const std::optional<Vector3> end = roads.NearestPoint(to, Kerb);
    std::array<Vector3, 256> corners;
    return start && end && roads.FindPath(*start, *end, corners).Status == PathStatus::Complete;
}

TEST_F(Delivery, EveryEndOfTenThousandInVarnholtIsReachableInItsDistrictAndFarEnough)
{
    World = "Varnholt";
    Start();
    const DistrictsConfig& districts = *Services().Scene.DistrictsConfig;
    DeliveryMissionGenerator generator = Generator();

    // Ways that have been tried already. Searching for a path is the costly part and is skipped
    // when the same pair is drawn again.
    std::set<std::string> tried;
    for (const WebContent::Districts& district : Client().Content->Districts)
    {
        std::vector<DeliveryTerms> offered;
        int made = 0;
        for (int draw = 0; draw < 3600; ++draw)
        {
            // Keeps as many offers standing as the district has in the game, and drops the oldest
            // to make room. The generator is given these, so it draws under the same conditions as
            // in play.
            if (std::ssize(offered) == district.MissionsAmount)
                offered.erase(offered.begin());
            const std::optional<DeliveryTerms> terms = generator.CreateMission({}, offered, district);
            // A draw may come to nothing. The list is then one shorter, which leaves the next draw
            // more room.
            if (!terms)
                continue;
            ++made;
            const Vector3 start = offered.emplace_back(*terms).StartPointData.Point;
            for (const MissionPointData& end : terms->EndPointsData)
            {
                ASSERT_EQ(districts.GetTechTitleDistrictByPoint(end.Point), district.TechTitle);
                ASSERT_GE(Distance(start, end.Point), district.MissionFinishMinDistance);
                const std::string way = At(start) + " to " + At(end.Point);
                ASSERT_TRUE(!tried.insert(way).second || IsThereAWay(start, end.Point)) << way;
            }
        }
        // Up to 267 of the 3600 draws may have failed before this, or 266 if the count is to stay
        // above 3333.
        EXPECT_GT(made, 3333) << district.TechTitle << " is too often short of an offer";
    }
}
}
