#pragma once

#include "Engine/Canvas/UiRect.h"
#include "Runtime/Game.h"

namespace Game
{
enum class ViewResolution
{
    CustomMatch, ///< the height on a screen that is wider than the reference, else the width
    DefaultMatchWidth,
    DefaultMatchHeight,
};
DESCRIBE_ENUM(ViewResolution, CustomMatch, DefaultMatchWidth, DefaultMatchHeight)

/// Chooses which side of the screen the canvas scaler on its object matches.
class AdaptiveUiInterface final : public Component
{
    OBJECT_TYPE(AdaptiveUiInterface)

    void ChangeResolution();
    /// Anchors the rectangle to all of its parent, unscaled, and gives it this size.
    void DefaultSizeWindow(float width, float height);

private:
    void OnCreated() override { ChangeResolution(); }

    ViewResolution _viewResolution = ViewResolution::CustomMatch;
};
}
