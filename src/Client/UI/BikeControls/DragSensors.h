#pragma once

#include "Engine/Canvas/Pointer.h"
#include "Engine/Reactive/ReactiveCommand.h"
#include "Engine/Reactive/ReactiveProperty.h"
#include "Engine/Scene/Component.h"
#include "Runtime/Game.h"

namespace Game
{
/// Tells sideways drags across its graphic, as for turning a bike on show.
class RawInputSource final : public Component, public IDragHandler
{
    OBJECT_TYPE(RawInputSource)

    /// Pixels.
    Observable<float> OnMoveX() const { return _onMoveX; }

    void OnDragged(const PointerEvent& event) override { _onMoveX.Execute(event.Delta.X); }

private:
    ReactiveCommand<float> _onMoveX;
};

/// Tells a sideways swipe across its graphic from a tap.
class UIDragHandler final : public Component, public IPressHandler, public IDragHandler
{
    OBJECT_TYPE(UIDragHandler)

    /// Pixels in one move; less is no swipe.
    static constexpr float DeltaThreshold = 20;

    /// The last move that was a swipe.
    const ReadOnlyProperty<float>& Delta() const { return _delta; }
    Observable<> OnUpFinger() const { return _onUpFinger; }
    Observable<float> OnUpFingerAfterDrag() const { return _onUpFingerAfterDrag; }

    void OnDragged(const PointerEvent& event) override;
    void OnPointerUp(const PointerEvent& event) override;

private:
    bool _isDrag = false;
    ReactiveProperty<float> _delta;
    ReactiveCommand<> _onUpFinger;
    ReactiveCommand<float> _onUpFingerAfterDrag;
};
}
