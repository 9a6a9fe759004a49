#include "Client/UI/Settings/Controls/ControlPlacement.h"

namespace Game::ControlPlacement
{
namespace
{
constexpr float SmallestSize = 0.7f;
constexpr float SizeRange = 0.6f;
constexpr float WidthOnePixel = 1;

float StepInside(float min, float max, float areaMin, float areaMax)
{
    if (max >= areaMax)
        return areaMax - max - WidthOnePixel;
    return min <= areaMin ? areaMin - min + WidthOnePixel : 0;
}
}

float SizeOf(float slider)
{
    return SmallestSize + SizeRange * slider;
}

float SliderOf(float size)
{
    return (size - SmallestSize) / SizeRange;
}

bool IsInside(const Rect& control, const Rect& area)
{
    return StepInside(control, area) == Vector2();
}

Vector2 StepInside(const Rect& control, const Rect& area)
{
    return {StepInside(control.X, control.Max().X, area.X, area.Max().X),
            StepInside(control.Y, control.Max().Y, area.Y, area.Max().Y)};
}
}
