#pragma once

#include "Engine/Canvas/Pointer.h"
#include "Engine/Canvas/UiRect.h"
#include "Engine/Reactive/ReactiveCommand.h"

namespace Engine
{
/// Moves a content rectangle inside its parent, the view, by drag and wheel; it glides on and springs back in real
/// time. The view usually has a mask, and an image as touch target. Overrides of the callbacks call the versions here.
class ScrollView : public UiElement, public IDragHandler, public IWheelHandler
{
    OBJECT_TYPE(ScrollView)

    void OnLoaded();

    Ref<UiRect> Content() const { return _content; }
    bool IsHorizontal() const { return _horizontal; }
    Ref<UiRect> Thumb() const { return _thumb; }
    int ThumbAxis() const { return Scrolls(1) ? 1 : 0; }

    /// (0, 0) shows the content's lower left end, (1, 1) its upper right.
    Vector2 NormalizedPosition() const;
    /// Scrolls to a fraction of the way and stops any movement. The axis 0 is x; a fraction that is no number is
    /// ignored.
    void SetNormalizedPosition(int axis, float fraction);
    void SetVerticalPosition(float fraction) { SetNormalizedPosition(1, fraction); }
    /// The normalised position, late in each frame in which the content moved or changed its size, whoever did that.
    const Observable<Vector2>& Changed() const { return _changed; }

    /// The velocity of the content, in units per second.
    Vector2 Velocity() const { return _velocity; }
    bool IsDragged() const { return _dragPointer.has_value(); }
    void StopMovement();

    bool WantsDrag(Vector2 movement) const override;
    void OnGrabbed(const PointerEvent& event) override;
    void OnDragBegun(const PointerEvent& event) override;
    void OnDragged(const PointerEvent& event) override;
    void OnDragEnded(const PointerEvent& event) override;
    void OnWheel(const PointerEvent& event, float notches) override;

protected:
    void OnDisabled() override;
    /// Called once a frame, after the content has glided and before the change is told.
    virtual void AfterMovement() {}
    /// Whether the wheel's movement is still being played out.
    bool IsWheeling() const { return _wheelRest != Vector2::Zero; }
    /// How far the content will still move by itself until it is slower than that, in units per second.
    Vector2 RestOfWay(float speed) const;
    UiRect& View() const;

    /// Left out of a file: the first child.
    Ref<UiRect> _content;
    bool _horizontal = false;
    /// Left out of a file: unless it is horizontal.
    std::optional<bool> _vertical;

private:
    void OnLateFrame() override;
    bool Scrolls(int axis) const;
    /// In the view's local space.
    Rect ContentBounds() const;
    /// How far the content must move to leave no gap in the view.
    Vector2 Overshoot() const;
    /// How far the content can move along each axis.
    Vector2 Range() const;
    void FollowDrag(float seconds);
    void PlayWheel(float seconds);
    void Move(Vector2 distance);
    void Glide(float seconds);
    void ShowThumb();

    /// Whether the content can be pulled beyond its ends.
    bool _elastic = true;
    bool _inertia = true;
    /// Anchored in its parent to show which part is in view; may be none. A `ScrollBar` lets the player drag it.
    Ref<UiRect> _thumb;

    std::optional<int> _dragPointer;
    Vector2 _draggedThisFrame;
    Vector2 _velocity;
    Vector2 _wheelRest;
    Rect _toldBounds;
    ReactiveCommand<Vector2> _changed;
};
}
