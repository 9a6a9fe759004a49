#pragma once

#include "Client/UI/Windows/WindowCollection.h"
#include "Client/UI/Windows/WindowLease.h"

namespace Game
{
/// Decides from the order of the windows which of them take input and which are drawn, anew whenever one comes, goes or
/// changes its state.
class WindowLayerManager
{
public:
    void AddWindow(Window& window);
    void RemoveWindow(Window& window);
    /// Disposes them from the top down.
    void RemoveAllWindows();
    /// Closes those that have a close button.
    void LeaveWindows();

    bool IsWindowOpened(std::string_view windowName, bool includeClosing) const;
    /// The window whose close button the back key stands for: the uppermost that has one, if it takes input.
    Ref<Window> BackKeyWindow() const;

    const ReadOnlyProperty<Ref<Window>>& TopWindow() const { return _topWindow; }
    const ReadOnlyProperty<Ref<Window>>& TopModalWindow() const { return _topModalWindow; }
    const ReadOnlyProperty<Ref<Window>>& TopFullScreenWindow() const { return _topFullScreenWindow; }
    const ReadOnlyProperty<bool>& IsAnyWindowOpened() const { return _isAnyWindowOpened; }

private:
    std::vector<WindowLease<>> Windows() const;
    void Update();
    void UpdateInteractability();
    void UpdateVisibility();
    void UpdateTopWindow();

    WindowCollection _windowCollection;
    /// Tells a walk that a subscriber has changed the layers under it.
    int _updateCount = 0;
    ReactiveProperty<Ref<Window>> _topWindow;
    ReactiveProperty<Ref<Window>> _topModalWindow;
    ReactiveProperty<Ref<Window>> _topFullScreenWindow;
    ReactiveProperty<bool> _isAnyWindowOpened;
    DisposableGroup _stateSubscriptions;
};
}
