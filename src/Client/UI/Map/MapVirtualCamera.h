#pragma once

#include "Engine/Base/Rect.h"
#include "Engine/Reactive/ReactiveCommand.h"
#include "Runtime/Game.h"

namespace Game
{
/// The rectangle of a map's plane that is to be seen, and the eased way to another.
class MapVirtualCamera final : public Object
{
public:
    static constexpr float AutoScrollSeconds = 0.3f;

    Rect VisibleWorldRect() const { return _visibleWorldRect; }
    /// Fires when it has moved, but not for a new size alone.
    Observable<Rect> OnVisibleWorldRectChanged() const { return _onVisibleWorldRectChanged; }

    /// No wider and no higher than the map, at that ratio of width to height.
    void SetVisibleWorldWidth(float width, float aspectRatio, Vector2 mapSize);
    /// An eased scroll that is under way goes on, and overrules this.
    void SetCenterPosition(Vector2 point);
    void ScrollTo(Vector2 from, Vector2 to);
    void StopAutoScroll() { _scroll.Clear(); }

private:
    Rect _visibleWorldRect;
    ReactiveCommand<Rect> _onVisibleWorldRectChanged;
    DisposableGroup _scroll;
};
}
