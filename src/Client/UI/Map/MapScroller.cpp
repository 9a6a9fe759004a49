/*
 * Drives the plane of a map from three inputs. The virtual camera moves it, a pinch scales it
 * through `ChangeScaleMap`, and the scroll view drags it where that is allowed. The current zoom
 * is shared by them: it is set before the pinch control starts, and each change also resizes the
 * container of a draggable map.
 */
#include "Client/UI/Map/MapScroller.h"

#include "Client/UI/Map/MapVirtualCamera.h"
#include "Client/UI/Map/PinchZoom.h"
#include "Engine/Canvas/ScrollView.h"
#include "Engine/Reactive/ClockStreams.h"
#include "Engine/Reactive/Streams.h"

namespace Game
{
DESCRIBE_TYPE(MapScroller, Component, FIELD(_startZoom), FIELD(_minZoom), FIELD(_maxZoom), FIELD(_gridRect),
              FIELD(_zoomContainer), FIELD(_scrollView), FIELD(_pinchZoom), FIELD(_draggedIn), FIELD(_fixedLevel));

void MapScroller::Init()
{
    ChangeScaleMap(InputParams().UseStartZoom ? _startZoom : _currentZoom.Value());
    if (_pinchZoom)
    {
        _pinchZoom->Init({_minZoom, _maxZoom, _currentZoom}).AddTo(Disposables());
        _pinchZoom->ZoomChanged().Subscribe([this](float zoom) { ChangeScaleMap(zoom); }).AddTo(Disposables());
    }
    // Dragging starts switched off, so a reused view does not keep it from an earlier use;
    // `AllowDragging` turns it on.
    if (_scrollView)
        _scrollView->SetEnabled(false);
    if (InputParams().IsCanDrag)
        AllowDragging();

    const auto follow = [this](const Rect& visible) {
        // The camera is ignored during a pinch, which would otherwise have the plane moved under
        // the fingers.
        if (IsZooming())
            return;
        if (_scrollView)
            _scrollView->StopMovement();
        // The plane moves against the camera: a view centred on (30, -10) puts it at (-30, 10),
        // and `Focus()` negates that again.
        _gridRect->SetAnchoredPosition(-visible.Center());
    };
    InputParams().MapCamera->OnVisibleWorldRectChanged().Subscribe(follow).AddTo(Disposables());
}

// Needs a scroll view. The container's size is divided by the zoom because its scale multiplies it
// again: a frame 1000 wide with 100 drawn in on each side at zoom 2 gives 400, which covers 800 on
// the canvas.
void MapScroller::AllowDragging()
{
    _scrollView->SetEnabled(true);
    if (_pinchZoom)
        _pinchZoom->IsZooming().Subscribe([this](bool isOn) { _scrollView->SetEnabled(!isOn); }).AddTo(Disposables());

    // The scroll view keeps the plane over the container, so that must fit the frame at every zoom.
    Streams::Watch([this] { return _zoomContainer->ParentRect()->Size(); })
        .CombineLatest(_currentZoom, [this](Vector2 frame, float zoom) { return (frame - _draggedIn * 2) / zoom; })
        .Subscribe([this](Vector2 size) { _zoomContainer->SetSize(size); })
        .AddTo(Disposables());
}

bool MapScroller::IsZooming() const
{
    return _pinchZoom && _pinchZoom->IsZooming().Value();
}

Observable<ZoomLevels> MapScroller::ZoomLevel() const
{
    if (_pinchZoom)
        return _pinchZoom->ZoomLevel();
    return Streams::Return(_fixedLevel);
}

Vector2 MapScroller::Focus() const
{
    return -_gridRect->AnchoredPosition();
}

void MapScroller::ChangeScaleMap(float zoom)
{
    zoom = Math::Clamp(zoom, _minZoom, _maxZoom);
    _zoomContainer->GetTransform().SetLocalScale(Vector3::One * zoom);
    // Published after the scale is applied, so subscribers find the container already at the new
    // zoom.
    _currentZoom.SetValue(zoom);
}
}
