/*
 * Stages jumps by hand, frame by frame, and checks what the stunt system announces and pays. A
 * test opens a jump through IsInJump, presses or releases a button, lets frames pass and closes
 * the jump again. The fixture's subscriptions write the signals into Heard as text, so one list
 * proves both which signals came and in what order. A landing's rating has to arrive while the
 * jump is still open.
 */
#include "Client/Player/PlayerTest.h"
#include "Client/ServerTime/ClientTimeProvider.h"
#include "Client/Stunts/StuntModel.h"
#include "Client/Stunts/StuntRankWatcher.h"
#include "Client/Stunts/StuntWatchers.h"
#include "Client/Stunts/StuntsModel.h"
#include "Client/Stunts/StuntsSystem.h"
#include "Engine/Base/Time.h"
#include "Engine/Physics/RigidBody.h"

namespace Testing
{
namespace
{
using namespace Game;
using testing::ElementsAre;

/// That of a room which the device believes to be made decades in the future.
struct EarlyRoomClock final : ITimeProvider
{
    double GetCurrentTime() const override { return Time::Now() - 1e9; }
    void SetTime(DateTime) override {}
};

/// The test says when a jump begins and ends; the bike stands still meanwhile. Frames take a sixteenth of a second.
class StuntsSystemTest : public PlayerTest
{
public:
    StuntsSystemTest()
    {
        Ride();
        const auto note = [this](const Observable<std::string>& signal, std::string what) {
            std::ignore = signal.Subscribe([this, what](const std::string& code) { Heard.push_back(what + code); });
        };
        note(Jump.StuntCompleted(), "completed ");
        note(Jump.StuntFinished(), "finished ");
        note(Jump.StuntCancelled(), "cancelled ");
        note(Jump.StuntFailed(), "failed ");
        note(Jump.JumpEnded().Map([](bool success) { return std::string(success ? "well" : "badly"); }), "ended ");
        note(System.RespectStuntGained().Map([](const StuntsResult& result) { return std::to_string(result.Points); }),
             "points ");
    }

    static void Tick(int frames) { RunFrames(frames, 0.0625f); }
    // Needs a current stunt: the pointer is empty while none is performed.
    StuntState State() const { return Jump.CurrentStunt().Value()->StuntState().Value(); }

    /// From the press to the first frame of the way back.
    void Perform(int button, int framesOfExecution)
    {
        System.SetStuntToPerform(button);
        // One frame takes up the press and five prepare, but the last of these already counts as
        // the first of the execution, hence the minus one: 8 frames of execution make 13 frames
        // with the button held.
        Tick(1 + 5 + framesOfExecution - 1);
        System.SetStuntToPerform(std::nullopt);
        Tick(1);
    }

    EarlyRoomClock RoomClock;
    StuntsModel Jump;
    StuntRotationWatcher Rotation{Own};
    ReactiveProperty<bool> IsInJump;
    ReactiveCommand<LandingResult> Landing;
    ReactiveCommand<> NearMiss;
    StuntsSystem System{{Me(), *GameData, Jump, Own, RoomClock, Rotation, IsInJump, Landing, NearMiss}};
    std::vector<std::string> Heard;
};

TEST_F(StuntsSystemTest, AStuntIsExecutedAfterItsPreparationAndPaidWhenTheRiderIsBack)
{
    IsInJump.SetValue(true);
    System.SetStuntToPerform(0);
    Tick(1 + 4);
    EXPECT_EQ(State(), StuntState::Preparation);
    Tick(1);
    EXPECT_EQ(State(), StuntState::Execution);

    // Half a second: 50 for the base time, and 10 for each fifth of a second.
    Tick(7);
    System.SetStuntToPerform(std::nullopt);
    // The points come with the fifth frame after the release; the four before it leave them at
    // zero.
    Tick(1 + 3);
    EXPECT_EQ(Jump.RespectPoint().Value(), 0);
    Tick(1);
    EXPECT_EQ(Jump.RespectPoint().Value(), 70);

    // Ideal turns the 70 points into 119, a factor of 1.7, and has to come before the jump closes.
    Landing.Execute(LandingResult::Ideal);
    IsInJump.SetValue(false);
    EXPECT_THAT(Heard, ElementsAre("finished one_hander", "completed one_hander", "points 119", "ended well"));
    Landing.Execute(LandingResult::Ideal);
    EXPECT_EQ(Jump.RespectMultiplier().Value(), 1) << "a rating outside a jump";
}

TEST_F(StuntsSystemTest, TheEndOfADroppedStuntStartsTheOneWhoseButtonIsHeld)
{
    System.SetStuntToPerform(0);
    IsInJump.SetValue(true);
    Tick(2);
    EXPECT_FALSE(Jump.CurrentStunt().Value()) << "pressed on the ground";

    // The press on the ground is not kept for the jump, so the same button has to be pressed again
    // in the air.
    System.SetStuntToPerform(0);
    // Three frames fall short of the six that lead to the execution, so the stunt is dropped while
    // still in preparation: cancelled, and without points.
    Tick(1 + 2);
    System.SetStuntToPerform(1);
    Tick(2);
    EXPECT_EQ(Jump.CurrentStunt().Value()->Code(), "one_hander");
    Tick(1);
    EXPECT_EQ(Jump.CurrentStunt().Value()->Code(), "can_can");
    EXPECT_THAT(Heard, ElementsAre("cancelled one_hander"));
    EXPECT_EQ(Jump.RespectPoint().Value(), 0);
}

TEST_F(StuntsSystemTest, ALandingOnTheWayBackPaysAShareAndOneWithTheStuntHeldIsACrash)
{
    IsInJump.SetValue(true);
    // Stops one frame into the way back, too early for a finished or completed signal.
    Perform(2, 20);
    IsInJump.SetValue(false);
    EXPECT_THAT(std::exchange(Heard, {}), ElementsAre("points 60", "ended well")) << "50 x 1.2";

    IsInJump.SetValue(true);
    System.SetStuntToPerform(1);
    Tick(20);
    IsInJump.SetValue(false);
    EXPECT_THAT(Heard, ElementsAre("failed can_can", "ended badly"));
    EXPECT_TRUE(Own.IsCrashed().Value());
}

TEST_F(StuntsSystemTest, ACrashOrARespawnInTheAirLosesWhatTheJumpHasEarned)
{
    const auto endJumpBy = [this](const std::function<void()>& end) {
        IsInJump.SetValue(true);
        Perform(0, 8);
        Tick(4);
        // Drops the signals of the stunt itself, which has been paid by now, so that the list
        // shows just what the end of the jump adds.
        Heard.clear();
        end();
        IsInJump.SetValue(false);
        return Heard;
    };
    EXPECT_THAT(endJumpBy([this] { Own.Reset({}, {}, "test"); }), ElementsAre("ended well"));
    const auto resetInTheAir = [this] {
        Own.Reset({0, 5, 0}, {}, "test");
        Tick(2);
    };
    EXPECT_THAT(endJumpBy(resetInTheAir), ElementsAre("ended badly"));
    Own.Reset({}, {}, "test");
    EXPECT_THAT(endJumpBy([this] { Own.Bike().Value()->Physics().CrushBike(); }), ElementsAre("ended badly"));
}

TEST_F(StuntsSystemTest, TheServerHearsOfRankedJumpsAndFastNearMissesAfterTheirDelays)
{
    StuntRankWatcher watcher(&Front(), System.RespectStuntGained(), System.RespectDangerousGained());
    std::vector<std::string> paid;
    std::ignore = Front().OnAfterApplyDiff().Subscribe(
        [&](const RpcAnalyticsData& call) { paid.push_back(call.MoneyChangeDecomposition->at(0).ItemId); });

    for (const int framesOfExecution : {4, 8}) // 12 points, and 84
    {
        IsInJump.SetValue(true);
        Perform(0, framesOfExecution);
        Tick(4);
        IsInJump.SetValue(false);
    }
    // At rest this near miss earns nothing; the one at 30 m/s leads to a payment.
    NearMiss.Execute();
    Own.Bike().Value()->Physics().Rigidbody().SetVelocity({0, 0, 30});
    NearMiss.Execute();

    // 22 frames are 1.375 seconds and 80 more are 5, so the near miss is paid first although the
    // jumps came before it.
    Tick(22);
    // StartWith makes the filter look at once, in case the payment arrived during the frames
    // before; otherwise this would wait for a further one.
    Await(FirstValue(Front().OnAfterApplyDiff().StartWith().Filter([&] { return paid.size() == 1; })));
    Tick(80);
    Await(FirstValue(Front().OnAfterApplyDiff().StartWith().Filter([&] { return paid.size() == 2; })));
    EXPECT_THAT(paid, ElementsAre("stunt_dangerousdriving", "stunt_rang"));
}
}
}
