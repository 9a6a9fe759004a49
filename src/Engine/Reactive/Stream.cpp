/*
 * Builds the stream operators from functions that run once for each subscription. `Subscribe`
 * makes the last sink and connects it; an operator then makes a feeder for that sink and connects
 * it to its own source, and so on up to the origin, from where values come down through `Next`.
 * State that an operator creates inside its `Create` function therefore belongs to one
 * subscription. A source may deliver, complete or fail before `Connect` returns, so shared state,
 * timers and stop signals are set up before the source is connected.
 */
#include "Engine/Reactive/Stream.h"

#include "Engine/Reactive/Sink.h"
#include "Engine/Reactive/Unit.h"

#include <algorithm>
#include <deque>

namespace Engine::Untyped
{
namespace
{
class FunctionSource final : public Source
{
public:
    explicit FunctionSource(std::function<void(const SinkPtr&)> connect) : _connect(std::move(connect)) {}
    void Connect(const SinkPtr& sink) override { _connect(sink); }

private:
    std::function<void(const SinkPtr&)> _connect;
};

using Action = std::function<void()>;

void PassOn(const void* value, Sink& out)
{
    out.Next(value);
}

// The plain pointer is enough, as the feeder that holds this function also owns `out`. A shared
// one is not needed to keep it alive.
Action Completes(const SinkPtr& out)
{
    return [out = out.get()] { out->Complete(); };
}

/// Subscribes to `stream` for as long as `out` lasts.
template <class OnValue>
SinkPtr Feed(const Stream& stream, const SinkPtr& out, OnValue onValue, Action onCompleted)
{
    // The feeder may already be disposed when it is returned, if the stream ended inside
    // `Connect`.
    const SinkPtr feeder = Sink::Feeding(out, Step::Of(std::move(onValue)), std::move(onCompleted));
    stream.Connect(feeder);
    return feeder;
}

/// Counts the streams that feed one sink, which completes with the last of them.
class Feeders
{
public:
    // `count` is the full number from the start, so a stream that completes inside `Connect`
    // cannot end `out` before the others are connected. With two streams, the first one's end
    // takes it from 2 to 1. Copies share the number.
    Feeders(const SinkPtr& out, size_t count) : _out(out.get()), _open(std::make_shared<size_t>(count)) {}

    void Open() const { ++*_open; }
    /// One of them has completed.
    void operator()() const
    {
        if (--*_open == 0)
            _out->Complete();
    }

private:
    Sink* _out;
    std::shared_ptr<size_t> _open;
};

/// The one feeder of a sink that a newer one replaces.
class Latest
{
public:
    void Replace(const SinkPtr& feeder) const
    {
        // The new feeder is stored before the old one is disposed, so code run by that disposal
        // already sees the new one. Copies of `Latest` share the slot, which holds the feeder
        // weakly.
        if (const SinkPtr old = std::exchange(*_feeder, feeder).lock())
            old->Dispose();
    }
    bool IsActive() const
    {
        const SinkPtr feeder = _feeder->lock();
        return feeder && !feeder->IsDisposed();
    }

private:
    std::shared_ptr<std::weak_ptr<Sink>> _feeder = std::make_shared<std::weak_ptr<Sink>>();
};

void ConcatFrom(const std::vector<Stream>& streams, size_t first, const SinkPtr& out)
{
    if (first == streams.size())
        return out->Complete();
    // The next stream is connected only from the completion of this one. An error goes to `out`
    // and ends the sequence there. The function holds its own copy of the list, so it does not
    // depend on the caller's.
    Feed(streams[first], out, PassOn, [=] { ConcatFrom(streams, first + 1, out); });
}
}

Stream::Stream() = default;
Stream::Stream(std::shared_ptr<Source> source) : _source(std::move(source)) {}
Stream::Stream(const Stream&) = default;
Stream& Stream::operator=(const Stream&) = default;
Stream::~Stream() = default;

Stream Stream::Create(std::function<void(const SinkPtr&)> connect)
{
    return Stream(std::make_shared<FunctionSource>(std::move(connect)));
}

void Stream::Connect(const SinkPtr& sink) const
{
    // The first value may reach a handler that destroys this stream.
    const std::shared_ptr<Source> source = _source;
    // A stream without a source never delivers. A sink can be disposed before its turn, as when an
    // earlier stream of a `Race` has won inside its own `Connect`.
    if (source && !sink->IsDisposed())
        source->Connect(sink);
}

Disposable Stream::Subscribe(Step onValue) const
{
    return Subscribe(std::move(onValue), nullptr, nullptr);
}

Disposable Stream::Subscribe(Step onValue, Action onCompleted, ErrorHandler onError) const
{
    const auto sink = std::make_shared<Sink>(std::move(onValue), std::move(onCompleted), std::move(onError));
    Connect(sink);
    return Disposable(sink);
}

Stream Stream::Empty()
{
    return Create([](const SinkPtr& out) { out->Complete(); });
}

Stream Stream::Return(Box value)
{
    return Create([value](const SinkPtr& out) {
        out->Next(value.get());
        out->Complete();
    });
}

Stream Stream::Merge(std::vector<Stream> streams)
{
    // With no streams nothing would count down to zero, and `out` would never complete.
    if (streams.empty())
        return Empty();
    return Create([streams = std::move(streams)](const SinkPtr& out) {
        const Feeders feeders(out, streams.size());
        for (const Stream& stream : streams)
            Feed(stream, out, PassOn, feeders);
    });
}

Stream Stream::Race(std::vector<Stream> streams)
{
    return Create([streams = std::move(streams)](const SinkPtr& out) {
        // Weak, because a step that owned its own sink through this list would never be freed.
        // `sinks` keeps the runners alive until they are connected.
        const auto runners = std::make_shared<std::vector<std::weak_ptr<Sink>>>();
        std::vector<SinkPtr> sinks;
        for (size_t winner = 0; winner < streams.size(); ++winner)
        {
            const auto win = [runners, winner](const void* value, Sink& out) {
                // The first value takes the list and disposes the other runners: if stream 1 of 0,
                // 1 and 2 delivers first, 0 and 2 are dropped. Later values find the list empty
                // and just pass.
                const auto all = std::exchange(*runners, {});
                for (size_t i = 0; i < all.size(); ++i)
                {
                    if (const SinkPtr runner = all[i].lock(); runner && i != winner)
                        runner->Dispose();
                }
                out.Next(value);
            };
            sinks.push_back(Sink::Feeding(out, Step::Of(win), Completes(out)));
            runners->push_back(sinks.back());
        }
        // Connecting waits until every runner is listed, or a stream that delivers at once would
        // miss those after it.
        for (size_t i = 0; i < streams.size(); ++i)
            streams[i].Connect(sinks[i]);
    });
}

Stream Stream::Concat(std::vector<Stream> streams)
{
    return Create([streams = std::move(streams)](const SinkPtr& out) { ConcatFrom(streams, 0, out); });
}

Stream Stream::CombineLatest(std::vector<Stream> streams, std::vector<Copier> copiers)
{
    return Create([streams = std::move(streams), copiers = std::move(copiers)](const SinkPtr& out) {
        const auto latest = std::make_shared<std::vector<Box>>(streams.size());
        const Feeders feeders(out, streams.size());
        for (size_t i = 0; i < streams.size(); ++i)
        {
            const auto combine = [latest, i, copy = copiers[i]](const void* value, Sink& out) {
                (*latest)[i] = copy(value);
                // An empty box marks a stream that has not delivered yet. With two streams, 1 from
                // the first gives nothing, then 5 from the second gives (1, 5), and 2 from the
                // first gives (2, 5). The boxes are copied for the call, so a handler that makes a
                // stream deliver again does not change what it is reading.
                if (std::find(latest->begin(), latest->end(), nullptr) == latest->end())
                    out.Next(std::vector(*latest).data());
            };
            Feed(streams[i], out, combine, feeders);
        }
    });
}

Stream Stream::Zip(std::array<Stream, 2> streams, std::array<Copier, 2> copiers)
{
    struct Side
    {
        std::deque<Box> Waiting;
        bool IsCompleted = false;
    };
    return Create([=](const SinkPtr& out) {
        const auto sides = std::make_shared<std::array<Side, 2>>();
        // A side that has completed and has nothing waiting can form no more pairs, so the result
        // ends even if the other side goes on. Values still waiting on a completed side keep it
        // open.
        const auto completeIfDry = [sides, out] {
            if (std::ranges::any_of(*sides, [](const Side& side) { return side.IsCompleted && side.Waiting.empty(); }))
                out->Complete();
        };
        for (size_t i = 0; i < 2; ++i)
        {
            const auto pair = [=, copy = copiers[i]](const void* value, Sink& out) {
                auto& [first, second] = *sides;
                (*sides)[i].Waiting.push_back(copy(value));
                if (first.Waiting.empty() || second.Waiting.empty())
                    return;
                // The pair leaves both queues before it is delivered, so a delivery caused by the
                // handler pairs the next values and not these again.
                const Box boxes[] = {first.Waiting.front(), second.Waiting.front()};
                first.Waiting.pop_front();
                second.Waiting.pop_front();
                out.Next(boxes);
                completeIfDry();
            };
            Feed(streams[i], out, pair, [=] {
                (*sides)[i].IsCompleted = true;
                completeIfDry();
            });
        }
    });
}

Stream Stream::Transform(Step step) const
{
    return Create([source = *this, step = std::move(step)](const SinkPtr& out) {
        // `step` is copied here, so each subscription starts with the state the step was given at
        // first, such as the full count of `Take`.
        source.Connect(Sink::Feeding(out, step, Completes(out)));
    });
}

Stream Stream::AsUnit() const
{
    return Transform(Step::Of([](const void*, Sink& out) {
        const Unit unit;
        out.Next(&unit);
    }));
}

Stream Stream::Take(int count) const
{
    if (count <= 0)
        return Empty();
    return Transform(Step::Of([left = count](const void* value, Sink& out) mutable {
        if (left == 0) // the last value's handler has made the source deliver again
            return;
        // Counted and remembered before the call, because a nested delivery may lower `left`
        // further. In `Take(2)`, a second value sent from the first one's handler completes the
        // stream itself, and the outer call does not.
        const bool isLast = --left == 0;
        out.Next(value);
        if (isLast)
            out.Complete();
    }));
}

Stream Stream::TakeUntil(const Stream& stop) const
{
    return Create([source = *this, stop](const SinkPtr& out) {
        const auto complete = [](const void*, Sink& out) { out.Complete(); };
        // `stop` comes first: if it delivers at once, `out` is disposed and the source is never
        // connected. With no completion handler, a `stop` that ends without a value changes
        // nothing, but its error still fails `out`.
        Feed(stop, out, complete, nullptr);
        Feed(source, out, PassOn, Completes(out));
    });
}

Stream Stream::Skip(int count) const
{
    return Transform(Step::Of([left = count](const void* value, Sink& out) mutable {
        if (left > 0)
            --left;
        else
            out.Next(value);
    }));
}

Stream Stream::SkipCurrent() const
{
    return Create([source = *this](const SinkPtr& out) {
        // Turns true once the source's `Connect` has returned, which tells current values from
        // later ones. Completion is not held back.
        const auto isSubscribed = std::make_shared<bool>(false);
        const auto passLater = [isSubscribed](const void* value, Sink& out) {
            if (*isSubscribed)
                out.Next(value);
        };
        Feed(source, out, passLater, Completes(out));
        *isSubscribed = true;
    });
}

Stream Stream::Last(Copier copy) const
{
    return Create([source = *this, copy](const SinkPtr& out) {
        const auto last = std::make_shared<Box>();
        // Values may be locals of the sender, so one that must outlast the call is copied. An
        // empty box at the end means that there was none; an error discards the kept value.
        const auto keep = [last, copy](const void* value, Sink&) { *last = copy(value); };
        Feed(source, out, keep, [last, out] {
            if (*last)
                out->Next(last->get());
            out->Complete();
        });
    });
}

Stream Stream::Finally(Action action) const
{
    return Create([source = *this, action = std::move(action)](const SinkPtr& out) {
        const SinkPtr feeder = Sink::Feeding(out, Step::Of(PassOn), Completes(out));
        // Owned before connecting, so the action also runs for a stream that ends inside
        // `Connect`. As a sink disposes itself before it reports its end, the action runs before
        // `out` hears of completion or error.
        feeder->Own(Disposable::FromAction(action));
        source.Connect(feeder);
    });
}

Stream Stream::Catch(std::function<Stream(std::exception_ptr)> recover) const
{
    return Create([source = *this, recover = std::move(recover)](const SinkPtr& out) {
        const auto passOn = [out](const void* value, Sink&) { out->Next(value); };
        // Not made by `Feeding`, which would pass the error on to `out`. So `passOn` has to own
        // `out`, and the disposal with `out` is added by hand below. The replacement is an
        // ordinary feeder, whose own error does reach `out`.
        const auto feeder = std::make_shared<Sink>(Step::Of(passOn), Completes(out), [=](std::exception_ptr error) {
            Feed(recover(error), out, PassOn, Completes(out));
        });
        out->Own(Disposable::FromAction([weak = std::weak_ptr(feeder)] {
            if (const SinkPtr alive = weak.lock())
                alive->Dispose();
        }));
        source.Connect(feeder);
    });
}

Stream Stream::SwitchToLatest() const
{
    return Create([source = *this](const SinkPtr& out) {
        const Latest inner;
        const auto isSourceCompleted = std::make_shared<bool>(false);
        const Action completeIfDone = [=] {
            // Both ends are needed: the source may complete while the last inner stream goes on,
            // and an inner stream may end while the source can still bring another.
            if (*isSourceCompleted && !inner.IsActive())
                out->Complete();
        };
        const auto switchTo = [=](const void* stream, Sink&) {
            const SinkPtr feeder = Sink::Feeding(out, Step::Of(PassOn), completeIfDone);
            // Replaced before connecting, so the old stream is silent before the new one delivers,
            // and a new one that ends at once is the one that `IsActive` looks at.
            inner.Replace(feeder);
            static_cast<const Stream*>(stream)->Connect(feeder);
        };
        Feed(source, out, switchTo, [=] {
            *isSourceCompleted = true;
            completeIfDone();
        });
    });
}

Stream Stream::MergeAll() const
{
    return Create([source = *this](const SinkPtr& out) {
        // The 1 stands for the source itself. An inner stream raises it to 2 before it is
        // connected and lowers it to 1 when it completes; the source's own end then gives 0.
        const Feeders feeders(out, 1);
        const auto join = [=](const void* stream, Sink&) {
            feeders.Open();
            Feed(*static_cast<const Stream*>(stream), out, PassOn, feeders);
        };
        Feed(source, out, join, feeders);
    });
}

Stream Stream::Delay(const Stream& wait, Copier copy) const
{
    const auto delayed = [wait, copy](const void* value, Sink& out) {
        // Turns each value into a stream that delivers the copy when `wait` does. `MergeAll` runs
        // these side by side and holds completion back until they have completed too, while an
        // error passes without delay.
        const Stream later =
            wait.Transform(Step::Of([kept = copy(value)](const void*, Sink& out) { out.Next(kept.get()); }));
        out.Next(&later);
    };
    return Transform(Step::Of(delayed)).MergeAll();
}

Stream Stream::Timeout(const Stream& wait) const
{
    return Create([source = *this, wait](const SinkPtr& out) {
        const auto restart = [timer = Latest(), wait, out] {
            const auto fail = [](const void*, Sink& out) { out.Fail(std::make_exception_ptr(TimeoutError())); };
            // The new timer is fed before the old one is disposed. Copies of `restart` share one
            // `Latest`, so a value replaces the timer started on subscription.
            timer.Replace(Feed(wait, out, fail, nullptr));
        };
        restart();
        const auto passOn = [restart](const void* value, Sink& out) {
            restart();
            out.Next(value);
        };
        Feed(source, out, passOn, Completes(out));
    });
}

Stream Stream::Sample(const Stream& ticks, Copier copy) const
{
    return Create([source = *this, ticks, copy](const SinkPtr& out) {
        const auto latest = std::make_shared<Box>();
        const auto isCompleted = std::make_shared<bool>(false);
        const auto deliver = [=](const void*, Sink& out) {
            // Taking the value empties the box, so a tick without a new value delivers nothing: 1
            // and 2 before a tick give 2, and the next tick is silent.
            if (const Box value = std::exchange(*latest, nullptr))
                out.Next(value.get());
            if (*isCompleted)
                out.Complete();
        };
        const auto keep = [=](const void* value, Sink&) { *latest = copy(value); };
        Feed(ticks, out, deliver, nullptr);
        // Completion only sets the flag and waits for the next tick, so the last value is still
        // delivered.
        Feed(source, out, keep, [=] { *isCompleted = true; });
    });
}

Stream Stream::Batch(const Stream& wait, Copier copy) const
{
    return Create([source = *this, wait, copy](const SinkPtr& out) {
        const auto batch = std::make_shared<std::vector<Box>>();
        const Feeders feeders(out, 1);
        const auto deliver = [batch](const void*, Sink& out) {
            // The batch is emptied before delivery, so values that the handler causes start a new
            // batch with its own wait.
            const std::vector<Box> values = std::exchange(*batch, {});
            out.Next(&values);
        };
        const auto collect = [=](const void* value, Sink&) {
            batch->push_back(copy(value));
            // Only the first value of a batch starts a wait. It is counted as a feeder, so a
            // source that completes meanwhile does not end `out` before the wait does.
            if (batch->size() > 1)
                return;
            feeders.Open();
            Feed(wait, out, deliver, feeders);
        };
        Feed(source, out, collect, feeders);
    });
}
}
