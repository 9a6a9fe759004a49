/*
 * Keeps input, visibility and the top windows in step with the order of the layers. Adding or
 * removing a window, or a change in the state of one that is layered, runs `Update`, which walks
 * the collection from the top down. Setting a property may call subscribers that open or close
 * windows and so run `Update` again from within, which is why the walks and searches here allow
 * for a collection that changes under them.
 */
#include "Client/UI/Windows/WindowLayerManager.h"

namespace Game
{
namespace
{
/// They say something of the top window, so they must not be that themselves.
constexpr std::string_view TutorialOverlays[] = {"TutorialUIPointerWindow", "TutorialHintWindow",
                                                 "TutorialProgressTextWindow"};

/// Asks `find` again if subscribers that had yet to hear the value before changed the layers.
template <class T, class Find>
void SetFound(ReactiveProperty<T>& property, Find find)
{
    for (T found = find(); !(property.Value() == found); found = find())
        property.SetValue(found);
}
}

void WindowLayerManager::AddWindow(Window& window)
{
    // The present state is skipped, because `Update` runs right after the window is in the
    // collection.
    _windowCollection.Add(window,
                          window.State().SkipCurrent().Subscribe([this] { Update(); }).AddTo(_stateSubscriptions));
    Update();
}

void WindowLayerManager::RemoveWindow(Window& window)
{
    _windowCollection.Remove(window);
    Update();
}

/// From the top down. Each may end the others.
std::vector<WindowLease<>> WindowLayerManager::Windows() const
{
    // A copy, as ending a window takes it out of the collection and shifts the depths. The leases
    // of windows that ended meanwhile read as none.
    std::vector<WindowLease<>> windows;
    for (size_t depth = 0; depth < _windowCollection.Count(); ++depth)
        windows.emplace_back(_windowCollection.At(depth));
    return windows;
}

void WindowLayerManager::RemoveAllWindows()
{
    for (const WindowLease<>& window : Windows())
        if (window)
            window->Dispose();
}

void WindowLayerManager::LeaveWindows()
{
    for (const WindowLease<>& window : Windows())
        if (window && window->HasCloseButton())
            window.Close();
}

bool WindowLayerManager::IsWindowOpened(std::string_view windowName, bool includeClosing) const
{
    const WindowState latest = includeClosing ? WindowState::Closing : WindowState::Shown;
    // Relies on the order of the `WindowState` values: up to `Shown` takes in `Showing`, and up to
    // `Closing` leaves out only `Closed`.
    return static_cast<bool>(_windowCollection.FindTopDown(
        [&](const Window& window) { return window.WindowName() == windowName && window.State().Value() <= latest; }));
}

Ref<Window> WindowLayerManager::BackKeyWindow() const
{
    const Ref<Window> window = _windowCollection.FindTopDown(&Window::HasCloseButton);
    // The search does not go on below: if the uppermost window with a close button takes no input,
    // the key closes nothing.
    return window && window->IsInteractable() ? window : nullptr;
}

void WindowLayerManager::Update()
{
    ++_updateCount;
    UpdateInteractability();
    UpdateVisibility();
    UpdateTopWindow();
}

void WindowLayerManager::UpdateInteractability()
{
    bool isReachable = true;
    for (size_t depth = 0; depth < _windowCollection.Count(); ++depth)
    {
        const Ref<Window> window = _windowCollection.At(depth);
        if (!window)
            continue;
        // Only a window that is fully `Shown` takes input. A modal one blocks those below in every
        // state, so while it is still `Showing` neither it nor they react.
        window->SetInteractable(isReachable && window->State().Value() == WindowState::Shown);
        isReachable &= !window->IsModal();
    }
}

void WindowLayerManager::UpdateVisibility()
{
    const int update = _updateCount;
    bool isUncovered = true;
    // Stops once a subscriber to `IsVisible` has caused a nested `Update`, which has already
    // walked the new order; going on would write outdated values over its results.
    for (size_t depth = 0; depth < _windowCollection.Count() && update == _updateCount; ++depth)
    {
        const Ref<Window> window = _windowCollection.At(depth);
        if (!window)
            continue;
        window->SetVisible(isUncovered);
        // Covers the windows below only when `Shown`, so they can be seen behind it while it
        // animates in or out.
        isUncovered &= !(window->IsFullScreen() && window->State().Value() == WindowState::Shown);
    }
}

void WindowLayerManager::UpdateTopWindow()
{
    const auto isNoOverlay = [](const Window& window) {
        return std::ranges::count(TutorialOverlays, window.WindowName()) == 0;
    };
    SetFound(_topModalWindow, [&] { return _windowCollection.FindTopDown(&Window::IsModal); });
    SetFound(_topFullScreenWindow, [&] { return _windowCollection.FindTopDown(&Window::IsFullScreen); });
    SetFound(_topWindow, [&] { return _windowCollection.FindTopDown(isNoOverlay); });
    // Comes last, as it is worked out from the three properties above.
    SetFound(_isAnyWindowOpened,
             [&] { return _topModalWindow.Value() || _topFullScreenWindow.Value() || _topWindow.Value(); });
}
}
