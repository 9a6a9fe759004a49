/*
 * Keeps the visible rectangle of a map and moves its centre, at once or by a tween that calls
 * SetCenterPosition in steps. Observers are told of each move.
 */
#include "Client/UI/Map/MapVirtualCamera.h"

#include "Engine/Tween/Tweens.h"

namespace Game
{
void MapVirtualCamera::SetVisibleWorldWidth(float width, float aspectRatio, Vector2 mapSize)
{
    // With a ratio of 2, a map of 1000 by 300 limits a width of 800 to 300 * 2 = 600, and the
    // height becomes 300.
    _visibleWorldRect.Width = std::min({width, mapSize.X, mapSize.Y * aspectRatio});
    _visibleWorldRect.Height = _visibleWorldRect.Width / aspectRatio;
}

void MapVirtualCamera::SetCenterPosition(Vector2 point)
{
    _visibleWorldRect = Rect::FromMinSize(point - _visibleWorldRect.Size() / 2, _visibleWorldRect.Size());
    _onVisibleWorldRectChanged.Execute(_visibleWorldRect);
}

void MapVirtualCamera::ScrollTo(Vector2 from, Vector2 to)
{
    // Two tweens at once would both set the centre.
    StopAutoScroll();
    SetCenterPosition(from);
    const TweenProperty<float> share{[] { return 0.0f; },
                                     [this, from, to](float gone) { SetCenterPosition(Lerp(from, to, gone)); }, this};
    Tweens::To(share, 1.0f, AutoScrollSeconds).SetEase(Ease::InOutSine).SetUnscaledTime().AddTo(_scroll);
}
}
