/*
 * Checks how loading steps are retried. With a live reporter a failure is logged, reported and
 * tried again, and the caller goes on even when the attempts run out. Without one the first
 * exception goes to the caller. Calls counts the attempts, and the scheduler's nodes record when
 * they began and ended.
 */
#include "Analytics/AppMetricaAnalytics.h"
#include "Client/Loading/LoadScheduler.h"
#include "Engine/Device/LocalServices.h"
#include "Engine/Reactive/ReactiveCommand.h"
#include "Engine/Tasks/Waits.h"
#include "Support/EngineTest.h"

using namespace Game;
using namespace testing;

namespace
{
struct LoadSchedulerTest : Testing::EngineTest
{
    void Fail()
    {
        ++Calls;
        throw std::runtime_error("broken");
    }

    // Fails a frame later, so the exception comes out of the task and not out of the call that
    // starts it.
    Task<> FailLater()
    {
        co_await NextFrame();
        Fail();
    }

    AppMetricaAnalytics& Reporter = SceneObject::Create("Analytics").AddComponent<AppMetricaAnalytics>();
    LoadScheduler Scheduler;
    int Calls = 0;
};

TEST_F(LoadSchedulerTest, WithAReporterEveryAttemptIsLoggedAndReportedAndTheCallerGoesOn)
{
    Scheduler.SetAnalytics(&Reporter);
    Scheduler.Run("at once", [this] { Fail(); }, 2);
    // Two retries after the first attempt make three calls.
    EXPECT_EQ(Calls, 3);
    ASSERT_THAT(Scheduler.Nodes(), AllOf(SizeIs(3), Each(Field(&LoadScheduler::Node::Id, "at once"))));
    // Attempts are nested: the first is finished no earlier than the last begins.
    EXPECT_GE(Scheduler.Nodes()[0].FinishTime, Scheduler.Nodes()[2].StartTime);

    Scheduler.Clear();
    const Task<> step = Scheduler.RunAsync("later", [this] { return FailLater(); }, 2);
    RunSeconds(1);
    EXPECT_TRUE(step.IsSucceeded());
    EXPECT_EQ(Calls, 6);
    EXPECT_THAT(Scheduler.Nodes(), SizeIs(3));
    EXPECT_THAT(LocalServices::Instance().Analytics.Requests(), SizeIs(6));
    EXPECT_THAT(TakeErrors(), AllOf(SizeIs(6), Each(HasSubstr("failed: broken"))));
}

TEST_F(LoadSchedulerTest, WithoutALiveReporterTheFirstFailureIsTheCallers)
{
    Scheduler.SetAnalytics(&Reporter);
    // The scheduler still has its pointer, and a destroyed reporter must count as none.
    Reporter.DestroyImmediate();

    EXPECT_THROW(Scheduler.Run("at once", [this] { Fail(); }, 2), std::runtime_error);
    EXPECT_THROW(Await(Scheduler.RunAsync("later", [this] { return FailLater(); }, 2)), std::runtime_error);
    EXPECT_EQ(Calls, 2);
    // A step that throws to its caller keeps a finish time of 0.
    EXPECT_THAT(Scheduler.Nodes(), Each(Field(&LoadScheduler::Node::FinishTime, 0)));
}

TEST_F(LoadSchedulerTest, AStepThatNeverGivesUpSlowsDown)
{
    Scheduler.SetAnalytics(&Reporter);
    // Throws before there is a task at all, which has to be retried just the same.
    const auto failAtOnce = [this] {
        Fail();
        return Task<>();
    };
    Scheduler.RunAsync("forever", failAtOnce, LoadScheduler::RetryForever);
    EXPECT_EQ(Calls, 1);
    RunFrames();
    EXPECT_EQ(Calls, 2);
    RunSeconds(60);
    // A retry in each frame would give far more calls, so the wait between attempts must grow.
    EXPECT_THAT(Calls, AllOf(Ge(10), Le(15)));
    TakeErrors();
}

TEST_F(LoadSchedulerTest, ASubscribedStepSpendsItsRetriesOnce)
{
    Scheduler.SetAnalytics(&Reporter);
    ReactiveCommand<> source;
    DisposableGroup subscriptions;
    Scheduler.Subscribe("each", source, [this] { Fail(); }, subscriptions, 1);

    source.Execute();
    EXPECT_EQ(Calls, 2);
    source.Execute();
    subscriptions.Clear();
    source.Execute();
    // The first signal uses the one retry and makes two calls, the second makes one, and the third
    // comes after the subscription has ended: 2 + 1 + 0 = 3.
    EXPECT_EQ(Calls, 3);
    EXPECT_THAT(Scheduler.Nodes(), SizeIs(1));
    EXPECT_THAT(TakeErrors(), SizeIs(3));
}
}
