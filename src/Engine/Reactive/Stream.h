#pragma once

#include "Engine/Base/Disposable.h"

#include <array>
#include <exception>
#include <memory>
#include <stdexcept>
#include <utility>
#include <vector>

namespace Engine
{
enum class Clock : uint8_t
{
    Game, ///< scaled; stands still in a pause
    Real,
};

/// The error of a stream or task that did not deliver in time.
class TimeoutError : public std::runtime_error
{
public:
    TimeoutError() : std::runtime_error("The operation timed out") {}
};
}

/// The compiled core under `Observable<T>`: values pass through it as untyped pointers. Game code has no use for it.
namespace Engine::Untyped
{
class Sink;
class Source;
using SinkPtr = std::shared_ptr<Sink>;

/// A copy of a value that is kept for later.
using Box = std::shared_ptr<void>;
using Copier = Box (*)(const void* value);
Box MakeBox(void* value, void (*destroy)(void*));

template <class T>
void Delete(void* value)
{
    delete static_cast<T*>(value);
}

template <class T>
Box Copy(const void* value)
{
    return MakeBox(new T(*static_cast<const T*>(value)), Delete<T>);
}

/// A callable `(const void* value, Sink& out)`. Unlike `std::function` it costs next to nothing to compile.
class Step
{
public:
    template <class F>
    static Step Of(F function)
    {
        Step step;
        step._state = new F(std::move(function));
        step._call = [](void* state, const void* value, Sink& out) { (*static_cast<F*>(state))(value, out); };
        step._clone = [](const void* state) -> void* { return new F(*static_cast<const F*>(state)); };
        step._destroy = Delete<F>;
        return step;
    }

    Step(const Step& other);
    Step(Step&& other) noexcept;
    Step& operator=(const Step&) = delete;
    ~Step();

    void operator()(const void* value, Sink& out) const { _call(_state, value, out); }

private:
    Step() = default;

    void (*_call)(void*, const void*, Sink&) = nullptr;
    void* _state = nullptr;
    void* (*_clone)(const void*) = nullptr;
    void (*_destroy)(void*) = nullptr;
};

/// How a step hands on a value, or ends its stream.
void Emit(Sink& out, const void* value);
void Complete(Sink& out);

/// See the operators of the same names in `Observable` and `Streams`.
class Stream
{
public:
    using ErrorHandler = std::function<void(std::exception_ptr)>;

    /// Never delivers and never ends.
    Stream();
    explicit Stream(std::shared_ptr<Source> source);
    Stream(const Stream&);
    Stream& operator=(const Stream&);
    ~Stream();

    /// `connect` runs for each subscriber.
    static Stream Create(std::function<void(const SinkPtr&)> connect);
    void Connect(const SinkPtr& sink) const;
    Disposable Subscribe(Step onValue) const;
    Disposable Subscribe(Step onValue, std::function<void()> onCompleted, ErrorHandler onError) const;

    static Stream Empty();
    static Stream Return(Box value);
    static Stream Merge(std::vector<Stream> streams);
    static Stream Race(std::vector<Stream> streams);
    static Stream Concat(std::vector<Stream> streams);
    /// Delivers an array of boxes, one for each stream.
    static Stream CombineLatest(std::vector<Stream> streams, std::vector<Copier> copiers);
    /// Delivers an array of two boxes.
    static Stream Zip(std::array<Stream, 2> streams, std::array<Copier, 2> copiers);

    /// Each subscription runs its own copy of `step`, so a step may keep state.
    Stream Transform(Step step) const;
    Stream AsUnit() const;
    Stream Take(int count) const;
    Stream TakeUntil(const Stream& stop) const;
    Stream Skip(int count) const;
    Stream SkipCurrent() const;
    Stream Last(Copier copy) const;
    Stream Finally(std::function<void()> action) const;
    Stream Catch(std::function<Stream(std::exception_ptr)> recover) const;

    /// For a stream whose values are streams, as `MergeAll` is too.
    Stream SwitchToLatest() const;
    Stream MergeAll() const;

    /// Holds each value back until a new subscription to `wait` delivers.
    Stream Delay(const Stream& wait, Copier copy) const;
    Stream Timeout(const Stream& wait) const;
    Stream Sample(const Stream& ticks, Copier copy) const;
    /// Delivers a `std::vector<Box>` when `wait`, subscribed to at the first value of a batch, delivers.
    Stream Batch(const Stream& wait, Copier copy) const;

    /// Streams of `Unit`, made in ClockStreams.cpp.
    static Stream After(float seconds, Clock clock);
    static Stream Every(float seconds, Clock clock);
    static Stream AfterFrames(int frames);
    static Stream AtEndOfFrame();

private:
    std::shared_ptr<Source> _source;
};
}
