#pragma once

#include "Engine/Base/Ref.h"
#include "Engine/Base/Vector2.h"

namespace Engine
{
class Graphic;

/// One finger, or the mouse. Points are screen pixels from the lower left corner.
struct PointerEvent
{
    int PointerId = 0;
    Vector2 Position;
    /// The way since the last event of this pointer.
    Vector2 Delta;
    Vector2 PressPosition;
    /// The graphic under the pointer, if any.
    Ref<Graphic> Target;
};

// A component hears the pointer by implementing these. An event goes to the running handlers of the nearest object at
// or above the graphic that was hit. Below a group that is not interactable nothing begins, but what has begun ends.

class IPressHandler
{
public:
    virtual void OnPointerDown(const PointerEvent&) {}
    /// Follows every down, wherever the pointer is by then; also when a drag of another object takes the pointer over.
    virtual void OnPointerUp(const PointerEvent&) {}
    /// Called after the up, if the pointer is still over the object and has not dragged.
    virtual void OnPointerClick(const PointerEvent&) {}

protected:
    ~IPressHandler() = default;
};

/// Hears the pointer come and go. Unlike a press or a drag, that is told to all objects at and above the graphic.
class IHoverHandler
{
public:
    virtual void OnPointerEnter(const PointerEvent&) {}
    virtual void OnPointerExit(const PointerEvent&) {}

protected:
    ~IHoverHandler() = default;
};

/// An object that also took the press is dragged from the first pixel, any other after `Pointer::DragThreshold`.
class IDragHandler
{
public:
    /// False passes a drag that set off by `movement` on to the objects above.
    virtual bool WantsDrag(Vector2 /*movement*/) const { return true; }
    /// A pointer went down that may become a drag.
    virtual void OnGrabbed(const PointerEvent&) {}
    virtual void OnDragBegun(const PointerEvent&) {}
    virtual void OnDragged(const PointerEvent& event) = 0;
    virtual void OnDragEnded(const PointerEvent&) {}

protected:
    ~IDragHandler() = default;
};

class IWheelHandler
{
public:
    /// `notches` is positive away from the user.
    virtual void OnWheel(const PointerEvent& event, float notches) = 0;

protected:
    ~IWheelHandler() = default;
};

namespace Pointer
{
/// In pixels.
constexpr float DragThreshold = 8;

/// The graphic that a press at this point would reach, or null. Just after a click, a press at the same point reaches
/// nothing that the click has brought up there.
Graphic* HitTest(Vector2 screenPoint);
}
}
