/*
 * Plays pursuits from the offer in the city to the reward or the failure, and checks what is paid,
 * stored and reported. TheOffer waits for a generated offer, while RideIntoAnOffer places one with
 * known terms and rides to it. Accept then gives the active mission, and Tail keeps the bike a
 * chosen distance behind the target. ExpectItsEnd comes last, once the result window is closed,
 * and looks for traces left in the display, the observer and the analytics.
 */
#include "Analytics/AnalyticsTest.h"
#include "Client/City/CitySpots.h"
#include "Client/Player/Bike/Physics/BikePhysics.h"
#include "Client/World/Services/MissionServices.h"
#include "Client/World/Services/RidingServices.h"
#include "Client/World/WorldServices.h"
#include "Engine/Base/Files.h"
#include "Engine/Base/Paths.h"
#include "Engine/Physics/RigidBody.h"
#include "Journeys/Fixture/Journey.h"
#include "Journeys/Fixture/TailingRider.h"
#include "LocalRealm/Rules/PlayerState.h"
#include "Shared/User/Diff.h"
#include "Workshop/Script/RideVerbs.h"

using namespace Game;
using namespace testing;
using Testing::Says;

namespace
{
using Mission = std::shared_ptr<ActiveFollowMission>;

class Pursuit : public Testing::Journey
{
protected:
    static MissionServices& Missions() { return Services().Missions; }
    static ClientFollowMissionSystem& Pursuits() { return Missions().Pursuits; }

    /// One that the generator has put into the city.
    std::shared_ptr<FollowMission> TheOffer()
    {
        WaitUntil("a pursuit is offered", [] { return !Pursuits().AvailableMissions().empty(); });
        return Pursuits().AvailableMissions().front();
    }

    /// For 100 coins, 20 m ahead of the Village's start. The rider stops in it.
    void RideIntoAnOffer(FollowMissionTargetType target, float seconds)
    {
        // Called for its wait alone: the generator has put out its own offer before this one is
        // added.
        TheOffer();
        const Vector3 place = Services().Scene.Start->Position() + Vector3::Right * 20;
        Missions().FollowTutorial->GenerateNewMission("", {place, 3}, seconds, 100, target).AddTo(Placing);
        Play("pass 1; shot point.png; ride to " + At(place) + "; wait AcceptMissionWindow");
    }

    Mission Accept()
    {
        Play("pass 1; shot offer.png; click Accept; wait no AcceptMissionWindow; expect Activity/Follow");
        // The shared pointer keeps the mission alive after the pursuit is over, so tests can still
        // read its rules and bonus then.
        return Pursuits().ActiveMission().Value();
    }

    /// Until the pursuit is over or has so many seconds left.
    void Tail(const Mission& mission, size_t metresBehind, double secondsLeft = -1)
    {
        // The condition does the riding: each time it is polled it steers the bike towards the
        // target's present position. With 12 for the seconds left it returns once 12 or fewer
        // remain. The default of -1 is meant to run until the pursuit itself ends.
        Testing::TailingRider rider(metresBehind);
        const auto isDone = [&] {
            rider.Ride(OwnBike(), mission->GpsArrowTargetPosition());
            return !Pursuits().IsMissionActive() || mission->ActiveTimeLeft() <= secondsLeft;
        };
        WaitUntil("the pursuit has gone on", isDone, 120);
    }

    void ExpectItsEnd(const std::string& result)
    {
        Play("expect no Activity/Follow; expect no FollowTargetFx; expect no Gps/Arrow");
        EXPECT_FALSE(Missions().Observer->HasActiveMission());
        // ElementsAre with one matcher demands exactly one report, so a pursuit that is reported
        // twice fails as well.
        EXPECT_THAT(Testing::ReportedEvents("stage_finish"),
                    ElementsAre(Says(R"({"stage_type": "follow", "result": ")" + result + R"("})")));
    }

    DisposableGroup Placing;
};

TEST_F(Pursuit, AnOfferOfVarnholtIsWonInTrafficPaidAndReplaced)
{
    // In traffic a third of the pursuits are lost by luck, which is another one at each rate.
    TheClock.SetFrameRate(60);
    World = "Varnholt";
    HasTraffic = true;
    Start();
    const auto offer = TheOffer();
    Play("put at " + At(offer->Position()) + "; wait AcceptMissionWindow");
    const Mission mission = Accept();
    const IServerPlayer& rider = *Services().Riding.LocalPlayer;
    const Vector3 way = mission->GpsArrowTargetPosition() - rider.WorldPosition();
    // The target has to start farther off than the detection distance, so the rider is not noticed
    // at once.
    EXPECT_GT(way.Length(), mission->Data().DetectionDistance);
    // The product is positive when the target lies less than 90 degrees off the way the rider
    // faces.
    EXPECT_GT(Dot(way, rider.WorldRotation() * Vector3::Forward), 0) << "it has started behind the rider";
    // Stops 20 seconds into the pursuit: with a duration of 60, that is when 40 are left.
    Tail(mission, 10, mission->Duration() - 20);
    Play("wait no Gps/Arrow within 1; shot tailing.png"); // it would cover the target
    Tail(mission, 10, 0.1);
    // Read with about a tenth of a second left, so the reward has not been added yet.
    const int before = StoredMoney("soft");

    Play("wait MissionRewardsWindow; pass 2; shot reward.png");
    const int bonus = mission->Rules().BonusAmount();
    EXPECT_THAT(bonus, AllOf(Gt(0), Le(offer->BonusReward())));
    // N0 groups the thousands, so a sum of 1250 is looked for as 1,250.
    Play(Format("expect Total/'{0:N0}'", offer->Reward() + bonus));
    EXPECT_EQ(StoredMoney("soft"), before + offer->Reward() + bonus) << "before the window is left";
    EXPECT_FALSE(Pursuits().DropCurrentMission()) << "it is won";

    Play("click Ok; wait no MissionRewardsWindow; pass 2");
    // The same sum as before the window was closed, so the click must not pay a second time.
    EXPECT_EQ(StoredMoney("soft"), before + offer->Reward() + bonus);
    ExpectItsEnd("win");
    EXPECT_NE(TheOffer()->ID(), offer->ID());
}

TEST_F(Pursuit, ABikeIsLostByWhoStaysBehind)
{
    Start();
    const int before = StoredMoney("soft");
    RideIntoAnOffer(FollowMissionTargetType::Bike, 90);
    const Mission mission = Accept();
    // Offsets of 3 and 4 put the rider 5 units from the target for the picture. After that he goes
    // back to the start and lets it ride away.
    Play("put at " + At(mission->GpsArrowTargetPosition() + Vector3{-3, 0, -4}) + "; pass 0.1; shot bike.png");
    Play("put at Start; wait Follow/TooFar within 60; pass 10; shot far.png");
    Play("wait MissionFailureWindow within 40; expect 'You lost the target.'; pass 1; shot lost.png");
    Play("click Leave; wait no MissionFailureWindow");
    ExpectItsEnd("lose_tofar");
    // A lost pursuit must leave the balance as it was.
    EXPECT_EQ(StoredMoney("soft"), before);
}

TEST_F(Pursuit, AWalkerNoticesWhoRidesAtHisHeelsAndWhoTriesAgainIsPaid)
{
    Start();
    const int before = StoredMoney("soft");
    RideIntoAnOffer(FollowMissionTargetType::Pedestrian, 20);
    Accept();
    // Loses twice, so that a try after a repeated one is covered too. The active mission is
    // fetched anew in each turn, because Repeat starts another.
    for (int losses = 2; losses > 0; --losses)
    {
        const Mission mission = Pursuits().ActiveMission().Value();
        // Two metres behind is too close. With 12 of the 20 seconds left the warning must be up
        // while the pursuit still runs, and tailing on in the same way then loses it.
        Tail(mission, 2, 12);
        Play("expect Follow/TooClose; shot close.png");
        Tail(mission, 2);
        Play("wait MissionFailureWindow; expect 'The target noticed you.'; pass 1; shot noticed.png");
        Play("click Repeat; wait no MissionFailureWindow; expect Activity/Follow");
    }
    const Mission mission = Pursuits().ActiveMission().Value();
    Tail(mission, 20);
    Play("wait MissionRewardsWindow; pass 2; click Ok; wait no MissionRewardsWindow");
    // Three tries were made, but only the last one, ridden 20 metres behind, may pay.
    EXPECT_EQ(StoredMoney("soft"), before + 100 + mission->Rules().BonusAmount());
}

TEST_F(Pursuit, WhoLostItInAParkStartsTheNextTryWhereHeStartedTheFirst)
{
    World = "Varnholt";
    Start();
    Play("put at " + At(TheOffer()->Position()) + "; wait AcceptMissionWindow");
    const auto metresAhead = [](const Mission& mission) {
        return Distance(mission->GpsArrowTargetPosition(), OwnBike().Rigidbody().Position());
    };
    // The distance at the first start is the measure for the later ones, which may differ from it
    // by up to 10.
    const float first = metresAhead(Accept());
    // The next try does not run behind what was open as this one was lost.
    const std::pair<const char*, const char*> covers[] = {{"M", "MapWindow"}, {"Escape", "Panel/Resume"}};
    for (const auto& [key, cover] : covers)
    {
        // Moves the rider far from the target and opens a window on top, so the pursuit is lost
        // while that window covers the game. The next try must close it.
        Play("put at " + At(OnGround({-630, 0, 270})) + Format("; tap {0}; wait {1}", key, cover));
        Play(
            "wait MissionFailureWindow within 90; pass 0.5; shot lost.png; click Repeat; wait no MissionFailureWindow");
        Play(Format("wait no {0} within 1", cover));
        EXPECT_NEAR(metresAhead(Pursuits().ActiveMission().Value()), first, 10);
        Play("pass 0.5; expect no Follow/TooFar; shot again.png");
    }
}

TEST_F(Pursuit, OffersOfAnotherCityGiveWayToThoseOfThisOne)
{
    // The first number of the position is X. At 9000 it lies outside the city that is played,
    // which is how the test tells this offer from a local one.
    const FollowMissionsDiff::Mission far{"1", "9000|0|0|3", 60, 90, 10, 60, false, "Car"};
    AlsoPrepare = [far](LocalRealm::PlayerState& player) {
        FollowMissionsDiff::Mission alsoFar = far;
        alsoFar.id = "2";
        player.Edit(&Diff::followMissions) = {player.Now() + 60, std::vector{far, alsoFar}};
    };
    Start();
    EXPECT_NE(TheOffer()->Position().X, 9000);
    // Both distant offers are gone and one local offer has taken their place.
    EXPECT_THAT(Stored(&Diff::followMissions).generatedMissions.value(), SizeIs(1));

    Realm().Visit(Client().User->UserId(), [&far](LocalRealm::PlayerState& player) {
        FollowMissionsDiff& offers = player.Edit(&Diff::followMissions);
        // Puts a distant offer back while the game runs. The optional holds a list here, as the
        // check above has read its value.
        offers.generatedMissions->push_back(far);
        ++offers.nextGenerationTime;
    });
    Play("pass 2");
    // Both offers must still be there, so only those found at the start give way.
    EXPECT_THAT(Stored(&Diff::followMissions).generatedMissions.value(), SizeIs(2)) << "a second game rides there";
}

TEST_F(Pursuit, AnOfferThatIsRefusedIsMadeAgain)
{
    // Set before Start, so that the first offer the game asks for runs into the refusal.
    Realm().Meta().AddFault(
        {.What = LocalRealm::Fault::Kind::Refuse, .CallName = "follow_mission_add", .Text = "ERR_NOT_FOUND"});
    Start();
    // The limit is raised to 300 to leave time for another offer after the refused one.
    WaitUntil("a pursuit is offered", [] { return !Pursuits().AvailableMissions().empty(); }, 300);
}

TEST_F(Pursuit, AnOfferSurvivesADeclineAndARestartAndAPursuitThatIsGivenUpIsReplaced)
{
    Start();
    const auto offer = TheOffer();
    Play("put at " + At(offer->Position()) + "; wait AcceptMissionWindow; click Reject; wait no AcceptMissionWindow");
    Play("pass 1; expect no AcceptMissionWindow; expect MiniMap/Pursuit");
    // A copy, since it is compared with the offer that the next game shows.
    const FollowMissionGeneratedData data = offer->Data();
    // Killed and not quit, so the offer has to be stored before any orderly closing.
    Kill();
    Start();
    EXPECT_EQ(TheOffer()->Data(), data);

    Play("put at " + At(data.StartPoint.Position) + "; wait AcceptMissionWindow");
    Accept();
    Pursuits().RejectMission();
    Play("wait MissionFailureWindow; expect 'You gave up.'; click Ok; wait no MissionFailureWindow");
    ExpectItsEnd("lose_cancel");
    // Lets the server's answers arrive first, so that the offer asked for next is the new one and
    // not the one given up.
    AwaitAnswers();
    EXPECT_NE(TheOffer()->ID(), data.Id);
}

TEST_F(Pursuit, OneThatTheGameIsClosedOnIsReportedAsLeft)
{
    Start();
    RideIntoAnOffer(FollowMissionTargetType::Bike, 90);
    Accept();
    Quit();
    // The game is closed by now, so the report is looked up in the file it left in the user's
    // folder.
    EXPECT_THAT(Files::Read(Paths::UserData() + "/analytics.jsonl").value(), HasSubstr("lose_leave"));
}
}
