#pragma once

#include "Client/UI/Windows/Window.h"
#include "Engine/Reactive/Streams.h"

namespace Game
{
/// Holds one showing of a window. It reads as none once that has ended, also while the same object is shown again for
/// someone else; keep this, never a pointer or a `Ref`.
template <class T = Window>
class WindowLease
{
public:
    WindowLease() = default;
    /// Leases the window for its present showing.
    explicit WindowLease(Ref<T> window) : _window(window), _serial(window ? window->ShowingSerial() : 0) {}
    template <std::derived_from<T> U>
    WindowLease(const WindowLease<U>& other) : WindowLease(other.Get())
    {
    }

    Ref<T> Get() const { return _window && _window->ShowingSerial() == _serial ? _window : nullptr; }
    explicit operator bool() const { return static_cast<bool>(Get()); }
    /// Throws once the showing has ended.
    T* operator->() const { return Get().operator->(); }

    // Safe at any time.

    /// Fires once, when the showing ends; at once if it has.
    Observable<Unit> OnClosed() const { return *this ? _window->OnClosed() : Streams::Return(Unit()); }
    Task<> Close() const { return *this ? _window->Close() : Task<>(); }
    /// Has the showing end with `group` at the latest.
    WindowLease AddTo(DisposableGroup& group) const
    {
        if (*this)
            group.Add(_window->AsDisposable());
        return *this;
    }

private:
    Ref<T> _window;
    int _serial = 0;
};
}
