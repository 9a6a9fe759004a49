#pragma once

#include "Engine/Base/Rect.h"

/// What the picture is drawn on, in pixels from the lower left corner, y up. It has a size also when nothing is drawn.
namespace Engine::Screen
{
constexpr int DefaultWidth = 1280;
constexpr int DefaultHeight = 720;

int Width();
int Height();
Vector2 Size();
/// Width over height.
float Aspect();
/// The part that nothing covers: all of it, unless set.
Rect SafeArea();

/// Called by the host and by tests. Makes the whole screen safe.
void SetSize(int width, int height);
void SetSafeArea(Rect area);
}
