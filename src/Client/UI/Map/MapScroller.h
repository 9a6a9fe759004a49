#pragma once

#include "Client/UI/Map/MapMarkRecords.h"
#include "Runtime/InitializableComponent.h"

namespace Engine
{
class ScrollView;
class UiRect;
}

namespace Game
{
class MapVirtualCamera;
class PinchZoom;

struct MapScrollerParams
{
    Ref<MapVirtualCamera> MapCamera;
    bool IsCanDrag = false;
    /// Otherwise the zoom stays as the last use left it.
    bool UseStartZoom = true;
};

/// Moves and scales a map's plane as the camera, a drag or a pinch asks. A zoom is canvas units per metre.
class MapScroller final : public InitializableComponent<MapScrollerParams>
{
    GAME_COMPONENT(MapScroller, MapScrollerParams)

    float StartZoom() const { return _startZoom; }
    float MinZoom() const { return _minZoom; }
    const ReadOnlyProperty<float>& CurrentZoom() const { return _currentZoom; }
    /// Always the lowest on a map that cannot be pinched.
    Observable<ZoomLevels> ZoomLevel() const;
    /// The point of the plane that lies in the middle of the view.
    Vector2 Focus() const;

    /// Held between the least and the greatest zoom.
    void ChangeScaleMap(float zoom);

private:
    void Init() override;
    void AllowDragging();
    bool IsZooming() const;

    float _startZoom = 1;
    float _minZoom = 1;
    float _maxZoom = 1;
    /// The plane, with the picture and the marks; the child of the container.
    Ref<UiRect> _gridRect;
    Ref<UiRect> _zoomContainer;
    /// Either may be none.
    Ref<ScrollView> _scrollView;
    Ref<PinchZoom> _pinchZoom;
    /// Canvas units that the plane can be dragged in from each side, so that what lies over the view hides no place.
    Vector2 _draggedIn;
    /// The level of a view whose zoom cannot be changed.
    ZoomLevels _fixedLevel = ZoomLevels::Lower;

    ReactiveProperty<float> _currentZoom{1};
};
}
