#include "Engine/Canvas/ScrollBar.h"

#include "Engine/Base/Time.h"
#include "Engine/Canvas/Canvas.h"
#include "Engine/Canvas/ScrollView.h"

namespace Engine
{
DESCRIBE_TYPE(ScrollBar, Control, FIELD(_timeHideScrollbar));

namespace
{
/// 0 at the lower or left end of the rectangle and 1 at the other; beyond them it goes on.
float FractionAlong(const UiRect& rect, int axis, Vector2 screenPoint)
{
    const Rect area = rect.LocalRect();
    return (rect.ScreenToLocal(screenPoint) - area.Min())[axis] / area.Size()[axis];
}
}

void ScrollBar::OnEnabled()
{
    Control::OnEnabled();
    _lastPlace.reset();
    _secondsAtRest = _timeHideScrollbar;
}

void ScrollBar::OnPointerDown(const PointerEvent& event)
{
    Control::OnPointerDown(event);
    _held = IsInteractable() ? ShowingView() : nullptr;
    if (!_held)
        return;
    const float onThumb = FractionAlong(*_held->Thumb(), _held->ThumbAxis(), event.Position);
    _grip = onThumb >= 0 && onThumb <= 1 ? onThumb : 0.5f;
    // To the view it is a drag like any other: it cuts into a jump, and snapping waits for its end.
    _held->OnDragBegun(event);
    OnDragged(event);
}

void ScrollBar::OnPointerUp(const PointerEvent& event)
{
    Control::OnPointerUp(event);
    if (const Ref<ScrollView> view = std::exchange(_held, nullptr))
        view->OnDragEnded(event);
}

void ScrollBar::OnDragged(const PointerEvent& event)
{
    if (!_held)
        return;
    const UiRect& thumb = *_held->Thumb();
    const int axis = _held->ThumbAxis();
    const float length = (thumb.GetAnchors().Max - thumb.GetAnchors().Min)[axis];
    const float start = FractionAlong(*thumb.ParentRect(), axis, event.Position) - _grip * length;
    _held->SetNormalizedPosition(axis, Math::InverseLerp(0, 1 - length, start));
}

void ScrollBar::OnLateFrame()
{
    const ScrollView* view = ShowingView();
    if (Graphic* area = GetSceneObject().Find<Graphic>())
        area->SetTouchTarget(view != nullptr);
    if (view && _timeHideScrollbar > 0)
        FadeAtRest(*view);
}

void ScrollBar::FadeAtRest(const ScrollView& view)
{
    constexpr float FadeSeconds = 0.25f;
    const Vector2 place = view.Content()->AnchoredPosition();
    const bool isScrolled = std::exchange(_lastPlace, place).value_or(place) != place;
    const bool isInUse = isScrolled || IsHovered() || IsPressed();
    _secondsAtRest = isInUse ? 0 : _secondsAtRest + Time::UnscaledDelta();
    const float goal = _secondsAtRest < _timeHideScrollbar ? 1 : 0;
    if (CanvasGroup* look = view.Thumb()->GetSceneObject().Find<CanvasGroup>())
        look->SetAlpha(Math::MoveTowards(look->Alpha(), goal, Time::UnscaledDelta() / FadeSeconds));
}

ScrollView* ScrollBar::ShowingView() const
{
    ScrollView* view = GetSceneObject().FindAbove<ScrollView>();
    return view && view->Thumb() && view->Thumb()->GetSceneObject().IsActive() ? view : nullptr;
}
}
