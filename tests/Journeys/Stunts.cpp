/*
 * Rides the jumps, hoops and speed gates of the Village and of Varnholt, and checks that stunts,
 * checks and near misses are scored, paid and stored as they should be. TakeOff and Land frame a
 * jump, JumpWith makes a whole one from the run-up of the stunt check, and Refuse lets a claim
 * fail. Several tests kill the game and start it again, to see that what was paid stays paid and
 * that finished checks stay away. The last two try the ramps and gates of the city one after
 * another.
 */
#include "Shared/User/Calls/Stunts.h"
#include "Analytics/AnalyticsTest.h"
#include "Client/Player/Bike/Skin/AnimatorParameters.h"
#include "Client/Player/Bike/Skin/BikeAnimationController.h"
#include "Client/Player/Character/PlayerCharacter.h"
#include "Client/Player/Character/PlayerCharacterView.h"
#include "Client/Stunts/Checks/JumpCheckSceneContent.h"
#include "Client/Stunts/Checks/SpeedCheck.h"
#include "Client/Stunts/Checks/StuntCheckSceneContent.h"
#include "Client/Stunts/StuntMachine.h"
#include "Client/Traffic/CarAi.h"
#include "Client/Tutorial/Gate/TutorialGate.h"
#include "Client/World/Services/RidingServices.h"
#include "Client/World/Services/StuntServices.h"
#include "Client/World/WorldServices.h"
#include "Engine/Animation/Animator.h"
#include "Engine/Base/Time.h"
#include "Engine/Physics/Physics.h"
#include "Engine/Physics/RigidBody.h"
#include "Journeys/Fixture/Journey.h"
#include "Shared/TutorialSteps.h"
#include "Shared/User/Diff.h"
#include "WebContent/Content.h"
#include "Workshop/Script/RideVerbs.h"

using namespace Game;
using testing::ElementsAre;

namespace
{
class Stunts : public Testing::Journey
{
protected:
    // Chosen in the constructor, so that a test can still name another world before it calls
    // Start.
    Stunts() { World = "Village"; }

    static StuntServices& Systems() { return Services().Stunts; }

    /// Holds the key from where the bike stands until it is in the air.
    void TakeOff(std::string_view key = "Up")
    {
        Play(Format("press {0}", key));
        WaitUntil("the jump has begun", IsInJump);
        Play(Format("release {0}", key));
    }

    void Land()
    {
        WaitUntil("the jump has ended", [] { return !IsInJump(); });
    }

    /// From the run-up of the stunt check, which has been entered before. Each stunt is held for its whole time.
    void JumpWith(std::initializer_list<std::string_view> stuntKeys)
    {
        // Starting from the run-up makes jumps comparable. An empty list gives a jump without
        // stunts, which the stunt check takes as a failed attempt.
        Play("put at StuntJump/Approach");
        Jump(stuntKeys);
        Play("pass 0.3");
    }

    void Refuse(const char* call)
    {
        // One fault refuses one call; the next call of that name goes through again, on which the
        // tests rely when they repeat a jump.
        Realm().Meta().AddFault({.What = LocalRealm::Fault::Kind::Refuse, .CallName = call, .Text = "ERR_NOT_FOUND"});
    }

    /// Brakes, or the bike would leave the zone meanwhile.
    void ExpectNoReward()
    {
        Play("hold Down 0.5; wait NotificationWindow/'No reward this time.*'; expect no Verdict/Success; wait no "
             "NotificationWindow");
    }

    DisposableGroup Listening;
};

/// The poses that the other rider of the room has.
std::vector<int> PosesOfOthers()
{
    // Run through Ask, this looks at the scene of the second game. Leaving out that game's own
    // character leaves the rider whom the first game controls.
    std::vector<int> poses;
    for (const Ref<PlayerCharacter>& rider : Scene::FindAllAnywhere<PlayerCharacter>())
        if (rider != Stunts::The<WorldEntryPoint>().Services().Riding.LocalPlayer->Character().Value())
            poses.push_back(
                rider->View().GetBikeAnimationController()->GetAnimator()->GetInt(AnimatorParameters::StuntID));
    return poses;
}

TEST_F(Stunts, TwoStuntsAndAFlipGiveOneResultThatIsPaidAndAnotherRiderSeesThem)
{
    Start({.Soft = 0, .Likes = 0});
    Testing::SecondGame& other = Join();
    other.Play("put at 75 1 75"); // beside the jump, as riders far off are not animated
    std::vector<StuntsResult> results;
    Systems()
        .System->RespectStuntGained()
        .Subscribe([&](const StuntsResult& result) { results.push_back(result); })
        .AddTo(Listening);

    Play("put at StuntJump/Approach; click StuntCheckSequenceWindow/CloseButton");
    Play("wait no StuntCheckSequenceWindow; expect no Stunt1");
    TakeOff("Nitro");
    Play("press StuntTwo; pass 0.7; expect Stunt1; expect Score/'Can-can'; shot held.png");
    // Buttons are counted from zero here, so StuntTwo gives 1 and StuntThree below gives 2.
    EXPECT_THAT(other.Ask([] { return PosesOfOthers(); }), ElementsAre(StuntPose::OfButton(1)));
    // The front wheel button turns the bike over while the second stunt is held. It is let go once
    // the points pass 400, so that the bike stops turning before it lands.
    Play("release StuntTwo; pass 0.1; press StuntThree; press FrontWheelButton; pass 0.9; shot second.png");
    EXPECT_THAT(other.Ask([] { return PosesOfOthers(); }), ElementsAre(StuntPose::OfButton(2)));
    Play("release StuntThree");
    WaitUntil("the loop is full", [] { return Systems().Model.RespectPoint().Value() > 400; });
    Play("release FrontWheelButton");
    Land();
    Play("hold Down 0.4; shot landed.png; pass 1.2; shot flying.png");

    ASSERT_EQ(results.size(), 1);
    EXPECT_THAT(results[0].FinishedStunts, ElementsAre("can_can", "no_hander"));
    // 450 times 2.7 is 1215, so the bound lies just below the least result that is expected.
    EXPECT_GT(results[0].Points, 1200) << "more than 450 points, times 2.7 or more";
    ASSERT_TRUE(results[0].StuntRank);
    EXPECT_EQ(results[0].StuntRank->TitleCode, "A");
    Play(Format("expect Score/Total/'{0:N0}'; wait no Score; pass 3", results[0].Points));
    // The reward is either soft money or likes. Both start at zero, so either pair stands for a
    // single payment.
    EXPECT_THAT((std::pair(StoredMoney("soft"), StoredMoney("like"))),
                testing::AnyOf(std::pair(30, 0), std::pair(0, 2)));
    EXPECT_EQ(Testing::ReportedEvents("trick").size(), 2);
    EXPECT_EQ(Testing::ReportedEvents("trick_series").size(), 1);
}

TEST_F(Stunts, NitroIsAlsoTheThrottle)
{
    Start();
    const NitroRuntimeModel& nitro = Services().Riding.Nitro;
    const int fuel = nitro.CurrentFuel().Value();
    // Up is not touched, so the speed comes from nitro alone. Once the key is released the engine
    // must brake, which shows that the throttle was let go along with it.
    Play("pass 1; press Nitro; pass 1.5; shot nitro.png; release Nitro; pass 0.1");
    EXPECT_GT(OwnBike().SpeedKilometersPerHour(), 20);
    EXPECT_LT(nitro.CurrentFuel().Value(), fuel);
    EXPECT_FALSE(nitro.IsActive().Value());
    EXPECT_EQ(OwnBike().AccelerationState(), AccelerationState::EngineBraking);
}

TEST_F(Stunts, ASpeedCheckPaysEachRungOnce)
{
    Start({.Soft = 0, .Hard = 0});
    int takes = 0;
    The<SpeedCheck>().OnTakeSpeedCheck().Subscribe([&] { ++takes; }).AddTo(Listening);
    // Sets the bike a distance before the gate and facing it, so that the distance decides the
    // speed: 35 metres are enough for the first rung but not for the second, for which 100 are
    // used. An older notification has to be gone first, or it would pass for the new one.
    const auto pass = [&](int metres, const char* untilThrough) {
        const Transform& gate = The<SpeedCheck>().GetTransform();
        OwnBike().ResetState(gate.Position() - gate.Forward() * metres, gate.Rotation());
        Play(Format("wait no NotificationWindow; press Up; {0}; release Up", untilThrough));
    };

    Play("put at SpeedGate; wait NotificationWindow/RecordNotSet/'61*'; hold Down 5; shot gate.png");
    Refuse("speed_check_take");
    pass(30, "wait NotificationWindow");
    ExpectNoReward();
    // The empty answer agrees but names no change, so the record is shown while the event is not
    // raised. The next pass takes the same rung, and 100 in the store means that it was paid once.
    Realm().Meta().AddFault({.What = LocalRealm::Fault::Kind::Rubbish, .CallName = "speed_check_take", .Text = "{}"});
    pass(35, "wait RecordSet; pass 1");
    EXPECT_EQ(takes, 0) << "the server agrees, and has yet to tell what has changed";
    pass(35, "wait RecordSet");
    Play("shot taken.png; expect SpeedGate/'80'");
    EXPECT_EQ(StoredMoney("soft"), 100);
    pass(35, "wait RecordNotSet/'81*'");
    Play("pass 0.5; shot slow.png");
    pass(100, "wait RecordSet");
    Play("expect no SpeedCheck");
    EXPECT_EQ(takes, 2);

    // Starting anew shows what the realm has kept: the gate stays away, and the two rungs together
    // have paid 300 soft and 2 hard.
    Kill();
    Start();
    Play("pass 1; expect no SpeedCheck");
    EXPECT_EQ(StoredMoney("soft"), 300);
    EXPECT_EQ(StoredMoney("hard"), 2);
}

TEST_F(Stunts, AJumpCheckPaysEachHoopOnce)
{
    Start({.Soft = 0, .Likes = 0});
    int hoops = 0;
    Systems().JumpChecks->OnPlayerEntered().Subscribe([&] { ++hoops; }).AddTo(Listening);
    // Waits until the last notification is gone, so that a later wait cannot be met by an old one.
    const auto jump = [&](const char* key) {
        Play("put at HoopJump/Approach; wait no NotificationWindow");
        TakeOff(key);
    };

    Refuse("jump_check_area_complete");
    jump("Up");
    Play("pass 0.2; shot hoops.png");
    Land();
    ExpectNoReward();
    // The refused hoop stays in place and is not counted, so it can be flown through again.
    Play("expect Hoop1");
    EXPECT_EQ(hoops, 0);
    // The first round is paid. The second flies the same jump and must leave the count and the
    // money as they are.
    for (int round = 0; round < 2; ++round)
    {
        jump("Up");
        Land();
        Play("expect no Hoop1");
        EXPECT_EQ(hoops, 1);
        EXPECT_EQ(StoredMoney("soft"), 100);
    }

    Kill();
    Start();
    Play("pass 1; expect no Hoop1; expect Hoop2");
    // The jumps with Up took the first hoop alone; nitro carries the bike through the second,
    // after which the whole check disappears.
    jump("Nitro");
    Play("wait NotificationWindow/'Through the hoop!'; wait no JumpCheckSceneContent");
    EXPECT_THAT(Systems().JumpChecks->ActiveChecks(), testing::IsEmpty());
    EXPECT_EQ(StoredMoney("soft"), 300);
    EXPECT_EQ(StoredMoney("like"), 5);
}

TEST_F(Stunts, AStuntCheckPaysEachSequenceOnceAndGoesAfterTheLast)
{
    Start({.Hard = 0});
    std::vector<bool> attempts;
    Systems()
        .StuntChecks->StuntCheckCompleted()
        .Subscribe([&](const StuntCheckSystem::Attempt& attempt) { attempts.push_back(attempt.IsSuccess); })
        .AddTo(Listening);
    // The answer says only that it has counted; what has changed comes after it.
    Realm().Meta().EditRules([](LocalRealm::CallTable& calls) {
        const auto& sequence = Calls::StuntCheckSequenceComplete;
        // The rule is copied before the new one is added under the same name, as the new one has
        // to call the old.
        const auto rule = *calls.Find(std::string(sequence.Name));
        calls.Add(sequence, [rule](LocalRealm::PlayerTransaction& player, const auto& call) {
            rule(player, Records::ToText(call));
            player.DeliverByNotification();
        });
    });
    // Waits for open answers before it reads the store. A player with no check in progress counts
    // as 0.
    const auto sequencesDone = [&] {
        AwaitAnswers();
        const auto checks = Stored(&Diff::stuntChecks).inProgressStuntChecks;
        return checks && !checks->empty() ? checks->front().completedSequenceOrder : 0;
    };

    Play("put at StuntJump/Approach; wait StuntCheckSequenceWindow; expect StuntCheckSequenceWindow/'One-hander'; shot "
         "window.png");
    Play("tap Enter; wait no StuntCheckSequenceWindow; wait StuntCheck/Ground/Card; shot zone.png");

    // The stunt is done, but the rider lands with the next one held.
    TakeOff();
    DoStunt("StuntOne");
    Play("press StuntTwo");
    Land();
    Play("release StuntTwo; wait Verdict/Failure; shot failure.png");
    EXPECT_TRUE(OwnBike().IsCrashed().Value());
    Refuse("stunt_check_sequence_complete");
    JumpWith({"StuntOne"});
    ExpectNoReward();
    // Neither the crash nor the refused claim may move the sequence on.
    EXPECT_EQ(sequencesDone(), 0);

    JumpWith({"StuntOne"});
    Play("wait Verdict/Success/'3'; shot success.png");
    // The second sequence wants StuntTwo alone. A jump without stunts fails it, and so does the
    // right stunt followed by another one.
    JumpWith({});
    JumpWith({"StuntTwo", "StuntOne"});
    EXPECT_EQ(sequencesDone(), 1);
    JumpWith({"StuntTwo"});
    EXPECT_EQ(sequencesDone(), 2);

    // Three stunts over two jumps.
    JumpWith({"StuntTwo"});
    Play("put at StuntJump/Approach; wait no Verdict/Card");
    TakeOff();
    // StuntTwo from the jump before has been kept, so StuntThree is the next one asked for and
    // StuntOne has to wait.
    Play("expect Stunt3/Hint; expect no Stunt1/Hint");
    DoStunt("StuntThree");
    Play("shot air.png");
    DoStunt("StuntOne");
    Land();
    Play("wait Verdict/Success; wait no StuntCheck/Ground/Card; wait no StuntJump/Outline");
    JumpWith({"StuntOne"});
    // One entry for each jump: crash, refused claim, first sequence done, empty jump, one stunt
    // too many, second done, first half of the third, third done. The jump after that adds
    // nothing, because the check is finished.
    EXPECT_THAT(attempts, ElementsAre(false, false, true, false, false, true, false, true));
    EXPECT_THAT(Testing::ReportedEvents("trick_check").at(2)["reward_id"].AsText(), "like_3");

    Kill();
    Start();
    Play("put at StuntJump/Approach; pass 2; expect no StuntCheckSequenceWindow; expect no StuntJump/Outline");
    EXPECT_EQ(StoredMoney("hard"), 3);
}

TEST_F(Stunts, ASequenceThatAnEarlierGameHasClaimedIsNotPaidAsTheNext)
{
    Start({.Soft = 0});
    // With sendings of the claim dropped, the first sequence is still open when the game is
    // killed, and the second game rides and claims it once more.
    for (int sending = 0; sending < 3; ++sending)
        Realm().Meta().AddFault({.What = LocalRealm::Fault::Kind::Drop, .CallName = "stunt_check_sequence_complete"});
    for (int game = 0; game < 2; ++game)
    {
        Play("put at StuntJump/Approach; wait StuntCheckSequenceWindow; tap Enter; wait no StuntCheckSequenceWindow");
        JumpWith({"StuntOne"});
        Play("wait 'Your reward is on its way.'");
        Kill();
        Start();
    }
    // Gives the claims of both games time to arrive. Both are for the first sequence, so the
    // stored order must be 1; 2 would mean that the repeated claim had been taken for the next
    // sequence.
    Play("pass 40");
    EXPECT_EQ(Stored(&Diff::stuntChecks).inProgressStuntChecks.value().at(0).completedSequenceOrder, 1);
}

TEST_F(Stunts, TheTutorialOpensTheChecksAtTheirSteps)
{
    Launch({.IsTutorialDone = false, .TutorialStep = TutorialSteps::MissionDelivery.Code});
    Play("skip garage; pass 1; expect no JumpCheckSceneContent; expect no StuntJump/Outline; expect no SpeedCheck");
    // The checks open in two stages: hoops and stunt jump at the nitro step, the speed gate not
    // before the slot upgrade.
    Client().Tutorial->SetStep(TutorialIndex::Nitro);
    Play("wait JumpCheckSceneContent; wait StuntJump/Outline; expect no SpeedCheck");
    Client().Tutorial->SetStep(TutorialIndex::SlotUpgrade);
    Play("wait SpeedCheck");
}

TEST_F(Stunts, ANearMissRefillsNitroAndIsPaid)
{
    // Traffic has to be asked for before Start.
    HasTraffic = true;
    Start({.Soft = 0, .Likes = 0});
    NitroRuntimeModel& nitro = Services().Riding.Nitro;
    // From an empty tank, any gain can be read as the refill for the near miss.
    nitro.SetFuelAmount(0);
    Ref<CarAi> car;
    WaitUntil("a car is under way", [&] {
        // Takes a car that moves and is not crossing an intersection, so that it keeps its line
        // while the bike passes. If several qualify, the last one found is used.
        for (const Ref<CarAi>& each : Scene::FindAllAnywhere<CarAi>())
            if (each->Speed() > 5 && !each->Waypoints()->Current->IsIntersectionPath())
                car = each;
        return car != nullptr;
    });
    const Transform& body = car->GetTransform();
    // Starts 6 metres behind the car and 1.9 to its side, close enough to count as a near miss
    // without touching. The speed of 25 metres a second follows after a short pause and points the
    // way the car is heading.
    OwnBike().ResetState(body.PointToWorld({-1.9f, 0.1f, -6}), body.Rotation());
    Play("pass 0.1");
    OwnBike().Rigidbody().SetVelocity(body.Forward() * 25);
    WaitUntil("the tank has gained", [&] { return nitro.CurrentFuel().Value() > 0; });
    Play("hold Down 0.4; expect 'Near miss! 45'; shot miss.png; hold Down 1.5");
    // The reward can be in either currency, so the sum is checked.
    EXPECT_GT(StoredMoney("soft") + StoredMoney("like"), 0);
}

TEST_F(Stunts, EveryRampOfTheCitysChecksGivesAJumpThatServesAnyStuntAndIsLanded)
{
    World = "Varnholt";
    Start();
    // The longest stunt in the content sets the measure, so a longer one added later makes this
    // test demand longer jumps.
    float longestStunt = 0;
    for (const WebContent::Stunts& stunt : Client().Content->Stunts)
        longestStunt = std::max(longestStunt, stunt.RespectTimeBase.Seconds());

    for (const char* district : {"Oldtown", "Harbour", "Marina"})
    {
        // Strings, because a district and a kind are joined with + and the kind is compared by its
        // text. Oldtown and Jump1 give OldtownJump1.
        for (const std::string kind : {"Jump1", "Jump2", "StuntRamp"})
        {
            const std::string place = district + kind;
            Play(Format("put at Checks/{0}/Approach; pass 1", place));
            // The stunt ramps open the window of their check, which has to be answered before the
            // bike can ride.
            if (kind == "StuntRamp")
                Play("click StuntCheckSequenceWindow/Ride; wait no StuntCheckSequenceWindow");
            TakeOff();
            const double takeOff = Time::Now();
            Land();
            // The jump must hold the longest stunt and twice the spare time on top, so that a
            // rider need not press at the perfect moment.
            EXPECT_GT(Time::Now() - takeOff, longestStunt + 2 * StuntConditionWatcher::TimeToSpare) << place;
            Play("hold Down 1");
            EXPECT_FALSE(OwnBike().IsCrashed().Value()) << place;
        }
    }
    // Three districts with two hoop jumps each make six.
    EXPECT_EQ(Stored(&Diff::jumpChecks).inProgressJumpChecks->size(), 6) << "each has a hoop for the first bike";
}

TEST_F(Stunts, EveryGateOfTheCityHasARunUpOnWhichTheFastestBikeForSaleTakesAllItsRungs)
{
    World = "Varnholt";
    Start({.Bikes = {1, 3}});
    NitroRuntimeModel& nitro = Services().Riding.Nitro;
    const auto gates = Scene::FindAllAnywhere<SpeedCheck>();
    // Without this count a city with no gates would pass, as the loop would have nothing to do.
    ASSERT_EQ(gates.size(), 6);
    for (const Ref<SpeedCheck>& gate : gates)
    {
        const Transform& line = gate->GetTransform();
        // The start lies 100 metres before the gate and 4.2 to the side. The ray begins 20 metres
        // above the gate's height and is 40 long, so it finds a road up to 20 metres higher or
        // lower than the gate.
        const Vector3 above = line.Position() + line.Rotation() * Vector3{4.2f, 20, -100};
        const auto road = Physics::CastRay({above, Vector3::Down}, 40, {LayerMask::FromStored({"Road"})});
        ASSERT_TRUE(road) << gate->Code();
        OwnBike().ResetState(road->Point, line.Rotation());
        // Each gate gets a full tank, so that fuel spent at the one before does not decide the
        // result. A single run then has to clear the rungs that are left.
        nitro.SetFuelAmount(nitro.Capacity());
        Play("pass 0.3; press Nitro");
        WaitUntil(gate->Code() + " has no rung left", [&] { return !gate->Active().Value(); });
        Play("release Nitro");
    }
}
}
