#pragma once

#include "Engine/Reactive/Observable.h"

/// Ways to make a stream from values or from other streams. Those that follow a clock are in ClockStreams.h.
namespace Engine::Streams
{
template <class T = Unit>
Observable<T> Never()
{
    return {};
}

/// Completes at once.
template <class T = Unit>
Observable<T> Empty()
{
    return Observable<T>(Untyped::Stream::Empty());
}

/// Delivers one value inside `Subscribe` and completes.
template <class T = Unit>
Observable<T> Return(const T& value = T())
{
    return Observable<T>(Untyped::Stream::Return(Untyped::Copy<T>(&value)));
}

/// Calls `make` for each subscriber and follows the stream it returns.
template <class F>
auto Defer(F make)
{
    return Return().SwitchToLatest(std::move(make));
}

/// The values of all. Streams of different types merge into one of `Unit`: "any of these changed".
template <class T, class... Others>
auto Merge(const Observable<T>& first, const Observable<Others>&... others)
{
    const Observable<T> merged(Untyped::Stream::Merge({first.Core(), others.Core()...}));
    if constexpr ((std::is_same_v<T, Others> && ...))
        return merged;
    else
        return merged.AsUnit();
}

template <class T>
Observable<T> Merge(const std::vector<Observable<T>>& streams)
{
    std::vector<Untyped::Stream> cores;
    for (const Observable<T>& stream : streams)
        cores.push_back(stream.Core());
    return Observable<T>(Untyped::Stream::Merge(std::move(cores)));
}

/// `combine(a, b, ...)` of the latest values, at every value of any, once all have delivered.
template <class F, class... T>
auto CombineLatest(F combine, const Observable<T>&... streams)
{
    const Observable<Untyped::Box> latest(Untyped::Stream::CombineLatest({streams.Core()...}, {Untyped::Copy<T>...}));
    return latest.Map([combine](const Untyped::Box& first) mutable {
        return Untyped::CallWithBoxes<T...>(combine, &first, std::index_sequence_for<T...>());
    });
}
}
