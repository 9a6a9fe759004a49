/*
 * Plays the newcomer's tutorial in whole games and disturbs it with kills, cut connections,
 * refused calls, failed missions and skips. Tests prepare a player at some step, then let a
 * follower do what the screen asks, frame by frame, until a condition holds. Whether a step is
 * done is read from the stored player, not from the client, so it also holds across a restart.
 * State is edited on the realm's side; when the game is running, the client has to be told of the
 * change as well. Many tests end by checking that the player can ride without being locked or led.
 */
#include "Analytics/AnalyticsTest.h"
#include "Client/DebugWindow/LoadWorld.h"
#include "Client/Missions/Delivery/Cargo/Cargo.h"
#include "Client/Missions/Delivery/Cargo/CargoSystem.h"
#include "Client/Missions/MarkerPointTracker.h"
#include "Client/Missions/Windows/MissionFailureWindow.h"
#include "Client/Player/Bike/Physics/BikePhysics.h"
#include "Client/Tutorial/Gate/TutorialGate.h"
#include "Client/UI/Windows/IWindowManager.h"
#include "Client/World/Services/GarageServices.h"
#include "Client/World/Services/InterfaceServices.h"
#include "Client/World/Services/MissionServices.h"
#include "Client/World/Services/RidingServices.h"
#include "Client/World/WorldServices.h"
#include "Engine/Base/Time.h"
#include "Engine/Physics/Collider.h"
#include "Engine/Physics/RigidBody.h"
#include "Engine/Scene/Scene.h"
#include "Journeys/Fixture/Journey.h"
#include "RealtimeNetwork/RealtimeClient.h"
#include "Shared/TutorialSteps.h"
#include "Shared/User/Parts/UserBikes.h"
#include "Shared/User/User.h"
#include "Workshop/Script/RideVerbs.h"
#include "Workshop/Script/Sight.h"
#include "Workshop/Script/TutorialFollower.h"

using namespace Game;
using namespace testing;

namespace
{
// Id of the bike to which the last lessons lead. Its being stored as the equipped one is how the
// tests see that the purchase was completed.
constexpr int Wasp = 2;

struct Tutorial : Testing::Journey
{
    static bool IsInGarage() { return Services().Garage.GaragesSystem.IsGarageOpen().Value(); }
    static bool IsOver() { return Client().Tutorial->TutorialCompleted().Value(); }

    // Begins in the garage with the tutorial open at the given step. The balance is optional;
    // without it the preparation gets no amount to set.
    void StartAt(const char* step, std::optional<int> soft = std::nullopt)
    {
        StartInGarage({.Soft = soft, .IsTutorialDone = false, .TutorialStep = step});
    }

    /// As a mission would pay it.
    void Earn(int soft)
    {
        // Changes the stored player first and then hands the running client a diff with the stored
        // money. The diff carries the new total, not the amount earned, and nothing but money is
        // filled in.
        Realm().Visit(Client().User->UserId(), [soft](LocalRealm::PlayerState& player) { player.EarnSoft(soft); });
        Diff paid;
        paid.money = Stored(&Diff::money);
        Client().User->ApplyDiff(paid);
    }

    // Compares the stored progress with the total of the step, so a step in two parts isn't done
    // at 1. A step without an entry hasn't been begun and counts as not done.
    bool IsDone(const TutorialStepTerms& step)
    {
        const TutorialDiff stored = Stored(&Diff::tutorial);
        const auto* entry = LocalRealm::FindEntry(stored.hardSteps, &TutorialDiff::HardStep::step, step.Code);
        return entry && entry->progress >= step.Total;
    }

    // Lets the follower act once per frame until the condition holds or the limit in real seconds
    // is over. The condition is tested before each action, so nothing is done if it already holds.
    void FollowUntil(const std::string& what, const std::function<bool()>& isSo, float timeLimit = 200)
    {
        TutorialFollower follower;
        for (const double end = Time::RealNow() + timeLimit; !isSo() && Time::RealNow() < end; RunFrames())
            follower.Follow();
        // With no time left to wait, this settles the outcome: it passes if the loop ended by
        // success and otherwise reports the failure under the given words.
        WaitUntil(what, isSo, 0);
    }

    void FollowUntilDone(const TutorialStepTerms& step)
    {
        FollowUntil(Format("{0} is done", step.Code), [&] { return IsDone(step); });
    }

    /// Takes a delivery with that side task, and gives it up in the end.
    void ReadTheHintOf(const WebContent::Mechanisms& mechanism, const std::string& steps)
    {
        const Vector3 here = Services().Scene.Start->Position();
        // The delivery begins at the start of the world and ends 70 m to its right. Its mechanism
        // id brings in the side task, which is the matter that the hint explains.
        const auto mission = std::make_shared<DeliveryMission>(
            DeliveryTerms{.Id = mechanism.Type,
                          .StartPointData = {MissionPointType::Start, here},
                          .EndPointsData = {{MissionPointType::Finish, here + Vector3::Right * 70}},
                          .PackageType = DeliveryMissionPackageTypes::Box,
                          .MechanismId = mechanism.Id,
                          .LifeTime = 600});
        Services().Missions.Deliveries.ForceMissionStart(mission);
        Play(Format("wait TutorialHintWindow; pass 1; shot {0}.png; {1}", mechanism.Type, steps));
        // Dropped, not delivered, so that the next mechanism can bring a mission of its own.
        Services().Missions.Controller.DropCurrentMission();
        Play("pass 1");
    }

    /// Rides the first delivery with a cargo in that state, and gives the "is_skipped" of its damage.
    std::string ReportOfACargoWith(int health)
    {
        // Runs while the player is being prepared, so it has to be set before StartAt. It stores a
        // progress of 1 for the delivery step.
        AlsoPrepare = [](LocalRealm::PlayerState& player) {
            player.Edit(&Diff::tutorial).hardSteps->push_back({TutorialSteps::MissionDelivery.Code, 1});
        };
        StartAt(TutorialSteps::MissionDelivery.Code);
        Play(
            "ride out; pass 1; put at Tutorial/DeliveryStart; click AcceptMissionWindow/Accept; pass 1; shot ride.png");
        // Damage is what is missing from 100: a health of 34 takes 66 and one of 33 takes 67.
        Services().Missions.Cargo->ActiveCargo().Value()->ApplyDamage(static_cast<float>(100 - health));
        Play("pass 0.2; put at Tutorial/DeliveryEnd; wait MissionRewardsWindow; pass 1; tap Submit; pass 1");
        // Reads the first report of the tutorial. Access by at throws if none was sent, so a
        // missing report can't pass for a value.
        return Testing::ReportedEvents("tutorial").at(0)["is_skipped"].AsText();
    }

    /// The bike answers the throttle, and nothing is locked or pointed at.
    void ExpectFreedom()
    {
        // Waits for the end of the tutorial first, because the client may learn of it some frames
        // after the last step is stored.
        WaitUntil("it is over", IsOver);
        EXPECT_TRUE(Client().Tutorial->IsAllowedOnStep(TutorialIndex::BikeCollect));
        Play("expect no TutorialUIPointerWindow; skip garage; put at Start; hold Up 2");
        EXPECT_GT(OwnBike().SpeedKilometersPerHour(), 10);
        // Other players are kept out while the tutorial runs, so their return is part of being
        // free.
        EXPECT_FALSE(Client().RealtimeClient->IsOtherPlayersSpawnBlocked());
    }
};

TEST_F(Tutorial, ANewPlayerComesFromTheFirstPictureToTheSecondBikeByDoingWhatIsShown)
{
    World = "Varnholt";
    StartInGarage({.IsTutorialDone = false});
    EXPECT_TRUE(Client().RealtimeClient->IsOtherPlayersSpawnBlocked());
    for (const TutorialStepTerms& step : TutorialSteps::InOrder)
    {
        // The follower may finish a step while still busy with the one before. Waiting just for
        // the step to be current would then never end, so being done counts too.
        FollowUntil("the step is being played",
                    [&] { return Client().Tutorial->IsOnStep(step.Index) || IsDone(step); });
        Play(Format("pass 1.5; shot {0}.png", step.Code));
        FollowUntilDone(step);
        Play(Format("shot after-{0}.png", step.Code));
    }
    EXPECT_EQ(Stored(&Diff::bikes).equippedBikeId, Wasp);
    EXPECT_FALSE(IsInGarage()) << "the last word leads out";
    ExpectFreedom();
}

TEST_F(Tutorial, EachStepIsFinishedAfterAPowerCutInTheMiddleOfIt)
{
    StartInGarage({.IsTutorialDone = false});
    for (const TutorialStepTerms& step : TutorialSteps::InOrder)
    {
        SCOPED_TRACE(step.Code);
        FollowUntil("the step is being played",
                    [&] { return Client().Tutorial->IsOnStep(step.Index) || IsDone(step); });
        // Two seconds of real time bring the player somewhere into the step, wherever that may be,
        // before the game is killed.
        const double end = Time::RealNow() + 2;
        FollowUntil("some of it is done", [&] { return Time::RealNow() > end; });
        Kill();
        StartInGarage();
        // Pays at once what the step wants saved, so no further missions have to be ridden for it.
        if (step.Code == TutorialSteps::BikeCollect.Code)
            Earn(2000);
        FollowUntilDone(step);
    }
    ExpectFreedom();
}

TEST_F(Tutorial, WhoQuitsBeforeChoosingTheBoughtBikeIsLedToItByTheNextGame)
{
    StartAt(TutorialSteps::BikeBuy.Code, 3000);
    // Stops as soon as the bike is owned, before it is chosen. The expectation after the restart
    // confirms that the kill fell between the two.
    FollowUntil("it is bought", [] { return Client().User->Bikes().IsBikeAlreadyBought(Wasp); });
    Kill();
    StartInGarage();
    EXPECT_NE(Stored(&Diff::bikes).equippedBikeId, Wasp);
    FollowUntilDone(TutorialSteps::BikeBuy);
    EXPECT_EQ(Stored(&Diff::bikes).equippedBikeId, Wasp);
    ExpectFreedom();
}

/// Of the player's state, for each lesson what shows it as done. Those of the garage's doors are states themselves.
struct DoneLesson
{
    TutorialStepTerms Step;
    // A plain function, so a lesson can't carry state of its own; whatever it needs has to come
    // from the player passed in.
    void (*Do)(LocalRealm::PlayerState& player);
};

// Goes through the lessons in the order in which they are played, as each changes the state left
// by those before: the Wasp becomes available before it is made the equipped bike. The empty
// functions change nothing and leave the garage's door to the follower.
const DoneLesson DoneLessons[] = {
    {TutorialSteps::GarageExit, [](LocalRealm::PlayerState&) {}},
    {TutorialSteps::MissionDelivery,
     [](LocalRealm::PlayerState& player) { player.Edit(&Diff::settings).push_back({"completedMissionsAmount", "1"}); }},
    {TutorialSteps::Nitro,
     [](LocalRealm::PlayerState& player) {
         LocalRealm::ListOf(player.Edit(&Diff::nitro).nitroAmounts).at(0).amount = 30;
     }},
    {TutorialSteps::SpeedCheck,
     [](LocalRealm::PlayerState& player) {
         // The code is taken from the player's game data, so the entry fits the speed check that
         // this tutorial asks for.
         LocalRealm::ListOf(player.Edit(&Diff::speedChecks).availableSpeedChecks)
             .push_back({std::string(player.GameData.NewTutorialSettings->TutorialSpeedCheckCode), 1});
     }},
    {TutorialSteps::BikeUpgrade,
     [](LocalRealm::PlayerState& player) {
         LocalRealm::ListOf(player.Edit(&Diff::bikes).slots).push_back({1, "engine", 2});
     }},
    {TutorialSteps::GarageBack, [](LocalRealm::PlayerState&) {}},
    {TutorialSteps::MissionBike,
     [](LocalRealm::PlayerState& player) {
         player.Edit(&Diff::bikeDeliveryMissions) = {
             std::string(player.GameData.NewTutorialSettings->TutorialBikeDeliveryCode), true, player.Now() + 300,
             player.Now() + 600};
     }},
    {TutorialSteps::BikeCollect,
     [](LocalRealm::PlayerState& player) {
         LocalRealm::ListOf(player.Edit(&Diff::bikes).availableBikes).push_back({Wasp});
     }},
    {TutorialSteps::BikeBuy, [](LocalRealm::PlayerState& player) { player.Edit(&Diff::bikes).equippedBikeId = Wasp; }},
};

TEST_F(Tutorial, WhatWasDoneBeforehandIsNotAskedFor)
{
    StartInGarage({.IsTutorialDone = false});
    const std::string userId = Client().User->UserId();
    const int money = StoredMoney("soft");
    for (const DoneLesson& lesson : DoneLessons)
    {
        SCOPED_TRACE(lesson.Step.Code);
        Kill();
        // The player is edited between the kill and the next start, so the new game meets the
        // lesson as already done.
        Realm().Visit(userId, lesson.Do);
        StartInGarage();
        FollowUntilDone(lesson.Step);
    }
    // An unchanged balance shows that the follower was not led through a lesson again, since a
    // mission would have paid and a purchase would have cost something.
    EXPECT_EQ(StoredMoney("soft"), money) << "something was paid or bought";
    ExpectFreedom();
}

TEST_F(Tutorial, ALessonThatFailedOnceIsPlayedAgainAlsoByTheNextGame)
{
    StartInGarage({.IsTutorialDone = false});
    // Waits for the step, spoils it in the given way, and checks that it wasn't stored as done.
    // Then the game is killed, and the next one has to offer the same step again until it is
    // finished.
    const auto fail = [this](const TutorialStepTerms& step, const std::function<void()>& how) {
        SCOPED_TRACE(step.Code);
        FollowUntil("the step is being played", [&] { return Client().Tutorial->IsOnStep(step.Index); });
        how();
        EXPECT_FALSE(IsDone(step));
        Kill();
        StartInGarage();
        if (step.Code == TutorialSteps::BikeCollect.Code)
            Earn(2000);
        FollowUntilDone(step);
    };
    // Rides on until some mission is active and drops it, which fails the lessons that consist of
    // a mission.
    const auto giveUp = [this] {
        FollowUntil("a mission is being ridden", [] { return Services().Missions.Controller.IsAnyMissionActive(); });
        Services().Missions.Controller.DropCurrentMission();
        Play("pass 2");
    };
    fail(TutorialSteps::GarageExit, [this] { Play("click 'Bikes'; wait ChangingBikeInGarageWindow; tap Escape"); });
    fail(TutorialSteps::MissionDelivery, giveUp);
    fail(TutorialSteps::Nitro, [this] { Play("pass 1; tap G; click Return; wait GarageMainWindow"); });
    fail(TutorialSteps::SpeedCheck, [this] { Play("ride to SpeedGate; pass 1"); });
    // This step isn't spoiled, just completed, so that the delivery of the bike can follow.
    FollowUntilDone(TutorialSteps::GarageBack);
    fail(TutorialSteps::MissionBike, [this] {
        Play("ride out; ride to FirstDealerStart; wait AcceptMissionWindow; pass 1; tap Enter; pass 2");
        const RigidBody& bike = OwnBike().Rigidbody();
        // A wall 30 m wide, 6 m high and 1 m thick, 60 m in front of the bike, makes the crash
        // certain. The throttle is pressed without a time, so it stays down until the script
        // releases it.
        SceneObject::Create("Wall").AddComponent<BoxCollider>(Vector3{30, 6, 1},
                                                              bike.Position() + Vector3::Forward * 60);
        Play("press Up");
        WaitUntil("it has crashed", [] { return OwnBike().IsCrashed().Value(); });
        Play("release Up; pass 4; shot after-crash.png");
        EXPECT_TRUE(Services().Missions.BikeDeliveries.RuntimeMission().Value()) << "a crash has ended the ride";
    });
    fail(TutorialSteps::BikeCollect, giveUp);
    fail(TutorialSteps::BikeBuy, [this] {
        // The realm refuses the purchase. The fault has to be in place before the follower reaches
        // the button, and the notice on the screen proves that the call was really made.
        Realm().Meta().AddFault({.What = LocalRealm::Fault::Kind::Refuse, .CallName = "bike_buy", .Text = "No"});
        const ObjectName refusal("NotificationWindow/'That did not go through*'");
        FollowUntil("the purchase is refused", [&] { return Sight::IsShown(refusal); });
    });
    ExpectFreedom();
}

/// Exchanged for diamonds in the first minute, or at last when the tutorial asks for the money.
TEST_F(Tutorial, ABikeThatIsBoughtInTheGarageIsNotSavedFor)
{
    // Exchanges diamonds for the missing money, buys the bike, closes the window of the purchase
    // and returns to the garage, without any guidance.
    const std::string buy = "click 'Bikes'; click 'Wasp'; click Buy; click Exchange; pass 1; click Buy; pass 1;"
                            "tap Enter; wait no PurchasedBikeWindow; tap Escape; wait GarageMainWindow; ";
    // 2,500 is 300 short of the 2,800 that the saving text asks for, so the purchase needs the
    // exchange first.
    StartInGarage({.Soft = 2500, .Hard = 50, .IsTutorialDone = false, .TutorialStep = TutorialSteps::BikeCollect.Code});
    Play("wait GarageMainWindow; " + buy + "shot bought.png");
    // Waits for the buying step straight away: the step of saving money must not hold up a player
    // who owns the bike already.
    FollowUntilDone(TutorialSteps::BikeBuy);
    ExpectFreedom();
}

TEST_F(Tutorial, WhoHasSpentTheMoneyMeanwhileSavesForTheBikeAgain)
{
    // The player stands at the buying step with 100 left, so the text about saving has to come
    // back although that step was over.
    StartAt(TutorialSteps::BikeBuy.Code, 100);
    Play("ride out; wait TutorialProgressTextWindow/'*100/2,800'");
    Earn(1000);
    Play("wait TutorialProgressTextWindow/'*1,100/2,800'; pass 0.5; shot saving.png");
    // Raises 1,100 to 3,100, beyond the 2,800 that are needed, so buying can go on.
    Earn(2000);
    FollowUntilDone(TutorialSteps::BikeBuy);
    ExpectFreedom();
}

TEST_F(Tutorial, ASkipInAnyStepSetsThePlayerFree)
{
    StartInGarage();
    for (const TutorialStepTerms& step : TutorialSteps::InOrder)
    {
        SCOPED_TRACE(step.Code);
        Realm().Visit(Client().User->UserId(), [&](LocalRealm::PlayerState& player) {
            // The skip of the round before has closed the tutorial, so its record is emptied first
            // and then prepared for the step of this round.
            player.Edit(&Diff::tutorial) = {};
            LocalRealm::PreparedPlayer{.TutorialStep = step.Code}.ApplyTo(player);
        });
        StartInGarage();
        const double end = Time::RealNow() + 6;
        FollowUntil("some of it is done", [&] { return Time::RealNow() > end; });
        Services().Interface.Tutorial.SkipTutorial();
        ExpectFreedom();
        // A skip has to store the last step as done too; otherwise a later game would begin to
        // lead the player again.
        EXPECT_TRUE(IsDone(TutorialSteps::BikeBuy));
    }
}

TEST_F(Tutorial, WhoKnowsAnEarlierOneIsNotLedAndTheServerNotesThisOneAsDone)
{
    AlsoPrepare = [](LocalRealm::PlayerState& player) {
        // The player brings along the finished tutorial of an earlier kind and none of the present
        // steps.
        player.Edit(&Diff::tutorial).hardSteps = {{TutorialSteps::OldTutorial, 1}};
    };
    StartInGarage({.IsTutorialDone = false});
    EXPECT_TRUE(Client().Tutorial->IsAllowedOnStep(TutorialIndex::BikeCollect));
    WaitUntil("it is over", IsOver);
    std::vector<int> progress;
    const auto stored = Stored(&Diff::tutorial);
    for (const auto& step : *stored.hardSteps)
        progress.push_back(step.progress);
    // The first entry is the one prepared above. Those after it were added by the realm with full
    // progress, which is 2 for steps in two parts.
    EXPECT_THAT(progress, ElementsAre(1, 2, 2, 1, 1, 1, 1, 1, 1, 1));
    // Nobody played these steps, so none may appear in the reports.
    EXPECT_THAT(Testing::ReportedEvents("tutorial"), IsEmpty());
    ExpectFreedom();
}

TEST_F(Tutorial, ALostLinkAndTheEscapeKeyTrapNobody)
{
    using Fault = LocalRealm::Fault;
    StartInGarage({.IsTutorialDone = false});
    // The first purchase gets lost on its way, so the client has to manage without an answer.
    Realm().Meta().AddFault({.What = Fault::Kind::Drop, .CallName = "bike_buy"});
    for (const TutorialStepTerms& step : TutorialSteps::InOrder)
    {
        SCOPED_TRACE(step.Code);
        FollowUntil("the step is being played",
                    [&] { return Client().Tutorial->IsOnStep(step.Index) || IsDone(step); });
        if (step.Code == TutorialSteps::BikeCollect.Code)
            Earn(2000);
        Play("pass 1");
        // Cuts the connection in the middle of the step and then presses Escape twice, which may
        // close just the window that the lesson needs.
        Realm().Meta().CutSockets();
        Play("tap Escape; pass 2; tap Escape; pass 2");
        // The second cut comes when progress is reported, the moment at which a lost message could
        // leave the step open forever. It is set anew for each step.
        Realm().Meta().AddFault({.What = Fault::Kind::CutSocket, .CallName = "tutorial_progress"});
        FollowUntilDone(step);
    }
    ExpectFreedom();
}

TEST_F(Tutorial, AMissionThatThePlayerHasChosenInsteadMayBeDeclined)
{
    StartAt(TutorialSteps::MissionDelivery.Code);
    // The player starts an ordinary mission from the campaign instead of the one that the lesson
    // points to.
    Play("ride out; hold Up 0.5; tap Escape; click Panel/Campaign; click 'Missions'; click 'Ride'");
    Play("wait AcceptMissionWindow; pass 1; click 'Not now'; wait no AcceptMissionWindow");
    // Declining that mission must not count as a failure of the lesson, which still has to lead to
    // its own delivery.
    FollowUntilDone(TutorialSteps::MissionDelivery);
}

TEST_F(Tutorial, AMarkPickedOnTheMapAndARefusedPassAreLedOnFrom)
{
    StartAt(TutorialSteps::SpeedCheck.Code);
    Play("ride out; wait Gps/Arrow; pass 1");
    // Gives the tracker another target in place of the lesson's. The guidance has to find back to
    // its own goal.
    Services().Missions.Tracker.TryTrackCode("Picked", OwnBike().Rigidbody().Position());
    FollowUntilDone(TutorialSteps::SpeedCheck);
    // Refuses a report of progress. The step can be stored as done just by a later report, so the
    // client has to try again.
    Realm().Meta().AddFault({.What = LocalRealm::Fault::Kind::Refuse, .CallName = "tutorial_progress", .Text = "No"});
    FollowUntilDone(TutorialSteps::BikeUpgrade);
}

TEST_F(Tutorial, AWorldWithoutItIsOpenToWhoHasBegunItElsewhere)
{
    StartAt(TutorialSteps::Nitro.Code);
    WaitUntil("it leads", [] { return Client().Tutorial->IsOnStep(TutorialIndex::Nitro); });
    // The player leaves in the middle of a step for a world that has no tutorial. A later step has
    // to be allowed there, or the player would be locked without a way to go on.
    LoadWorld(Client().ScenesLoader, Services().Params, "Worlds/HarbourCircuit");
    Play("wait LoadingScreen; wait no LoadingScreen within 60");
    EXPECT_TRUE(Client().Tutorial->IsAllowedOnStep(TutorialIndex::BikeCollect));
}

TEST_F(Tutorial, EachHintIsShownWhenItsMatterIsFirstMet)
{
    // Empties the list of hints already seen, so that each of them counts as new.
    AlsoPrepare = [](LocalRealm::PlayerState& player) { player.Edit(&Diff::tutorial).softSteps = {}; };
    Start();
    Play("put at BadgeSpot; wait TutorialHintWindow; pass 1; shot collectable.png; put at Start;"
         "wait no TutorialHintWindow within 15");
    const auto& mechanisms = Client().Content->Mechanisms;
    for (const WebContent::Mechanisms& mechanism : mechanisms)
        if (mechanism.Type != "DANGEROUS_DRIVING")
            ReadTheHintOf(mechanism, "wait no TutorialHintWindow within 15");
    // Opens the map while the pointer is up. The pointer belongs to the road and has to give way
    // as soon as the map is there.
    ReadTheHintOf(*mechanisms.begin(), "expect TutorialUIPointerWindow; tap M; wait MapWindow/MissionPanel; pass 1;"
                                       "expect no TutorialUIPointerWindow; shot map.png; tap Escape");

    Play("ride through SpeedGate within 90; wait TutorialHintWindow; pass 1; shot speed.png; put at Start;"
         "wait no TutorialHintWindow within 15");
    ClientFollowMissionSystem& pursuits = Services().Missions.Pursuits;
    // Pursuits are not there from the beginning, so the test waits for an offer and then starts
    // the first one by its id.
    WaitUntil("a pursuit is offered", [&] { return !pursuits.AvailableMissions().empty(); });
    pursuits.ForceMissionStart(pursuits.AvailableMissions().front()->ID());
    Play("wait TutorialHintWindow; pass 1; shot pursuit.png; wait no TutorialHintWindow within 15; pass 1");
    EXPECT_THAT(*Stored(&Diff::tutorial).softSteps, SizeIs(Ge(9)));
}

TEST_F(Tutorial, ATextForTheRoadWaitsUntilMapAndDialogAreClosed)
{
    StartAt(TutorialSteps::BikeCollect.Code);
    Play("ride out; wait TutorialProgressTextWindow; tap Map; wait MapWindow");
    // The money arrives while the map is open. The text that it sets off has to wait and must
    // appear after Escape.
    Earn(5000);
    Play("pass 1; expect no '*afford a new bike*'; tap Escape; wait '*afford a new bike*'");
    // The same text is already showing this time. It has to hide behind the question about
    // quitting and come back when that is closed.
    Play("tap Escape; click Panel/Quit; wait QuestionWindow; expect no '*afford a new bike*'; tap Escape;"
         "wait '*afford a new bike*'");
}

TEST_F(Tutorial, ATextForTheRoadStaysThereWhileThePlayerIsBackInTheGarage)
{
    StartAt(TutorialSteps::MissionDelivery.Code);
    // The lesson's text appears on the road, must be gone in the garage, and has to return with
    // the next ride out although nothing has been done in between.
    Play("ride out; wait '*Hold the throttle*'; pass 1; tap Use; wait GarageMainWindow; pass 1;"
         "expect no '*Hold the throttle*'; ride out; wait '*Hold the throttle*'");
}

TEST_F(Tutorial, TheReportTellsACargoThatHasFallenToItsFloor)
{
    // Together with the next test this marks the border: at 33 the step counts as played, at 34 as
    // passed over.
    EXPECT_EQ(ReportOfACargoWith(33), "0");
}

TEST_F(Tutorial, TheReportPassesOverACargoThatWasKeptAboveItsFloor)
{
    EXPECT_EQ(ReportOfACargoWith(34), "1");
}

TEST_F(Tutorial, TheScriptedNewcomerLeavesALostMission)
{
    StartAt(TutorialSteps::BikeCollect.Code);
    Play("ride out");
    // The window is shown directly, with no mission behind it, so leaving it is all that the
    // follower has to do.
    Client().WindowManager->Show<MissionFailureWindow>({{"Delivery", "Food"}, "quest_failscreen_reson_timer"});
    Play("wait MissionFailureWindow");
    // Five seconds instead of the usual 200, as a single window has to be closed.
    FollowUntil("it is left", [] { return !Scene::FindAnywhere<MissionFailureWindow>(); }, 5);
}
}
