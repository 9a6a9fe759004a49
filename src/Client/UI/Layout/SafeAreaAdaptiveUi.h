#pragma once

#include "Engine/Canvas/UiRect.h"
#include "Runtime/Game.h"

namespace Game
{
enum class AdaptiveArea
{
    Width = 2, ///< by itself, only if both sides are covered
    Bottom = 4,
    WidthAndBottom = Width | Bottom,
};
DESCRIBE_ENUM(AdaptiveArea, Width, Bottom, WidthAndBottom)

/// Moves chosen edges of a panel in by what notches and rounded corners cover. For all four, use `SafeArea`.
class SafeAreaAdaptiveUi final : public Component
{
    OBJECT_TYPE(SafeAreaAdaptiveUi)

    void ApplySafeArea();

private:
    void OnCreated() override { ApplySafeArea(); }
    void OnFrame() override;

    AdaptiveArea _adaptiveArea = AdaptiveArea::Width;

    /// In canvas units.
    Insets _applied;
    Rect _lastSafeArea;
    Vector2 _lastScreenSize;
};
}
