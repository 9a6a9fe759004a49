/*
 * Runs coroutines on the test's main loop and checks when they go on, where their errors land and
 * who ends them. Step is the usual instrument: it leaves a trace of its start, its continuation
 * and the end of its locals, so one string shows both order and cancellation. Dropping a handle
 * lets a task run on; it ends early when its owner is cleared or when what it waits for is
 * cancelled. Time moves only when a test runs frames or seconds.
 */
#include "Engine/Base/Loop.h"
#include "Engine/Base/Time.h"
#include "Engine/Reactive/ReactiveProperty.h"
#include "Engine/Tasks/CompletionSource.h"
#include "Engine/Tasks/Waits.h"
#include "Support/EngineTest.h"

using namespace Engine;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace
{
struct Tasks : Testing::EngineTest
{
    /// Notes its name when it starts, in capitals when it goes on after `wait`, and "~" when its locals end.
    Task<> Step(char name, Task<> wait)
    {
        // Lives in the coroutine's frame, so "~" follows the capital on a normal end and stands
        // without one when the task is dropped while waiting.
        DisposableSlot local;
        local = Disposable::FromAction([this] { Trace += '~'; });
        Trace += name;
        co_await wait;
        Trace += static_cast<char>(std::toupper(name));
    }

    std::string Trace;
};

Task<int> ValueAfter(float seconds, int value)
{
    co_await Delay(seconds);
    co_return value;
}

// Given a task that has already ended, it fails before the call returns.
Task<> FailAfter(Task<> wait)
{
    co_await wait;
    throw std::runtime_error("flat tyre");
}

struct Rider : Object
{
    Task<> WaitForGreen(bool* wentOn)
    {
        const Task<> green = WaitUntil([this] { return IsGreen; });
        co_await green;
        *wentOn = true;
    }

    bool IsGreen = false;
};
}

TEST_F(Tasks, RunAtOnceUpToTheFirstRealWait)
{
    EXPECT_TRUE(Step('a', Task<>()).IsSucceeded());
    // The argument runs first, so c starts before b. A frame later c ends and only then lets b go
    // on.
    Step('b', Step('c', NextFrame()));
    EXPECT_EQ(Trace, "aA~cb");
    RunFrames();
    EXPECT_EQ(Trace, "aA~cbC~B~");
}

TEST_F(Tasks, WaitsEndInTheOrderOfTheFrame)
{
    Step('e', EndOfFrame());
    Step('d', Delay(0.04f));
    Step('n', NextFrame());
    Step('p', NextPhysicsStep());
    Step('r', RealDelay(0.04f));
    RunFrames();
    Time::SetScale(0);
    RunFrames(5);
    // Within one frame the physics step comes first, then the frame, then its end, whatever the
    // order of asking. With the scale at 0 only the real delay still ends, so no D appears.
    EXPECT_EQ(Trace, "ednprP~N~E~R~");
}

TEST_F(Tasks, AnErrorReachesTheWaiterOrElseTheLogOnce)
{
    // Takes the string as a parameter instead of a capture, because the lambda is gone after this
    // statement while the coroutine still needs its copy of the pointer.
    [](std::string* caught) -> Task<> {
        try
        {
            co_await FailAfter(NextFrame());
        }
        catch (const std::exception& error)
        {
            *caught = error.what();
        }
    }(&Trace);
    RunFrames();
    EXPECT_EQ(Trace, "flat tyre");
    EXPECT_THAT(TakeErrors(), IsEmpty());

    FailAfter(Task<>());
    // The inner error passes to Step, which nobody awaits, so it is logged once there and not
    // again for the inner task.
    Step('a', FailAfter(NextFrame()));
    RunFrames();
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("flat tyre"), HasSubstr("flat tyre")));

    const auto value = [](Task<> wait) -> Task<int> {
        co_await wait;
        co_return 1;
    };
    // Cancelling the detached handle does not silence the work behind it: the failure one frame
    // later is still logged.
    Detached(value(FailAfter(NextFrame()))).Cancel();
    RunFrames();
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("flat tyre")));
}

TEST_F(Tasks, AnOwnerEndsItsTaskWithWhatOnlyThatAwaits)
{
    const int listeners = Loop::ListenerCount();
    DisposableGroup owner;
    const Task<> shared = Step('s', NextFrame());
    Step('b', Step('a', Delay(9))).AddTo(owner);
    Step('c', shared).AddTo(owner);
    owner.Clear();
    // Clearing ends b, the a that only b awaited, and c. The handle named shared keeps s alive, so
    // it finishes a frame later.
    EXPECT_EQ(Trace, "sabc~~~");
    RunFrames();
    EXPECT_EQ(Trace, "sabc~~~S~");
    EXPECT_EQ(Loop::ListenerCount(), listeners);
}

TEST_F(Tasks, ATaskThatDisposesItsOwnerRunsOnToItsNextWait)
{
    DisposableGroup owner;
    const auto inner = [](DisposableGroup* group, std::string* trace) -> Task<> {
        // Long enough to need memory of its own, so reading it after Clear shows that the running
        // coroutine still has its locals.
        const std::string local(100, 'x');
        co_await NextFrame();
        group->Clear();
        *trace += local.back();
        // This task has already ended, but any co_await is a point where a cancelled coroutine
        // stops.
        co_await Task<>();
        *trace += "too far";
    };
    Step('a', inner(&owner, &Trace)).AddTo(owner);
    RunFrames(2);
    EXPECT_EQ(Trace, "a~x");
}

TEST_F(Tasks, AMemberCoroutineEndsWithItsObject)
{
    bool wentOn = false;
    auto rider = std::make_unique<Rider>();
    const Task<> task = rider->WaitForGreen(&wentOn);
    // Fulfils the condition and destroys the rider in one callback. The task must be cancelled and
    // not resumed, since its code would go on with an object that is gone.
    Disposable destroyer = Loop::Subscribe(Phase::Frame, [&] {
        rider->IsGreen = true;
        rider.reset();
    });
    RunFrames();
    destroyer.Dispose();
    EXPECT_TRUE(task.IsCancelled());
    EXPECT_FALSE(wentOn);
}

TEST_F(Tasks, TwoThatWaitForEachOtherGoOnWhenOneGivesUp)
{
    const CompletionSource<> start;
    // Takes the second task by pointer because `other` is assigned only after this coroutine has
    // started.
    const auto waitTwice = [](Task<> first, const Task<>* second) -> Task<> {
        co_await first;
        co_await FirstOf(*second, NextFrame());
    };
    Task<> other;
    const Task<> one = waitTwice(start.GetTask(), &other);
    other = Step('o', one);
    // Now `one` waits for `other`, which waits for `one`. Only the NextFrame inside FirstOf breaks
    // the circle.
    start.SetResult();
    RunFrames();
    EXPECT_EQ(Trace, "oO~");
}

TEST_F(Tasks, ACompletionSourceEndsOnceAndCancelsWhenDropped)
{
    const CompletionSource<std::unique_ptr<int>> source;
    EXPECT_TRUE(source.SetResult(std::make_unique<int>(1)));
    EXPECT_FALSE(source.SetResult(nullptr));
    EXPECT_EQ(*source.GetTask().Result(), 1);

    std::optional<CompletionSource<>> dropped(std::in_place);
    // WhenEnded turns the end into a value, so a cancellation can be read as a status.
    const Task<TaskStatus> end = WhenEnded(Step('a', dropped->GetTask()));
    dropped.reset();
    EXPECT_EQ(end.Result(), TaskStatus::Cancelled);
    EXPECT_EQ(Trace, "a~");
}

TEST_F(Tasks, FirstOfDropsTheLosersAndAllOfWaitsForAll)
{
    const std::vector values{ValueAfter(0.1f, 1), ValueAfter(0.2f, 2)};
    const Task<int> first = FirstOf(Step('a', Delay(1)), values[1], values[0]);
    const Task<> all = AllOf(values);
    const Task<> failing = AllOf(Delay(9), FailAfter(NextFrame()));
    RunSeconds(0.1f);
    // The result is the place of the winner, not its value: values[0] ends first and stands third,
    // at index 2.
    EXPECT_EQ(first.Result(), 2);
    EXPECT_EQ(Trace, "a~");
    // One failure ends AllOf at once, without waiting out the nine seconds.
    EXPECT_THROW(failing.Result(), std::runtime_error);
    EXPECT_FALSE(all.IsDone());
    RunSeconds(0.1f);
    EXPECT_TRUE(all.IsSucceeded());
    // This one lost in FirstOf but ran on, because `values` still holds it.
    EXPECT_EQ(values[1].Result(), 2);
}

TEST_F(Tasks, StreamsCanBeAwaited)
{
    ReactiveProperty<int> gear(1);
    EXPECT_EQ(FirstValue(gear).Result(), 1);
    // Skips the present 1, which FirstValue has just returned, and waits for the change to 2.
    const Task<int> next = NextValue(gear);
    const Task<int> late = FirstValue(gear.When(9).Timeout(0.02f));
    gear.SetValue(2);
    RunFrames();
    EXPECT_EQ(next.Result(), 2);
    EXPECT_THROW(late.Result(), TimeoutError);
    EXPECT_EQ(gear.SubscriberCount(), 0);
}

TEST_F(Tasks, AWaitForAStreamEndsWithTheLastOfItsSources)
{
    auto gear = std::make_unique<ReactiveProperty<int>>(1);
    ReactiveProperty<int> otherGear(1);
    Step('a', Task<>(FirstValue(gear->When(2))));
    Step('b', Task<>(FirstValue(gear->Merge(otherGear).When(2))));
    gear.reset();
    RunFrames();
    // The end of gear leaves a without a possible value, so it is cancelled. The merged stream
    // still has otherGear, so b waits on.
    EXPECT_EQ(Trace, "ab~");
    otherGear.SetValue(2);
    EXPECT_EQ(Trace, "ab~B~");
}

TEST_F(Tasks, BackgroundWorkComesBackToTheMainLoop)
{
    const Task<bool> work = RunInBackground([] { return Loop::IsMainThread(); });
    const Task<> failing = RunInBackground([] { throw std::runtime_error("no disk"); });
    ASSERT_TRUE(RunUntil([&] { return work.IsDone() && failing.IsDone(); }));
    EXPECT_FALSE(work.Result());
    EXPECT_THROW(failing.Result(), std::runtime_error);
}

TEST_F(Tasks, AResetResumesNothing)
{
    // WhenEnded would normally answer a cancelled delay by resuming its waiter. After a reset not
    // even that may happen, hence no A in the trace.
    Step('a', Task<>(WhenEnded(Delay(1))));
    RunInBackground([] {});
    Loop::Reset();
    RunSeconds(1);
    EXPECT_EQ(Trace, "a~");
}
