#pragma once

#include "Engine/Reactive/Observable.h"
#include "Engine/Reactive/Subject.h"

namespace Engine
{
/// An event: subscribers hear every `Execute` after they subscribed. Hand it out as `Observable<T>`.
/// Destroying it drops the subscribers without a call.
template <class T = Unit>
class ReactiveCommand : public Observable<T>
{
public:
    /// Takes a copy, because a handler may change or destroy the original.
    void Execute(T value) { _subject.Publish(&value); }
    void Execute()
        requires std::is_same_v<T, Unit>
    {
        Execute(T());
    }

    /// Completes the stream for good.
    void Dispose() { _subject.Complete(); }
    bool IsDisposed() const { return _subject.IsCompleted(); }
    int SubscriberCount() const { return _subject.SubscriberCount(); }

private:
    Untyped::Subject _subject{this->_stream};
};
}
