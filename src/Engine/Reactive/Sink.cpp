/*
 * Links sinks into a chain and ends it. Values, completion and errors go from a feeder down to its
 * `out`; disposal goes the other way, from a sink to its feeders. `Complete` and `Fail` dispose
 * first and call their handler afterwards, so a sink ends only once and ignores later values.
 */
#include "Engine/Reactive/Sink.h"

#include "Engine/Reactive/Subscribers.h"

namespace Engine::Untyped
{
Box MakeBox(void* value, void (*destroy)(void*))
{
    return Box(value, destroy);
}

// The state is cloned, so subscriptions that copy one step do not share its counters.
Step::Step(const Step& other)
    : _call(other._call), _state(other._clone(other._state)), _clone(other._clone), _destroy(other._destroy)
{
}

Step::Step(Step&& other) noexcept
    : _call(other._call), _state(std::exchange(other._state, nullptr)), _clone(other._clone), _destroy(other._destroy)
{
}

Step::~Step()
{
    if (_state)
        _destroy(_state);
}

void Emit(Sink& out, const void* value)
{
    out.Next(value);
}

void Complete(Sink& out)
{
    out.Complete();
}

Sink::Sink(Step onValue, std::function<void()> onCompleted, Stream::ErrorHandler onError)
    : _onValue(std::move(onValue)), _onCompleted(std::move(onCompleted)), _onError(std::move(onError))
{
}

SinkPtr Sink::Feeding(const SinkPtr& out, Step onValue, std::function<void()> onCompleted)
{
    const auto passOn = [out = out.get()](std::exception_ptr error) { out->Fail(std::move(error)); };
    auto feeder = std::make_shared<Sink>(std::move(onValue), std::move(onCompleted), passOn);
    feeder->_out = out.get();
    feeder->_ownedOut = out;
    // A disposed `out` will not dispose feeders added later, so this one starts disposed and
    // `Stream::Connect` skips it.
    if (out->_isDisposed)
    {
        feeder->Dispose();
        return feeder;
    }
    // Without this, an `out` that outlives many feeders, as in `SwitchToLatest`, would keep an
    // entry for each.
    std::erase_if(out->_feeders, [](const std::weak_ptr<Sink>& old) { return old.expired(); });
    out->_feeders.push_back(feeder);
    return feeder;
}

void Sink::Complete()
{
    if (_isDisposed)
        return;
    Dispose();
    if (_onCompleted)
        LogSink::Guard(_onCompleted);
}

void Sink::Fail(std::exception_ptr error)
{
    if (_isDisposed)
        return;
    Dispose();
    LogSink::Guard([&] { _onError ? _onError(error) : std::rethrow_exception(error); });
}

void Sink::Dispose()
{
    if (std::exchange(_isDisposed, true))
        return;
    if (_list)
        _list->Remove(*this);
    // The list is moved out first, so nothing that a feeder's disposal runs can change it during
    // the loop.
    for (const std::weak_ptr<Sink>& feeder : std::exchange(_feeders, {}))
    {
        if (const SinkPtr alive = feeder.lock())
            alive->Dispose();
    }
    LogSink::Guard([this] { _resources.Dispose(); });
}
}
