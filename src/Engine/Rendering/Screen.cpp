/*
 * Keeps the size and an optional safe area as state shared by the whole program, and works out the
 * other measures from it at each call.
 */
#include "Engine/Rendering/Screen.h"

#include "Engine/Base/Loop.h"

#include <optional>

namespace Engine
{
namespace
{
constinit int screenWidth = Screen::DefaultWidth;
constinit int screenHeight = Screen::DefaultHeight;
constinit std::optional<Rect> safeArea;

const LoopHook reset(Phase::EndSystems, [] { Screen::SetSize(Screen::DefaultWidth, Screen::DefaultHeight); });
}

int Screen::Width()
{
    return screenWidth;
}

int Screen::Height()
{
    return screenHeight;
}

Vector2 Screen::Size()
{
    return {static_cast<float>(screenWidth), static_cast<float>(screenHeight)};
}

float Screen::Aspect()
{
    return Size().X / Size().Y;
}

Rect Screen::SafeArea()
{
    return safeArea.value_or(Rect::FromMinSize({}, Size()));
}

void Screen::SetSize(int width, int height)
{
    // A height of 0 becomes 1, so `Aspect` cannot divide by zero.
    screenWidth = std::max(width, 1);
    screenHeight = std::max(height, 1);
    // An area measured on the old size may not fit the new one, so call `SetSafeArea` after this.
    safeArea.reset();
}

void Screen::SetSafeArea(Rect area)
{
    safeArea = area;
}
}
