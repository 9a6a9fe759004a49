#pragma once

#include "Client/UI/Map/MapMarkRecords.h"
#include "Engine/Canvas/Pointer.h"
#include "Engine/Reactive/ReactiveCommand.h"
#include "Runtime/InitializableComponent.h"

namespace Game
{
struct PinchZoomParams
{
    float MinZoom = 1;
    float MaxZoom = 1;
    /// The zoom in force, at once and at each change.
    Observable<float> CurrentZoom;
};

/// Turns two fingers, or the wheel over its object, into a wish for another zoom.
class PinchZoom final : public InitializableComponent<PinchZoomParams>, public IWheelHandler
{
    GAME_COMPONENT(PinchZoom, PinchZoomParams)

    Observable<float> ZoomChanged() const { return _zoomChanged; }
    /// True while two fingers are down.
    const ReadOnlyProperty<bool>& IsZooming() const { return _isZooming; }
    const ReadOnlyProperty<ZoomLevels>& ZoomLevel() const { return _zoomLevel; }

    void OnWheel(const PointerEvent& event, float notches) override;

private:
    void Init() override;
    void OnFrame() override;
    void OnZoomed(float zoom);
    void Ask(float zoom);

    /// The change of zoom for 100 pixels between the fingers.
    float _zoomSpeed = 0.5f;
    /// The factor for one notch.
    float _wheelStep = 1.2f;
    // The middle level lies between these. A zoom that is exactly on one keeps the level it has.
    float _lowerBound = 1.8f;
    float _upperBound = 2.4f;

    float _currentZoom = 1;
    float _initialDistance = 0;
    float _initialZoom = 1;
    ReactiveCommand<float> _zoomChanged;
    ReactiveProperty<bool> _isZooming;
    ReactiveProperty<ZoomLevels> _zoomLevel;
};
}
