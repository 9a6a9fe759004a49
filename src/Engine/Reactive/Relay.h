#pragma once

#include "Engine/Reactive/ReactiveCommand.h"
#include "Engine/Reactive/ReactiveProperty.h"

namespace Engine
{
/// Passes on what a source delivers. The source can be replaced while the subscribers stay. It is a property, which
/// keeps the last value; `Relay<T, ReactiveCommand>` passes on events.
template <class T, template <class> class Outlet = ReactiveProperty>
class Relay : public Outlet<T>
{
public:
    /// Lets go of the source before.
    void Follow(const Observable<T>& source)
    {
        Unfollow();
        _source = source.Subscribe([this](const T& value) {
            if constexpr (std::is_same_v<Outlet<T>, ReactiveProperty<T>>)
                this->SetValue(value);
            else
                this->Execute(value);
        });
    }

    void Unfollow() { _source.Clear(); }

private:
    DisposableSlot _source;
};
}
