/*
 * Plays timed stunt shows from the offer in a zone to the window that ends them, and checks what
 * the realm has stored and which events were reported. A show is either put into the player's
 * state before Start or generated by the realm. Accept begins it and hands back its model, on
 * which the tests follow points, time and reward. ExpectItsEnd then compares screen, store and
 * report. Other tests cover refused, late and failed calls, a closed game and the windows that are
 * opened directly.
 */
#include "Analytics/AnalyticsTest.h"
#include "Client/Player/Bike/Physics/BikePhysics.h"
#include "Client/StuntMissionSystem/StuntMissionModel.h"
#include "Client/StuntMissionSystem/StuntMissionWindows.h"
#include "Client/StuntMissionSystem/StuntMissionWrapper.h"
#include "Client/World/Services/MissionServices.h"
#include "Client/World/Services/StuntServices.h"
#include "Client/World/WorldServices.h"
#include "Engine/Physics/RigidBody.h"
#include "Journeys/Fixture/Journey.h"
#include "LocalRealm/Rules/PlayerState.h"
#include "Shared/User/Diff.h"
#include "Shared/User/Parts/UserVideoAdsController.h"
#include "Shared/User/User.h"
#include "WebContent/Content.h"
#include "Workshop/Script/ObjectName.h"
#include "Workshop/Script/RideVerbs.h"
#include "Workshop/Script/SteeringRider.h"

using namespace Game;
using namespace testing;
using Testing::Says;

namespace
{
using Fault = LocalRealm::Fault;

class StuntMission : public Testing::Journey
{
protected:
    static StuntMissionSystem& Shows() { return Services().Missions.StuntMissions; }

    /// The player begins with a mission of so many seconds in the Village's zone.
    void StartWithAShowOf(float seconds)
    {
        // Has to be set before Start, which makes the player ready. The show asks for 400 points
        // and pays 4 likes, with 3 more from 600 points on, so 900 points give 7.
        AlsoPrepare = [seconds](LocalRealm::PlayerState& player) {
            StuntMissionDTO show{"village_square", "STATE_AVAILABLE", seconds, 400, 120, 4, "sport", "legs"};
            show.additionalLikes = {{600, 3}};
            player.Edit(&Diff::stuntMissions) = {player.Now(), std::vector{show}};
        };
        Start();
    }

    // Goes from the offer to the running mission. The model is shared, so a test can still read
    // its reward after the mission has ended and is no longer the active one.
    std::shared_ptr<StuntMissionModel> Accept(const std::string& zone)
    {
        Play(
            Format("wait {0}/Offer; put at {0}; wait AcceptMissionWindow; pass 1; shot offer.png; click Accept", zone));
        Play(Format("wait Activity/StuntMission; wait no AcceptMissionWindow; expect no {0}/Offer", zone));
        return Shows().ActiveMission().Value();
    }

    void JumpWithTwoStunts(const std::string& runUp)
    {
        Play("put at " + runUp);
        Jump({"StuntOne", "StuntTwo"});
    }

    /// Steers to the run-up and along the middle of the ramp, and does two stunts.
    void RideOver(const Transform& lip, std::string_view firstStunt, std::string_view secondStunt)
    {
        // Metres along the ramp's own axis, counted from the lip: the run begins 68 before it, the
        // aim lies 15 ahead of the bike, and 5 beyond the lip without a jump is a miss.
        constexpr float RunUp = 68;
        constexpr float Ahead = 15;
        constexpr float WellPast = 5;
        {
            SteeringRider rider({.Goal = lip.Position() - lip.Forward() * RunUp, .Stops = false});
            WaitUntil("the run-up is reached", [&] { return rider.Ride(OwnBike()); }, 60);
        }
        {
            // The goal moves with the bike and stays on the centre line: 30 metres before the lip
            // it lies 15 before it. A bike that is off to one side is thus led back to the middle.
            SteeringRider rider({.Stops = false, .FollowsMesh = false});
            WaitUntil("the ramp is passed", [&] {
                const float along = lip.PointToLocal(OwnBike().Rigidbody().Position()).Z;
                rider.SetGoal(lip.PointToWorld({0, 0, along + Ahead}));
                rider.Ride(OwnBike());
                return IsInJump() || along > WellPast;
            });
        }
        // The bike can pass the lip without a jump. Without this return the stunts would be tried
        // on the ground; the caller's loop rides again instead.
        if (!IsInJump())
            return;
        DoStunt(firstStunt);
        DoStunt(secondStunt);
        WaitUntil("the jump has ended", [] { return !IsInJump(); });
    }

    // Looks at the first mission alone, so the one under test has to stand first in the player's
    // list.
    std::string StoredState() { return Stored(&Diff::stuntMissions).availableMissions.value().at(0).state; }

    void ExpectItsEnd(const std::string& result, const std::string& state)
    {
        Play("pass 1; expect no Activity/StuntMission; expect no Gps/Arrow");
        EXPECT_FALSE(Services().Missions.Observer->HasActiveMission());
        EXPECT_EQ(StoredState(), state);
        // ElementsAre with one entry also fails on a second report, so an end that is told twice
        // is caught here. A lost and an abandoned mission are stored with the same state, and it
        // is this result that tells them apart.
        EXPECT_THAT(Testing::ReportedEvents("stage_finish"), ElementsAre(Says(R"({"result": ")" + result + R"("})")));
    }
};

TEST_F(StuntMission, AnOfferOfVarnholtIsWonWithTheFirstBikeAndPaidOnce)
{
    World = "Varnholt";
    Start();
    Play("wait OldtownStuntZone1/Offer; put at -385 0 0; pass 1; shot point.png");
    const auto show = Accept("OldtownStuntZone1");
    EXPECT_THAT(Stored(&Diff::stuntMissions).availableMissions.value(), SizeIs(3));
    // ProgressRatio measures the time used, not the points. The bound demands that the goal is
    // reached with a fifth of the time left, and it ends the loop when the points do not come.
    while (!show->HasBasePoints())
    {
        JumpWithTwoStunts("OldtownStuntRamp/Approach");
        ASSERT_LT(show->ProgressRatio(), 0.8f) << show->RespectPoint().Value() << " points";
    }
    Play("expect no OldtownStuntRamp/Sign; expect no OldtownStuntRamp/Outline");
    Play("hold Down 0.6; expect StuntMission/InZone; expect StuntMission/Row/Main; expect no Gps/Arrow; shot show.png");
    Play("put at -330 0 40; pass 1.5; shot wall.png");
    WaitUntil("the time is nearly up", [&] { return show->TimeLeft() < 0.1; }, 120);
    // Read just before the time runs out, so that the difference afterwards is what the end of the
    // show has paid.
    const int likes = StoredMoney("like");
    const int soft = StoredMoney("soft");

    Play(Format("wait MissionRewardsWindow; pass 2; shot reward.png; expect Total/'{0:N0}'; expect Total/'{1:N0}'",
                show->GetCurrentReward(), show->MissionData().baseRewardSoft));
    Play("click Ok; wait no MissionRewardsWindow");
    ExpectItsEnd("success", "STATE_COMPLETED");
    Play("expect OldtownStuntRamp/Sign; expect OldtownStuntRamp/Outline");
    EXPECT_EQ(StoredMoney("like"), likes + show->GetCurrentReward());
    EXPECT_EQ(StoredMoney("soft"), soft + show->MissionData().baseRewardSoft);
}

TEST_F(StuntMission, ItsRewardInTheZoneOfACheckIsNotCoveredByThatOnesWindow)
{
    StartWithAShowOf(12);
    const auto show = Accept("SquareShow");
    show->AddPoints(900);
    // With 2.5 seconds left the bike starts ten metres behind the check's run-up, so the show ends
    // while it rides into the zone of the check.
    WaitUntil("the time is nearly up", [&] { return show->TimeLeft() < 2.5; });
    const Transform& runUp = ObjectName("StuntJump/Approach").FindAll().at(0)->GetTransform();
    OwnBike().ResetState(runUp.PointToWorld(Vector3::Back * 10), runUp.Rotation());
    Play("press Up; wait MissionRewardsWindow; release Up; pass 2; shot reward.png; expect Total/'7';"
         "expect no StuntCheckSequenceWindow");
    Play("click Ok; wait no MissionRewardsWindow; pass 1; expect no StuntCheckSequenceWindow");
    // The check's window was only held back: riding on a little brings it up.
    Play("hold Up 0.5; hold Down 1; wait StuntCheckSequenceWindow");
}

/// With the stunts that a player has by then: those that he begins with, and in the marina a better one.
TEST_F(StuntMission, SoakTheSecondBikeEarnsTheEasyGoalsOfHarbourAndMarinaWithAFifthToSpare)
{
    const struct
    {
        const char* Zone;
        const char* MissionId;
        const char* District;
        const char* Ramps[2];
    } shows[] = {{"HarbourStuntZone2", "harbour_container_yard", "harbour", {"HarbourRamp2", "HarbourRamp1"}},
                 {"MarinaStuntZone2", "marina_plaza", "marina", {"MarinaStuntRamp", "MarinaStuntRamp"}},
                 {"HarbourStuntZone1", "harbour_dock_yard", "harbour", {"DockDome", "DockDome"}},
                 {"MarinaStuntZone1", "marina_stunt_park", "marina", {"MarinaRamp1", "MarinaRamp2"}}};
    // Each show gets the shortest time and the smallest goal of its district. The lambda refers to
    // the array above, which has to live until Start has run it.
    AlsoPrepare = [&shows](LocalRealm::PlayerState& player) {
        const float seconds = player.GameData.StuntMissionSettings->MissionTimerMin;
        std::vector<StuntMissionDTO> missions;
        for (const auto& show : shows)
            for (const WebContent::Districts& district : player.GameData.Districts)
                if (district.DistrictCode == show.District)
                    missions.push_back({show.MissionId, "STATE_AVAILABLE", seconds, district.RespectBaseCountMin});
        // They must not expire before the last has been ridden.
        player.Edit(&Diff::stuntMissions) = {player.Now() + 600, missions};
        using Equipped = std::vector<StuntDiff::EquippedStunt>;
        using Owned = std::vector<CodeEntry>;
        // The numbers are button slots counted from zero, so StuntOne is can_can, StuntTwo
        // no_hander and StuntThree heel_clicker.
        player.Edit(&Diff::stunts) = {Equipped{{"can_can", 0}, {"no_hander", 1}, {"heel_clicker", 2}},
                                      Owned{{"can_can"}, {"no_hander"}, {"heel_clicker"}}};
    };
    World = "Varnholt";
    Start({.Bikes = {2}});
    // A soak rides all four shows, an ordinary run the first one alone.
    for (const auto& show : std::span(shows).first(SoakOr(std::ssize(shows), 1)))
    {
        // One side is a string_view because == on two char pointers would compare addresses.
        const bool isLater = show.District == std::string_view("marina");
        const auto mission = Accept(show.Zone);
        for (int jump = 0; !mission->HasBasePoints(); ++jump)
        {
            // Takes the two ramps in turn: jumps 0 and 2 use the first, 1 and 3 the second. A zone
            // with a single ramp names it twice.
            RideOver(ObjectName(show.Ramps[jump % 2]).FindAll().at(0)->GetTransform(), "StuntTwo",
                     isLater ? "StuntThree" : "StuntOne");
            ASSERT_LT(mission->ProgressRatio(), 0.8f) << show.Zone << ": " << mission->RespectPoint().Value();
        }
        // Ends the mission without waiting for its time, so that the next one can be accepted.
        Shows().DropCurrentMissionNotReason();
    }
}

TEST_F(StuntMission, OneThatTheRealmRefusesDoesNotBeginAndOneWithoutPointsIsLost)
{
    StartWithAShowOf(8);
    // The fault is used up by one call, so the second Accept below goes through. Before that the
    // bike leaves the zone, to enter it afresh.
    Realm().Meta().AddFault({.What = Fault::Kind::Refuse, .CallName = "startStuntMission", .Text = "ERR_NOT_FOUND"});
    Play("wait SquareShow/Offer; put at SquareShow; click Accept; wait 'That could not be started.*'");
    Play("pass 1; shot refused.png; expect no Activity/StuntMission; put at Start; pass 1");

    Accept("SquareShow");
    Play("put at 0 0 40; wait StuntMission/OutOfZone; pass 1; expect Gps/Arrow; shot outside.png");
    Play("wait MissionFailureWindow; expect 'Not enough points.'; click Ok; wait no MissionFailureWindow");
    ExpectItsEnd("failure", "STATE_CANCELED");
}

TEST_F(StuntMission, OneWhoseStartIsAnsweredInTheGarageDoesNotBegin)
{
    StartWithAShowOf(60);
    // The answer takes 7 seconds. The 8 that are passed in the garage let it arrive there, where
    // no show can begin.
    Realm().Meta().AddFault({.What = Fault::Kind::Delay, .CallName = "startStuntMission", .Seconds = 7});
    Play("wait SquareShow/Offer; put at SquareShow; click Accept; wait no AcceptMissionWindow");
    Play("tap G; click Return; wait GarageMainWindow; pass 8");
    AwaitAnswers();
    Play("ride out; pass 1; expect no Activity/StuntMission");
    EXPECT_EQ(StoredState(), "STATE_CANCELED");
}

TEST_F(StuntMission, OneThatIsGivenUpEndsOnce)
{
    StartWithAShowOf(5);
    Accept("SquareShow");
    EXPECT_TRUE(Shows().DropCurrentMission());
    EXPECT_FALSE(Shows().DropCurrentMission());
    // The show had 5 seconds, so passing 5 more goes beyond its end, where a timer that still ran
    // would open a second window.
    Play("wait MissionFailureWindow; expect 'You gave up.'; click Ok; pass 5; expect no MissionFailureWindow");
    ExpectItsEnd("canceled", "STATE_CANCELED");
}

TEST_F(StuntMission, OneThatTheGameIsClosedOnLeavesNothingBehind)
{
    StartWithAShowOf(60);
    Accept("SquareShow");
    Quit();
    Start();
    Play("pass 1; expect no Activity/StuntMission; expect no SquareShow/Offer");
    EXPECT_FALSE(Services().Missions.Observer->HasActiveMission());
}

TEST_F(StuntMission, AGenerationThatFailedIsTriedAgain)
{
    // No show is prepared here, so the offer has to come from the realm's own generation, which is
    // refused once and asked for again later.
    Realm().Meta().AddFault({.What = Fault::Kind::Refuse, .CallName = "addStuntMissions", .Text = "ERR_NOT_FOUND"});
    Start();
    Play("pass 1; expect no SquareShow/Offer");
    Play("wait SquareShow/Offer within 70");
}

TEST_F(StuntMission, ItsOwnWindowsTellOfAnOfferAndOfAReward)
{
    StartWithAShowOf(75);
    int accepted = 0;
    Client().WindowManager->Show<StuntMissionAcceptWindow>({Shows().Find("village_square"), [&] { ++accepted; }});
    Play("wait StuntMissionAcceptWindow; shot accept.png; click Accept; wait no StuntMissionAcceptWindow");
    EXPECT_EQ(accepted, 1);

    // The advert must be ready before the window offers it. Watching it doubles both parts: 5
    // becomes 10 and 3 becomes 6.
    WaitUntil("an advert is ready",
              [] { return Client().User->VideoAdsController().GetAdvertState() == AdvertState::Ready; });
    Client().WindowManager->Show<StuntMissionSuccessWindow>({.BaseReward = 5, .CurrentReward = 3});
    Play("wait StuntMissionSuccessWindow; shot success.png; click Advert; expect Base/'10'; expect Bonus/'6'");
}
}
