/*
 * Turns the mouse, the wheel and the touches of each frame into calls on the components under
 * them. `Router` first updates hovering, then the wheel, then each touch, for which a `Gesture`
 * lives from down to up. `Pointer::HitTest` finds the topmost graphic, and `Receivers` climbs from
 * there through the parents to the nearest object with a fitting handler. Any call may switch off
 * or destroy objects, so handlers are held by `Ref` and checked again right before each call.
 * `latestClick` is shared by all of it and can make a hit test come back empty.
 */
#include "Engine/Canvas/Pointer.h"

#include "Engine/Base/LogSink.h"
#include "Engine/Canvas/Drawing/DrawOrder.h"
#include "Engine/Canvas/Graphic.h"
#include "Engine/Input/FirstPress.h"

#include <map>
#include <utility>

namespace Engine
{
namespace
{
bool IsHit(const DrawOrder::Item& item, Vector2 point)
{
    // The area is tested in the item's own space, so turned and scaled items are hit where they
    // are seen. A soft clip edge counts up to half its feather outwards: with a feather of 8, a
    // point 4 beyond the edge still hits.
    return item.Tester && item.BlocksPointer && item.Graphic->IsTouchTarget() &&
           item.Area.Contains(item.Pose.PointToLocal(point)) &&
           std::ranges::all_of(item.Clip,
                               [&](const ClipEdge& edge) { return edge.DistanceTo(point) >= -edge.Feather / 2; });
}

struct Click
{
    /// Whether a press at `point` is its second half, and so not for `other`.
    bool IsRepeatedAt(Vector2 point, const Graphic& other) const
    {
        // Another press on the same object goes through, so quick presses on one button all count.
        // Only a different object near the same point is shielded from it.
        return Press.MayRepeat() && !Press.WasOn(other.GetSceneObject()) &&
               Distance(point, Position) < Pointer::DragThreshold;
    }

    FirstPress Press;
    Vector2 Position;
};
// Written by `Gesture::End` and read by every hit test, and so it holds for hovering and the wheel
// as well as for presses.
Click latestClick;

/// The running handlers of one object.
template <class Handler>
class Receivers
{
public:
    Receivers() = default;

    /// Those of the nearest object at or above `graphic` that has one which `accepts`.
    template <class Predicate>
    Receivers(const Graphic* graphic, Predicate accepts)
    {
        // Without a graphic, or where the canvas group forbids interaction, there are no receivers
        // and later calls reach nobody.
        if (!graphic || !CanvasGroup::AllowsInteraction(graphic->GetSceneObject()))
            return;
        // The climb ends at the first object that yields a handler, but all components of that
        // object are still looked at, so several handlers on it are told together.
        for (const SceneObject* object = &graphic->GetSceneObject(); object && !*this; object = object->Parent())
            for (const auto& component : object->Components())
                if (auto* handler = dynamic_cast<Handler*>(component.get());
                    handler && component->IsRunning() && accepts(*handler))
                {
                    _handlers.emplace_back(handler);
                    _object = object;
                }
    }

    explicit Receivers(const Graphic* graphic) : Receivers(graphic, [](const Handler&) { return true; }) {}

    explicit operator bool() const { return !_handlers.empty(); }
    const SceneObject* GetObject() const { return _object.Get(); }

    /// Also to those that were switched off since they were found: the end of what they saw begin.
    void Conclude(void (Handler::*callback)(const PointerEvent&), const PointerEvent& event) const
    {
        // Checked one by one in the loop, because a handler called earlier may have destroyed a
        // later one.
        for (const Ref<Handler>& handler : _handlers)
            if (handler)
                LogSink::Guard([&] { (handler.Get()->*callback)(event); });
    }

    template <class... Arguments>
    void Tell(void (Handler::*callback)(const PointerEvent&, Arguments...), const PointerEvent& event,
              Arguments... arguments) const
    {
        // Whether it runs is asked anew for each call, since a drag lasts many frames and an
        // earlier handler may have switched this one off.
        for (const Ref<Handler>& handler : _handlers)
            if (handler && handler.template As<Component>()->IsRunning())
                LogSink::Guard([&] { (handler.Get()->*callback)(event, arguments...); });
    }

private:
    std::vector<Ref<Handler>> _handlers;
    Ref<const SceneObject> _object;
};

/// One finger from down to up.
class Gesture
{
public:
    explicit Gesture(const Touch& touch)
        : _event{touch.Id, touch.Position, {}, touch.Position, Pointer::HitTest(touch.Position)},
          _pressedGraphic(_event.Target), _pressed(_pressedGraphic.Get())
    {
        // Drag handlers hear of the finger at once, before it is known whether a drag will follow,
        // and before the press handlers do.
        Receivers<IDragHandler>(_pressedGraphic.Get()).Tell(&IDragHandler::OnGrabbed, _event);
        _pressed.Tell(&IPressHandler::OnPointerDown, _event);
    }

    void MoveTo(Vector2 position)
    {
        if (position == _event.Position)
            return;
        _event.Delta = position - _event.Position;
        _event.Position = position;
        _event.Target = Pointer::HitTest(position);
        // Once set it stays set: a finger that wandered off and came back to its starting point
        // has still wandered.
        _hasWandered = _hasWandered || Distance(position, _event.PressPosition) >= Pointer::DragThreshold;
        // Tried again at each movement until a handler accepts. The movement that begins the drag
        // is also reported as its first `OnDragged`.
        if (!_dragged)
            TryToBeginDrag();
        _dragged.Tell(&IDragHandler::OnDragged, _event);
    }

    void End(bool isCancelled)
    {
        _event.Delta = {};
        // Tested again although the finger has not moved, because what lies under it may have
        // changed.
        _event.Target = Pointer::HitTest(_event.Position);
        // Compares the objects that handle the press, not the graphics, so sliding from a button's
        // icon to its background is still over the button.
        const bool isStillOver = Receivers<IPressHandler>(_event.Target.Get()).GetObject() == _pressed.GetObject();
        _pressed.Conclude(&IPressHandler::OnPointerUp, _event);
        // A drag alone does not rule out a click: an object that takes both press and drag may
        // begin dragging at the slightest movement. Only having wandered as well does.
        const bool isClick = isStillOver && !isCancelled && !(_dragged && _hasWandered);
        // Noted before `OnPointerClick` is called, as that may remove the object and uncover
        // another one beneath the finger.
        if (isClick && _pressed)
            latestClick = {FirstPress(_pressed.GetObject()), _event.Position};
        if (isClick)
            _pressed.Tell(&IPressHandler::OnPointerClick, _event);
        _dragged.Conclude(&IDragHandler::OnDragEnded, _event);
    }

private:
    void TryToBeginDrag()
    {
        const Vector2 movement = _event.Position - _event.PressPosition;
        // The search starts from the graphic that was pressed, not from the one now under the
        // finger. Handlers that do not want this movement are passed over, so one on a parent may
        // take it.
        Receivers<IDragHandler> willing(_pressedGraphic.Get(),
                                        [&](const IDragHandler& handler) { return handler.WantsDrag(movement); });
        // An object that already has the press may drag at once. Any other has to wait until the
        // finger has wandered, so that a slight tremble on a button does not lose the click to a
        // parent that drags.
        const bool tookThePress = _pressed && willing.GetObject() == _pressed.GetObject();
        if (!willing || !(tookThePress || _hasWandered))
            return;
        // The press is taken from its object, which gets its `OnPointerUp` now and no click.
        // `_pressed` is emptied first, so `End` does not report the release a second time.
        if (!tookThePress)
            std::exchange(_pressed, {}).Conclude(&IPressHandler::OnPointerUp, _event);
        _dragged = std::move(willing);
        _dragged.Tell(&IDragHandler::OnDragBegun, _event);
    }

    // The constructor relies on this order of declaration: the target found for the event gives
    // the pressed graphic, and that gives the receivers.
    PointerEvent _event;
    Ref<Graphic> _pressedGraphic;
    Receivers<IPressHandler> _pressed;
    Receivers<IDragHandler> _dragged;
    bool _hasWandered = false;
};

class Router
{
public:
    void Update()
    {
        const PointerEvent mouse{.Position = Input::PointerPosition(),
                                 .Target = Pointer::HitTest(Input::PointerPosition())};
        Hover(mouse);
        if (const float notches = Input::Wheel().Y; notches != 0)
            Receivers<IWheelHandler>(mouse.Target.Get()).Tell(&IWheelHandler::OnWheel, mouse, notches);
        for (const Touch& touch : Input::Touches())
            Follow(touch);
    }

private:
    void Follow(const Touch& touch)
    {
        // A touch that begins under an id still in the map replaces the old gesture.
        if (touch.Phase == TouchPhase::Began)
            _gestures.insert_or_assign(touch.Id, Gesture(touch));
        const auto gesture = _gestures.find(touch.Id);
        // Touches whose beginning was not seen are ignored, such as a finger held down across a
        // reset.
        if (gesture == _gestures.end())
            return;
        gesture->second.MoveTo(touch.Position);
        // The gesture leaves the map before its last handlers run, and the extracted node keeps it
        // alive until `End` returns. A touch that begins and ends in one frame passes through all
        // the steps in this single call.
        if (touch.IsOver())
            _gestures.extract(gesture).mapped().End(touch.Phase == TouchPhase::Cancelled);
    }

    void Hover(const PointerEvent& mouse)
    {
        std::vector<Ref<IHoverHandler>> hovered;
        // Unlike a press, hovering reaches the handlers of all the parents too, not only those of
        // the nearest object.
        if (mouse.Target && CanvasGroup::AllowsInteraction(mouse.Target->GetSceneObject()))
            for (const SceneObject* object = &mouse.Target->GetSceneObject(); object; object = object->Parent())
                for (const Ref<IHoverHandler>& handler : object->FindAll<IHoverHandler>())
                    if (handler.As<Component>()->IsRunning())
                        hovered.push_back(handler);

        // Only differences are told, exits before enters: moving between two children of a panel
        // does not disturb the panel. A handler that was switched off is missing from the new list
        // and so gets its exit.
        const std::vector<Ref<IHoverHandler>> before = std::exchange(_hovered, hovered);
        for (const Ref<IHoverHandler>& handler : before)
            if (handler && std::ranges::count(hovered, handler) == 0)
                LogSink::Guard([&] { handler->OnPointerExit(mouse); });
        for (const Ref<IHoverHandler>& handler : hovered)
            if (handler && std::ranges::count(before, handler) == 0)
                LogSink::Guard([&] { handler->OnPointerEnter(mouse); });
    }

    std::map<int, Gesture> _gestures;
    std::vector<Ref<IHoverHandler>> _hovered;
};

Router router;
const LoopHook inputHook(Phase::Input, [] { router.Update(); });
// Gestures under way are dropped here without `OnPointerUp` or `OnDragEnded`.
const LoopHook resetHook(Phase::EndSystems, [] {
    router = {};
    latestClick = {};
});
}

Graphic* Pointer::HitTest(Vector2 screenPoint)
{
    if (Canvas::Running().empty())
        return nullptr;
    Graphic* best = nullptr;
    int bestPriority = 0;
    // Built anew for each test, so it reflects what handlers have just changed; every movement of
    // a finger pays for one.
    const DrawOrder order(CanvasSpace::Screen);
    // On equal priority the later item wins, being drawn over the earlier: of priorities 0, 5 and
    // 5 the third is taken.
    for (const DrawOrder::Layer& layer : order.Layers())
        for (const DrawOrder::Item& item : layer.Items)
            if (IsHit(item, screenPoint) && (!best || item.Tester->Priority(layer.SortingOrder) >= bestPriority))
            {
                best = item.Graphic;
                bestPriority = item.Tester->Priority(layer.SortingOrder);
            }
    // A shielded press hits nothing at all, instead of falling through to the next graphic below.
    return best && !latestClick.IsRepeatedAt(screenPoint, *best) ? best : nullptr;
}
}
