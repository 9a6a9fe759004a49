/*
 * Tells the canvas scaler on the same object which side to match, and can give the rectangle a
 * fixed size in the middle of its own settings. Without a scaler, `ChangeResolution` changes
 * nothing.
 */
#include "Client/UI/Layout/AdaptiveUiInterface.h"

#include "Engine/Canvas/Canvas.h"

namespace Game
{
DESCRIBE_TYPE(AdaptiveUiInterface, Component, FIELD(_viewResolution));

void AdaptiveUiInterface::ChangeResolution()
{
    CanvasScaler* scaler = GetSceneObject().Find<CanvasScaler>();
    if (!scaler)
        return;
    switch (_viewResolution)
    {
    // A match of 0 follows the width alone, and 1 the height alone.
    case ViewResolution::DefaultMatchWidth: return scaler->SetMatch(0);
    case ViewResolution::DefaultMatchHeight: return scaler->SetMatch(1);
    default: return scaler->SetMatch(std::nullopt); // the scaler's own rule, which also follows a resized screen
    }
}

void AdaptiveUiInterface::DefaultSizeWindow(float width, float height)
{
    UiRect& rect = UiRect::Of(*this);
    rect.SetAnchors({});
    rect.SetAnchoredPosition(Vector2::Zero);
    rect.SetSize({width, height});
    GetTransform().SetLocalScale(Vector3::One);
}
}
