#pragma once

#include "Client/UI/Windows/WindowPool.h"
#include "Shared/UserActiveState.h"

namespace Game
{
/// Opens windows and tells which are open. Windows that wait for another place do not count.
class IWindowManager
{
public:
    virtual const ReadOnlyProperty<Ref<Window>>& TopModalWindow() const = 0;
    virtual const ReadOnlyProperty<Ref<Window>>& TopFullScreenWindow() const = 0;
    /// The uppermost window, but never the tutorial's pointer.
    virtual const ReadOnlyProperty<Ref<Window>>& TopWindow() const = 0;
    /// Whether `TopModalWindow`, `TopFullScreenWindow` or `TopWindow` is set.
    virtual const ReadOnlyProperty<bool>& IsAnyWindowOpened() const = 0;

    /// Closes them from the top down, without animations.
    virtual void CloseAllWindowsImmediately() = 0;
    /// Closes those that the player could leave, which have a close button.
    virtual void LeaveWindows() = 0;

    template <class Factory>
    Factory GetFactory() const
    {
        Factory factory;
        factory.SetWindowPool(Pool());
        return factory;
    }

    /// `Show<SellBikeWindow>({.BikeId = 3})`
    template <class T>
    WindowLease<T> Show(typename T::Params inputParams = {}) const
    {
        return GetFactory<typename T::Factory>().Show(std::move(inputParams));
    }

    /// Whether a window of exactly that class is showing or shown.
    virtual bool IsWindowOpened(std::string_view windowName) const = 0;
    template <class T>
    bool IsWindowOpened() const
    {
        return IsWindowOpened(T::Desc.Name);
    }

    /// Lets the player's place decide which windows are seen.
    [[nodiscard]] virtual Disposable SubscribeToUserActiveState(const Observable<UserActiveState>& userActiveState) = 0;

protected:
    ~IWindowManager() = default;

    virtual Ref<WindowPool> Pool() const = 0;
};
}
