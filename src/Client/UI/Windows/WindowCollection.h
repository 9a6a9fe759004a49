#pragma once

#include "Client/UI/Windows/Window.h"

namespace Game
{
/// The windows in the layers, in the order in which they lie over each other.
class WindowCollection
{
public:
    /// Lays the window on top of its layer and gives it its sorting order. `subscription` ends when it is removed.
    void Add(Window& window, Disposable subscription);
    /// The others keep their orders.
    void Remove(Window& window);

    size_t Count() const { return _topDown.size(); }
    /// 0 is the uppermost. None for a window that was destroyed under the manager's hands.
    Ref<Window> At(size_t depth) const { return _topDown[depth].Window; }
    Ref<Window> FindTopDown(const std::function<bool(const Window&)>& matches) const;

private:
    struct Entry
    {
        Ref<Game::Window> Window;
        WindowLayer Layer;
        int Order;
        Disposable Subscription;
    };

    std::vector<Entry> _topDown;
};
}
