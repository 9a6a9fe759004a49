#pragma once

#include "Engine/Base/Rect.h"
#include "Runtime/Game.h"

/// Where, and how large, a control may be. Rectangles and steps are in pixels.
namespace Game::ControlPlacement
{
/// Converts the size slider's 0..1 to a control's scale; `SliderOf` leads back.
float SizeOf(float slider);
float SliderOf(float size);

/// Touching an edge is outside.
bool IsInside(const Rect& control, const Rect& area);
/// What brings a control one pixel inside each edge that it touches or crosses.
Vector2 StepInside(const Rect& control, const Rect& area);
}
