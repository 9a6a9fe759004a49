/*
 * Keeps the windows sorted from the top down and derives each sorting order from the layer and the
 * window beneath.
 */
#include "Client/UI/Windows/WindowCollection.h"

#include "Runtime/Log.h"

namespace Game
{
void WindowCollection::Add(Window& window, Disposable subscription)
{
    const WindowLayer layer = window.Layer();
    // Stops at the first window of the same or a lower layer, so the newcomer lies on top of its
    // own layer. With 1000 and 1001 taken in `Default`, it gets 1002; the first in `InputBlocker`
    // gets 2900.
    const auto below = std::ranges::find_if(_topDown, [layer](const Entry& entry) { return entry.Layer <= layer; });
    const bool isFirstOfLayer = below == _topDown.end() || below->Layer != layer;
    const int order = isFirstOfLayer ? static_cast<int>(layer) : below->Order + 1;
    _topDown.insert(below, {&window, layer, order, std::move(subscription)});
    window.SetSortingLayer(order);
}

void WindowCollection::Remove(Window& window)
{
    const auto entry = std::ranges::find(_topDown, Ref(&window), &Entry::Window);
    if (entry == _topDown.end())
        return Log::Error(Format("Tried to remove not added window '{0}'", window.WindowName()));
    entry->Subscription.Dispose();
    _topDown.erase(entry);
}

Ref<Window> WindowCollection::FindTopDown(const std::function<bool(const Window&)>& matches) const
{
    for (const Entry& entry : _topDown)
        if (entry.Window && matches(*entry.Window))
            return entry.Window;
    return nullptr;
}
}
