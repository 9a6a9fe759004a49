#pragma once

#include "Engine/Reactive/Stream.h"
#include "Engine/Reactive/Unit.h"

#include <optional>
#include <type_traits>

namespace Engine
{
template <class T>
class Observable;

namespace Untyped
{
/// Calls a handler with the value, or without if it takes none.
template <class T, class F>
decltype(auto) Call(F& function, [[maybe_unused]] const void* value)
{
    if constexpr (requires(const T& typed) { function(typed); })
        return function(*static_cast<const T*>(value));
    else
        return function();
}

template <class T, class F>
using ResultOf = std::remove_cvref_t<decltype(Call<T>(std::declval<F&>(), nullptr))>;

template <class T>
const T& Unbox(const Box& box)
{
    return *static_cast<const T*>(box.get());
}

/// Calls a function with the values in an array of boxes.
template <class... T, class F, size_t... Index>
auto CallWithBoxes(F& function, const Box* boxes, std::index_sequence<Index...>)
{
    return function(Unbox<T>(boxes[Index])...);
}
}

template <class T>
struct ValuePair
{
    T Previous;
    T Current;
};

/// A stream of values, delivered on the main loop inside the call that causes them, in the order of subscription.
/// It is a cheap handle: pass and return it by value; properties and commands convert to it. Operators only describe a
/// new stream, nothing runs before `Subscribe`. Every function given here may take the value or no parameter.
/// More sources are in Streams.h and ClockStreams.h.
template <class T = Unit>
class Observable
{
public:
    using ValueType = T;

    /// Never delivers.
    Observable() = default;
    explicit Observable(const Untyped::Stream& stream) : _stream(stream) {}
    const Untyped::Stream& Core() const { return _stream; }

    /// Lasts until the handle is disposed, the stream ends or its source is destroyed. A handler may do anything, also
    /// end this or other subscriptions or destroy the source; its exception is logged and the others are still served.
    template <class F>
    [[nodiscard]] Disposable Subscribe(F onValue) const
    {
        return _stream.Subscribe(Handler(std::move(onValue)));
    }

    /// Without `onError`, an error of the stream is logged.
    template <class F>
    [[nodiscard]] Disposable Subscribe(F onValue, std::function<void()> onCompleted,
                                       Untyped::Stream::ErrorHandler onError = nullptr) const
    {
        return _stream.Subscribe(Handler(std::move(onValue)), std::move(onCompleted), std::move(onError));
    }

    template <class F>
    auto Map(F map) const
    {
        using Result = Untyped::ResultOf<T, F>;
        return Transform<Result>([map](const void* value, Untyped::Sink& out) mutable {
            const Result result = Untyped::Call<T>(map, value);
            Untyped::Emit(out, &result);
        });
    }

    Observable<Unit> AsUnit() const { return Observable<Unit>(_stream.AsUnit()); }

    template <class F>
    Observable Filter(F accepts) const
    {
        return Transform<T>([accepts](const void* value, Untyped::Sink& out) mutable {
            if (Untyped::Call<T>(accepts, value))
                Untyped::Emit(out, value);
        });
    }

    /// The values that equal `wanted`: `IsOpen().When(true)`.
    Observable When(T wanted) const
    {
        return Filter([wanted](const T& value) { return value == wanted; });
    }

    /// Drops a value that equals the one before.
    Observable SkipRepeats() const
    {
        return Filter([last = std::optional<T>()](const T& value) mutable {
            if (last && *last == value)
                return false;
            last.emplace(value);
            return true;
        });
    }

    /// Each value from the second on, with the one before it.
    auto Pairwise() const
    {
        return Transform<ValuePair<T>>([last = std::optional<T>()](const void* value, Untyped::Sink& out) mutable {
            const T& current = *static_cast<const T*>(value);
            if (std::optional<T> previous = std::exchange(last, std::optional<T>(current)))
            {
                const ValuePair<T> pair{std::move(*previous), current};
                Untyped::Emit(out, &pair);
            }
        });
    }

    /// Completes after the first value, or the first that is accepted.
    Observable First() const { return Take(1); }
    template <class F>
    Observable First(F accepts) const
    {
        return Filter(std::move(accepts)).Take(1);
    }

    Observable Take(int count) const { return Observable(_stream.Take(count)); }

    /// Completes instead of delivering the first value that is not accepted.
    template <class F>
    Observable TakeWhile(F accepts) const
    {
        return Transform<T>([accepts](const void* value, Untyped::Sink& out) mutable {
            Untyped::Call<T>(accepts, value) ? Untyped::Emit(out, value) : Untyped::Complete(out);
        });
    }

    /// Completes when `stop` delivers.
    template <class U>
    Observable TakeUntil(const Observable<U>& stop) const
    {
        return Observable(_stream.TakeUntil(stop.Core()));
    }

    Observable Skip(int count) const { return Observable(_stream.Skip(count)); }
    /// Drops what arrives inside `Subscribe`: the current value of a property.
    Observable SkipCurrent() const { return Observable(_stream.SkipCurrent()); }

    /// Delivers `first` inside `Subscribe`, then the stream's own values.
    Observable StartWith(const T& first = T()) const
    {
        return Observable(Untyped::Stream::Concat({Untyped::Stream::Return(Untyped::Copy<T>(&first)), _stream}));
    }

    /// The values of both; `Streams::Merge` takes more, and of different types.
    Observable Merge(const Observable& other) const
    {
        return Observable(Untyped::Stream::Merge({_stream, other._stream}));
    }
    /// Follows whichever of the two delivers or ends first.
    Observable Race(const Observable& other) const
    {
        return Observable(Untyped::Stream::Race({_stream, other._stream}));
    }
    /// Subscribes to `next` when this stream has completed.
    Observable Concat(const Observable& next) const
    {
        return Observable(Untyped::Stream::Concat({_stream, next._stream}));
    }

    /// `combine(mine, theirs)` at every value of either, once both have delivered. `Streams::CombineLatest` takes more.
    template <class U, class F>
    auto CombineLatest(const Observable<U>& other, F combine) const
    {
        const Observable<Untyped::Box> latest(
            Untyped::Stream::CombineLatest({_stream, other.Core()}, {Untyped::Copy<T>, Untyped::Copy<U>}));
        return latest.Map([combine](const auto& first) mutable {
            return combine(Untyped::Unbox<T>(first), Untyped::Unbox<U>((&first)[1]));
        });
    }

    /// `combine(mine, theirs)` of the first values of both, then of the second, and so on.
    template <class U, class F>
    auto Zip(const Observable<U>& other, F combine) const
    {
        const Observable<Untyped::Box> pairs(
            Untyped::Stream::Zip({_stream, other.Core()}, {Untyped::Copy<T>, Untyped::Copy<U>}));
        return pairs.Map([combine](const Untyped::Box& first) mutable {
            return Untyped::CallWithBoxes<T, U>(combine, &first, std::index_sequence_for<T, U>());
        });
    }

    /// After an error, follows the stream that `recover` returns for that `std::exception_ptr`.
    template <class F>
    Observable Catch(F recover) const
    {
        return Observable(_stream.Catch([recover](std::exception_ptr error) {
            return Observable(Untyped::Call<std::exception_ptr>(recover, &error)).Core();
        }));
    }

    /// Follows the stream that `select` returns for the latest value, and drops the one before.
    template <class F>
    auto SwitchToLatest(F select) const
    {
        return Selected<F>(Select(std::move(select)).SwitchToLatest());
    }

    /// Follows all the streams that `select` returns.
    template <class F>
    auto MergeMap(F select) const
    {
        return Selected<F>(Select(std::move(select)).MergeAll());
    }

    /// Once this stream has completed, follows the stream that `select` returns for its last value, if it had one.
    template <class F>
    auto ContinueWith(F select) const
    {
        return Observable(_stream.Last(Untyped::Copy<T>)).SwitchToLatest(std::move(select));
    }

    /// Runs `action` when a subscription ends, for whatever reason.
    Observable Finally(std::function<void()> action) const { return Observable(_stream.Finally(std::move(action))); }

    Observable Delay(float seconds, Clock clock = Clock::Game) const
    {
        return Observable(_stream.Delay(Untyped::Stream::After(seconds, clock), Untyped::Copy<T>));
    }

    Observable DelayFrames(int frames) const
    {
        return Observable(_stream.Delay(Untyped::Stream::AfterFrames(frames), Untyped::Copy<T>));
    }

    /// Fails with `TimeoutError` when `seconds` pass without a value.
    Observable Timeout(float seconds, Clock clock = Clock::Game) const
    {
        return Observable(_stream.Timeout(Untyped::Stream::After(seconds, clock)));
    }

    /// Gives the last value of each period that had any, at its end.
    Observable Sample(float seconds, Clock clock = Clock::Game) const
    {
        return Observable(_stream.Sample(Untyped::Stream::Every(seconds, clock), Untyped::Copy<T>));
    }

    /// Gives the last value of each frame that had any, at its end.
    Observable SampleAtEndOfFrame() const
    {
        return Batches().Map([](const auto& boxes) { return Untyped::Unbox<T>(boxes.back()); });
    }

    /// Gives a vector of all values of each frame that had any, at its end.
    auto BatchAtEndOfFrame() const
    {
        return Batches().Map([](const auto& boxes) {
            std::vector<T> values;
            for (const Untyped::Box& box : boxes)
                values.push_back(Untyped::Unbox<T>(box));
            return values;
        });
    }

protected:
    Untyped::Stream _stream;

private:
    template <class F>
    using Selected = Observable<typename Untyped::ResultOf<T, F>::ValueType>;

    template <class F>
    static Untyped::Step Handler(F onValue)
    {
        return Untyped::Step::Of([onValue = std::move(onValue)](const void* value, Untyped::Sink&) mutable {
            static_cast<void>(Untyped::Call<T>(onValue, value));
        });
    }

    template <class Result, class F>
    Observable<Result> Transform(F step) const
    {
        return Observable<Result>(_stream.Transform(Untyped::Step::Of(std::move(step))));
    }

    template <class F>
    Untyped::Stream Select(F select) const
    {
        return _stream.Transform(Untyped::Step::Of([select](const void* value, Untyped::Sink& out) mutable {
            const Untyped::Stream selected = Untyped::Call<T>(select, value).Core();
            Untyped::Emit(out, &selected);
        }));
    }

    auto Batches() const
    {
        return Observable<std::vector<Untyped::Box>>(_stream.Batch(Untyped::Stream::AtEndOfFrame(), Untyped::Copy<T>));
    }
};
}
