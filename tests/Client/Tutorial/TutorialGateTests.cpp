/*
 * Checks when a gate lets waiters on tutorial steps through: WaitFor appends an index to Opened on
 * release, so the tests read both the releases and their order there.
 */
#include "Client/Tutorial/Gate/TutorialGate.h"
#include "Support/EngineTest.h"

using namespace Game;

namespace
{
struct TutorialGateTest : Testing::EngineTest
{
    void WaitFor(int index)
    {
        Gate.UnblockOnStep(index).Subscribe([this, index] { Opened.push_back(index); }).AddTo(Waits);
    }

    TutorialGate Gate;
    DisposableGroup Waits;
    std::vector<int> Opened;
};

TEST_F(TutorialGateTest, IsOpenWithoutATutorialButSaysSoOnlyInTheNextFrame)
{
    EXPECT_TRUE(Gate.IsAllowedOnStep(TutorialIndex::BikeCollect));
    EXPECT_TRUE(Gate.TutorialCompleted().Value());
    WaitFor(TutorialIndex::Nitro);
    EXPECT_THAT(Opened, testing::IsEmpty());
    RunFrames(1);
    EXPECT_THAT(Opened, testing::ElementsAre(TutorialIndex::Nitro));
}

TEST_F(TutorialGateTest, JudgesWhoAskedBeforeTheTutorialBeganByItsStepsAndOpensEachOnce)
{
    // Both ask while the gate is still open, but Begin comes before the next frame, so neither has
    // been released yet.
    WaitFor(TutorialIndex::BikeCollect);
    WaitFor(TutorialIndex::Nitro);
    Gate.Begin();
    Gate.SetStep(2);
    RunFrames(2);
    EXPECT_THAT(Opened, testing::IsEmpty());

    Gate.SetStep(TutorialIndex::Nitro);
    Gate.SetStep(TutorialIndex::SlotUpgrade);
    EXPECT_FALSE(Gate.IsAllowedOnStep(TutorialIndex::BikeMission));
    Gate.Finish();
    // Nitro opened at its step and not again at the next; BikeCollect had to wait for Finish.
    EXPECT_THAT(Opened, testing::ElementsAre(TutorialIndex::Nitro, TutorialIndex::BikeCollect));
}
}
