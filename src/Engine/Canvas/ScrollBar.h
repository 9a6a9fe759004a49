#pragma once

#include "Engine/Canvas/Control.h"

namespace Engine
{
class ScrollView;

/// Lets the player drag the thumb of the scroll view above it; a press beside the thumb brings it there. Its graphic is
/// the area to grab, and takes the pointer only while the thumb shows.
class ScrollBar final : public Control, public IDragHandler
{
    OBJECT_TYPE(ScrollBar)

    void OnPointerDown(const PointerEvent& event) override;
    void OnPointerUp(const PointerEvent& event) override;
    void OnDragged(const PointerEvent& event) override;

protected:
    void OnEnabled() override;

private:
    void OnLateFrame() override;
    void FadeAtRest(const ScrollView& view);
    /// Null unless it shows a thumb.
    ScrollView* ShowingView() const;

    /// Seconds at rest after which the thumb fades, by a `CanvasGroup` on it; it can still be grabbed. 0 leaves it
    /// shown.
    float _timeHideScrollbar = 0;

    Ref<ScrollView> _held;
    /// Where the pointer holds the thumb, as a fraction of its length.
    float _grip = 0;
    /// Where the content was in the frame before.
    std::optional<Vector2> _lastPlace;
    float _secondsAtRest = 0;
};
}
