/*
 * Turns a two-finger spread or wheel notches into a wished zoom, clamps it to the range in the
 * params and sends it out through `ZoomChanged`. Nothing here applies the wish: the remembered
 * zoom and its level change only when a value comes back through `CurrentZoom`.
 */
#include "Client/UI/Map/PinchZoom.h"

#include "Engine/Input/Input.h"

namespace Game
{
DESCRIBE_TYPE(PinchZoom, Component, FIELD(_zoomSpeed), FIELD(_wheelStep), FIELD(_lowerBound), FIELD(_upperBound));

void PinchZoom::Init()
{
    InputParams().CurrentZoom.Subscribe([this](float zoom) { OnZoomed(zoom); }).AddTo(Disposables());
    AtDispose([this] { _isZooming.SetValue(false); });
}

void PinchZoom::OnZoomed(float zoom)
{
    _currentZoom = zoom;
    if (zoom < _lowerBound)
        _zoomLevel.SetValue(ZoomLevels::Lower);
    else if (zoom > _upperBound)
        _zoomLevel.SetValue(ZoomLevels::Upper);
    else if (zoom > _lowerBound && zoom < _upperBound)
        _zoomLevel.SetValue(ZoomLevels::Middle);
}

void PinchZoom::OnFrame()
{
    const std::span<const Touch> touches = Input::Touches();
    if (touches.size() != 2)
        return _isZooming.SetValue(false);

    const float distance = Distance(touches[0].Position, touches[1].Position);
    // A finger that has just landed starts the measure afresh, so the zoom goes on from its
    // present value without a jump.
    if (!_isZooming.Value() || touches[0].Phase == TouchPhase::Began || touches[1].Phase == TouchPhase::Began)
    {
        _initialDistance = distance;
        _initialZoom = _currentZoom;
    }
    _isZooming.SetValue(true);
    // With a speed of 0.5, fingers 200 pixels further apart than at the start ask for 200 * 0.5 /
    // 100 = 1 more zoom.
    Ask(_initialZoom + (distance - _initialDistance) * _zoomSpeed / 100);
}

void PinchZoom::OnWheel(const PointerEvent& /*event*/, float notches)
{
    Ask(_currentZoom * std::pow(_wheelStep, notches));
}

void PinchZoom::Ask(float zoom)
{
    _zoomChanged.Execute(Math::Clamp(zoom, InputParams().MinZoom, InputParams().MaxZoom));
}
}
