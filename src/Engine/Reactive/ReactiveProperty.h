#pragma once

#include "Engine/Reactive/Observable.h"
#include "Engine/Reactive/Subject.h"

namespace Engine
{
/// What others see of a `ReactiveProperty`; hand it out as `const ReadOnlyProperty<T>&`.
/// A new subscriber gets the current value at once (`SkipCurrent` leaves it out), then every change.
template <class T>
class ReadOnlyProperty : public Observable<T>
{
public:
    const T& Value() const { return _value; }
    int SubscriberCount() const { return _subject.SubscriberCount(); }

protected:
    explicit ReadOnlyProperty(T value) : _value(std::move(value)) {}
    ~ReadOnlyProperty() = default;

    T _value;
    Untyped::Subject _subject{this->_stream, &_value, Untyped::Copy<T>};
};

/// A value that tells its subscribers when it changes. If a handler sets it again, the remaining subscribers first
/// hear the value before: all hear all values, in their order. Destroying it drops the subscribers without a call.
template <class T>
class ReactiveProperty : public ReadOnlyProperty<T>
{
public:
    ReactiveProperty() : ReadOnlyProperty<T>(T()) {}
    ReactiveProperty(T value) : ReadOnlyProperty<T>(std::move(value)) {}

    /// Notifies if the value differs; always, if `T` cannot be compared.
    void SetValue(T value)
    {
        if (!IsCurrent(value) && this->_subject.FinishDelivery() && !IsCurrent(value))
            Publish(value);
    }

    /// Notifies also if the value is the same.
    void SetValueAndNotify(T value)
    {
        if (this->_subject.FinishDelivery())
            Publish(value);
    }

    /// Completes the stream for good; the value can still be read and set.
    void Dispose() { this->_subject.Complete(); }

private:
    bool IsCurrent([[maybe_unused]] const T& value) const
    {
        if constexpr (requires { value == value; })
            return this->_value == value;
        else
            return false;
    }

    /// Subscribers get the caller's copy, which outlasts whatever they do to the property.
    void Publish(const T& value)
    {
        [[maybe_unused]] const T previous = std::exchange(this->_value, value); // its destructor may run any code
        this->_subject.Publish(&value);
    }
};
}
