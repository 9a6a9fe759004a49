/*
 * Turns the screen's safe area into insets in canvas units and moves the panel's edges by them. It
 * runs on creation, and again when the safe area or the screen size differs from the one last
 * used.
 */
#include "Client/UI/Layout/SafeAreaAdaptiveUi.h"

#include "Engine/Canvas/Canvas.h"
#include "Engine/Rendering/Screen.h"

namespace Game
{
DESCRIBE_TYPE(SafeAreaAdaptiveUi, Component, FIELD(_adaptiveArea));

void SafeAreaAdaptiveUi::ApplySafeArea()
{
    const Canvas* canvas = Canvas::RootOf(GetSceneObject());
    // Returns before the stored values change, so `OnFrame` can still see a difference and try
    // again.
    if (!canvas)
        return;
    _lastSafeArea = Screen::SafeArea();
    _lastScreenSize = Screen::Size();
    const Vector2 lower = _lastSafeArea.Min() / canvas->PixelsPerUnit();
    const Vector2 upper = (_lastScreenSize - _lastSafeArea.Max()) / canvas->PixelsPerUnit();
    const bool coversBothSides = !Math::Approximately(lower.X, 0) && !Math::Approximately(upper.X, 0);

    Insets insets;
    // With `Width` alone, a notch on one side leaves both edges where they are.
    if (_adaptiveArea == AdaptiveArea::WidthAndBottom || (_adaptiveArea == AdaptiveArea::Width && coversBothSides))
        insets = {.Left = lower.X, .Right = upper.X};
    if (_adaptiveArea != AdaptiveArea::Width)
        insets.Bottom = lower.Y;

    UiRect& rect = UiRect::Of(*this);
    // The insets applied before are taken back, so that repeated runs do not add up: going from 40
    // to 60 moves the edge by 20.
    rect.SetOffsetMin(rect.OffsetMin() + insets.Lower() - _applied.Lower());
    rect.SetOffsetMax(rect.OffsetMax() - insets.Upper() + _applied.Upper());
    _applied = insets;
}

void SafeAreaAdaptiveUi::OnFrame()
{
    if (Screen::SafeArea() != _lastSafeArea || Screen::Size() != _lastScreenSize)
        ApplySafeArea();
}
}
