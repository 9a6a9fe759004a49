/*
 * Sorts finger movements by single moves, not by total distance: ten moves of 5 pixels still end
 * as a tap.
 */
#include "Client/UI/BikeControls/DragSensors.h"

namespace Game
{
DESCRIBE_TYPE(RawInputSource, Component);
DESCRIBE_TYPE(UIDragHandler, Component);

void UIDragHandler::OnDragged(const PointerEvent& event)
{
    if (std::abs(event.Delta.X) < DeltaThreshold)
        return;
    _isDrag = true;
    _delta.SetValue(event.Delta.X);
}

void UIDragHandler::OnPointerUp(const PointerEvent&)
{
    // The exchange also resets the flag for the next touch.
    if (std::exchange(_isDrag, false))
        _onUpFingerAfterDrag.Execute(_delta.Value());
    else
        _onUpFinger.Execute();
}
}
