#pragma once

#include "Engine/Scene/Component.h"
#include "Runtime/Game.h"

namespace Game
{
/// Stands beside a camera that frames something between the panels of a window. On a screen narrower than 16:9 it
/// widens the view, so that the picture keeps its width as the canvas does.
class CameraWidthKeeper final : public Component
{
    OBJECT_TYPE(CameraWidthKeeper)

private:
    void OnEnabled() override { Fit(); }
    void OnFrame() override { Fit(); }
    void Fit() const;

    /// Vertical, in degrees, at 16:9 and wider.
    float _fieldOfView = 35;
};
}
