/*
 * Drives the loop by hand and checks which phases run, in what order and at what time. Note
 * subscribes a listener that adds its letter to Heard, so the string is the order of calls. The
 * subscriptions belong to Group, and clearing it takes the listeners out of the loop.
 */
#include "Engine/Base/Loop.h"
#include "Engine/Base/Time.h"
#include "Support/EngineTest.h"

#include <malloc.h>

using namespace Engine;
using testing::ElementsAre;

namespace
{
struct LoopTest : Testing::EngineTest
{
    void Note(Phase phase, char letter)
    {
        Loop::Subscribe(phase, [this, letter] { Heard += letter; }).AddTo(Group);
    }

    std::string Heard;
    DisposableGroup Group;
};

TEST_F(LoopTest, RunsTheStepsThatAreDueAndThenTheFrame)
{
    Note(Phase::LateFrame, 'l');
    Note(Phase::Frame, 'f');
    Note(Phase::PhysicsSolve, 'S');
    Note(Phase::PhysicsStep, 's');
    Loop::RunFrame(0.01f);
    Loop::RunFrame(0.03f);
    Time::SetScale(0);
    Loop::RunFrame(1);
    // The first frame is too short for a step. The second brings game time to 0.04, enough for two
    // steps, which run before its frame phases. At scale 0 the third runs no step.
    EXPECT_EQ(Heard, "flsSsSflfl");
    EXPECT_NEAR(Time::Now(), 0.04, 1e-6);
    EXPECT_NEAR(Time::RealNow(), 1.04, 1e-6);
}

TEST_F(LoopTest, AStallMovesRealTimeButLittleGameTime)
{
    Note(Phase::PhysicsStep, 's');
    Loop::RunFrame(30, 0.1f);
    // The second argument caps game time at 0.1 seconds, which is five steps, while real time
    // moves the full 30.
    EXPECT_EQ(Heard, "sssss");
    EXPECT_EQ(Time::RealNow(), 30);
}

TEST_F(LoopTest, APhaseThatSeldomRunsKeepsNothingOfThoseWhoLeft)
{
    // Large blocks that malloc maps directly are counted in hblkhd and not in uordblks, so both
    // are needed.
    const auto bytesInUse = [] { return mallinfo2().uordblks + mallinfo2().hblkhd; };
    Note(Phase::EndTasks, 'e');
    const size_t before = bytesInUse();
    for (int i = 0; i < 10'000; ++i)
        Loop::Subscribe(Phase::EndTasks, [] {}).Dispose();
    EXPECT_LT(bytesInUse(), before + 10'000);
    Loop::Reset();
    EXPECT_EQ(Heard, "ee");
}

TEST_F(LoopTest, ANewStepLengthCountsFromTheLastStep)
{
    RunFrames(50);
    std::vector<double> times;
    Loop::Subscribe(Phase::PhysicsStep, [&] { times.push_back(Time::Now() - Time::Delta()); }).AddTo(Group);
    Time::SetPhysicsStep(0.05f);
    RunFrames(6);
    EXPECT_THAT(times, testing::Pointwise(testing::DoubleNear(1e-4), {1.0, 1.05}));
}

TEST_F(LoopTest, AListenerMayThrowLeaveAndAddOthers)
{
    Loop::Subscribe(Phase::Frame, [this] {
        // This also takes out x, which therefore stays unheard in this very frame. The new
        // listener waits for the next frame, so two frames give one n.
        Group.Clear();
        Note(Phase::Frame, 'n');
        throw std::runtime_error("broken");
    }).AddTo(Group);
    Note(Phase::Frame, 'x');
    RunFrames(2);
    EXPECT_EQ(Heard, "n");
    EXPECT_THAT(TakeErrors(), ElementsAre("broken"));
}
}
