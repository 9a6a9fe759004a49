#pragma once

#include "Engine/Base/LogSink.h"
#include "Engine/Reactive/Stream.h"

namespace Engine::Untyped
{
/// Where a stream's values come from.
class Source
{
public:
    virtual ~Source() = default;
    virtual void Connect(const SinkPtr& sink) = 0;
};

class Subscribers;

/// One link of a subscription. Each link is owned by the one that feeds it, which also keeps it alive during a call,
/// and knows its feeders only weakly: a chain is freed with its source or when it is disposed.
class Sink final : public Disposable::Target
{
public:
    /// Without `onError`, an error is logged.
    Sink(Step onValue, std::function<void()> onCompleted, Stream::ErrorHandler onError);

    /// A link that feeds `out`, passes errors on to it and is disposed with it.
    static SinkPtr Feeding(const SinkPtr& out, Step onValue, std::function<void()> onCompleted);

    /// A handler's exception is logged and harms neither the sender nor the other subscribers.
    void Next(const void* value)
    {
        if (_isDisposed)
            return;
        try
        {
            _onValue(value, *_out);
        }
        catch (...)
        {
            LogSink::CurrentException();
        }
    }
    void Complete();
    void Fail(std::exception_ptr error);

    /// Ends `resource` with this link.
    void Own(Disposable resource) { _resources.Add(std::move(resource)); }
    void Dispose() override;
    bool IsDisposed() const override { return _isDisposed; }

private:
    friend class Subscribers;

    bool _isDisposed = false;
    Step _onValue;
    Sink* _out = this; ///< the next link; the last one has none and names itself
    SinkPtr _ownedOut;
    std::function<void()> _onCompleted;
    Stream::ErrorHandler _onError;
    std::vector<std::weak_ptr<Sink>> _feeders;
    DisposableGroup _resources;
    Subscribers* _list = nullptr;
    size_t _placeInList = 0;
};
}
