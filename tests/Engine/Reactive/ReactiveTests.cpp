/*
 * Subscribes to streams, properties, commands and collections, feeds them values or frames, and
 * compares the written record with an expected string. Values, ends and errors of several
 * listeners go into the same text, so it also pins the order between listeners. Clock-driven cases
 * advance by running frames of 0.02 s, which makes their delivery times exact frame numbers. Where
 * a test has several phases, the text is taken and emptied between them.
 */
#include "Engine/Base/Time.h"
#include "Engine/Reactive/ClockStreams.h"
#include "Engine/Reactive/ReactiveCollection.h"
#include "Engine/Reactive/ReactiveDictionary.h"
#include "Engine/Reactive/ReactiveProperty.h"
#include "Engine/Reactive/Streams.h"
#include "Support/EngineTest.h"

using namespace Engine;
using testing::ElementsAre;
using testing::HasSubstr;

namespace
{
struct Reactive : Testing::EngineTest
{
    /// Writes the values into `Heard`, "." for the end and "!" for an error.
    Disposable Listen(const Observable<int>& stream)
    {
        // Dropping the returned handle does not unsubscribe; many tests ignore it and keep
        // listening.
        return stream.Subscribe([this](int value) { Heard += std::to_string(value) + " "; }, [this] { Heard += "."; },
                                [this](std::exception_ptr) { Heard += "!"; });
    }
    std::string TakeHeard() { return std::exchange(Heard, {}); }

    std::string Heard;
};
}

TEST_F(Reactive, APropertyTellsItsValueAndThenOnlyChanges)
{
    ReactiveProperty<int> property(1);
    Listen(property);
    // Skipping the current value leaves this listener silent until the first change. Setting an
    // equal value tells nobody, whereas the notifying setter repeats the 2 to both.
    Listen(property.SkipCurrent().Map([](int value) { return -value; }));
    property.SetValue(1);
    property.SetValue(2);
    property.SetValueAndNotify(2);
    property.Dispose();
    property.SetValue(3);
    EXPECT_EQ(Heard, "1 2 -2 2 -2 ..");
}

TEST_F(Reactive, AllHearAllValuesInOrderWhenAHandlerSetsThePropertyAgain)
{
    ReactiveProperty<int> property;
    // This handler subscribes first and sets 10 while 15 is still being delivered. The nested
    // change has to wait for the other listener, or that one would hear 10 before 15.
    std::ignore = property.When(15).Subscribe([&] { property.SetValue(10); });
    Listen(property);
    property.SetValue(15);
    EXPECT_EQ(Heard, "0 15 10 ");
}

TEST_F(Reactive, AHandlerMaySubscribeUnsubscribeAndThrow)
{
    ReactiveCommand<int> command;
    Disposable first, second;
    // The handler runs on the first execution, when both handles are already assigned. It removes
    // the second listener before its turn, so no -1 is heard, and the listener it adds gets its 9
    // from the next execution on.
    first = command.Subscribe([&] {
        first.Dispose();
        second.Dispose();
        Listen(command.Map([] { return 9; }));
        throw std::runtime_error("broken handler");
    });
    second = Listen(command.Map([] { return -1; }));
    Listen(command);

    command.Execute(1);
    command.Execute(2);
    EXPECT_EQ(Heard, "1 2 9 ");
    EXPECT_EQ(command.SubscriberCount(), 2);
    // The exception is reported as an error and does not keep later listeners from their value.
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("broken handler")));
}

TEST_F(Reactive, AHandlerMayDestroyItsSourceAndTheOwnerOfItsGroup)
{
    struct Owner
    {
        ReactiveProperty<std::string> Text;
        DisposableGroup Group;
    };
    auto owner = std::make_unique<Owner>();
    // This stream outlives the property it came from.
    const Observable<std::string> kept = owner->Text;
    // Long enough to need heap memory in common string implementations, so a reference left
    // dangling would be likely to show.
    const std::string longText(100, 'x');
    kept.SkipCurrent()
        .Subscribe([&, longText](const std::string& text) {
            // Destroys the property that is delivering and the group that holds this very
            // subscription. The text and the captured copy must stay valid until the handler
            // returns.
            owner.reset();
            EXPECT_EQ(text, longText);
        })
        .AddTo(owner->Group);
    Listen(kept.Map([] { return 1; }));

    owner->Text.SetValue(longText);
    // A destroyed source gives a new subscriber neither a value nor an end, and the older listener
    // hears no end either.
    Listen(kept.Map([] { return 2; }));
    EXPECT_EQ(Heard, "1 ");
}

TEST_F(Reactive, OperatorsGiveTheirValuesAndLeaveNoSubscriber)
{
    ReactiveCommand<int> a, b;
    // Turns a value of one command into a stream of the other's values multiplied by it, for the
    // operators that take inner streams.
    const auto scaled = [&](int factor) { return b.Map([=](int value) { return factor * value; }); };
    const auto sum = [](auto... values) { return (values + ...); };
    // Switching gives 10, 40, 90, as the factor follows the latest value: 1 * 10, 2 * 20, 3 * 30.
    // Merging keeps the streams for 1 and 2 side by side, so 20 yields both 20 and 40. Continuing
    // waits for the end of its source and uses the last value, 2, hence 40 and 60.
    const std::pair<Observable<int>, std::string> cases[] = {
        {a.Filter([](int value) { return value > 1; }), "2 2 3 "},
        {a.SkipRepeats(), "1 2 3 "},
        {a.Pairwise().Map([](ValuePair<int> pair) { return pair.Previous * 10 + pair.Current; }), "12 22 23 "},
        {a.First([](int value) { return value == 2; }), "2 ."},
        {a.Skip(1).Take(2), "2 2 ."},
        {a.TakeWhile([](int value) { return value < 2; }), "1 ."},
        {a.TakeUntil(b.When(20)), "1 2 2 ."},
        {a.Merge(b), "1 10 2 2 20 3 30 "},
        {Streams::Merge(a.First(), b.First().AsUnit()).Map([] { return 0; }), "0 0 ."},
        {b.Race(a), "1 2 2 3 "},
        {a.First().Concat(b).StartWith(7), "7 1 10 20 30 "},
        {a.CombineLatest(b, sum), "11 12 12 22 23 33 "},
        {Streams::CombineLatest(sum, a, b.First(), Streams::Return(100)), "111 112 112 113 "},
        {a.SwitchToLatest(scaled), "10 40 90 "},
        {a.SkipRepeats().Take(2).MergeMap(scaled), "10 20 40 30 60 "},
        {a.Take(2).ContinueWith(scaled), "40 60 "},
        {Streams::Defer([&] { return b.First(); }), "10 ."},
    };
    for (const auto& [stream, expected] : cases)
    {
        Disposable subscription = Listen(stream);
        // One command sends units and the other tens, so the text shows which source a value came
        // from. The repeated 2 is there for the operators that compare neighbours.
        a.Execute(1), b.Execute(10), a.Execute(2), a.Execute(2), b.Execute(20), a.Execute(3), b.Execute(30);
        subscription.Dispose();
        EXPECT_EQ(TakeHeard(), expected);
        // Holds for streams that ended by themselves as well as for those cut off by the disposal;
        // a leftover subscriber would also disturb the next case.
        EXPECT_EQ(a.SubscriberCount() + b.SubscriberCount(), 0) << expected;
    }
}

TEST_F(Reactive, FirstDeliversOnceAlsoIfItsHandlerExecutesAgain)
{
    ReactiveCommand<int> command;
    std::ignore = command.First().Finally([&] { Heard += "end"; }).Subscribe([&] {
        Heard += "x";
        // The nested execution comes while the first value is still being handled and must not
        // deliver a second one.
        command.Execute(2);
    });
    command.Execute(1);
    EXPECT_EQ(Heard, "xend");
}

TEST_F(Reactive, ClockStreamsDeliverInTheirFramesAndLeaveTheLoop)
{
    const int listeners = Loop::ListenerCount();
    // The numbers are frames: 0.4 s is 20 frames. In the timeout case values come at 10 and 20,
    // and the error follows 15 frames later without a number of its own.
    const std::pair<Observable<>, std::string> cases[] = {
        {Streams::Timer(0), "1 ."},
        {Streams::Timer(1), "50 ."},
        {Streams::Interval(0.4f), "20 40 60 "},
        {Streams::Return().Delay(0.1f), "5 ."},
        {Streams::Return().DelayFrames(2), "2 ."},
        {Streams::Interval(0.2f).Take(2).Concat(Streams::Never()).Timeout(0.3f), "10 20 !"},
        {Streams::Watch([] { return Time::FrameCount() / 25; }).AsUnit(), "0 25 50 "},
    };
    for (const auto& [stream, expected] : cases)
    {
        Listen(stream.Map([] { return static_cast<int>(Time::FrameCount()); }));
        RunFrames(60);
        // Restarts the frame count for the next case and drops intervals that would go on without
        // end.
        Loop::Reset();
        EXPECT_EQ(TakeHeard(), expected);
        EXPECT_EQ(Loop::ListenerCount(), listeners);
    }
}

TEST_F(Reactive, OnlyRealTimeAndFramesGoOnInAPause)
{
    // With time standing still, neither the scaled timer nor a physics step may write its 0. The
    // real timer of 0.04 s still fires in the second frame.
    Time::SetScale(0);
    Listen(Streams::Timer(0.02f).Merge(Streams::EveryPhysicsStep()).Map([] { return 0; }));
    Listen(Streams::Timer(0.04f, Clock::Real).Map([] { return 1; }));
    Listen(Streams::EveryFrame().Map([] { return 2; }));
    RunFrames(2);
    EXPECT_EQ(Heard, "2 2 1 .");
}

TEST_F(Reactive, SamplesAndBatchesArriveOnceAtTheEndOfTheFrame)
{
    ReactiveCommand<int> command;
    Listen(command.SampleAtEndOfFrame());
    Listen(command.BatchAtEndOfFrame().Map([](const std::vector<int>& all) { return static_cast<int>(all.size()); }));
    command.Execute(7);
    // Executing late in the frame still counts for that frame, so the sample is 8 and the batch
    // holds two values. The further frames must add nothing.
    std::ignore = Streams::EveryLateFrame().First().Subscribe([&] { command.Execute(8); });
    RunFrames(3);
    EXPECT_EQ(TakeHeard(), "8 2 ");

    // A value still waiting when its source ends is delivered at the end of the frame, followed by
    // the end.
    command.Execute(9);
    command.Dispose();
    RunFrames();
    EXPECT_EQ(Heard, "9 .1 .");
}

TEST_F(Reactive, CollectionsTellEachChangeAndThenTheirCount)
{
    const auto value = [](const auto& item) { return item.Value; };
    const auto listenTo = [&](const auto& collection) {
        Listen(collection.OnAdded().Map(value));
        Listen(collection.OnRemoved().Map(value).Map(std::negate()));
        Listen(collection.OnReplaced().Map([](const auto& change) { return change.OldValue + change.NewValue; }));
        Listen(collection.OnReset().Map([] { return 99; }));
        Listen(collection.OnCountChanged());
    };
    // Adding writes the value and the new count. Replacing 20 by 30 writes 50 and no count, since
    // that stays the same. Removing 10 a second time finds nothing and is silent; clearing writes
    // 99 and 0.
    const std::string expected = "10 1 20 2 50 -10 1 99 0 ";

    ReactiveCollection<int> list;
    listenTo(list);
    list.Add(10), list.Add(20), list.Set(1, 30), list.Remove(10), list.Remove(10), list.Clear();
    EXPECT_EQ(TakeHeard(), expected);

    ReactiveDictionary<std::string, int> map;
    listenTo(map);
    // Setting an absent key counts as adding and setting a present one as replacing, so the map
    // yields the same text as the list.
    map.Add("a", 10), map.Set("b", 20), map.Set("b", 30), map.Remove("a"), map.Remove("a"), map.Clear();
    EXPECT_EQ(TakeHeard(), expected);
}

TEST_F(Reactive, ZipPairsInOrderAndEndsWhenOneSideHasRunDry)
{
    ReactiveCommand<int> tens, ones;
    // The tens 1 and 2 wait in a queue for partners. The end comes once that queue is empty, after
    // 25, so the 6 goes unheard.
    Listen(tens.Take(2).Zip(ones, [](int ten, int one) { return 10 * ten + one; }));
    for (const int value : {1, 2, 3})
        tens.Execute(value);
    for (const int value : {4, 5, 6})
        ones.Execute(value);
    EXPECT_EQ(Heard, "14 25 .");
}

TEST_F(Reactive, SampleGivesTheLastValueOfEachPeriodThatHadOne)
{
    ReactiveCommand<int> values;
    Listen(values.Take(3).Sample(1));
    values.Execute(1);
    values.Execute(2);
    // The first period closes with 2 and the next one is empty, so it gives nothing. The 3 arrives
    // in the third period and ends the source, but value and end wait for that period to close.
    RunSeconds(2.5f);
    values.Execute(3);
    EXPECT_EQ(TakeHeard(), "2 ");
    RunSeconds(1);
    EXPECT_EQ(Heard, "3 .");
}

TEST_F(Reactive, CatchGoesOnWithAnotherStreamAfterAnError)
{
    ReactiveCommand<int> values;
    const Observable<int> caught = values.Timeout(1).Catch([] { return Streams::Return(-1); });
    // A subscription disposed at once must stay silent, or the values below would be heard twice.
    Listen(caught).Dispose();
    Listen(caught);
    values.Execute(1);
    RunSeconds(1.5f);
    // The second of silence has already led to the replacement stream, which gave -1 and ended, so
    // this value reaches nobody.
    values.Execute(2);
    EXPECT_EQ(Heard, "1 -1 .");
}
