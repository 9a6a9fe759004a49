#include "Engine/Canvas/ScrollView.h"

#include "Engine/Base/Time.h"

namespace Engine
{
namespace
{
// Each is the time in which about two thirds of the way are gone.
constexpr float GlideSeconds = 0.45f;
constexpr float SpringSeconds = 0.08f;
constexpr float WheelSeconds = 0.06f;
constexpr float VelocitySmoothingSeconds = 0.05f;

/// Units per second below which the content stops.
constexpr float RestingSpeed = 5;
/// Units below which a remaining way is gone at once.
constexpr float NegligibleWay = 0.05f;
constexpr float UnitsPerNotch = 110;
/// Pulled beyond its end by this many units, the content follows the pointer at half its first pace.
constexpr float PullSoftness = 60;
constexpr float ShortestThumb = 0.08f;

float ShareGone(float seconds, float timeConstant)
{
    return 1 - std::exp(-seconds / timeConstant);
}
}

DESCRIBE_TYPE(ScrollView, UiElement, FIELD(_content), FIELD(_horizontal), FIELD(_vertical), FIELD(_elastic),
              FIELD(_inertia), FIELD(_thumb));

void ScrollView::OnLoaded()
{
    UiElement::OnLoaded();
    if (!_content && !GetSceneObject().Children().empty())
        _content = &UiRect::Of(*GetSceneObject().Children()[0]);
}

Vector2 ScrollView::NormalizedPosition() const
{
    // Content that needs no scrolling is at its start: left, and up.
    Vector2 position{0, 1};
    const Vector2 range = Range();
    for (int axis = 0; axis < 2; ++axis)
        if (range[axis] > NegligibleWay)
            position[axis] = (View().LocalRect().Min() - ContentBounds().Min())[axis] / range[axis];
    return position;
}

void ScrollView::SetNormalizedPosition(int axis, float fraction)
{
    StopMovement();
    if (!std::isfinite(fraction))
        return;
    Vector2 way;
    way[axis] = (NormalizedPosition()[axis] - fraction) * Range()[axis];
    Move(way);
}

void ScrollView::StopMovement()
{
    _velocity = {};
    _wheelRest = {};
}

bool ScrollView::WantsDrag(Vector2 movement) const
{
    const int axis = std::abs(movement.X) > std::abs(movement.Y) ? 0 : 1;
    if (Scrolls(axis))
        return true;
    // A drag across the view is left to an outer one that scrolls that way.
    const SceneObject* parent = GetSceneObject().Parent();
    const ScrollView* outer = parent ? parent->FindAbove<ScrollView>() : nullptr;
    return !outer || !outer->IsRunning() || !outer->Scrolls(axis);
}

void ScrollView::OnGrabbed(const PointerEvent&)
{
    StopMovement();
}

void ScrollView::OnDragBegun(const PointerEvent& event)
{
    if (!_dragPointer && _content)
        _dragPointer = event.PointerId;
}

void ScrollView::OnDragged(const PointerEvent& event)
{
    if (_dragPointer != event.PointerId)
        return;
    Vector2 way = View().ScreenToLocal(event.Position) - View().ScreenToLocal(event.Position - event.Delta);
    Move(way);
    _draggedThisFrame += way;

    const Vector2 overshoot = Overshoot();
    Vector2 heldBack = overshoot;
    for (int axis = 0; axis < 2 && _elastic; ++axis)
    {
        // Only the part of this step that led further beyond the end is slowed.
        const float beyond = std::abs(overshoot[axis]);
        const float further = way[axis] * overshoot[axis] < 0 ? std::min(std::abs(way[axis]), beyond) : 0;
        const float pace = PullSoftness / (2 * (PullSoftness + beyond));
        heldBack[axis] = Math::Sign(overshoot[axis]) * further * (1 - pace);
    }
    Move(heldBack);
}

void ScrollView::OnDragEnded(const PointerEvent& event)
{
    if (_dragPointer != event.PointerId)
        return;
    _dragPointer.reset();
    if (!_inertia)
        _velocity = {};
}

void ScrollView::OnWheel(const PointerEvent&, float notches)
{
    _velocity = {};
    _wheelRest += (Scrolls(1) ? Vector2::Down : Vector2::Right) * notches * UnitsPerNotch;
}

void ScrollView::OnDisabled()
{
    UiElement::OnDisabled();
    _dragPointer.reset();
    StopMovement();
}

UiRect& ScrollView::View() const
{
    UiRect* parent = _content ? _content->ParentRect() : nullptr;
    return parent ? *parent : GetRect();
}

void ScrollView::OnLateFrame()
{
    if (const float seconds = Time::UnscaledDelta(); _content && seconds > 0)
    {
        if (IsDragged())
            FollowDrag(seconds);
        else
            Glide(seconds);
        PlayWheel(seconds);
    }
    AfterMovement();
    if (!_content)
        return;

    ShowThumb();
    if (std::exchange(_toldBounds, ContentBounds()) != ContentBounds())
        _changed.Execute(NormalizedPosition());
}

bool ScrollView::Scrolls(int axis) const
{
    return axis == 0 ? _horizontal : _vertical.value_or(!_horizontal);
}

Rect ScrollView::ContentBounds() const
{
    const Transform& transform = _content->GetTransform();
    const Vector2 scale = transform.LocalScale().XY();
    const Rect local = _content->LocalRect();
    return Rect::FromMinSize(transform.LocalPosition().XY() + Scale(local.Min(), scale), Scale(local.Size(), scale));
}

Vector2 ScrollView::Range() const
{
    return _content ? Max(ContentBounds().Size() - View().Size(), Vector2::Zero) : Vector2::Zero;
}

Vector2 ScrollView::Overshoot() const
{
    // Content that is smaller than the view counts as grown to its size, away from its pivot.
    const Rect view = View().LocalRect();
    const Rect bounds = ContentBounds();
    const Vector2 lacking = Max(view.Size() - bounds.Size(), Vector2::Zero);
    const Rect content = Rect::FromMinSize(bounds.Min() - Scale(lacking, _content->Pivot()), bounds.Size() + lacking);
    return Min(view.Min() - content.Min(), Vector2::Zero) + Max(view.Max() - content.Max(), Vector2::Zero);
}

void ScrollView::Move(Vector2 distance)
{
    const Vector2 allowed{Scrolls(0) ? distance.X : 0, Scrolls(1) ? distance.Y : 0};
    if (_content)
        _content->SetAnchoredPosition(_content->AnchoredPosition() + allowed);
}

void ScrollView::FollowDrag(float seconds)
{
    const Vector2 way = std::exchange(_draggedThisFrame, {});
    const Vector2 speed{Scrolls(0) ? way.X / seconds : 0, Scrolls(1) ? way.Y / seconds : 0};
    _velocity = Lerp(_velocity, speed, ShareGone(seconds, VelocitySmoothingSeconds));
}

void ScrollView::Glide(float seconds)
{
    _draggedThisFrame = {};
    Move(_velocity * seconds);
    Vector2 back = Overshoot();
    for (int axis = 0; axis < 2; ++axis)
    {
        const bool isBeyond = std::abs(back[axis]) > NegligibleWay;
        _velocity[axis] *= 1 - ShareGone(seconds, isBeyond ? SpringSeconds / 2 : GlideSeconds);
        if (std::abs(_velocity[axis]) < RestingSpeed || (isBeyond && !_elastic))
            _velocity[axis] = 0;
        // In a long list the last steps of the spring are finer than a position can tell.
        const float step = std::max(std::abs(back[axis]) * ShareGone(seconds, SpringSeconds), NegligibleWay);
        back[axis] = !isBeyond ? 0 : _elastic ? Math::Sign(back[axis]) * step : back[axis];
    }
    Move(back);
}

Vector2 ScrollView::RestOfWay(float speed) const
{
    return _wheelRest + _velocity.Normalized() * std::max(_velocity.Length() - speed, 0.0f) * GlideSeconds;
}

void ScrollView::PlayWheel(float seconds)
{
    if (!IsWheeling())
        return;
    const Vector2 step = _wheelRest * (_wheelRest.Length() < 1 ? 1 : ShareGone(seconds, WheelSeconds));
    _wheelRest -= step;
    Move(step);
    if (const Vector2 overshoot = Overshoot(); Dot(overshoot, step) < 0)
    {
        Move(overshoot);
        _wheelRest = {};
    }
}

void ScrollView::ShowThumb()
{
    if (!_thumb)
        return;
    const int axis = ThumbAxis();
    const float range = Range()[axis];
    _thumb->GetSceneObject().SetActive(range > NegligibleWay);
    if (range <= NegligibleWay)
        return;
    const float length = std::max(1 - range / ContentBounds().Size()[axis], ShortestThumb);
    Anchors anchors = _thumb->GetAnchors();
    anchors.Min[axis] = Math::Clamp01(NormalizedPosition()[axis]) * (1 - length);
    anchors.Max[axis] = anchors.Min[axis] + length;
    _thumb->SetAnchors(anchors);
}
}
